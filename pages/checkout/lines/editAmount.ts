/*
 * Opens a dialog with two fields, unit price and amount, that follow each other, and answers the
 * amount as text. Typing in one recalculates the other and draws the dialog again. The order
 * itself is not changed here; that is left to the caller.
 */
import { session } from '../../../app/session';
import { FloatCalc } from '../../../records/decimal';
import type { Order, OrderDetail } from '../../../records/order';
import { price, unitPriceText } from '../../../services/goods/productView';
import { dialog, html, textField, texts, when } from '../../../services/ui';
import { inOrderCurrency } from '../amounts';
import { amountAt, specialDiscount } from './priceEdits';

const t = texts('pages', 'editAmount');

/**
 * Read at each call, so the session's settings of that moment count; without them both fields take
 * two decimals.
 */
const decimals = () => session.pricePrecision ?? { pricePrecision: 2, unitPricePrecision: 2 };

/** Lets the user type what a line costs, by the piece or as a whole. Answers with the new amount. */
export async function editAmount(order: Order, line: OrderDetail): Promise<string | undefined> {
  const { pricePrecision, unitPricePrecision } = decimals();
  const before = String(line.fSalePayMoney ?? 0);
  let amount = before;
  let unitPrice = unitPriceText(line.fTransactionPrice ?? 0);

  const isChanged = await dialog({
    title: line.cProductName,
    content: (layer) => {
      // The special discount grows by what is taken off now. From 100 down to 90, with 5 granted
      // before, it shows 100 - 90 + 5 = 15. An emptied amount hides it.
      const special = amount && FloatCalc.add(FloatCalc.sub(before, amount), specialDiscount(line));
      const typeUnitPrice = (text: string) => {
        unitPrice = text;
        amount = text && amountAt(line, text, pricePrecision);
        layer().update();
      };
      const typeAmount = (text: string) => {
        amount = text;
        // An amount of 90 for 4 pieces gives 22.5 each; an emptied field empties the other, too,
        // instead of dividing nothing.
        unitPrice = text && unitPriceText(FloatCalc.divide(text, line.iQuantity));
        layer().update();
      };
      return html`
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
        ${when(special, () => inOrderCurrency(order, () => html`<p class="line-special">${t('特殊优惠')}${price(special)}</p>`))}`;
    },
    buttons: [
      { text: t('取消'), value: false },
      { text: t('确定'), value: true, strong: true, check: () => amount !== '' },
    ],
  });
  // Compared as numbers, so '90.00' in place of '90' is no change. Cancelling and an unchanged
  // amount both answer undefined.
  return isChanged && Number(amount) !== Number(before) ? amount : undefined;
}
