/*
 * Draws the card with a delivery's amounts and writes what the manager types there back into the
 * shared draft. An amount appears as plain text or as a field, and each field hands its text to a
 * handler that edits the draft through the editor. The order rebate and the freight take a common
 * path, because both alter what is left to pay and with it the limit of the cash rebate. The cash
 * rebate is written directly, and what is typed there decides whether it goes on following that
 * limit.
 */
import { pricesHidden } from '../../app/session';
import { amountOf } from '../../pages/checkout/amounts';
import type { Numeric } from '../../records/decimal';
import type { Delivery } from '../../records/delivery';
import { numberIn } from '../../records/quantityPair';
import type { RebateField } from '../../records/rebate';
import { signedMoney } from '../../services/goods/productView';
import { html, shownField, type TemplateResult, textField, texts, toast, when } from '../../services/ui';
import { limitOf, realMoney, tooMuch } from './deliveryAmounts';
import type { DeliveryEditor } from './deliveryDraft';

const t = texts('corpPages', 'deliveryTotals');

/** What a delivery comes to, with the amounts that the manager sets himself. */
export class DeliveryTotals {
  constructor(private readonly editor: DeliveryEditor) {}

  private typeRebate(rebate: RebateField, text: string) {
    const { document } = this.editor;
    const limit = limitOf(document, rebate);
    const isTooMuch = numberIn(text) > limit;
    if (isTooMuch) toast(tooMuch(document, rebate), 'error');
    // An amount above the limit gives way to the limit itself: with 10 allowed, a typed 12 becomes
    // 10.
    const amount = isTooMuch ? limit : text;
    if (rebate === 'fRebateToOrderMoney') this.change({ [rebate]: amount });
    else
      this.editor.edit((draft) => {
        // Only the cash rebate comes here. Typing 15 of a possible 20 sets the mark below, typing
        // 20 clears it.
        draft.delivery[rebate] = amount;
        // A field that is left empty where nothing can be used says nothing.
        if (text || limit) draft.hasLessCash = !numberIn(text) || numberIn(text) < limit;
      });
  }

  /** Changes what there is to pay. All of the cash rebate stays in use until the manager has typed less of that. */
  private change(amounts: Partial<Pick<Delivery, 'fRebateToOrderMoney' | 'fReight'>>) {
    this.editor.edit((draft) => {
      Object.assign(draft.delivery, amounts);
      // Must follow the assignment, since the limit is worked out from the new amounts. With a
      // total of 40 and 20 left of the cash rebate, lowering the order rebate from 30 to 10 raises
      // the cash rebate from 10 to 20.
      if (!draft.hasLessCash) draft.delivery.fRebateToCashMoney = limitOf(draft, 'fRebateToCashMoney');
    });
  }

  view(): TemplateResult {
    const { document, isPriced, hasFailed } = this.editor;
    const { delivery, left, hasFreight } = document;
    const isHidden = pricesHidden();
    const shown = (label: string, amount: Numeric) => shownField(label, signedMoney(amount));
    const typed = (label: string, name: RebateField | 'fReight', changed: (text: string) => void, placeholder = '0') =>
      textField({
        label,
        name,
        value: String(delivery[name] || ''),
        placeholder,
        keyboard: 'decimal',
        decimals: 2,
        changed,
      });
    // What is typed before the server has answered would be lost.
    const rebate = (label: string, field: RebateField) =>
      isHidden || !isPriced || left[field] === 0
        ? shown(label, amountOf(delivery, field))
        : typed(label, field, (text) => this.typeRebate(field, text), t('最多{0}', limitOf(document, field)));
    const setFreight = (fReight: string) => this.change({ fReight });
    // Freight can be typed before the price is there, unlike the rebates: takeAmounts overwrites
    // only the total and the two rebates.
    const freight = () =>
      isHidden ? shown(t('运费'), amountOf(delivery, 'fReight')) : typed(t('运费'), 'fReight', setFreight);
    return html`
      <section class="card delivery-amounts ${isPriced ? '' : 'unpriced'}">
        ${shown(t('合计金额'), amountOf(delivery, 'fTotalMoney'))} ${rebate(t('整单返利'), 'fRebateToOrderMoney')}
        ${when(hasFreight, freight)}
        ${shown(t('实际发货金额'), amountOf({ fRealMoney: realMoney(document) }, 'fRealMoney'))}
        ${rebate(t('抵现返利'), 'fRebateToCashMoney')}
        ${when(hasFailed, () => html`<p class="cell cell-note">${t('金额待更新')}</p>`)}
      </section>`;
  }
}
