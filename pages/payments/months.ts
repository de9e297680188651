import dayjs from 'dayjs';
import { monthName, texts } from '../../services/ui/texts';

const t = texts('pages', 'months');

export interface Month<Row> {
  title: string;
  rows: Row[];
}

/** Rows by the calendar months of their dates, in the order in which the months first appear. Without a date: untitled. */
export function byMonth<Row>(rows: Row[], dateOf: (row: Row) => string | undefined, now = new Date()): Month<Row>[] {
  const months = new Map<string, Row[]>();
  for (const row of rows) {
    const date = dateOf(row);
    const month = date ? dayjs(date).format('YYYY-MM') : '';
    months.set(month, [...(months.get(month) ?? []), row]);
  }
  const current = dayjs(now).format('YYYY-MM');
  return [...months].map(([month, own]) => ({
    title: month === current ? t('本月') : month && monthName(Number(month.slice(5))),
    rows: own,
  }));
}

/** "周四" and "3-5". */
export function dayOf(date?: string | null): { weekday: string; day: string } {
  if (!date) return { weekday: '', day: '' };
  const days = [t('周日'), t('周一'), t('周二'), t('周三'), t('周四'), t('周五'), t('周六')];
  const day = dayjs(date);
  return { weekday: days[day.day()] ?? '', day: day.format('M-D') };
}
