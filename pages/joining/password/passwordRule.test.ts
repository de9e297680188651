import { expect, test } from 'vitest';
import { passwordRule, plainPassword } from './passwordRule';

test.each([
  [undefined, 'abcde', false],
  [undefined, 'abcdef', true],
  ['LOW', '123456789012345678901', false],
  ['MEDIUM', '12345678', false],
  ['MEDIUM', 'abcdefgh', false],
  ['MEDIUM', '!@#$%^&*', false],
  ['MEDIUM', 'abcd1234', true],
  ['MEDIUM', 'abcdefg_', true],
  ['MEDIUM', '-bcd1234', false],
  ['MEDIUM', 'ab12', false],
  ['HIGH', 'abcd1234', false],
  ['HIGH', 'abcd123!', true],
  ['HIGH', 'abcd123"', true],
  ['HIGH', 'abcdefghij1234567890!', false],
])('with the level %s, %s is allowed: %s', (level, password, isAllowed) => {
  expect(passwordRule(level).allows(password)).toBe(isAllowed);
});

test.each([
  ['密码abc１2', 'abc2'],
  ['a b|c', 'abc'],
  ['a\tb', 'a\tb'],
  ['a，b。c…d￥', 'abcd'],
  ['a~!@#$%^&*()_+', 'a~!@#$%^&*()_+'],
])('%s is taken as %s', (typed, taken) => {
  expect(plainPassword(typed)).toBe(taken);
});
