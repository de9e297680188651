import { option } from '../../app/options';
import type { Numeric } from '../../records/decimal';
import type { OrderDetail } from '../../records/order';
import { price } from '../goods/productView';
import { html, nothing, type TemplateResult } from '../ui';

/** "×24瓶(2箱)" */
export function quantityInWords(line: OrderDetail): string {
  const { iQuantity, iAuxUnitQuantity, cProductUnitName = '', cProductAuxUnitName, oSKU } = line;
  const auxName = cProductAuxUnitName || oSKU.oProductAuxUnit?.oUnit.cName;
  const hasAux = option('OPENAUXUNIT') && iAuxUnitQuantity && auxName;
  return `×${iQuantity}${cProductUnitName}${hasAux ? `(${iAuxUnitQuantity}${auxName})` : ''}`;
}

/** Why a line costs less, and how much. What takes nothing off isn't named. */
export function lineDiscounts(discounts: [name: string, amount: Numeric][]): TemplateResult | typeof nothing {
  const shown = discounts.filter(([, amount]) => Number(amount) !== 0);
  if (shown.length === 0) return nothing;
  return html`
    <div class="line-discounts">${shown.map(([name, amount]) => html`<span>${name}${price(amount)}</span>`)}</div>`;
}
