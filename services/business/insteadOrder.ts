import { followRedirect, redirectTarget } from '../../app/afterLogin';
import { cache } from '../../app/cache';
import { logOutHere } from '../../app/login/login';
import { loadRelations } from '../../app/relations';
import { rest } from '../../app/rest';
import { router } from '../../app/router';
import { arrive, beginAgentOrder, endAgentOrder, type InsteadAgent, keepInTab, session } from '../../app/session';
import { settings } from '../../app/settings';
import { isAgentTab } from '../../app/shell/tabMenus';
import { firstTab, initApp, showTab, showTabbar } from '../../app/shell/tabs';
import { store } from '../../app/store';
import { loadBizsFunctionOptions, loadCustomerAuths, reloadShoppingCartCount } from '../../app/tenant';
import { clearUrlCache } from '../../app/urlCache';
import type { Envelope } from '../../records/envelope';
import { busy, closeLayers, oneAtATime, setCount, texts, toast } from '../ui';

const t = texts('services', 'insteadOrder');

type Handler = (reply: Envelope) => void;

function useIds(userId: typeof session.userId, iAgentId: number | null): void {
  session.userId = userId;
  session.iAgentId = iAgentId;
  store.set('userId', userId);
}

/**
 * Tells the server for which customer the manager orders from now on; `session.insteadAgent` is his record.
 * A server that refuses or fails ends the login.
 */
async function hotAgents(
  customerId: number,
  handler?: Handler,
  failed?: Handler,
): Promise<Envelope<number> | undefined> {
  const { token, userId, iAgentId } = session;
  useIds(customerId, customerId);
  const reply = await rest.getJSON<number>({
    url: router.HTTP_AGENT_ADDHOTAGENTS,
    params: { iAgentId: customerId },
    error: ({ message }) => {
      toast(message, 'error');
      logOutHere();
    },
    refused: failed,
    isAwaited: true,
  });
  if (session.token !== token) return undefined;
  if (!reply) {
    useIds(userId, iAgentId);
    return undefined;
  }
  clearUrlCache();
  beginAgentOrder(reply.data);
  void loadBizsFunctionOptions();
  handler?.(reply);
  return reply;
}

/** Loads what that customer may do. The handler may stand alone. */
async function queryAuths(customerId: number | null | Handler, handler?: Handler): Promise<Envelope | undefined> {
  const isAlone = typeof customerId === 'function';
  const reply = await loadCustomerAuths(isAlone ? null : customerId);
  if (reply) (isAlone ? customerId : handler)?.(reply);
  return reply;
}

/** Nothing that was opened or kept for one customer is meant for the next, nor for the manager. */
function forgetTrade(): void {
  closeLayers();
  clearUrlCache();
  cache.clear();
  setCount('cart', 0);
}

interface Beginning {
  /** The next start may lead back to this customer. */
  isResumable?: boolean;
  /** He was chosen by one of the channel's trade relations. */
  isRelationOrder?: boolean;
  /** Gets the answer that has kept the manager from ordering, be it a refusal or a failure. */
  failed?: Handler;
}

async function start(
  customer: InsteadAgent,
  { isResumable, isRelationOrder = false, failed }: Beginning,
): Promise<void> {
  const { token, insteadAgent, isAgentOrder } = session;
  session.insteadAgent = customer;
  const reply = await hotAgents(customer.agentId, undefined, failed);
  if (session.token !== token) return;
  if (!reply) {
    session.insteadAgent = insteadAgent;
    return;
  }
  const [rights, hasRelations] = await Promise.all([queryAuths(reply.data), loadRelations()]);
  if (session.token !== token) return;
  if (!rights || !hasRelations) {
    if (rights) toast(t('加载失败，请稍后再试'), 'error');
    if (isAgentOrder) await returnToManager();
    else {
      endAgentOrder();
      // Those of the customer are in force by now.
      void loadBizsFunctionOptions();
    }
    return;
  }
  if (isResumable) store.set('insteadAgent', JSON.stringify(customer));
  else store.remove('insteadAgent');
  // Other tabs aren't meant.
  keepInTab('insteadAgent', isResumable ? customer : undefined);
  session.isRelationOrder = isRelationOrder;
  forgetTrade();
  arrive();
  initApp(false);
  showTabbar(true);
  void reloadShoppingCartCount();
  await showTab(firstTab());
}

/** Lets a manager order on behalf of a customer: shows him the customer's shop. */
export const orderFor = oneAtATime(async (customer: InsteadAgent, beginning: Beginning = {}) => {
  const rights = session.corpAutData;
  if (typeof rights !== 'object' || !rights?.insteadOrder) toast(t('没有代下单权限!'), 'tips');
  else await busy(start(customer, beginning));
});

/** Leads the manager back to his own side, and there to the page that the address asks for. */
export const returnToManager = oneAtATime(async () => {
  const target = settings.defineRouters ? undefined : redirectTarget();
  endAgentOrder();
  forgetTrade();
  initApp(true);
  showTabbar(true);
  if (!settings.defineRouters) void loadBizsFunctionOptions();
  // A tab of the customer's side is what he has just left.
  if (target && !isAgentTab(target)) await followRedirect(target);
  else await showTab(firstTab());
});

/** Ordering on behalf under the names by which tenant scripts know it. */
export const qzmodels = { hotAgents, queryAuths };
