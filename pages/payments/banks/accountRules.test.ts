import { expect, test } from 'vitest';
import { inOrder, problemOf } from './accountRules';

test.each([
  ['柯桥支行', '12345678', '银行账户是9-25位'],
  ['柯桥支行', '1'.repeat(26), '银行账户是9-25位'],
  ['柯桥支行', '1'.repeat(25), undefined],
  ['柯桥支行', '1234567890.5', '请输入银行账户'],
  ['', '', '请输入正确的银行卡号'],
  ['', '123456789', '请选择银行'],
])('an account at "%s" with the number "%s": %s', (bankName, bankAccount, problem) => {
  expect(problemOf({ bankName, bankAccount })).toBe(problem);
});

test('the last default account leads, and banks with logos of their own sites come last', () => {
  const account = (id: number, phoneImage?: string, isDefault = false) => ({
    id,
    bankAccount: String(id),
    bankEntity: id === 2 ? null : { phoneImage },
    isDefault,
  });
  const outside = 'https://bank.example/logo.png';
  const accounts = [account(1, outside), account(2), account(3), account(4, outside, true), account(5, '/b.png')];
  expect(inOrder(accounts).map(({ id }) => id)).toEqual([4, 3, 5, 1, 2]);
});
