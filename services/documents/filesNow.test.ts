/*
 * Runs `filesNow` on pairs of stored and written files and compares the whole result, so the order
 * counts too: saved files come before unsaved ones.
 */
import { expect, test } from 'vitest';
import { filesNow } from './filesNow';

const contract = { id: 1, fileName: 'a1.pdf' };
const list = { id: 2, fileName: 'a2.pdf' };
/**
 * Without an `id` it counts as unsaved, and its `cFileName` is matched against a stored file's
 * `fileName`.
 */
const own = { cFileName: 'a3.pdf' };

test.each([
  ['one that was deleted is gone, an own one stays', [list], [contract, list, own], [list, own]],
  ['one that a colleague has added is there', [contract, list], [contract], [contract, list]],
  [
    'one that was saved though its answer got lost stands once',
    [{ id: 3, fileName: 'a3.pdf' }],
    [own],
    [{ id: 3, fileName: 'a3.pdf' }],
  ],
  ['those of a copy are its own', [own], [own], [own]],
])('%s', (_what, stored, written, now) => {
  expect(filesNow(stored, written)).toEqual(now);
});
