import { showError } from '../services/ui';
import { unmasked } from './reply';
import type { Params } from './request';
import { rest } from './rest';

/**
 * Reads what the user has to see or save with its true amounts, also where prices are hidden from him: his own money,
 * a record that goes back as it came. `error` tells him why the server refuses.
 */
export async function readUnmasked<Data>(
  url: string,
  params?: Params,
  error: (refusal: { message?: string }) => void = showError,
): Promise<Data | null | undefined> {
  const reply = await rest.getJSON<Data | null>({ url, params, isAwaited: true, error });
  return reply && (unmasked(reply) || null);
}
