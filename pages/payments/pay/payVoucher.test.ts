/*
 * Tests what the pay form may send and what it becomes. The first table starts from an offline
 * form of a customer that has no problem, and its rows change the form, the situation or both
 * until one check fails or just passes. The second part looks at the saved voucher, where the
 * payee and the fields for cards or channel depend on the situation and the type.
 */
import { describe, expect, test } from 'vitest';
import type { PayableDocument, PaymentDetail } from '../../../records/payment';
import { type PayForm, problemOf, type Situation, voucherOf } from './payVoucher';

const cash = { id: 1, name: '现金结算', needsCards: false };
const transfer = { id: 2, name: '对公转账', needsCards: true };
const card = { id: 7, name: '钱塘银行' };
/**
 * The id is a string that counts as true, so the check for a real card has to compare it with
 * `NO_CARD`.
 */
const none = { id: '0', name: '无卡' };

const form = (rest: Partial<PayForm> = {}): PayForm => ({
  type: 2,
  amount: '100',
  payer: {},
  voucherType: 'NORMAL',
  payDate: '',
  receiptDate: '',
  settlementWay: cash,
  typedDefines: {},
  remark: '',
  proofs: [],
  ...rest,
});

const dealer: Situation = {
  purpose: 'free',
  side: 'customer',
  customerId: 2001,
  bizId: 11,
  showsUnits: false,
  showsOrgs: false,
  needsProof: false,
};
/**
 * `customerId` must be named here as undefined to override the dealer's 2001; only then does the
 * payer on the form count.
 */
const manager: Partial<Situation> = { side: 'company', customerId: undefined };
const orgs = { salesOrg: { id: 110, name: '' }, financeOrg: { id: 910, name: '' } };
const used = { iUsedMoney: 50 } as PaymentDetail;
const payer = { id: 2001 };

// `problemOf` gives the first failing check, so a row has to pass those before its own. An amount
// of 40 is below the 50 used, and 50 itself passes. "0.00" is a filled-in text, but its number is
// 0. Dates are compared as text, which works because year, month and day have fixed widths; the
// same day passes.
test.each<[string, Partial<PayForm>, Partial<Situation>, string | undefined]>([
  ['a transfer', {}, {}, undefined],
  ['no amount', { amount: '' }, {}, '付款金额必须大于0'],
  ['0.00', { amount: '0.00' }, {}, '付款金额必须大于0'],
  ['less than has been used', { amount: '40' }, { voucher: used }, '支付单修改金额不能小于已核销金额'],
  ['as much as has been used', { amount: '50' }, { voucher: used }, undefined],
  ['no settlement way', { settlementWay: undefined }, {}, '请选择结算方式'],
  ['a dash in the remark', { remark: 'A-1' }, {}, '备注包含非法字符,请重新输入!'],
  ['an ampersand in the remark', { remark: 'A&B' }, {}, undefined],
  ['no proof', {}, { needsProof: true }, '请上传相关凭证'],
  ['only a removed proof', { proofs: [{ id: 1, actionStatus: 'D' }] }, { needsProof: true }, '请上传相关凭证'],
  ['no proof online', { type: 1 }, { needsProof: true }, undefined],
  ['no card where one is needed', { settlementWay: transfer, payerCard: card, payeeCard: none }, {}, '未选择银行卡'],
  ['both cards', { settlementWay: transfer, payerCard: card, payeeCard: card }, {}, undefined],
  ['no business unit', {}, { showsUnits: true }, '请补充商家信息！'],
  ['no organisations', {}, { showsOrgs: true }, '请补充组织信息！'],
  ['organisations', orgs, { showsOrgs: true }, undefined],
  [
    'money that came before it was paid',
    { payer, payDate: '2026-06-30', receiptDate: '2026-06-29' },
    manager,
    '到账时间不能早于支付时间！',
  ],
  ['money that came on the same day', { payer, payDate: '2026-06-30', receiptDate: '2026-06-30' }, manager, undefined],
  ['an online receipt without a customer', { type: 1 }, manager, '请选择客户!'],
  ['no prepayment', { type: 3 }, {}, '没有选择支付单信息,请重新选择或切换其它支付方式!'],
  ['prepayments', { type: 3, prepaid: { paymentVerifies: [], total: 5 } }, {}, undefined],
])('%s', (_, entered, situation, problem) => {
  expect(problemOf(form(entered), { ...dealer, ...situation })).toBe(problem);
});

describe('the voucher', () => {
  test('of a document goes to whom the document says', () => {
    const document = { bizId: 12, salesOrgId: 120, settlementOrgId: 920 } as PayableDocument;
    const situation = { ...dealer, purpose: 'document' as const, orderNo: 'XSDD-1', document, showsUnits: true };
    // The document's unit 12 wins over 11 from the form. The agent is the situation's customer,
    // and a form without a payer's card sends null.
    expect(voucherOf(form({ unit: { id: 11, name: '' } }), situation)).toMatchObject({
      iPayType: '2',
      agent: 2001,
      bizId: 12,
      salesOrgId: 120,
      settlementOrgId: 920,
      cOrderNo: 'XSDD-1',
      iAgentFinanId: null,
    });
  });

  test('of an online payment names the channel, and no cards', () => {
    // The two ids differ on purpose: 9101 is the channel's own, 1 that of the bank inside it.
    const channel = { id: 9101, cyberBank: { id: 1, code: '', name: '' }, settlementId: 4 };
    const voucher = voucherOf(form({ type: 1, channel, payerCard: card }), dealer);
    expect(voucher).toMatchObject({ corpCyberBankId: 9101, iCyberbankId: 1, iSettlementId: 4 });
    // The form still holds a card, as after a change of type, but only offline vouchers carry card
    // fields.
    expect(voucher).not.toHaveProperty('iAgentFinanId');
  });
});
