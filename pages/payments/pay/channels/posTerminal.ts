import { shell } from '../../../../app/host';
import { rest } from '../../../../app/rest';
import { router } from '../../../../app/router';
import { session } from '../../../../app/session';
import { parseJson } from '../../../../app/utils';
import { toFen } from '../../../../records/money';
import type { ShellFailure, TerminalRecord } from '../../../../records/nativeShell';
import { busy, texts, toast } from '../../../../services/ui';
import { isPaid } from '../watchPayment';
import { finish, type OnlinePayment } from './onlinePayment';

const t = texts('pages', 'posTerminal');

/** A card has been charged, and the server doesn't know it yet. */
interface Charge {
  userId: unknown;
  cPayNo: string;
  cOrderNo?: string;
  transData: TerminalRecord;
}

const KEY = 'posCharges';

/** They stay in the terminal's own storage, which nobody else reads. */
const charges = (): Charge[] =>
  (parseJson(shell()!.storage.getItem(KEY)) as { list: Charge[] } | undefined)?.list ?? [];

const keep = (list: Charge[]): void => shell()!.storage.setItem(KEY, JSON.stringify({ list }));

const forget = (charge: Charge): void => keep(charges().filter(({ cPayNo }) => cPayNo !== charge.cPayNo));

/** Tells the server of a charge. Until that is done, the charge stays on this terminal. */
async function report(charge: Charge): Promise<boolean> {
  const reply = await rest.postData({
    url: router.HTTP_PAYMENT_NEWPAYMENTNOTIFY,
    params: { transData: charge.transData },
    showPreloader: true,
    error: ({ message }) => toast(t('支付失败:{0}', message ?? ''), 'error'),
  });
  if (reply?.code !== 200) return false;
  forget(charge);
  return true;
}

/** The server may know of the charge though its answer got lost, and refuse to hear of it twice. */
async function reportAgain(charge: Charge): Promise<boolean> {
  const wasPaid = await busy(isPaid(charge.cPayNo));
  if (wasPaid) forget(charge);
  return wasPaid === false ? report(charge) : !!wasPaid;
}

async function takeCard({ voucher }: OnlinePayment): Promise<TerminalRecord | undefined> {
  const order = { extOrderNo: voucher.cPayNo, amt: toFen(voucher.iAmount!) };
  try {
    const { transData } = await new Promise<{ transData?: TerminalRecord }>((ok, fail) =>
      shell()!.JavaToJs!.HardwareInterfacePay('UMS', 'ALL', order, ok, fail),
    );
    if (transData?.resCode === '00') return transData;
    toast(transData ? t('支付失败：{0}', transData.resDesc ?? '') : t('支付失败'), 'error');
  } catch (failure) {
    toast(t('接口调用失败：{0}', (failure as ShellFailure).message), 'error');
  }
  return undefined;
}

/** Tells the server what it should know already. Answers whether this payment is among it, or that nothing was. */
async function reportLate({ voucher }: OnlinePayment): Promise<'nothing' | 'failed' | 'this' | 'others'> {
  const late = charges().filter(({ userId }) => userId === session.userId);
  for (const charge of late) if (!(await reportAgain(charge))) return 'failed';
  if (late.length === 0) return 'nothing';
  const { cPayNo, cOrderNo } = voucher;
  const isThis = late.some((charge) => charge.cPayNo === cPayNo || (!!cOrderNo && charge.cOrderNo === cOrderNo));
  return isThis ? 'this' : 'others';
}

/** The terminal charges a card, but never while an earlier charge may be the very one that is asked for. */
export async function payAtTerminal(payment: OnlinePayment): Promise<void> {
  if (!shell()?.JavaToJs) return;
  const late = await reportLate(payment);
  if (late === 'others') toast(t('之前的刷卡付款刚刚入账，请核对后再提交'), 'tips');
  if (late === 'this') await finish(payment);
  if (late !== 'nothing') return;
  const transData = await takeCard(payment);
  if (!transData) return;
  const { cPayNo, cOrderNo } = payment.voucher;
  const charge = { userId: session.userId, cPayNo, cOrderNo, transData: { ...transData, channelType: 'ChinaUmsPos' } };
  keep([...charges(), charge]);
  if (await report(charge)) await finish(payment);
}
