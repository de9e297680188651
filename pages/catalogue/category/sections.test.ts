/*
 * Checks how sectionsOf() splits a top class whose children have children, whose children have an
 * empty list or none, and which has no children itself; each section is compared as a line of
 * heading and tiles.
 */
import { expect, test } from 'vitest';
import type { ProductClass } from '../../../records/product';
import { sectionsOf } from './sections';

const node = (cName: string, lsChildClass?: ProductClass[]): ProductClass => ({
  id: 1,
  iDepth: 1,
  cName,
  lsChildClass,
});

test.each([
  ['its children', [node('白酒', [node('酱香型'), node('清香型')])], ['白酒: 酱香型 清香型']],
  ['itself without any', [node('黄酒', []), node('啤酒')], ['黄酒: 黄酒', '啤酒: 啤酒']],
  ['nothing where there are no headings', undefined, []],
])('under a heading stand %s', (_, children, shown) => {
  const sections = sectionsOf(node('酒水', children));
  expect(
    sections.map(({ heading, tiles }) => `${heading.cName}: ${tiles.map(({ cName }) => cName).join(' ')}`),
  ).toEqual(shown);
});
