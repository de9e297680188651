import type { LoginContext } from '../records/session';
import { relationInUse, type Supplier, type SupplierRow, toSuppliers } from '../records/supplier';
import { showError } from '../services/ui';
import { cache } from './cache';
import { forgetHeadStart } from './headStart';
import { option } from './options';
import { equals, fetchRows } from './query';
import { rest, unlessRefused } from './rest';
import { router } from './router';
import { ownAgentId, saveContext, session } from './session';
import { store } from './store';
import { clearUrlCache } from './urlCache';

let suppliers: Supplier[] = [];
let loadedAt = 0;

/** What a login has found out is true for the page that it opens. */
const STAYS_TRUE = 30_000;

/** The suppliers that the dealer can choose between. */
export const getSuppliers = (): Supplier[] => suppliers;

const fetchSuppliers = (refused?: () => void) =>
  fetchRows<SupplierRow>({
    url: router.HTTP_AGENT_GETAGENTLIST,
    conditions: [
      equals('agentId', ownAgentId(), 'LONG'),
      equals('isContainBiz', true),
      equals('isContainOrg', true),
      equals('activate', true),
    ],
    pageSize: 100,
    quiet: true,
    refused,
  });

async function fetchUser(refused?: () => void): Promise<Partial<LoginContext> | undefined> {
  const request = { url: router.HTTP_AGENT_GETUSERINFO, error: showError, refused };
  const reply = await rest.getJSON<Partial<LoginContext> | null>(request);
  return reply && (reply.data ?? {});
}

/** A relation without a currency keeps the one before it. */
function useRelation(id: number): void {
  const context = session.context!;
  context.currentRelationId = id;
  store.set('relationId', id);
  context.currency = context.relations?.find((relation) => relation.id === id)?.currency ?? context.currency;
  saveContext();
}

type Fetched = [rows?: SupplierRow[], user?: Partial<LoginContext>];

function takeRelations(context: LoginContext | undefined, [rows, user]: Fetched): boolean {
  if (!context || !rows || !user) return false;
  loadedAt = Date.now();
  if (user.relations) context.relations = user.relations;
  suppliers = option('ORDERSHOWWAY') ? [] : toSuppliers(rows);
  const inUse = option('ORDERSHOWWAY') ? undefined : relationInUse(rows, store.get('relationId'));
  if (inUse !== undefined) useRelation(inUse);
  return true;
}

/**
 * Finds out in which trade relation a customer's orders are written and in which currency he pays.
 * Every price depends on it. The tenant's options must have been loaded. Answers whether all of it came.
 */
export async function loadRelations(): Promise<boolean> {
  const { context } = session;
  const agentId = ownAgentId();
  const fetched = await Promise.all([fetchSuppliers(), fetchUser()]);
  return agentId === ownAgentId() && takeRelations(context, fetched);
}

/** The same for a dealer who logs in: what the server refuses him doesn't keep him out. */
export async function loadOwnRelations(optionsLoaded: Promise<boolean | undefined>): Promise<boolean> {
  const { context } = session;
  const fetched = [unlessRefused(fetchSuppliers, []), unlessRefused(fetchUser, {})] as const;
  const [rows, user, hasOptions] = await Promise.all([...fetched, optionsLoaded]);
  return !!hasOptions && takeRelations(context, [rows, user]);
}

/** Loads them again, unless that has just been done: another supplier may have accepted the dealer. Answers whether it did. */
export const renewRelations = async (): Promise<boolean> => Date.now() - loadedAt > STAYS_TRUE && loadRelations();

/** Orders from another supplier or organisation from now on. Answers false when it is in use already. */
export function switchRelation(id: number): boolean {
  if (String(id) === String(session.context?.currentRelationId)) return false;
  useRelation(id);
  clearUrlCache();
  forgetHeadStart();
  cache.del('sanOrderProcuts');
  return true;
}
