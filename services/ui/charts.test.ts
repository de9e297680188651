/*
 * Checks how scale ends are rounded up, for zero, decimals and large numbers.
 */
import { expect, test } from 'vitest';
import { scaleEnd } from './charts';

test.each([
  [0, 0],
  [1, 2],
  [7, 8],
  [10, 20],
  [0.05, 0.06],
  [0.63, 0.8],
  [987_654, 1_000_000],
])('%d finds room on a scale that ends at %d', (value, end) => {
  expect(scaleEnd(value)).toBe(end);
});
