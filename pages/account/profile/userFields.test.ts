/*
 * Runs problemOf on good, bad and empty values, with the message it must give or undefined where
 * the value may be saved. For qq, five digits pass, while eleven digits or a leading zero don't.
 */
import { expect, test } from 'vitest';
import { type FieldName, problemOf } from './userFields';

test.each<[FieldName, string, string | undefined]>([
  ['fullName', '', '请输入姓名'],
  ['fullName', '周雨桐', undefined],
  ['department', '', undefined],
  ['mobile', '12800000000', '请输入正确的手机号码'],
  ['mobile', '13800000001', undefined],
  ['email', '', '请输入联系邮箱'],
  ['email', 'zhou@', '请输入正确格式的邮箱'],
  ['qq', '', undefined],
  ['qq', '01234', '请输入正确的QQ号'],
  ['qq', '12345678901', '请输入正确的QQ号'],
  ['qq', '12345', undefined],
])('%s "%s": %s', (name, text, problem) => {
  expect(problemOf(name, text)).toBe(problem);
});
