import dayjs from 'dayjs';
import { qzFormatDate } from '../../../records/date';
import { texts } from '../../../services/ui/texts';
import type { BaseInfo } from '../subScreens';

const t = texts('pages', 'baseInfoForm');

/** What the user may change of an order's base information. */
export interface Editing {
  /** Who receives the goods. */
  receiver: boolean;
  /** When. */
  day: boolean;
  salesman: boolean;
  freight: boolean;
  orderDate: boolean;
}

const dayOf = (date?: string | null): string => qzFormatDate(date, 'yyyy-MM-dd') ?? '';

/** The base information as it is edited: its dates are days. */
export const openForm = (info: BaseInfo): BaseInfo => ({
  ...info,
  countryCode: info.countryCode || info.cReceiveContacterCountryCode,
  dOrderDate: dayOf(info.dOrderDate),
  dHopeReceiveDate: dayOf(info.dHopeReceiveDate),
});

/** The first day to offer for the receipt: goods may arrive from the day before they are sent at the earliest. */
export function earliestReceipt(dSendDate?: string | null, today = dayOf(new Date().toString())): string {
  const sent = dayjs(dSendDate || null);
  const before = sent.isValid() ? sent.subtract(1, 'day').format('YYYY-MM-DD') : today;
  return [before, today].sort()[1]!;
}

/** Gives a day the time of day that the date had before it, or that it is now. */
export function formatTime(day: string, previous?: string | null): string {
  if (!day) return '';
  const time = qzFormatDate(previous, 'HH:mm:ss') ?? qzFormatDate(new Date(), 'HH:mm:ss');
  return `${day} ${time}`;
}

/** Why the form can't be taken as it is, if so. */
export function problemOf(
  { dHopeReceiveDate, cReceiveContacter, isShowHopeReceiveDate, isRequiredHopeReceiveDate }: BaseInfo,
  editing: Editing,
  today = dayOf(new Date().toString()),
): string | undefined {
  if (editing.day && isShowHopeReceiveDate) {
    if (dHopeReceiveDate && dHopeReceiveDate < today) return t('请输入正确的期望收货日期');
    if (isRequiredHopeReceiveDate && !dHopeReceiveDate) return t('请输入期望收货日期');
  }
  return editing.receiver && !cReceiveContacter?.trim() ? t('请输入收货联系人姓名') : undefined;
}

/** What the order gets: only what could be changed, and nothing that was left empty, except for no freight and no day. */
export function resultOf(form: BaseInfo, before: BaseInfo, editing: Editing): BaseInfo {
  const countryCode = form.countryCode ? `+${form.countryCode.replace('+', '')}` : undefined;
  const changed: Partial<BaseInfo> = {
    ...(editing.receiver && {
      cReceiveContacter: form.cReceiveContacter,
      cReceiveContacterPhone: form.cReceiveContacterPhone,
      countryCode,
      cReceiveContacterCountryCode: countryCode,
    }),
    ...(editing.salesman && {
      cCorpContactUserName: form.cCorpContactUserName,
      iCorpContactId: form.iCorpContactId,
    }),
    ...(editing.freight && { fReight: Number(form.fReight || 0) }),
    // A day that was not touched keeps its time, too.
    ...(editing.orderDate && { dOrderDate: formatTime(form.dOrderDate ?? '', before.dOrderDate) }),
  };
  const filled = Object.entries(changed).filter(([, value]) => value !== undefined && value !== null && value !== '');
  const isDayChanged = editing.day && form.dHopeReceiveDate !== dayOf(before.dHopeReceiveDate);
  return {
    ...before,
    ...Object.fromEntries(filled),
    ...(isDayChanged && { dHopeReceiveDate: form.dHopeReceiveDate || null }),
  };
}
