import dayjs from 'dayjs';

/** A moment before today, as the server writes it, so that seeded records never grow old. */
export const daysAgo = (days: number, time = '09:30:00'): string =>
  `${dayjs().subtract(days, 'day').format('YYYY-MM-DD')} ${time}`;

export const now = (): string => dayjs().format('YYYY-MM-DD HH:mm:ss');
