/*
 * Follows pictures from upload through removal to the list that is saved: object identity decides
 * which one is removed, and the address decides which stored id a new one takes.
 */
import { expect, test } from 'vitest';
import { newPicture, picturesToSave, withoutPicture } from './companyPicture';

test('of two new pictures with the same name only the tapped one goes; a saved one is marked', () => {
  const picture = { cUrl: '/files/b.jpg', cOriginalName: 'image.jpg' };
  const saved = { id: 7, url: '/files/a.jpg' };
  // An upload may answer with either spelling.
  const [first, second] = [newPicture(picture), newPicture({ url: '/files/b.jpg', originalName: 'image.jpg' })];
  expect(first).toEqual(second);
  const pictures = [saved, first, second];
  // The removed upload has no id, so it drops out of the list instead of going to the server as
  // "D".
  expect(picturesToSave(withoutPicture(pictures, second))).toEqual([saved, first]);
  expect(withoutPicture(withoutPicture(pictures, second), saved)[0]).toMatchObject({ id: 7, actionStatus: 'D' });
});

test('a new picture that the server has meanwhile goes by its id, also when it is removed', () => {
  const [first, second] = [newPicture({ url: '/files/a.jpg' }), newPicture({ url: '/files/b.jpg' })];
  const stored = [
    { id: 7, url: '/files/a.jpg' },
    { id: 8, url: '/files/b.jpg' },
  ];
  const removed = { ...stored[1], actionStatus: 'D' as const };
  expect(picturesToSave(withoutPicture([first, second], second), stored)).toEqual([stored[0], removed]);
  // The same picture once more, in place of the removed one.
  expect(picturesToSave([removed, second], stored)).toEqual([removed, second]);
  // The removed copy comes first and takes id 8, so the second picture with the same address finds
  // no free record and stays new.
  expect(picturesToSave([...withoutPicture([second], second), second], stored)).toEqual([removed, second]);
});
