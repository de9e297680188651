import { session } from '../../../app/session';
import { FloatCalc, type Numeric } from '../../../records/decimal';
import type { OrderDetail } from '../../../records/order';
import { unitPreciseCalc } from '../../../records/unit';
import { price } from '../../../services/goods/productView';
import { dialog, html, textField, texts, when } from '../../../services/ui';
import { amountAt, specialDiscount } from './priceEdits';

const t = texts('pages', 'editAmount');

const rounded = (amount: Numeric, decimals: number) => unitPreciseCalc(amount, decimals, 0);

/** Lets the user type what a line costs, by the piece or as a whole. Answers with the new amount. */
export async function editAmount(line: OrderDetail): Promise<string | undefined> {
  const { pricePrecision = 2, unitPricePrecision = 2 } = session.pricePrecision ?? {};
  const before = String(line.fSalePayMoney ?? 0);
  let amount = before;
  let unitPrice = rounded(line.fTransactionPrice ?? 0, unitPricePrecision);

  const isChanged = await dialog({
    title: line.cProductName,
    content: (layer) => {
      const special = FloatCalc.add(FloatCalc.sub(before, amount), specialDiscount(line));
      const typeUnitPrice = (text: string) => {
        unitPrice = text;
        amount = amountAt(line, text, pricePrecision);
        layer().update();
      };
      const typeAmount = (text: string) => {
        amount = text;
        unitPrice = rounded(FloatCalc.divide(text, line.iQuantity), unitPricePrecision);
        layer().update();
      };
      return html`
        <div class="line-amounts">
          ${textField({
            label: t('成交价'),
            value: unitPrice,
            keyboard: 'decimal',
            decimals: unitPricePrecision,
            changed: typeUnitPrice,
          })}
          ${textField({
            label: t('金额'),
            value: amount,
            keyboard: 'decimal',
            decimals: pricePrecision,
            changed: typeAmount,
          })}
          ${when(special !== 0, () => html`<p class="line-special">${t('特殊优惠')}${price(special)}</p>`)}
        </div>`;
    },
    buttons: [
      { text: t('取消'), value: false },
      { text: t('确定'), value: true, strong: true, check: () => amount !== '' },
    ],
  });
  return isChanged && Number(amount) !== Number(before) ? amount : undefined;
}
