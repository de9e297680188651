import type { Numeric } from '../../records/decimal';

/** Something to choose in an editor. */
export interface Option {
  value: string;
  text: string;
}

/** With what a stored voucher says, also where that is not offered any more. */
export function withStored(options: Option[], value?: Numeric | null, text = ''): Option[] {
  const isKnown = !value || options.some((option) => option.value === String(value));
  return isKnown ? options : [...options, { value: String(value), text }];
}
