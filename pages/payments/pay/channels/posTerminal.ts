import { shell } from '../../../../app/host';
import { rest } from '../../../../app/rest';
import { router } from '../../../../app/router';
import { session } from '../../../../app/session';
import { parseJson } from '../../../../app/utils';
import { toFen } from '../../../../records/money';
import type { ShellFailure, TerminalRecord } from '../../../../records/nativeShell';
import { texts, toast } from '../../../../services/ui';
import { fateOf } from '../watchPayment';
import { finish, type OnlinePayment } from './onlinePayment';

const t = texts('pages', 'posTerminal');

/** A card has been charged, and the server doesn't know it yet. */
interface Charge {
  subject?: string;
  cPayNo: string;
  /** Say for what it was, and who was logged in, where an earlier version has kept it. */
  cOrderNo?: string;
  userId?: unknown;
  transData: TerminalRecord;
}

const KEY = 'posCharges';

/** They stay in the terminal's own storage, which nobody else reads. */
const charges = (): Charge[] =>
  (parseJson(shell()?.storage.getItem(KEY)) as { list: Charge[] } | undefined)?.list ?? [];

const keep = (list: Charge[]): void => shell()!.storage.setItem(KEY, JSON.stringify({ list }));

const forget = (charge: Charge): void => keep(charges().filter(({ cPayNo }) => cPayNo !== charge.cPayNo));

/** Tells the server of a charge. Until that is done, the charge stays on this terminal. */
async function report(charge: Charge, isQuiet = false): Promise<boolean> {
  const reply = await rest.postData({
    url: router.HTTP_PAYMENT_NEWPAYMENTNOTIFY,
    params: { transData: charge.transData },
    showPreloader: true,
    error: ({ message }) => isQuiet || toast(t('支付失败:{0}', message ?? ''), 'error'),
  });
  if (reply?.code !== 200) return false;
  forget(charge);
  return true;
}

/** The server may know of the charge though its answer got lost, and refuse to hear of it twice. */
async function reportAgain(charge: Charge, isQuiet: boolean): Promise<boolean> {
  const fate = await fateOf(charge.cPayNo);
  if (fate === 'paid') forget(charge);
  return fate === 'paid' || (!!fate && report(charge, isQuiet));
}

/** The vouchers of cards charged earlier that matter to what is paid now. */
export interface Charged {
  /** It has paid for this. */
  paidNo?: string;
  /** It is for this, but the server hasn't taken the charge so far. */
  openNo?: string;
  /** The user has paid it ahead, and an earlier version doesn't say for which customer. */
  aheadNo?: string;
}

/** Tells the server what it should know already, whoever is logged in by now. */
export async function reportCharges(subjects: string[]): Promise<Charged> {
  const outcome: Charged = {};
  for (const charge of charges()) {
    const { subject = charge.cOrderNo, userId, cPayNo } = charge;
    const isOther = !subjects.some((one) => one === subject || one === cPayNo);
    const isReported = await reportAgain(charge, isOther);
    if (!isOther) outcome[isReported ? 'paidNo' : 'openNo'] = cPayNo;
    else if (isReported && !subject && userId === session.userId) outcome.aheadNo = cPayNo;
  }
  return outcome;
}

async function takeCard({ voucher, cancelled }: OnlinePayment): Promise<TerminalRecord | undefined> {
  const order = { extOrderNo: voucher.cPayNo, amt: toFen(voucher.iAmount!) };
  try {
    const { transData } = await new Promise<{ transData?: TerminalRecord }>((ok, fail) =>
      shell()!.JavaToJs!.HardwareInterfacePay('UMS', 'ALL', order, ok, fail),
    );
    if (transData?.resCode === '00') return transData;
    if (transData) cancelled();
    toast(transData ? t('支付失败：{0}', transData.resDesc ?? '') : t('支付失败'), 'error');
  } catch (failure) {
    toast(t('接口调用失败：{0}', (failure as ShellFailure).message), 'error');
  }
  return undefined;
}

export async function payAtTerminal(payment: OnlinePayment): Promise<void> {
  if (!shell()?.JavaToJs) return;
  payment.begun();
  const transData = await takeCard(payment);
  if (!transData) return;
  const { subject, voucher } = payment;
  const charge = { subject, cPayNo: voucher.cPayNo, transData: { ...transData, channelType: 'ChinaUmsPos' } };
  keep([...charges(), charge]);
  if (await report(charge)) await finish(payment);
}
