import { shell } from '../../../../app/host';
import { rest } from '../../../../app/rest';
import { router } from '../../../../app/router';
import { session } from '../../../../app/session';
import { parseJson } from '../../../../app/utils';
import { toFen } from '../../../../records/money';
import type { ShellFailure, TerminalRecord } from '../../../../records/nativeShell';
import { texts, toast } from '../../../../services/ui';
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

/** Tells the server of a charge. Until that is done, the charge stays on this terminal. */
async function report(charge: Charge): Promise<boolean> {
  const reply = await rest.postData({
    url: router.HTTP_PAYMENT_NEWPAYMENTNOTIFY,
    params: { transData: charge.transData },
    showPreloader: true,
    error: ({ message }) => toast(t('支付失败:{0}', message ?? ''), 'error'),
  });
  if (reply?.code !== 200) return false;
  keep(charges().filter(({ cPayNo }) => cPayNo !== charge.cPayNo));
  return true;
}

async function takeCard({ voucher }: OnlinePayment): Promise<TerminalRecord | undefined> {
  const order = { extOrderNo: voucher.cPayNo, amt: toFen(voucher.iAmount!) };
  try {
    const { transData } = await shell()!.terminal!.pay('UMS', 'ALL', order);
    if (transData?.resCode === '00') return transData;
    toast(transData ? t('支付失败：{0}', transData.resDesc ?? '') : t('支付失败'), 'error');
  } catch (failure) {
    toast(t('接口调用失败：{0}', (failure as ShellFailure).message), 'error');
  }
  return undefined;
}

/** The terminal charges a card. A charge that the server hasn't taken yet goes first, and is never made again. */
export async function payAtTerminal(payment: OnlinePayment): Promise<void> {
  if (!shell()?.terminal) return;
  const { cPayNo, cOrderNo } = payment.voucher;
  let isPaid = false;
  for (const charge of charges().filter(({ userId }) => userId === session.userId)) {
    if (!(await report(charge))) return;
    isPaid ||= charge.cPayNo === cPayNo || (!!cOrderNo && charge.cOrderNo === cOrderNo);
  }
  if (!isPaid) {
    const transData = await takeCard(payment);
    if (!transData) return;
    const charge = {
      userId: session.userId,
      cPayNo,
      cOrderNo,
      transData: { ...transData, channelType: 'ChinaUmsPos' },
    };
    keep([...charges(), charge]);
    if (!(await report(charge))) return;
  }
  finish(payment);
}
