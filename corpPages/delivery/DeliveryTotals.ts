import { pricesHidden } from '../../app/session';
import { amountOf } from '../../pages/checkout/amounts';
import type { Numeric } from '../../records/decimal';
import { numberIn } from '../../records/quantityPair';
import { signedMoney } from '../../services/goods/productView';
import { html, shownField, type TemplateResult, textField, texts, toast, when } from '../../services/ui';
import type { DeliveryEditor } from './DeliveryEditor';
import { limitOf, type Rebate, realMoney, tooMuch } from './deliveryAmounts';

const t = texts('corpPages', 'deliveryTotals');

/** What a delivery comes to, with the amounts that the manager sets himself. */
export class DeliveryTotals {
  constructor(private readonly editor: DeliveryEditor) {}

  private typeRebate(rebate: Rebate, text: string) {
    const { document } = this.editor;
    const limit = limitOf(document, rebate);
    const isTooMuch = numberIn(text) > limit;
    if (isTooMuch) toast(tooMuch(document, rebate), 'error');
    this.editor.edit(({ delivery }) => {
      delivery[rebate] = isTooMuch ? limit : text;
    });
  }

  view(): TemplateResult {
    const { document, isPriced } = this.editor;
    const { delivery, left, hasFreight } = document;
    const shown = (label: string, amount: Numeric) => shownField({ label, value: signedMoney(amount) });
    // What is typed before the server has answered would be lost.
    const isFixed = pricesHidden() || !isPriced;
    const typed = (label: string, name: Rebate | 'fReight', changed: (text: string) => void, most?: number) =>
      isFixed || most === 0
        ? shown(label, amountOf(delivery, name))
        : textField({
            label,
            name,
            value: String(delivery[name] ?? ''),
            placeholder: String(most ?? 0),
            keyboard: 'decimal',
            decimals: 2,
            changed,
          });
    const rebate = (label: string, field: Rebate) =>
      typed(label, field, (text) => this.typeRebate(field, text), left[field]);
    const setFreight = (text: string) =>
      this.editor.edit((draft) => {
        draft.delivery.fReight = text;
      });
    return html`
      <section class="card delivery-amounts ${isPriced ? '' : 'unpriced'}">
        ${shown(t('合计金额'), amountOf(delivery, 'fTotalMoney'))} ${rebate(t('整单返利'), 'fRebateToOrderMoney')}
        ${when(hasFreight, () => typed(t('运费'), 'fReight', setFreight))}
        ${shown(t('实际发货金额'), amountOf({ fRealMoney: realMoney(document) }, 'fRealMoney'))}
        ${rebate(t('抵现返利'), 'fRebateToCashMoney')}
      </section>`;
  }
}
