/*
 * Compares getDistance with known arcs to within half a metre, from no distance at all to half the
 * globe's circumference, its largest possible result.
 */
import { expect, test } from 'vitest';
import { getDistance } from './distance';

test.each([
  ['the same place', [30.25, 120.17, 30.25, 120.17], 0],
  ['a degree of latitude', [0, 0, 1, 0], 111.3195],
  ['a degree of longitude in the north', [60, 0, 60, 1], 55.6592],
  ['the other side of the globe', [10, 20, -10, -160], 20037.5083],
] as const)('%s', (_, [lat1, lng1, lat2, lng2], kilometres) => {
  expect(getDistance(lat1, lng1, lat2, lng2)).toBeCloseTo(kilometres, 3);
});
