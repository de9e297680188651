import { option } from '../../app/options';
import { session } from '../../app/session';
import { open } from '../../app/views';
import type { Numeric } from '../../records/decimal';
import type { OrderDetail } from '../../records/order';
import { pictureSize, price } from '../goods/productView';
import { html, icon, nothing, showPictures, type TemplateResult, texts, when } from '../ui';

const t = texts('services', 'lineDetails');

/** "×24瓶(2箱)" */
export function quantityInWords(
  line: Pick<OrderDetail, 'iQuantity' | 'iAuxUnitQuantity' | 'cProductUnitName' | 'cProductAuxUnitName' | 'oSKU'>,
): string {
  const { iQuantity = 0, iAuxUnitQuantity, cProductUnitName = '', cProductAuxUnitName, oSKU } = line;
  const auxName = cProductAuxUnitName || oSKU.oProductAuxUnit?.oUnit?.cName;
  const hasAux = option('OPENAUXUNIT') && iAuxUnitQuantity && auxName;
  return `×${iQuantity}${cProductUnitName}${hasAux ? `(${iAuxUnitQuantity}${auxName})` : ''}`;
}

/** A SKU's own picture can be looked at closely. */
export const ownPicture = ({ oSKU: { imgUrl } }: Pick<OrderDetail, 'oSKU'>) =>
  option('SHOWPRODUCTSKUIMAGE') && session.showImage && imgUrl
    ? { picture: imgUrl, openPicture: () => showPictures([pictureSize(imgUrl, 'PL')]) }
    : {};

/** Why a line costs less, and how much. What takes nothing off isn't named. */
export function lineDiscounts(discounts: [name: string, amount: Numeric][]): TemplateResult | typeof nothing {
  const shown = discounts.filter(([, amount]) => Number(amount) !== 0);
  if (shown.length === 0) return nothing;
  return html`
    <div class="line-discounts">${shown.map(([name, amount]) => html`<span>${name}${price(amount)}</span>`)}</div>`;
}

/**
 * What the tenant's own fields say of a line, as far as there is room, and the way to all of them.
 * With `isMissing` it says which of them is to be filled in.
 */
export const lineFields = (said: string | undefined, open: () => void, isMissing = false): TemplateResult => html`
  <button class="line-defines reach ${isMissing ? 'missing' : ''} ${said ? '' : 'short'}" @click=${open}>
    ${when(said, () => html`<span>${said}</span>`)}${t('更多')}${icon('chevron-right')}
  </button>`;

/** The way to what was remarked on the lines of a document. */
export const remarksFoot = (document: { cOrderNo?: string } | { cDeliveryNo: string }): TemplateResult => html`
  <footer class="line-foot">
    <button class="link" @click=${() => open('pages/viewRemarks.html', document)}>
      ${icon('message-square-text')}${t('查看商品备注')}
    </button>
  </footer>`;
