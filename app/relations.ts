import type { LoginContext } from '../records/session';
import { relationInUse, type Supplier, type SupplierRow, toSuppliers } from '../records/supplier';
import { showError } from '../services/ui';
import { cache } from './cache';
import { forgetHeadStart } from './headStart';
import { option } from './options';
import { equals, fetchRows } from './query';
import { rest } from './rest';
import { router } from './router';
import { ownAgentId, saveContext, session } from './session';
import { store } from './store';
import { clearUrlCache } from './urlCache';

let suppliers: Supplier[] = [];

/** The suppliers that the dealer can choose between. */
export const getSuppliers = (): Supplier[] => suppliers;

const fetchSuppliers = (agentId: number | undefined) =>
  fetchRows<SupplierRow>({
    url: router.HTTP_AGENT_GETAGENTLIST,
    conditions: [
      equals('agentId', agentId, 'LONG'),
      equals('isContainBiz', true),
      equals('isContainOrg', true),
      equals('activate', true),
    ],
    pageSize: 100,
    quiet: true,
  });

const fetchUser = () =>
  rest.getJSON<Partial<LoginContext> | null>({ url: router.HTTP_AGENT_GETUSERINFO, error: showError });

/** A relation without a currency keeps the one before it. */
function useRelation(id: number): void {
  const context = session.context!;
  context.currentRelationId = id;
  store.set('relationId', id);
  context.currency = context.relations?.find((relation) => relation.id === id)?.currency ?? context.currency;
  saveContext();
}

/**
 * Finds out in which trade relation the dealer orders and in which currency he pays.
 * Every price depends on it. The tenant's options must have been loaded. Answers whether all of it came.
 */
export async function loadRelations(optionsLoaded: Promise<boolean> = Promise.resolve(true)): Promise<boolean> {
  const { context } = session;
  const [rows, user, hasOptions] = await Promise.all([fetchSuppliers(ownAgentId()), fetchUser(), optionsLoaded]);
  if (!context || !rows || !user || !hasOptions) return false;
  if (user.data?.relations) context.relations = user.data.relations;
  suppliers = option('ORDERSHOWWAY') ? [] : toSuppliers(rows);
  const inUse = option('ORDERSHOWWAY') ? undefined : relationInUse(rows, store.get('relationId'));
  if (inUse !== undefined) useRelation(inUse);
  return true;
}

/** Orders from another supplier or organisation from now on. Answers false when it is in use already. */
export function switchRelation(id: number): boolean {
  if (String(id) === String(session.context?.currentRelationId)) return false;
  useRelation(id);
  clearUrlCache();
  forgetHeadStart();
  cache.del('sanOrderProcuts');
  return true;
}
