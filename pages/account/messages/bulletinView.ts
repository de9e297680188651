import dayjs from 'dayjs';
import { parseJson } from '../../../app/utils';
import type { Bulletin } from '../../../records/bulletin';
import type { Numeric } from '../../../records/decimal';
import { tidy } from '../../../records/tidy';
import { texts } from '../../../services/ui/texts';

const t = texts('pages', 'bulletinView');

/** The server's stand-in for a missing picture. */
const NO_PICTURE = '/public/images/ProductDefaultImg.png';

const nameOf = (type: string): string =>
  ({
    ORDER: t('订 单 '),
    REFUND: t('退款单'),
    EXPENSEORDER: t('费用单'),
    REBATE: t('返利单'),
    PAYMENT: t('支付单'),
    SALERETURN: t('退货单'),
  })[type] ?? '';

export interface BulletinView {
  title: string;
  /** The document's name and number. */
  document: string;
  amount?: Numeric;
  /** Messages about goods have a picture of them, if there is one. */
  isAboutGoods: boolean;
  picture?: string;
  time: string;
}

/** Today's messages show only the time. */
function bulletinTime(created: string, now = new Date()): string {
  const date = dayjs(created);
  return date.format(date.isSame(now, 'day') ? 'HH:mm' : 'M-D HH:mm');
}

export function bulletinView(
  { voucherType, created, bulletinVo }: Bulletin,
  isHidden: boolean,
  now?: Date,
): BulletinView {
  const { title = '', voucherNo = '', voucherName, content } = bulletinVo ?? {};
  const { amount, img } = (tidy(parseJson(content)) ?? {}) as { amount?: Numeric; img?: string };
  const isUnnamedReturn = voucherType === 'SALERETURN' && !voucherName;
  return {
    title,
    document: t('{0}号：{1}', voucherName || nameOf(voucherType), voucherNo),
    amount: !amount || isUnnamedReturn ? undefined : isHidden ? '***' : amount,
    isAboutGoods: voucherType === 'ORDER' || voucherType === 'SALERETURN',
    picture: img === NO_PICTURE ? undefined : img,
    time: bulletinTime(created, now),
  };
}

/** The days from some months ago until today; where the earlier month is shorter, from its last day. */
export function lastMonths(months: number, now = new Date()): { startDate: string; endDate: string } {
  const today = dayjs(now);
  const text = (date: dayjs.Dayjs) => date.format('YYYY-MM-DD');
  return { startDate: text(today.subtract(months, 'month')), endDate: text(today) };
}
