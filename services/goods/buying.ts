import { checkTourist } from '../../app/login/otherLogins';
import { option } from '../../app/options';
import { session, tradeInUse } from '../../app/session';
import type { Product } from '../../records/product';
import { menuAt, texts, toast } from '../ui';
import { openSkuChooser } from './chooser/openSkuChooser';
import { addToCart, mayBuy } from './orderRequests';
import { presalesOf, stockMark } from './productView';
import { quickLine } from './quickAdd';
import { unitSettings } from './unitSettings';

const t = texts('services', 'buying');

/** Why something isn't in the cart is read so long. */
const READ = 2000;

/** What is on its way to the cart of one trade relation: another one doesn't wait for it. */
const newQueue = (trade: string) => ({
  trade,
  /** How often each product has been tapped since it was last sent, as long as it is on its way. */
  taps: new Map<string, number>(),
  last: Promise.resolve(true),
  /** The product that failed last. */
  failed: { key: '', at: 0 },
});

let queue = newQueue('');

/** Taps through a list wait for nothing. What is tapped again while it is on its way follows with the next request. */
async function addOneAfterTheOther(product: Product, button: HTMLElement): Promise<void> {
  if (queue.trade !== tradeInUse()) queue = newQueue(tradeInUse());
  const current = queue;
  const { trade, taps } = current;
  const key = `${product.bizProductId}/${product.lsProductSkus?.[0]?.id}`;
  const others = taps.get(key);
  taps.set(key, (others ?? 0) + 1);
  if (others !== undefined) return;
  button.classList.add('waiting');
  const send = async () => {
    const line = quickLine(product, unitSettings(), taps.get(key));
    taps.set(key, 0);
    if (trade === tradeInUse()) return !!line && addToCart([line], { isQuiet: true });
    if (session.token) toast(t('部分商品未加入购物车，请核对'), 'tips');
    return false;
  };
  let isAdded = true;
  while (isAdded && taps.get(key)) {
    current.last = current.last.then(send);
    isAdded = await current.last;
    const { failed } = current;
    if (!isAdded) current.failed = { key, at: Date.now() };
    else if (failed.key === key) failed.at = 0;
    else if (Date.now() - failed.at < READ) toast(t('部分商品未加入购物车，请核对'), 'tips');
  }
  taps.delete(key);
  button.classList.remove('waiting');
}

/** Waits until all taps have got to the cart. Answers whether some were still on their way. */
export async function tapsArrived(): Promise<boolean> {
  const current = queue;
  if (current.trade !== tradeInUse() || current.taps.size === 0) return false;
  let last: Promise<boolean> | undefined;
  while (last !== current.last) {
    last = current.last;
    await last;
  }
  return true;
}

/** Puts a product of a list into the cart: at once where the tenant wants it so, else by way of its SKUs. */
export async function buy(product: Product, button: HTMLElement): Promise<void> {
  if (!mayBuy()) {
    if (!checkTourist()) toast(t('您没有权限!'), 'tips');
    return;
  }
  const presales = presalesOf(product);
  if (presales.length > 0) {
    const chosen = await menuAt(button, [t('现货购买'), ...presales.map(({ name }) => name)]);
    if (chosen !== undefined) {
      await openSkuChooser({ ...product, currentPreSaleId: presales[chosen - 1]?.id ?? null });
    }
    return;
  }
  const isQuick = option('QUICKADDCARTWITHSIGNSKU') && !stockMark(product.productTip);
  if (!isQuick || !quickLine(product, unitSettings())) await openSkuChooser(product);
  else if (!checkTourist()) await addOneAfterTheOther(product, button);
}
