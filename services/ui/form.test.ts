/*
 * Checks what is kept of a typed number: letters go, surplus decimals are cut and not rounded, a
 * comma becomes a point, and a point just typed stays.
 */
import { expect, test } from 'vitest';
import { cutText, typedNumber } from './form';

test.each([
  ['12a3', 0, '123'],
  ['12.5', 0, '12'],
  ['12.', 2, '12.'],
  ['12.345', 2, '12.34'],
  ['1,5', 1, '1.5'],
])('%s typed with %i decimals becomes %s', (text, decimals, expected) => {
  expect(typedNumber(text, decimals)).toBe(expected);
});

test('a text is cut between characters, never inside one', () => {
  expect(cutText('请轻放🍷🍷', 5)).toBe('请轻放🍷🍷');
  expect(cutText('请轻放🍷🍷', 4)).toBe('请轻放🍷');
});
