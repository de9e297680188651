import { sum } from '../../../records/decimal';
import { type PayableDocument, type PaymentDetail, type PayType, payType } from '../../../records/payment';
import { texts } from '../../../services/ui/texts';
import type { Begun } from './begunPayments';
import type { Charged } from './channels/posTerminal';

const t = texts('pages', 'payRules');

/** What the screen was opened for: to pay a document, to change a voucher, or to record money that is free. */
export type Purpose = 'document' | 'voucher' | 'free';

interface Circumstances {
  /** What the supplier accepts. */
  accepted: number[];
  /** A mini program can't lead to a payment provider, nor does the edition "q9x". */
  isOnlinePossible: boolean;
  purpose: Purpose;
  mayUseBalance: boolean;
  isDelivery: boolean;
}

export function offeredTypes(given: Circumstances): PayType[] {
  const { accepted, isOnlinePossible, purpose, mayUseBalance, isDelivery } = given;
  const offered: [PayType, boolean][] = [
    [payType.online, accepted.includes(payType.online) && isOnlinePossible],
    [payType.offline, accepted.includes(payType.offline)],
    [payType.balance, purpose === 'document' && mayUseBalance],
    [payType.transfer, isDelivery],
  ];
  return offered.filter(([, isOffered]) => isOffered).map(([type]) => type);
}

export const typeName = (type: PayType): string =>
  ({
    [payType.online]: t('在线支付'),
    [payType.offline]: t('线下支付'),
    [payType.balance]: t('余额支付'),
    [payType.transfer]: t('预付转移'),
  })[type];

/** It is paid with money that is there already. */
export const usesPrepaid = (type?: PayType): boolean => type === payType.balance || type === payType.transfer;

/** What is due of a document: of a presale order one of its two parts. */
export function amountDue({ unPaidMoney, isDepositPeriod, depositPayment, balancePayment }: PayableDocument): string {
  const isPresale = isDepositPeriod !== undefined;
  const due = isPresale ? (isDepositPeriod ? depositPayment : balancePayment) : unPaidMoney;
  return String(due ?? '');
}

/** A deposit may stay due while its payment waits for the supplier's word: what has been paid counts, too. */
export function isSameMoney(one: PayableDocument, other: PayableDocument): boolean {
  const amounts = (document: PayableDocument) => {
    const { paidMoney, unConfirmMoney } = document;
    return [amountDue(document), sum([paidMoney, unConfirmMoney])].join();
  };
  return amounts(one) === amounts(other);
}

/** The earlier payment that counts: it is shown in place of a new one, or the user is asked whether to pay again. */
export function earlierPayment(
  { document, voucher }: { document?: object; voucher?: Pick<PaymentDetail, 'cPayNo'> },
  charged: Charged,
  begun: Begun,
): { toShow?: string; toAskAbout?: string } {
  // What has been paid online of a document shows in what is due of it, and another part may follow.
  const paidNo = charged.paidNo ?? (document ? undefined : (begun.paidNo ?? charged.aheadNo));
  // Who changes a payment may go on with it, though another one has come for the same document.
  if (paidNo && (!voucher || [paidNo, begun.voucherNo].includes(voucher.cPayNo))) return { toShow: paidNo };
  return { toAskAbout: paidNo ?? charged.openNo ?? begun.open.at(-1) };
}

export function titleOf(purpose: Purpose, isForCustomer: boolean): string {
  if (purpose === 'document') return t('支付');
  if (purpose === 'voucher') return t('编辑支付单');
  return isForCustomer ? t('新增支付单') : t('新增收款单');
}
