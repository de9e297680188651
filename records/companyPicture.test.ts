import { expect, test } from 'vitest';
import { newPicture, withoutPicture } from './companyPicture';

test('of two new pictures with the same name only the tapped one goes; a saved one is marked', () => {
  const picture = { cUrl: '/files/b.jpg', cOriginalName: 'image.jpg' };
  const saved = { id: 7, url: '/files/a.jpg' };
  // An upload may answer with either spelling.
  const [first, second] = [newPicture(picture), newPicture({ url: '/files/b.jpg', originalName: 'image.jpg' })];
  expect(first).toEqual(second);
  const pictures = [saved, first, second];
  expect(withoutPicture(pictures, second)).toEqual([saved, first]);
  expect(withoutPicture(withoutPicture(pictures, second), saved)[0]).toMatchObject({ id: 7, actionStatus: 'D' });
});
