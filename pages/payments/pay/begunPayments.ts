import { onDevice, readStored } from '../../../app/store';
import type { PaymentVoucher } from '../../../records/payment';
import type { WrittenVoucher } from './payVoucher';
import { fateOf } from './watchPayment';

/** An online payment that was handed to a provider. The server may learn late that it has been made. */
export interface BegunPayment extends Pick<PaymentVoucher, 'id' | 'cPayNo'> {
  /** The document that is paid, the voucher that is changed, or who pays ahead. */
  subject: string;
  /** How much goes to whom, and through which channel. */
  terms: string;
  since: number;
  /** Under which the provider keeps it besides. */
  otherNumbers?: string[];
  /** The provider seems to have the money. */
  isTaken?: boolean;
  /** The user has been told that he has paid. */
  isTold?: boolean;
}

/** Some channels leave the client altogether, and it starts anew when the user comes back. The login's end deletes it. */
const KEY = 'begunPayments';

/** After a day, in milliseconds, the server has heard of it, or never will: a provider doesn't wait for ever either. */
const LATEST = 86_400_000;

const all = (): BegunPayment[] =>
  (readStored<BegunPayment[]>(KEY) ?? []).filter(({ since }) => Date.now() - since < LATEST);

const keep = (payments: BegunPayment[]): void => onDevice.set(KEY, JSON.stringify(payments));

export const numbersOf = ({ cPayNo, otherNumbers = [] }: BegunPayment): string[] => [cPayNo, ...otherNumbers];

/** The user knows that it is paid, or nobody can pay it any more. */
export const forget = (payNo: string): void => keep(all().filter((payment) => !numbersOf(payment).includes(payNo)));

export function remember(payment: BegunPayment): void {
  forget(payment.cPayNo);
  keep([...all(), payment]);
}

export const note = (payNo: string, news: Partial<BegunPayment>): void =>
  keep(all().map((payment) => (numbersOf(payment).includes(payNo) ? { ...payment, ...news } : payment)));

export const termsOf = ({ iAmount, corpCyberBankId, agent, bizId, salesOrgId, settlementOrgId }: WrittenVoucher) =>
  [Number(iAmount), corpCyberBankId, agent, bizId, salesOrgId, settlementOrgId].join();

/** The same payment, if it has been begun before: it goes on with its voucher, for which nobody can pay twice. */
export const findBegun = ({ subject, terms }: Pick<BegunPayment, 'subject' | 'terms'>): BegunPayment | undefined =>
  all().find((payment) => payment.subject === subject && payment.terms === terms);

interface Outcome {
  /** It is paid, and the user doesn't know. */
  paidNo?: string;
  /** The provider seems to have the money, and the server doesn't know. */
  taken?: BegunPayment;
}

/** Asks the server what became of the payments that were begun for this, and forgets those that have ended. */
export async function followUp(subject: string): Promise<Outcome | undefined> {
  const begun = all().filter((payment) => payment.subject === subject);
  const fates = await Promise.all(begun.map((payment) => Promise.all(numbersOf(payment).map(fateOf))));
  if (fates.flat().includes(undefined)) return undefined;
  const outcome: Outcome = {};
  for (const [index, payment] of begun.entries()) {
    const paidNo = numbersOf(payment)[fates[index]!.indexOf('paid')];
    const isOpen = !paidNo && fates[index]!.includes('open');
    if (!isOpen) forget(payment.cPayNo);
    if (isOpen && (payment.isTaken || payment.isTold)) outcome.taken = payment;
    if (paidNo && !payment.isTold) outcome.paidNo = paidNo;
  }
  return outcome;
}
