/*
 * Draws one scanned code as a row that can be swiped to delete it: the barcode, an error mark, a
 * message, the choice of a SKU where there is one to make, and the count. It keeps no state; what
 * the user does goes to the callbacks, and the caller draws the row again with new values.
 */
import type { CodeSku, ScanCode } from '../../records/scanCode';
import { goodsLine } from '../../services/goods/goodsLine';
import { html, icon, stepper, swipeRow, type TemplateResult, texts, toast, when } from '../../services/ui';

const t = texts('pages', 'codeRow');

interface CodeActions {
  /** The count as it is typed; absent while it is no field. */
  typed?: string;
  openField: () => void;
  enter: (text: string) => void;
  leave: () => void;
  choose: () => void;
  remove: () => void;
}

/** "口味:原味 规格:500g" */
export const specsOf = ({ lsSkuSpecItems }: CodeSku): string =>
  (lsSkuSpecItems ?? []).map(({ oSpec, cSpecItemName }) => `${oSpec?.cName ?? ''}:${cSpecItemName}`).join(' ');

/** A scanned code with its count, and with what the user has to do about it. */
export function codeRow(code: ScanCode, actions: CodeActions): TemplateResult {
  const { barcode, count, hasError, message, hasChoose, chooseSource } = code;
  // The first SKU marked as checked names the button; with none marked it asks the user to choose.
  const picked = chooseSource?.find(({ ischeck }) => ischeck);
  const choice = () => html`
    <button class="goods-choice reach" @click=${actions.choose}>
      <span>${picked ? `${picked.oProduct?.cName ?? ''} ${specsOf(picked)}` : t('选择商品')}</span>${icon('chevron-down')}
    </button>`;
  // The typed text goes before the count, so an emptied field stays empty ("" is not undefined).
  // The callback that opens the field is passed only while there is no typed text.
  const field = stepper({
    value: actions.typed ?? String(count),
    min: 1,
    label: t('{0}的数量', barcode),
    changed: actions.enter,
    left: actions.leave,
    refused: () => toast(t('输入数字不合法，请重新输入'), 'tips'),
    open: actions.typed === undefined ? actions.openField : undefined,
  });
  const line = goodsLine({
    name: barcode,
    picture: false,
    before: when(hasError, () => html`<span class="scan-fault">${icon('circle-alert')}</span>`),
    note: when(message, () => html`<span class="scan-message">${message}</span>`),
    more: when(hasChoose, choice),
  });
  return swipeRow(html`<div class="cell scan-code">${line}${field}</div>`, { text: t('删除'), tapped: actions.remove });
}
