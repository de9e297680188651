import dayjs from 'dayjs';
import type { StatisticsCondition } from '../../records/statistics';
import type { DayRange } from '../../services/ui';

const DAY = 'YYYY-MM-DD';

const daysAgo = (days: number): string => dayjs().subtract(days, 'day').format(DAY);

export const today = (): string => daysAgo(0);

export type Period = Required<Pick<StatisticsCondition, 'timeType' | 'startDate' | 'endDate'>>;

/** The day, week or month in which today lies. */
export const current = (timeType: 'DATE' | 'WEEK' | 'MONTH'): Period => ({ timeType, startDate: today(), endDate: '' });

export const lastDays = (count: number): Period => ({
  timeType: 'OTHER',
  startDate: daysAgo(count - 1),
  endDate: today(),
});

/** One day, or those between two. */
export const ownPeriod = ([first, last]: string[]): Period => ({
  timeType: last ? 'OTHER' : 'DATE',
  startDate: first!,
  endDate: last ?? '',
});

/** The days that were chosen, the earlier first. */
export const chosenDays = (days: string[]): string[] => [...new Set(days.filter(Boolean))].sort();

/** Without its year, where that is this one. */
export const shortDay = (day: string): string => day.replace(`${new Date().getFullYear()}-`, '');

/** The first of this month until today. */
export const thisMonth = (): DayRange => [dayjs().startOf('month').format(DAY), today()];

/** A whole month, so many after that of a day. */
export function monthAfter(day: string, count: number): DayRange {
  const month = dayjs(day).startOf('month').add(count, 'month');
  return [month.format(DAY), month.endOf('month').format(DAY)];
}

export const isThisMonth = (day: string): boolean => dayjs().isSame(day, 'month');
