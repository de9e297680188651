import { rest } from '../../app/rest';
import { router } from '../../app/router';
import { session } from '../../app/session';
import { reloadShoppingCartCount } from '../../app/tenant';
import { currentPage, open } from '../../app/views';
import type { Numeric } from '../../records/decimal';
import type { SkuLineItem } from '../../records/product';
import { closeLayers, showError, texts, toast } from '../ui';

const t = texts('pages', 'orderRequests');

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

const send = async (url: string, params: unknown, showPreloader = true): Promise<boolean> =>
  !!(await rest.postData({ url, params, error: showError, showPreloader }));

async function changeCart(url: string, params: unknown, { done, isQuiet }: Told = {}): Promise<boolean> {
  if (!(await send(url, params, !isQuiet))) return false;
  toast(done ?? t('加入购物车成功！'), 'success');
  void reloadShoppingCartCount();
  return true;
}

/** Puts lines into the cart. Answers whether the server has taken them. */
export const addToCart = (items: SkuLineItem[], told: Told = {}): Promise<boolean> =>
  changeCart(router.HTTP_SHOPPINGCART_ADD, { items, priceAount: told.priceAount }, told);

/** Gives one line of the cart another SKU and quantity. */
export const changeCartLine = (id: number, newcart: SkuLineItem): Promise<boolean> =>
  changeCart(router.HTTP_SHOPPINGCART_UPDATESKU, { cart: { id }, newcart });

/** Makes a draft order of the lines and opens the checkout. Answers whether the server has taken them. */
export async function orderAtOnce(items: SkuLineItem[]): Promise<boolean> {
  const page = currentPage();
  if (!(await send(router.HTTP_ORDER_GENERATEORDER, { items }))) return false;
  closeLayers('sheet');
  // The back key may have led away meanwhile.
  if (page === currentPage()) void open('pages/editOrderDetail.html');
  return true;
}
