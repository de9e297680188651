/*
 * Two Chinese characters and a letter make 2 + 2 + 1 = 5.
 */
import { expect, test } from 'vitest';
import { getByteLength } from './textWidth';

test('Chinese characters are two wide', () => {
  expect(['中文a', '', undefined].map(getByteLength)).toEqual([5, 0, 0]);
});
