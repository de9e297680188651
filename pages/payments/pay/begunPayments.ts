import { session } from '../../../app/session';
import { onDevice, readStored } from '../../../app/store';
import { fateOf } from './watchPayment';

/** An online payment that was handed to a provider. The server may learn late that it has been made. */
interface BegunPayment {
  cPayNo: string;
  /** The document that is paid, the voucher that is changed, or who pays ahead to whom. */
  subject: string;
  /** The voucher that was handed over: some providers keep it under a number of their own. */
  voucherNo?: string;
  /** Who has begun it, whoever he ordered for. What an earlier version has kept without it counts as the user's own. */
  ownerId?: string;
  since: number;
  /** The user has been told that he has paid. */
  isTold?: boolean;
  /** He knows that it may still be paid, and pays once more all the same. */
  isLeft?: boolean;
}

/** Some channels leave the client altogether, and some hosts log the user in anew whenever he comes back. */
const KEY = 'begunPayments';

/** After a day, in milliseconds, the server has heard of it, or never will: a provider doesn't wait for ever either. */
const LATEST = 86_400_000;

const all = (): BegunPayment[] =>
  (readStored<BegunPayment[]>(KEY) ?? []).filter(({ since }) => Date.now() - since < LATEST);

const ownId = () => String(session.context?.userId);

const keep = (payments: BegunPayment[]): void => onDevice.set(KEY, JSON.stringify(payments));

/** The user knows that it is paid, or nobody can pay it any more. */
export const forget = (payNo: string): void => keep(all().filter(({ cPayNo }) => cPayNo !== payNo));

/** A voucher that is changed still pays what it was begun for. */
export function remember(subject: string, cPayNo: string, voucherNo?: string): void {
  const earlier = all().find((payment) => payment.cPayNo === cPayNo);
  forget(cPayNo);
  keep([...all(), { cPayNo, subject: earlier?.subject ?? subject, voucherNo, ownerId: ownId(), since: Date.now() }]);
}

export const note = (payNo: string, news: Partial<BegunPayment>): void =>
  keep(all().map((payment) => (payment.cPayNo === payNo ? { ...payment, ...news } : payment)));

/**
 * The user knows that it is paid. Where the bank has a voucher of its own, the one that was handed over still waits: he is
 * told once he is about to pay that, too.
 */
export function settle(payNo: string): void {
  const { voucherNo = payNo } = all().find(({ cPayNo }) => cPayNo === payNo) ?? {};
  if (voucherNo === payNo) forget(payNo);
  else note(payNo, { isTold: true, subject: voucherNo });
}

/** What became of the online payments that the user has begun for what he pays now. */
export interface Begun {
  /** There was any payment to ask about. */
  hasBegun: boolean;
  /** It is paid, and the user doesn't know, or not that the voucher he is about to pay went into it. */
  paidNo?: string;
  /** The voucher that was handed over for it. */
  voucherNo?: string;
  /** They may still be paid, or be so already. */
  open: string[];
}

/** Asks the server what became of the payments that the user has begun for this, and forgets those that have ended. */
export async function followUp(subjects: string[]): Promise<Begun | undefined> {
  const begun = all().filter(
    ({ subject, cPayNo, voucherNo = cPayNo, ownerId = ownId() }) =>
      [subject, cPayNo, voucherNo].some((one) => subjects.includes(one)) && ownerId === ownId(),
  );
  const fates = await Promise.all(begun.map(({ cPayNo }) => fateOf(cPayNo)));
  if (fates.includes(undefined)) return undefined;
  const outcome: Begun = { hasBegun: begun.length > 0, open: [] };
  for (const [index, { cPayNo, voucherNo = cPayNo, isTold, isLeft }] of begun.entries()) {
    const isPaid = fates[index] === 'paid';
    const isOpen = fates[index] === 'open';
    // He is about to pay the voucher for which the bank has one of its own.
    const isOther = voucherNo !== cPayNo && subjects.includes(voucherNo);
    if (isPaid && !isOther) settle(cPayNo);
    else if (!isOpen) forget(cPayNo);
    if (isOpen && !isLeft) outcome.open.push(cPayNo);
    if (isPaid && (!isTold || (isOther && !outcome.paidNo))) Object.assign(outcome, { paidNo: cPayNo, voucherNo });
  }
  return outcome;
}
