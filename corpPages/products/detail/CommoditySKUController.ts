/*
 * Draws a table of specification, price and minimum quantity from the product that the opening
 * page hands over in the query; it sends no request of its own.
 */
import { publish } from '../../../app/pageLoader';
import { Screen } from '../../../app/Screen';
import { price } from '../../../services/goods/productView';
import { html, navbar, texts } from '../../../services/ui';
import type { ManagedProduct } from './managedProduct';

const t = texts('corpPages', 'commoditySKU');

/** The SKUs of a product with their prices. */
export class CommoditySKUController extends Screen {
  view() {
    // Without productInfo the empty object takes its place, lsProductSkus is undefined, and the
    // table shows its heading with no rows below.
    const { lsProductSkus }: Partial<ManagedProduct> = this.page.query.productInfo ?? {};
    return html`
      ${navbar({ title: t('商品SKU') })}
      <div class="page-content">
        <table class="card sku-table">
          <thead>
            <tr><th>${t('商品属性')}</th><th>${t('销售价格(元)')}</th><th>${t('起订量')}</th></tr>
          </thead>
          <tbody>
            ${lsProductSkus?.map(
              ({ cSpecDescription, fSalePrice, iMinOrderQuantity }) => html`
                <tr><td>${cSpecDescription}</td><td>${price(fSalePrice ?? '')}</td><td>${iMinOrderQuantity}</td></tr>`,
            )}
          </tbody>
        </table>
      </div>`;
  }
}
publish({ CommoditySKUController });
