import { readStored, store } from '../../../app/store';
import type { Numeric } from '../../../records/decimal';
import type { PaymentVoucher } from '../../../records/payment';
import type { WrittenVoucher } from './payVoucher';
import { fateOf } from './watchPayment';

/** An online payment that was handed to a provider. The server may learn late that it has been made. */
export interface BegunPayment extends Pick<PaymentVoucher, 'id' | 'cPayNo'> {
  /** Under which the provider keeps it besides. */
  otherNumbers?: string[];
  /** The document that is paid, the voucher that is changed, or who pays ahead. */
  subject: string;
  /** How much goes to whom, and through which channel. */
  terms: string;
  /** The provider has told the client that he has the money. */
  isTaken?: boolean;
}

/** Some channels leave the client altogether, and it starts anew when the user comes back. The login's end deletes it. */
const KEY = 'begunPayments';

/** They travel as a cookie, too. */
const MOST = 5;

const all = (): BegunPayment[] => readStored<BegunPayment[]>(KEY) ?? [];

export const numbersOf = ({ cPayNo, otherNumbers = [] }: BegunPayment): string[] => [cPayNo, ...otherNumbers];

const keep = (payments: BegunPayment[]): void => store.set(KEY, JSON.stringify(payments.slice(-MOST)));

export const forget = (payNo: string): void => keep(all().filter((payment) => !numbersOf(payment).includes(payNo)));

export function remember(payment: BegunPayment): void {
  forget(payment.cPayNo);
  keep([...all(), payment]);
}

function change(payNo: string, changed: (payment: BegunPayment) => Partial<BegunPayment>): void {
  const isMeant = (payment: BegunPayment) => numbersOf(payment).includes(payNo);
  keep(all().map((payment) => (isMeant(payment) ? { ...payment, ...changed(payment) } : payment)));
}

export const rememberAlsoAs = (cPayNo: string, otherNo: string): void =>
  change(cPayNo, ({ otherNumbers = [] }) => ({ otherNumbers: [...otherNumbers, otherNo] }));

/** The user has been told that he has paid. The server may not know it yet. */
export const markTaken = (payNo: string): void => change(payNo, () => ({ isTaken: true }));

export const termsOf = ({ iAmount, corpCyberBankId, agent, bizId, salesOrgId, settlementOrgId }: WrittenVoucher) =>
  [Number(iAmount), corpCyberBankId, agent, bizId, salesOrgId, settlementOrgId].join();

/** The same payment, if it has been begun before: it goes on with its voucher, for which nobody can pay twice. */
export const findBegun = ({ subject, terms }: Pick<BegunPayment, 'subject' | 'terms'>): BegunPayment | undefined =>
  all().find((payment) => payment.subject === subject && payment.terms === terms);

/**
 * Asks the server what became of the payments that were begun for this, and forgets those that have ended. Answers with
 * the number of one that is paid without the user having been told, or false. Nothing while the server doesn't tell.
 */
export async function findPaid(subject: Numeric | undefined, isAwaited: boolean): Promise<string | false | undefined> {
  const begun = all().filter((payment) => payment.subject === String(subject));
  const settle = async (payment: BegunPayment) => {
    const numbers = numbersOf(payment);
    const fates = await Promise.all(numbers.map((cPayNo) => fateOf(cPayNo, isAwaited)));
    const paidNo = numbers.find((_, index) => fates[index] === 'paid');
    if (paidNo || fates.every((fate) => fate === 'ended')) forget(payment.cPayNo);
    if (paidNo) return !payment.isTaken && paidNo;
    return fates.includes(undefined) ? undefined : false;
  };
  const found = await Promise.all(begun.map(settle));
  return found.find(Boolean) ?? (found.includes(undefined) ? undefined : false);
}
