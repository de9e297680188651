import { rest } from '../../app/rest';
import type { OrderDefinitions } from '../../records/defines';
import { showError } from '../ui';

/**
 * The fields that a business of the tenant's has defined for one kind of documents.
 * Answers nothing when they couldn't be read: the user has been told.
 */
export async function readDefinitions(url: string, bizId?: number): Promise<OrderDefinitions | undefined> {
  const reply = await rest.getJSON<Partial<OrderDefinitions> | null>({
    url,
    params: { bizId },
    isAwaited: true,
    error: showError,
  });
  return reply && { header: reply.data?.header ?? [], body: reply.data?.body ?? [] };
}
