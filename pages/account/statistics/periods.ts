/** The year, the quarter and the month whose totals are shown. */
export interface Periods {
  year: number;
  /** From 1 to 4. */
  quarter: number;
  /** From 1 to 12. */
  month: number;
}

const quarterOf = (month: number): number => Math.ceil(month / 3);

export function periodsAt(now: Date): Periods {
  const month = now.getMonth() + 1;
  return { year: now.getFullYear(), quarter: quarterOf(month), month };
}

/** Quarter and month go together: a quarter brings its first month, a month its quarter. */
export function withPeriod(periods: Periods, kind: keyof Periods, value: number): Periods {
  if (kind === 'quarter') return { ...periods, quarter: value, month: value * 3 - 2 };
  if (kind === 'month') return { ...periods, month: value, quarter: quarterOf(value) };
  return { ...periods, year: value };
}
