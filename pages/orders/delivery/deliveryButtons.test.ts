/*
 * Checks which buttons each kind of reader gets and in which order. A table row gives the
 * delivery, the conditions and the flags, then the expected texts, with an exclamation mark after
 * an emphasised one. The other readers are derived from the manager, who has every right, so that
 * a row shows what a changed side or a missing right does.
 */
import { expect, test } from 'vitest';
import type { Delivery, DeliveryFlags } from '../../../records/delivery';
import { type ButtonConditions, deliveryButtons } from './deliveryButtons';

const everyRight = {
  invoiceDel: true,
  deliveryAuditing: true,
  deliveryOrderEdit: true,
  deliveryBackConfirm: true,
  deliveryOpenInvoice: true,
  saveReceivingNote: true,
  invoicePay: true,
} as const;

const everyFlag: DeliveryFlags = {
  id: 1,
  isShowDeletedBtn: true,
  isShowConfirmBtn: true,
  isShowModifyBtn: true,
  isShowUnConfirmBtn: true,
  isShowOpenInvoiceBtn: true,
  isShowReceiveBtn: true,
  isShowTakeDeliveryBtn: true,
  isShowPayBtn: true,
};

const manager: ButtonConditions = {
  side: 'company',
  rights: everyRight,
  canPrint: true,
  hasNotes: true,
  hasInvoices: true,
};
const onBehalf: ButtonConditions = { ...manager, side: 'onBehalf' };
/**
 * Paying is the dealer's only right. He still gets the button for signing, because his side alone
 * entitles him to it.
 */
const dealer: ButtonConditions = { ...manager, side: 'customer', rights: { invoicePay: true } };
const sent: Pick<Delivery, 'cStatusCode' | 'invoiceMoney'> = { cStatusCode: 'DELIVERING', invoiceMoney: 10 };
/**
 * Without invoiceMoney the amount becomes NaN, which isn't above 0, so the invoice button stays
 * away as well as the signing records.
 */
const waiting = { cStatusCode: 'NOTDELIVER' } as const;
/**
 * Every right but the one to sign for a customer. With signing gone, the emphasis passes to
 * payment.
 */
const { saveReceivingNote: _, ...others } = everyRight;

test.each<[string, typeof sent, ButtonConditions, DeliveryFlags, string]>([
  ['a manager', sent, manager, everyFlag, '打印 删除 审核! 编辑 弃审 开发票 签收记录 查看发票 付款'],
  ['a manager without rights', sent, { ...manager, rights: {} }, everyFlag, '打印 签收记录 查看发票'],
  ['a manager, where the state allows nothing', waiting, { ...manager, canPrint: false }, { id: 1 }, ''],
  ['a manager for a customer', sent, onBehalf, everyFlag, '签收! 签收记录 查看发票 付款'],
  [
    'a manager for a customer who may not sign',
    sent,
    { ...onBehalf, rights: others },
    everyFlag,
    '签收记录 查看发票 付款!',
  ],
  ['a dealer', sent, dealer, everyFlag, '签收! 签收记录 查看发票 付款'],
  ['a dealer without notes', sent, { ...dealer, hasNotes: false }, everyFlag, '确认收货! 查看发票 付款'],
  ['a dealer before it is sent', waiting, dealer, { id: 1 }, ''],
])('%s', (_name, delivery, conditions, flags, texts) => {
  const buttons = deliveryButtons(delivery, flags, conditions);
  // Joined into one string, so that a wrong order fails as surely as a wrong button.
  expect(buttons.map(({ text, strong }) => text + (strong ? '!' : '')).join(' ')).toBe(texts);
});
