/*
 * Checks which problem of an invoice is reported first: each row changes a valid invoice in a few
 * fields and gives the expected text, or undefined where nothing is wrong.
 */
import { expect, test } from 'vitest';
import type { Order } from '../../records/order';
import { type DeliveryInvoice, newInvoice, problemOf } from './deliveryInvoice';

const order = { cTaxNum: '913306210000000000', cInvoiceTitle: '百味源', cInvoiceTelephone: '13800000001' } as Order;
const invoice = newInvoice(order, { agentEmail: 'a@b.cn', fPayMoney: '12.50' });

// '12345678' has eight characters and a business needs nine, so it fails before the empty title is
// looked at; for a person it passes.
test.each<[Partial<DeliveryInvoice>, string | undefined]>([
  [{}, undefined],
  [{ buyerTaxNo: '' }, '请输入纳税人识别码'],
  [{ buyerTaxNo: '12345678', invoiceTitle: '' }, '请输入正确的纳税人识别码'],
  [{ buyerTaxNo: '12345678', type: 'perosn' }, undefined],
  [{ invoiceTitle: ' ' }, '请输入发票抬头'],
  [{ email: '' }, '请输入电子邮箱'],
  [{ email: 'a.b.cn' }, '请输入正确格式的邮箱'],
  [{ mobile: '' }, '请输入手机号码'],
  [{ mobile: '12800000001' }, '请输入正确的手机号码'],
])('%o: %s', (part, text) => {
  expect(problemOf({ ...invoice, ...part })?.text).toBe(text);
});
