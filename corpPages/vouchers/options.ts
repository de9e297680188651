import { rest } from '../../app/rest';
import type { Numeric } from '../../records/decimal';
import { showError } from '../../services/ui';

/** Something to choose in an editor. */
export interface Option {
  value: string;
  text: string;
}

/**
 * What can be chosen, from a list of the server. Who may not see it writes his voucher without; nothing when there was
 * no answer.
 */
export async function fetchOptions(url: string): Promise<Option[] | undefined> {
  type Row = { id?: Numeric; value?: Numeric; name: string };
  let isRefused = false;
  const error = (refusal: { message?: string }) => {
    isRefused = true;
    showError(refusal);
  };
  const reply = await rest.getJSON<Row[] | null>({ url, isAwaited: true, error });
  if (!reply && !isRefused) return undefined;
  return (reply?.data ?? []).map(({ id, value = id, name }) => ({ value: String(value), text: name }));
}

/** With what a stored voucher says, also where that is not offered any more. */
export function withStored(options: Option[], value?: Numeric | null, text = ''): Option[] {
  const isKnown = !value || options.some((option) => option.value === String(value));
  return isKnown ? options : [...options, { value: String(value), text }];
}
