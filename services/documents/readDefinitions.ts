import { cache } from '../../app/cache';
import { rest } from '../../app/rest';
import type { OrderDefinitions } from '../../records/defines';
import { showError } from '../ui';

/** They change as seldom as the tenant's options, which are read as often. */
const KEPT = 10 * 60_000;

/**
 * The fields that a business of the tenant's has defined for one kind of documents.
 * Answers nothing when they couldn't be read: the user has been told.
 */
export async function readDefinitions(url: string, bizId?: number | null): Promise<OrderDefinitions | undefined> {
  const address = `${url} ${bizId ?? ''}`;
  const kept = cache.get('documentDefines')?.[address];
  if (kept && Date.now() - kept.readAt < KEPT) return kept.definitions;
  const reply = await rest.getJSON<Partial<OrderDefinitions> | null>({
    url,
    params: { bizId: bizId ?? undefined },
    isAwaited: true,
    error: showError,
  });
  if (!reply) return undefined;
  const definitions = { header: reply.data?.header ?? [], body: reply.data?.body ?? [] };
  cache.set('documentDefines', { ...cache.get('documentDefines'), [address]: { definitions, readAt: Date.now() } });
  return definitions;
}
