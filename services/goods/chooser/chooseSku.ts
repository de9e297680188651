/*
 * Asks for one SKU in a sheet and hands it back through a promise. The SKU data and the product
 * page's files load together, then a single SkuSearch holds the choice and the sheet is redrawn
 * from it. Confirming stores the SKU and closes the sheet, which settles the promise.
 */
import { loadPageFiles } from '../../../app/pageLoader';
import { waitHere } from '../../../app/views';
import type { ProductSku } from '../../../records/product';
import { html, type Layer, openSheet, texts, toast } from '../../ui';
import { goodsLine } from '../goodsLine';
import { price } from '../productView';
import { SkuSearch } from './SkuSearch';
import { fetchSkuInfo, type ProductToOrder, type SkuInfo } from './skuInfo';
import { productPrice, unitPrice } from './skuPrices';

const t = texts('services', 'chooseSku');

/** Lets the user choose another SKU of a product, whose quantity is decided elsewhere. */
export async function chooseSku(product: ProductToOrder, skuId: number): Promise<ProductSku | undefined> {
  const loading = Promise.all([fetchSkuInfo(product), loadPageFiles('pages/product.html')]);
  // Without a result the empty list leaves `info` undefined, so no sheet opens.
  const [info] = (await waitHere(loading)) ?? [];
  return info && openSheetFor(info, skuId);
}

function openSheetFor(product: SkuInfo, skuId: number): Promise<ProductSku | undefined> {
  return new Promise((resolve) => {
    let chosen: ProductSku | undefined;
    // `sheet` is declared further down, so this mustn't run before openSheet has returned;
    // SkuSearch's constructor doesn't call it.
    const update = () => sheet.update();
    const speciIds = product.lsProductSkus.find(({ id }) => id === skuId)?.speciIds;
    const search = new SkuSearch(product, { speciIds, changed: update, update });
    const confirm = () => {
      chosen = search.sku;
      if (chosen) sheet.close();
      else toast(t('请选择规格属性'), 'tips');
    };
    const sheet: Layer = openSheet({
      title: () => t('选择规格'),
      style: 'chooser',
      content: () => html`${head(product, search)}${search.view()}`,
      foot: () =>
        html`<footer class="bottom-bar"><button class="button" @click=${confirm}>${t('确定')}</button></footer>`,
      // `chosen` is still undefined here unless confirm found a SKU.
      closed: () => resolve(chosen),
    });
  });
}

function head(product: SkuInfo, { sku, picture }: SkuSearch) {
  const { cName, cCode, oUnit } = product;
  // Missing, 0 and non-numeric minimums all end up falsy and give the wording; "5" gives 5.
  const minimum = Number((sku ?? product).iMinOrderQuantity) || t('大于0');
  return goodsLine({
    name: cName,
    code: cCode,
    picture,
    more: html`
      <div class="chooser-price">
        ${price(sku ? unitPrice(sku, 1) : productPrice(product))}
        <span class="chooser-note">${t('{0}{1} 起订', minimum, oUnit?.cName ?? '')}</span>
      </div>`,
  });
}
