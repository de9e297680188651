/*
 * Pins both edges of the length limit, 255 and 256 characters, and shows that a plain hyphen is
 * refused.
 */
import { expect, test } from 'vitest';
import { remarkProblem } from './remark';

test.each([
  ['送货前请先致电', undefined],
  ['货'.repeat(255), undefined],
  ['货'.repeat(256), 'tooLong'],
  ['A-1号库', 'badCharacter'],
  ['C:\\', 'badCharacter'],
  ['3^2 #', 'badCharacter'],
])('the remark %s', (remark, problem) => expect(remarkProblem(remark)).toBe(problem));
