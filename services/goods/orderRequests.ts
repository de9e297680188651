import { preparePage } from '../../app/pageLoader';
import { actionFor } from '../../app/reply';
import { rest } from '../../app/rest';
import { router } from '../../app/router';
import { session } from '../../app/session';
import { reloadShoppingCartCount } from '../../app/tenant';
import { currentPage, open } from '../../app/views';
import type { ShoppingCart } from '../../records/cart';
import type { Numeric } from '../../records/decimal';
import type { Envelope } from '../../records/envelope';
import type { SkuLineItem } from '../../records/product';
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
}

const send = async (
  url: string,
  params: unknown,
  showPreloader = true,
  refused?: (reply: Envelope) => void,
): Promise<boolean> => !!(await rest.postData({ url, params, error: showError, showPreloader, refused }));

function tellAdded(done = t('加入购物车成功！')): void {
  toast(done, 'success');
  void reloadShoppingCartCount();
}

/** SKUs that may have come into the cart although no answer said so. */
const inDoubt = new Set<number | null>();

/** Whether lines may be added now. What came in unseen would be there twice: the user is asked. */
async function mayBeAdded(items: SkuLineItem[]): Promise<boolean> {
  const doubtful = items.map(({ iSKUId }) => iSKUId).filter((id) => inDoubt.has(id));
  if (doubtful.length === 0) return true;
  const url = router.HTTP_SHOPPINGCART_GETCARTSWITHGROUPINFO;
  const reply = await busy(rest.getJSON<ShoppingCart | null>({ url, isAwaited: true }));
  if (!reply) return false;
  for (const id of doubtful) inDoubt.delete(id);
  const { carts, cartgroups } = reply.data ?? {};
  const lines = [...(carts ?? []), ...(cartgroups ?? []).flatMap(({ lsCarts }) => lsCarts ?? [])];
  if (!lines.some(({ iSKUId }) => doubtful.includes(iSKUId))) return true;
  return confirm(t('商品可能刚才已加入购物车，是否再次加入？'));
}

/** Puts lines into the cart. Answers whether the server has taken them. */
export async function addToCart(items: SkuLineItem[], { priceAount, done, isQuiet }: Told = {}): Promise<boolean> {
  if (!(await mayBeAdded(items))) return false;
  let isRefused = false;
  const refused = ({ code }: Envelope) => {
    // An unknown failure may have come after the work was done.
    isRefused = actionFor(code) !== 'unknown';
  };
  if (!(await send(router.HTTP_SHOPPINGCART_ADD, { items, priceAount }, !isQuiet, refused))) {
    if (!isRefused) for (const { iSKUId } of items) inDoubt.add(iSKUId);
    return false;
  }
  tellAdded(done);
  return true;
}

/** Gives one line of the cart another SKU and quantity. */
export async function changeCartLine(id: number, newcart: SkuLineItem): Promise<boolean> {
  if (!(await send(router.HTTP_SHOPPINGCART_UPDATESKU, { cart: { id }, newcart }))) return false;
  tellAdded();
  return true;
}

/**
 * Makes a draft order of the lines and opens the checkout. Answers whether the server has taken them. A page that itself
 * holds what was chosen begins anew once that has been ordered.
 */
export async function orderAtOnce(items: SkuLineItem[], isChosenBelow = false): Promise<boolean> {
  const page = currentPage();
  preparePage('pages/editOrderDetail.html');
  if (!(await send(router.HTTP_ORDER_GENERATEORDER, { items }))) return false;
  closeLayers('sheet');
  // The back key may have led away meanwhile.
  if (page === currentPage()) void open('pages/editOrderDetail.html', { isChosenBelow });
  return true;
}
