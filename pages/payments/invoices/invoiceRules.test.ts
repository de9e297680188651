/*
 * Exercises the rules for invoice profiles as plain function calls, with no form or server. Two
 * fixtures carry most cases: a plain profile and a VAT one spread from it. Both pass the checks
 * for their type, so a case that overrides a field shows what that change alone causes. Later
 * tests follow a profile onward: into a draft, to the shape that is saved, into an order and into
 * a list row.
 */
import { expect, test } from 'vitest';
import type { AgentInvoice } from '../../../records/agentInvoice';
import { type Draft, draftOf, extentOf, offeredKinds, problemOf, toSave, withType } from './invoiceRules';
import { orderInvoice, saysTheSame, shownInvoice } from './invoiceTexts';

const plain: Draft = { invoiceType: 'PLAIN', title: '百味源', content: '商品明细', invoiceTitleType: 0 };
const bank = { id: 703, name: '江海城市商业银行', bankNo: '313' };
const vat: Draft = {
  ...plain,
  invoiceType: 'VAT',
  taxNum: '913300000000002001',
  bankEntity: bank,
  bankName: '柯桥支行',
  bankAccount: '330501616',
  detailAddress: '镜水路1199号',
  telephone: '8412001',
};

// Only the first failing check is reported, so the expected texts also pin the order of the
// checks: with branch and account both empty, the branch is named. A plain profile with account
// '1' is asked for its bank, not for more digits, because the length check is for VAT only.
test.each<[string, Draft, string | undefined]>([
  ['no invoice needs nothing', { invoiceType: 'NONE' }, undefined],
  ['a title', { ...plain, title: ' ' }, '发票抬头不能为空'],
  ['the kind of the title', { ...plain, invoiceTitleType: undefined }, '请选择发票抬头类型'],
  ['a bank for its account', { ...plain, bankAccount: '1' }, '请选择银行信息'],
  ['nothing else', plain, undefined],
  ['a tax number for VAT', { ...vat, taxNum: '' }, '纳税人识别码不能为空'],
  ['the branch before the account', { ...vat, bankName: '', bankAccount: '' }, '支行名称不能为空'],
  ['8 digits are too few', { ...vat, bankAccount: '12345678' }, '银行账户是9-25位'],
  ['26 are too many', { ...vat, bankAccount: '1'.repeat(26) }, '银行账户是9-25位'],
  ['25 are not', { ...vat, bankAccount: '1'.repeat(25) }, undefined],
  ['the bank of a VAT invoice', { ...vat, bankEntity: null }, '增值税发票必须选择开户行'],
  ['5 digits are no telephone', { ...vat, telephone: '84120' }, '请输入正确的营业电话'],
  ['all of it', vat, undefined],
])('a profile is checked: %s', (_, draft, problem) => expect(problemOf(draft)).toBe(problem));

test('the type decides what shows and whom an invoice may name', () => {
  expect([extentOf('VAT', 'usual'), extentOf('NONE', 'all'), extentOf('ECPLAIN', 'none')]).toEqual([
    'all',
    'none',
    'usual',
  ]);
  // An unknown type has no extent of its own, so the second argument comes back. The known types
  // above ignore it.
  expect(extentOf('OTHER', 'all')).toBe('all');
  const person = { ...plain, invoiceTitleType: 1 };
  expect(withType(person, 'ECPLAIN').invoiceTitleType).toBe(1);
  expect(withType(person, 'VAT').invoiceTitleType).toBeUndefined();
  expect(offeredKinds('VAT').map(({ value }) => value)).toEqual([0, 2]);
});

test('a region that was not touched is sent as it came, the name of the former type is not', () => {
  const region = { country: '中国', province: '浙江省', city: '绍兴市', area: '柯桥区' };
  const sent = toSave({ ...vat, ...region, id: 5, invoiceTypeName: '增值税普通发票' });
  expect(sent).toMatchObject({
    ...region,
    id: 5,
    region: '浙江省 绍兴市 柯桥区',
    bankId: 703,
    invoiceBankName: bank.name,
    isDefault: false,
  });
  expect(sent).not.toHaveProperty('bankEntity');
  expect(sent).not.toHaveProperty('invoiceTypeName');
});

test('a bank that only its id names is kept', () => {
  const { bankEntity, ...profile } = vat;
  // The id arrives as a string; draftOf turns it into a bankEntity with the number 703 and an
  // empty name, which satisfies the VAT check for a bank.
  const draft = draftOf({ ...profile, bankId: '703' });
  expect(problemOf(draft)).toBeUndefined();
  expect(toSave(draft)).toMatchObject({ bankId: 703, invoiceBankName: '' });
});

test('a profile that says to write no invoice can become another kind', () => {
  // The empty content is replaced by the default here, so only the title and its kind must be
  // added below.
  const draft = draftOf({ id: 5, invoiceType: 'NONE', title: '', content: '' });
  expect(problemOf({ ...withType(draft, 'PLAIN'), title: '百味源', invoiceTitleType: 0 })).toBeUndefined();
});

test('an order knows a profile under names of its own', () => {
  const invoice = orderInvoice({ ...vat, id: 5 });
  expect(invoice).not.toHaveProperty('id');
  expect(invoice).toMatchObject({
    invoiceId: 5,
    cInvoiceType: 'VAT',
    cInvoiceTitle: '百味源',
    cBankName: bank.name,
    cSubBankName: '柯桥支行',
    iBankId: 703,
  });
  // Without a bank, Number(undefined) is NaN, which falls back to null.
  expect(orderInvoice({ ...plain, id: 6 })).toMatchObject({ cBankName: '', iBankId: null });
});

test.each<[boolean, Partial<AgentInvoice>]>([
  [true, { isDefault: true, telephone: '' }],
  [true, { bankId: '703', bankEntity: null }],
  [false, { taxNum: '913300000000002002' }],
  [false, { bankEntity: { ...bank, id: 704 } }],
  [false, { invoiceType: 'PLAIN' }],
])('an invoice says the same: %s, after %o', (isSame, change) => {
  // Undefined and '' both join as nothing, so the first case counts as the same; isDefault isn't
  // compared at all.
  const before = { ...vat, id: 5, telephone: undefined };
  expect(saysTheSame(before, { ...before, ...change })).toBe(isSame);
});

test('a row says no more than there is', () => {
  expect(shownInvoice({ ...vat, id: 1, invoiceTypeName: '专用发票' })).toEqual({
    name: '百味源',
    type: '专用发票',
    notes: ['商品明细', '开户行：江海城市商业银行'],
  });
  expect(shownInvoice({ id: 2, invoiceType: 'NONE', invoiceTypeName: '不开发票', content: '商品明细' })).toEqual({
    name: '不开发票',
    type: '',
    notes: [],
  });
});
