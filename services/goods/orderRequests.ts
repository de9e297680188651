import { preparePage } from '../../app/pageLoader';
import { rest } from '../../app/rest';
import { router } from '../../app/router';
import { session, tradeInUse } from '../../app/session';
import { reloadShoppingCartCount } from '../../app/tenant';
import { currentPage, open } from '../../app/views';
import type { ShoppingCart } from '../../records/cart';
import type { Numeric } from '../../records/decimal';
import type { SkuLineItem } from '../../records/product';
import type { RequestBody } from '../../records/shown';
import { busy, closeLayers, confirm, showError, texts, toast } from '../ui';

const t = texts('services', 'orderRequests');

/** Whether the dealer's rights let him order. */
export const mayBuy = (): boolean => typeof session.autData === 'object' && !!session.autData?.agentBuyProduct;

interface Told {
  /** What the screen says the lines cost. */
  priceAount?: Numeric;
  /** Tells the user that they are in the cart. */
  done?: string;
  /** The screen stays in use meanwhile. */
  isQuiet?: boolean;
  /** Called unless the cart has refused them: they are in it, or may be. */
  sent?: () => void;
}

const send = async (url: string, params: RequestBody): Promise<boolean> =>
  !!(await rest.postData({ url, params, error: showError, showPreloader: true }));

function tellAdded(done = t('加入购物车成功！')): void {
  toast(done, 'success');
  void reloadShoppingCartCount();
}

/** What may have come into a cart although no answer said so. */
const inDoubt = new Set<string>();

/** Each trade relation has a cart of its own. */
const keyOf = ({ iSKUId }: Pick<SkuLineItem, 'iSKUId'>): string => [tradeInUse(), iSKUId].join('/');

/** When goods have last gone into the cart or an order from here. */
const sentAt = new Map<string, number>();

const noteSent = (items: SkuLineItem[]): void => {
  for (const item of items) sentAt.set(keyOf(item), Date.now());
};

export const wasSentSince = (iSKUId: number, time: number): boolean => (sentAt.get(keyOf({ iSKUId })) ?? 0) > time;

/** Whether lines may be added now. What came in unseen would be there twice: the user is asked. */
async function mayBeAdded(items: SkuLineItem[]): Promise<boolean> {
  const doubtful = items.filter((item) => inDoubt.has(keyOf(item)));
  if (doubtful.length === 0) return true;
  const url = router.HTTP_SHOPPINGCART_GETCARTSWITHGROUPINFO;
  const reply = await busy(rest.getJSON<ShoppingCart | null>({ url, isAwaited: true }));
  if (!reply) return false;
  for (const item of doubtful) inDoubt.delete(keyOf(item));
  const { carts, cartgroups } = reply.data ?? {};
  const lines = [...(carts ?? []), ...(cartgroups ?? []).flatMap(({ lsCarts }) => lsCarts ?? [])];
  if (!doubtful.some((item) => lines.some(({ iSKUId }) => iSKUId === item.iSKUId))) return true;
  void reloadShoppingCartCount();
  return confirm(t('商品可能刚才已加入购物车，是否再次加入？'));
}

/** Puts lines into the cart. Answers whether the server has taken them. */
export async function addToCart(
  items: SkuLineItem[],
  { priceAount, done, isQuiet, sent }: Told = {},
): Promise<boolean> {
  if (!(await mayBeAdded(items))) return false;
  const keys = items.map(keyOf);
  const { outcome, refusal } = await rest.write({
    url: router.HTTP_SHOPPINGCART_ADD,
    params: { items, priceAount },
    showPreloader: !isQuiet,
  });
  if (refusal) showError(refusal);
  if (outcome === 'unsure') for (const key of keys) inDoubt.add(key);
  if (outcome !== 'refused') sent?.();
  if (outcome !== 'done') return false;
  noteSent(items);
  tellAdded(done);
  return true;
}

/** Gives one line of the cart another SKU and quantity. */
export async function changeCartLine(id: number, newcart: SkuLineItem): Promise<boolean> {
  if (!(await send(router.HTTP_SHOPPINGCART_UPDATESKU, { cart: { id }, newcart }))) return false;
  tellAdded();
  return true;
}

/** Where the lines come from, and so what is done with them there once they have been ordered. */
interface Origin {
  /** The page itself holds what was chosen, and begins anew. */
  isChosenBelow?: boolean;
  /** They are all that was picked in the quick order, which forgets it. */
  arePicks?: boolean;
}

/** Makes a draft order of the lines and opens the checkout. Answers whether the server has taken them. */
export async function orderAtOnce(items: SkuLineItem[], origin?: Origin): Promise<boolean> {
  const page = currentPage();
  preparePage('pages/editOrderDetail.html');
  if (!(await send(router.HTTP_ORDER_GENERATEORDER, { items }))) return false;
  noteSent(items);
  closeLayers('sheet');
  // The back key may have led away meanwhile.
  if (page === currentPage()) void open('pages/editOrderDetail.html', { ...origin });
  return true;
}
