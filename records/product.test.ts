/*
 * Pins how a description is split: parts without a name or a colon drop out, empty values stay.
 */
import { expect, test } from 'vitest';
import { splitAttr } from './product';

test.each([
  ['口味:低糖;规格:500ml', ['口味=低糖', '规格=500ml']],
  [':无名;散装;口味:', ['口味=']],
  ['', []],
  [null, []],
])('%o is described by %o', (description, pairs) => {
  expect(splitAttr(description).map(({ cName, cSpecItemName }) => `${cName}=${cSpecItemName}`)).toEqual(pairs);
});
