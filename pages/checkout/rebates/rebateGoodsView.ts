/*
 * Draws one product of a rebate: its name, code and picture with the available and used
 * quantities, then a row for each SKU passed in. What stands in the quantity cell is up to the
 * caller, whose callback runs for each row while the template is built.
 */
import type { RebateReturnProduct, RebateSku } from '../../../records/rebate';
import { goodsLine, skuLine } from '../../../services/goods/goodsLine';
import { masked } from '../../../services/goods/productView';
import { html, type TemplateResult, texts } from '../../../services/ui';
import { unitName, worthOf } from './rebateGoods';

const t = texts('pages', 'rebateGoodsView');

/** A product that a rebate grants, with some of its SKUs and how much of each is taken. */
export function grantedProduct(
  product: RebateReturnProduct,
  skus: RebateSku[],
  quantity: (sku: RebateSku) => unknown,
): TemplateResult {
  const { cProductName, cProductCode, iSurplusQuantity, iUsedQuantity, oProduct } = product;
  // The unit of the grant, perhaps cartons, while the rows below price by the main unit: 2.5
  // cartons of 12 at 4.5 a bottle amount to 30 × 4.5 = 135.
  const unit = unitName(product);
  const row = (sku: RebateSku) =>
    skuLine({
      specification: [sku.cSpecDescription, sku.cCode && `${t('编码')}:${sku.cCode}`].filter(Boolean).join(';'),
      unitPrice: sku.fSalePrice,
      unitName: oProduct.oUnit?.cName,
      amountLabel: t('折合金额:'),
      amount: masked(worthOf(sku)),
      quantity: html`<div class="rebate-taken">${t('本次使用')} ${quantity(sku)}</div>`,
    });
  return html`
    <div class="rebate-goods">
      ${goodsLine({
        name: cProductName,
        code: cProductCode,
        picture: oProduct.imgUrl,
        more: html`
          <div class="goods-note">
            ${t('可用数量:')}${iSurplusQuantity}${unit} ${t('已用数量:')}${iUsedQuantity}${unit}
          </div>`,
      })}
      ${skus.map(row)}
    </div>`;
}
