import { readUnmasked } from '../../../app/readUnmasked';
import { rest, unlessRefused } from '../../../app/rest';
import { router } from '../../../app/router';
import { type PaymentDetail, paymentStatus } from '../../../records/payment';
import { showError } from '../../../services/ui';

type Fate = 'paid' | 'open' | 'ended';

const read = (cPayNo: string, more: Partial<Parameters<typeof rest.getJSON<PaymentDetail | null>>[0]>) =>
  rest.getJSON<PaymentDetail | null>({ url: router.HTTP_PAYMENT_GETPAYMENTDETAIL, params: { cPayNo }, ...more });

/**
 * What has become of a payment: it has "ended" where it was deleted or closed, and counts as open where the server
 * refuses to tell. Nothing when there is no answer.
 */
export const fateOf = (cPayNo: string): Promise<Fate | undefined> =>
  unlessRefused(async (refused) => {
    const reply = await read(cPayNo, { isAwaited: true, error: () => {}, refused });
    if (!reply) return undefined;
    const { confirmed, closed } = paymentStatus;
    const status = reply.data ? reply.data.iPayMentStatusCode : closed;
    return status === confirmed ? 'paid' : status === closed ? 'ended' : 'open';
  }, 'open');

/** A voucher as the server has it by now: null once it was deleted. Nothing when there is no answer. */
export const readVoucher = (cPayNo: string): Promise<PaymentDetail | null | undefined> =>
  readUnmasked(router.HTTP_PAYMENT_GETPAYMENTDETAIL, { cPayNo });

export const hasCome = (voucher: PaymentDetail | null): boolean =>
  voucher?.iPayMentStatusCode === paymentStatus.confirmed;

/** Whether the server knows by now that a voucher is paid. Nothing when it doesn't answer: the money may have come. */
export async function isPaid(cPayNo: string): Promise<boolean | undefined> {
  const voucher = await readVoucher(cPayNo);
  return voucher === undefined ? undefined : hasCome(voucher);
}

interface Waiting {
  /** Between two questions, in milliseconds. */
  period?: number;
  /** It goes on, whatever the server says. */
  isPatient?: boolean;
}

/**
 * Asks every two seconds whether a voucher is paid. Answers true once it is, false when nobody waits for it any more
 * or the server doesn't know it. Without a network it goes on: the user may be in the provider's own app.
 */
export async function watchPayment(
  cPayNo: string,
  isAwaited: () => boolean,
  { period = 2000, isPatient = false }: Waiting = {},
): Promise<boolean> {
  while (isAwaited()) {
    let isRefused = false;
    const reply = await read(cPayNo, {
      error: (refusal) => {
        isRefused = true;
        if (!isPatient) showError(refusal);
      },
    });
    if (!isPatient && (isRefused || (reply && !reply.data))) return false;
    if (reply?.data?.iPayMentStatusCode === paymentStatus.confirmed) return isAwaited();
    await new Promise((resolve) => setTimeout(resolve, period));
  }
  return false;
}
