import dayjs from 'dayjs';

const formats = [
  'yyyy-MM-dd',
  'MM-dd HH:mm',
  'HH:mm:ss',
  'HH:mm',
  'yyyy-MM-dd HH:mm',
  'yyyy/MM/dd',
  'MM/dd HH:mm',
  'yyyy/MM/dd HH:mm',
  'yy-MM-dd',
  'yy/MM/dd',
  'yyyy年MM月dd hh时mm分',
  'yyyy-MM-dd HH:mm:ss',
] as const;

export type DateFormat = (typeof formats)[number];

type DateValue = Date | string | null | undefined;

/**
 * Formats a date or a server's date text in local time. Nothing comes of an empty or unreadable value,
 * and the date itself of an unknown format.
 */
export function qzFormatDate(value: Date, format: DateFormat): string;
export function qzFormatDate(value: DateValue, format: DateFormat): string | undefined;
export function qzFormatDate(value: DateValue, format?: string): string | Date | undefined;
export function qzFormatDate(value: DateValue, format?: string): string | Date | undefined {
  const date = dayjs(value || null);
  if (!date.isValid()) return undefined;
  if (!formats.includes(format as DateFormat)) return value instanceof Date ? value : date.toDate();
  return date.format(format?.replace(/[ydh]/g, (letter) => letter.toUpperCase()));
}
