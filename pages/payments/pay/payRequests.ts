/*
 * Carries the pay screen's reads and writes to the server and turns the replies into the forms
 * that the screen works with. The reads keep a failed request apart from an empty answer where
 * that matters. Both writes go through `send`, which shows a refusal and answers only for code
 * 200, so their callers can go by whether anything came back.
 */
import { fetchRows } from '../../../app/query';
import { rest } from '../../../app/rest';
import { router } from '../../../app/router';
import type { Numeric } from '../../../records/decimal';
import {
  type PayableDocument,
  type PaymentDetail,
  type PaymentVoucher,
  type PayType,
  payType,
} from '../../../records/payment';
import type { RequestBody, Unmasked } from '../../../records/shown';
import { financeOrgsUrl } from '../../../services/business/sellers';
import type { StoredDocument } from '../../../services/documents/StoredDocument';
import type { WrittenPayment } from '../../../services/documents/storedKinds';
import { toEntries } from '../../../services/pickers/smartSelect/entries';
import { showError } from '../../../services/ui';
import type { PrepaidChoice } from '../prepayments/choosePrepayments';
import type { Named, SettlementWay } from './payVoucher';

export async function fetchPayTypes(params: { orgId?: string; bizId?: string }): Promise<number[] | undefined> {
  const url = router.HTTP_PAYMENT_GETPAYTYPES;
  const reply = await rest.getJSON<{ value: Numeric }[] | null>({ url, params, isAwaited: true });
  // Undefined means that no reply came, an empty list that the server names no types. The values
  // become numbers because `offeredTypes` looks them up with `includes`, which wouldn't find 1 in
  // a list with "1".
  return reply && (reply.data ?? []).map(({ value }) => Number(value));
}

/** Answers null for a document that the server doesn't name. */
export async function fetchPayable(
  cVoucherNos: string,
  refused?: () => void,
): Promise<PayableDocument | null | undefined> {
  const url = router.HTTP_PAYMENT_GETVOUCHERBYVOUCHERNO;
  const reply = await rest.getJSON<PayableDocument | null>({ url, params: { cVoucherNos }, isAwaited: true, refused });
  // Without a reply this stays undefined, so null says for certain that the server has answered.
  return reply && (reply.data || null);
}

/** A voucher to change, with its true amounts. */
export const fetchVoucher = async (
  cPayNo: string,
  { read }: StoredDocument<PaymentDetail, WrittenPayment>,
): Promise<PaymentDetail | undefined> =>
  (await read<PaymentDetail>(router.HTTP_PAYMENT_GETPAYMENTDETAIL, { cPayNo })) ?? undefined;

export async function fetchSettlementWays(): Promise<SettlementWay[]> {
  const url = router.HTTP_BASE_GETSETTLEMENTWAYLIST;
  const reply = await rest.getJSON({ url, isAwaited: true });
  // Only a true flag asks for cards; a way without the flag can be used without them, as
  // `problemOf` reads `needsCards`.
  return toEntries(reply?.data, url, { fieldName: 'name' }, () => undefined).map(({ value, name, item }) => ({
    id: value,
    name,
    needsCards: item.bAccountNotBlank === true,
  }));
}

/** The organisations that keep the books of a sales organisation. */
export const fetchFinanceOrgs = (salesOrgId: Numeric): Promise<Named[] | undefined> =>
  fetchRows<Named>({ url: financeOrgsUrl(salesOrgId) });

type VoucherNumber = Pick<PaymentVoucher, 'id' | 'cPayNo'>;

/** Answers once the server has taken it. */
async function send<T>(url: string, params: RequestBody, refused: () => void) {
  const { outcome, reply, refusal } = await rest.write<T>({ url, params, showPreloader: true });
  // The caller hears of a refusal before its text is shown. Other failures don't call `refused`.
  if (outcome === 'refused') refused();
  if (refusal) showError(refusal);
  return reply?.code === 200 ? reply : undefined;
}

/** Answers once the server has taken the voucher, mostly with the voucher's number. */
export async function saveVoucher(
  pv: Unmasked,
  refused: () => void,
): Promise<{ number?: VoucherNumber | null } | undefined> {
  const reply = await send<VoucherNumber | null>(router.HTTP_PAYMENT_SAVE, { pv }, refused);
  // The number is wrapped because the server may save a voucher and send null: `{ number: null }`
  // is a success, undefined is not.
  return reply && { number: reply.data };
}

/** Pays a document with earlier payments. Answers whether the server has taken them. */
export async function usePrepayments(
  type: PayType,
  orderNo: string,
  { paymentVerifies }: PrepaidChoice,
  iAgentId: Numeric | undefined,
  refused: () => void,
): Promise<boolean> {
  const parts = JSON.stringify(paymentVerifies);
  // The two addresses take the same data under different names. Whatever isn't a transfer goes to
  // the order's balance, so call this only for types that `usesPrepaid` accepts.
  const [url, params] =
    type === payType.transfer
      ? [router.HTTP_BASE_SAVEPVFORDERTODELIVERY, { pvfJson: parts, cDeliveryNo: orderNo, iAgentId }]
      : [router.HTTP_PAYMENT_SAVEORDERBALANCE, { paymentVerifies: parts, ordernos: orderNo, iAgentId }];
  return !!(await send(url, params, refused));
}
