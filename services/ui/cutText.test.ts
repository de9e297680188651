/*
 * Checks cuts where the limit falls on or inside an emoji.
 */
import { expect, test } from 'vitest';
import { cutText } from './cutText';

test('a text is cut between characters, never inside one', () => {
  expect(cutText('请轻放🍷🍷', 7)).toBe('请轻放🍷🍷');
  // Three characters and one emoji take 5 of 6; the second needs 2.
  expect(cutText('请轻放🍷🍷', 6)).toBe('请轻放🍷');
});
