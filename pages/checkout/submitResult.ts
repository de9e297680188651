/*
 * Leads the user on once the server has taken an order. A changed order gets a short notice and
 * the screen is left; a new one either goes straight to its payment or gets a dialog whose answer
 * picks the next page. The choice itself is made by the rules in submitRules, which get the order
 * and a set of conditions gathered here from options, rights, session and settings.
 */
import { cache } from '../../app/cache';
import { option, options } from '../../app/options';
import { rest } from '../../app/rest';
import { format, router } from '../../app/router';
import { isStaff, ownRights, pricesHidden, session } from '../../app/session';
import { settings } from '../../app/settings';
import { backStatus } from '../../app/shell/backKey';
import { back, replaceWith } from '../../app/views';
import type { Order } from '../../records/order';
import { frames } from '../../services/device/frames';
import { documentPage, orderPayment } from '../../services/documents/documentPages';
import { currencySign, inCurrencyOf, price } from '../../services/goods/productView';
import { closeLayers, dialog, html, showError, texts, when } from '../../services/ui';
import { amountOf, inOrderCurrency } from './amounts';
import { type NextStep, nextSteps, paysAtOnce, type ResultConditions, type Sending } from './submitRules';

const t = texts('pages', 'submitResult');

/** How long the user sees that his changes were taken. */
const SHOWN = 2000;

/**
 * Boils the app's state down to plain values, so that the rules can run without it. Where no
 * options are found for the order's business, biz stays undefined, and the rules then neither lead
 * to nor offer the ordinary payment.
 */
function conditionsOf({ bizId }: Order, sending: Sending): ResultConditions {
  const biz = options.biz[bizId ?? ''];
  return {
    sending,
    pricesHidden: pricesHidden(),
    mayPay: !!ownRights()[isStaff() ? 'orderPay' : 'agentOrderPay'],
    biz: biz && { entersPayment: !!biz.ENTERPAYMENT, paysOnceConfirmed: !!biz.ORDERPAYFORCONFIRM },
    isRelationOrder: session.isRelationOrder,
    partnerPays: !!settings.runtime.redirectNorvalePay && !option('ORDERPAYFORCONFIRM'),
  };
}

const pay = (order: Order) =>
  replaceWith(orderPayment(order), {
    agent: { id: order.iAgentId, cName: order.agentName, bizId: order.oAgent?.bizId },
  });

/** Opens the partner's own payment page over the screen. */
async function payAtPartner(order: Order): Promise<void> {
  const url = format(router.HTTP_AGENT_INITTHIRDURL, 1);
  const reply = await rest.getJSON<string | null>({ url, isAwaited: true, error: showError });
  // Without data there is nothing to append to the partner's address, so no page opens; showTaken
  // goes back all the same.
  if (!reply?.data) return;
  frames({
    url: `${settings.runtime.redirectNorvalePay}${reply.data}`,
    name: t('Norvale支付'),
    isFullScreen: true,
    autoRedirect: true,
    data: { data: { order } },
  });
}

/**
 * Gives back a function instead of a template, so that the price and the currency sign are worked
 * out inside the currency wrapper that calls it. 元 is added only where there is no sign.
 */
const numberAndAmount = (order: Order, note?: string) => () =>
  html`
  <p class="dialog-text">${order.cOrderNo}</p>
  <p>${price(amountOf(order, 'fPayMoney'))}${when(!currencySign(), () => t('元'))}</p>
  ${when(note, () => html`<p class="dialog-note">${note}</p>`)}`;

/** Tells that a saved order has been changed, and leaves it. */
export async function showChanged(order: Order): Promise<void> {
  // The dialog has no buttons, so this closes it if the user doesn't.
  const timer = setTimeout(() => closeLayers('dialog'), SHOWN);
  await dialog({
    kind: 'success',
    title: t('修改成功！'),
    content: () => inCurrencyOf(order, numberAndAmount(order)),
    closable: true,
    buttons: [],
  });
  // If the user closes the dialog after 500 ms, the timer would still fire 1500 ms later and could
  // close a dialog of the next page.
  clearTimeout(timer);
  await back();
}

/** Leads on from a new order that the server has taken as it was `sent`. */
export async function showTaken(order: Order, sending: Sending, sent: Order): Promise<void> {
  const conditions = conditionsOf(order, sending);
  if (paysAtOnce(order, conditions)) {
    await pay(order);
    return;
  }
  const names: Record<NextStep, string> = {
    view: t('查看订单'),
    pay: t('去付款'),
    partnerPay: t('去付款'),
    goOn: t('继续订货'),
  };
  // Holds only while the dialog is open; it is put back before any step below changes the page.
  backStatus.free = false;
  const step = await dialog<NextStep>({
    kind: 'success',
    title: t('保存成功！'),
    // The currency follows the order as it was sent, number and amount the one that was taken.
    content: () => inOrderCurrency(sent, numberAndAmount(order, t('您还可以'))),
    closable: true,
    buttons: nextSteps(order, conditions).map((value) => ({ text: names[value], value, strong: value !== 'goOn' })),
  });
  backStatus.free = true;
  switch (step) {
    case 'view':
      cache.del('orderListSearchParams');
      await replaceWith(documentPage('order', order.cOrderNo!));
      break;
    case 'pay':
      await pay(order);
      break;
    case 'partnerPay':
      await payAtPartner(order);
      // The partner's page lies over this screen, which still has to be left.
      await back();
      break;
    case 'goOn':
      await replaceWith('pages/products.html?dataType=allProduct');
      break;
    // Reached when the dialog is closed without a choice.
    default:
      await back();
  }
}
