import { checkTourist } from '../../app/login/otherLogins';
import { option } from '../../app/options';
import type { Product, SkuLineItem } from '../../records/product';
import { menuAt, texts, toast } from '../ui';
import { tradeInUse } from './catalogueRequests';
import { openSkuChooser } from './chooser/openSkuChooser';
import { addToCart, mayBuy } from './orderRequests';
import { presalesOf } from './productView';
import { unitSettings } from './quantityField';
import { quickLine } from './quickAdd';

const t = texts('services', 'buying');

const onTheirWay = new Set<number | null>();
let last: Promise<unknown> = Promise.resolve();

/** Who taps through a list waits for nothing. Only the product that is on its way is locked. */
async function addOneAfterTheOther(line: SkuLineItem, button: HTMLElement): Promise<void> {
  if (onTheirWay.has(line.iSKUId)) return;
  onTheirWay.add(line.iSKUId);
  button.classList.add('waiting');
  const trade = tradeInUse();
  last = last.then(() => trade === tradeInUse() && addToCart([line], { isQuiet: true }));
  await last;
  onTheirWay.delete(line.iSKUId);
  button.classList.remove('waiting');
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
  const line = option('QUICKADDCARTWITHSIGNSKU') ? quickLine(product, unitSettings()) : undefined;
  if (!line) await openSkuChooser(product);
  else if (!checkTourist()) await addOneAfterTheOther(line, button);
}
