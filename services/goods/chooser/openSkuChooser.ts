import { loadPageFiles } from '../../../app/pageLoader';
import { waitHere } from '../../../app/views';
import type { QuantityPair } from '../../../records/quantityPair';
import { dialog, texts } from '../../ui';
import { fetchSkuInfo, type ProductToOrder } from './skuInfo';

const t = texts('services', 'openSkuChooser');

/** A line of the cart that gets another SKU or quantity. */
export interface CartLineToChange {
  /** Its id in the cart. */
  aid: number;
  speciIds: string;
  quantity: QuantityPair;
  /** The change has been sent. Where the server hasn't taken it, or hasn't answered, the cart may be another by now. */
  sent: (isTaken: boolean) => void;
}

/** Fetches the chooser, so that it can open with a tap. */
export async function prepareSkuChooser() {
  const [chooser] = await Promise.all([import('./ProductPageController'), loadPageFiles('pages/product.html')]);
  return chooser;
}

/** Lets the user choose a SKU and a quantity, and order them; with `cartLine`, change that line. */
export async function openSkuChooser(product: ProductToOrder, cartLine?: CartLineToChange): Promise<void> {
  if (!product.id) {
    await dialog({
      kind: 'error',
      title: t('提示信息'),
      text: t('无效的商品id，请核对'),
      note: t('您还可以'),
      buttons: [{ text: t('知道了'), value: true, strong: true }],
    });
    return;
  }
  const info = fetchSkuInfo(product);
  const chooser = await waitHere(prepareSkuChooser());
  if (chooser) await new chooser.ProductPageController().open(product, info, cartLine);
}
