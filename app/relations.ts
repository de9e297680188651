import type { LoginContext } from '../records/session';
import { type Supplier, type SupplierRow, toSuppliers } from '../records/supplier';
import { showError } from '../services/ui';
import { cache } from './cache';
import { forgetHeadStart } from './headStart';
import { option } from './options';
import { equals, fetchRows } from './query';
import { rest, unlessRefused } from './rest';
import { router } from './router';
import { keepRelation, ownAgentId, relationInUse, relationLeft, saveContext, session } from './session';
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
  return reply && (reply.data || {});
}

/** A relation without a currency keeps the one before it. */
function useRelation(id: number): void {
  const context = session.context!;
  const isNew = id !== relationInUse();
  context.currentRelationId = id;
  context.currency = context.relations?.find((relation) => relation.id === id)?.currency ?? context.currency;
  // Another window may have stored another one.
  if (!isNew) return;
  keepRelation(id);
  saveContext();
}

/** Answers whether all of it came. */
async function takeRelations(
  fetchedRows: Promise<SupplierRow[] | undefined>,
  fetchedUser: Promise<Partial<LoginContext> | undefined>,
  optionsLoaded: Promise<boolean | undefined> | true = true,
): Promise<boolean> {
  const agentId = ownAgentId();
  const [rows, user, hasOptions] = await Promise.all([fetchedRows, fetchedUser, optionsLoaded]);
  if (!rows || !user || !hasOptions || agentId !== ownAgentId()) return false;
  const context = session.context!;
  loadedAt = Date.now();
  if (user.relations) context.relations = user.relations;
  suppliers = option('ORDERSHOWWAY') ? [] : toSuppliers(rows);
  if (option('ORDERSHOWWAY')) return true;
  // The one in use stays so, whatever another window has stored, and also when the list doesn't name it.
  const left = relationLeft();
  const hasEnded = rows.length > 0 && !rows.some(({ agentRelationId }) => agentRelationId === left);
  const inUse = relationInUse() ?? (hasEnded ? undefined : left) ?? rows[0]?.agentRelationId;
  if (inUse !== undefined) useRelation(inUse);
  return true;
}

/**
 * Finds out in which trade relation orders are written and in which currency they are paid: every price depends on it,
 * and it depends on the tenant's options. What the server refuses keeps nobody from ordering.
 */
export const loadRelations = (optionsLoaded?: Promise<boolean | undefined>): Promise<boolean> =>
  takeRelations(unlessRefused(fetchSuppliers, []), unlessRefused(fetchUser, {}), optionsLoaded);

/** Loads them again, unless that has just been done: another supplier may have accepted the dealer. Answers whether it did. */
export const renewRelations = async (): Promise<boolean> =>
  Date.now() - loadedAt > STAYS_TRUE && takeRelations(fetchSuppliers(), fetchUser());

/** Orders from another supplier or organisation from now on. Answers false when it is in use already. */
export function switchRelation(id: number): boolean {
  if (String(id) === String(session.context?.currentRelationId)) return false;
  useRelation(id);
  clearUrlCache();
  forgetHeadStart();
  cache.del('sanOrderProcuts');
  return true;
}
