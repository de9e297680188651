/*
 * Lets the user set how much of each SKU of a rebate in goods the order takes. It works on its own
 * copy of the rebate from the page query: a typed quantity is written onto the SKU of that copy,
 * and `update` then draws everything again, limits and totals included. Quantities left from an
 * unsaved visit are put back first, and their prices are asked for anew. The caller gets nothing
 * until `confirm` hands back the lines.
 */
import { publish } from '../../../app/pageLoader';
import { type Page, Screen } from '../../../app/Screen';
import { orderingFor, pricesHidden } from '../../../app/session';
import { back } from '../../../app/views';
import { sum } from '../../../records/decimal';
import { type RebateReturnProduct, type RebateSku, takenOf, type UsableRebate } from '../../../records/rebate';
import { fetchUnitPrice } from '../../../services/goods/catalogueRequests';
import { quantityField } from '../../../services/goods/quantityField';
import { totalBar } from '../../../services/goods/totalBar';
import { documentBelow, UnsavedForm } from '../../../services/screens/UnsavedForm';
import { html, navbar, texts, toast } from '../../../services/ui';
import { inOrderCurrency } from '../amounts';
import { goodsLines, quantityOf, roomFor, rulesOf, take, takeLines, takenGoods, worthOf } from './rebateGoods';
import { grantedProduct } from './rebateGoodsView';

const t = texts('pages', 'rebateSelectProduct');

/** The goods that a rebate grants: how much of each the order takes. */
export class RebateSelectProductController extends Screen {
  private rebate!: UsableRebate;
  /** The SKUs whose price is known as it is now, or on its way. */
  private priced = new Set<RebateSku>();
  private readonly unsaved = new UnsavedForm<UsableRebate>();

  pageInit(page: Page) {
    // `take`, `takeLines` and `getPrice` write into the SKUs, so without this copy the caller's
    // rebate would change even when the user leaves without confirming.
    this.rebate = structuredClone(page.query.rebateOrder);
    this.priced = new Set();
    const left = this.unsaved.open(documentBelow(page, this.rebate.cRebateNo));
    this.unsaved.typed(this.rebate);
    if (!left) return;
    // Only the lines are carried over, matched by product and SKU id, so what is still available
    // comes from the rebate just handed in. The old lines bring their old prices along, hence the
    // requests that follow.
    takeLines(this.rebate, goodsLines(left));
    for (const sku of takenGoods(this.rebate).flatMap(({ skus }) => skus)) void this.getPrice(sku);
  }

  beforeRemove(page: Page) {
    if (page === this.page) this.unsaved.close();
  }

  override update() {
    inOrderCurrency(this.page.query.order, () => super.update());
  }

  /** The price may have changed since the rebate was granted. */
  private async getPrice(sku: RebateSku) {
    const { priced } = this;
    if (pricesHidden() || priced.has(sku)) return;
    // Marked before the request, so that leaving the field again meanwhile sends no second one.
    // Without an answer the mark goes, and the next time the field is left asks again.
    priced.add(sku);
    const price = await fetchUnitPrice(sku, sku.id, 0, this.rebate.agent);
    if (price == null) priced.delete(sku);
    else sku.fSalePrice = price;
    this.update();
  }

  private quantity(product: RebateReturnProduct, sku: RebateSku) {
    const enter = (quantity: ReturnType<typeof quantityOf>) => {
      take(sku, quantity);
      this.update();
    };
    // Worked out at each drawing, because the limit depends on the other SKUs: with 10 left and 6
    // taken of one, another gets 4.
    const rules = rulesOf(product, sku);
    // It was granted in cartons, and there are none any more.
    if (rules.entry === 'aux' && !rules.auxUnit) return t('已无辅助单位，不能使用');
    return quantityField({
      rules,
      quantity: quantityOf(sku),
      toNothing: true,
      changed: enter,
      left: (problem) => {
        if (problem === 'aboveLimit') toast(t('最多可输入{0}件', roomFor(product, sku)), 'tips');
        if (problem === 'missing') enter({ main: '0', aux: '0' });
        else void this.getPrice(sku);
      },
    });
  }

  private confirm() {
    this.unsaved.close();
    // `chooseRebateGoods` reads the lines under this same number. An empty list means that nothing
    // is taken, while undefined means that no choice was made.
    void back({ selected: { [this.rebate.cRebateNo]: goodsLines(this.rebate) } });
  }

  view() {
    const products = this.rebate.lsRebateReturnProducts ?? [];
    const pieces = sum(products.map((product) => takenOf(product, product.lsSkusList)));
    const worth = sum(products.flatMap(({ lsSkusList }) => lsSkusList.map(worthOf)));
    return html`
      ${navbar({ title: t('选择商品'), note: orderingFor() })}
      <div class="page-content">
        ${products.map(
          (product) => html`
            <section class="card">
              ${grantedProduct(product, product.lsSkusList, (sku) => this.quantity(product, sku))}
            </section>`,
        )}
      </div>
      ${totalBar({
        amount: worth,
        note: t('{0}件', pieces),
        button: { text: t('确定'), tapped: () => this.confirm() },
      })}`;
  }
}
publish({ RebateSelectProductController });
