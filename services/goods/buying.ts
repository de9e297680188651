import { checkTourist } from '../../app/login/otherLogins';
import { option } from '../../app/options';
import type { Product } from '../../records/product';
import { menuAt, texts, toast } from '../ui';
import { openSkuChooser } from './chooser/openSkuChooser';
import { addToCart, mayBuy } from './orderRequests';
import { unitSettings } from './quantityField';
import { quickLine } from './quickAdd';

const t = texts('pages', 'buying');

/** Puts a product of a list into the cart: at once where the tenant wants it so, else by way of its SKUs. */
export async function buy(product: Product, button: HTMLElement): Promise<void> {
  if (!mayBuy()) {
    if (!checkTourist()) toast(t('您没有权限!'), 'tips');
    return;
  }
  const { id, bizProductId } = product;
  const presales = option('OPENPRESALE') ? (product.lsPresales ?? []) : [];
  if (presales.length > 0) {
    const chosen = await menuAt(button, [t('现货购买'), ...presales.map(({ name }) => name)]);
    if (chosen !== undefined) {
      await openSkuChooser({ id, bizProductId, currentPreSaleId: presales[chosen - 1]?.id ?? null });
    }
    return;
  }
  const line = option('QUICKADDCARTWITHSIGNSKU') ? quickLine(product, unitSettings()) : undefined;
  if (!line) await openSkuChooser({ id, bizProductId });
  else if (!checkTourist()) await addToCart([line]);
}
