import type { Order } from '../../records/order';

/** What a tap asks for: to keep the order for later, or to send it. */
export type Sending = 'save' | 'submit';

/**
 * The order as it is sent: codes and ids in the fields where the server looks for them. Once there are memos,
 * a remark is another of them.
 */
export function toSend(order: Order): Order {
  const { cBank, oPayWayCode, oSettlementWay, oShippingChoice, oOrderMemos, cRemark = '' } = order;
  return {
    ...order,
    cRemark: oOrderMemos?.length ? undefined : cRemark,
    iBankId: cBank?.id ?? null,
    ...(oPayWayCode?.cCode && { cOrderPayType: oPayWayCode.cCode }),
    ...(oSettlementWay?.id && { iSettlementId: oSettlementWay.id }),
    ...(oShippingChoice?.cCode && { cShippingChoiceCode: oShippingChoice.cCode, shippingChoiceId: oShippingChoice.id }),
  };
}

/** What decides on the ways on from an order that has been sent. */
export interface ResultConditions {
  sending: Sending;
  pricesHidden: boolean;
  /** The user's right. */
  mayPay: boolean;
  /** The order's business has options, and these are among them. */
  biz?: { entersPayment: boolean; paysOnceConfirmed: boolean };
  /** It goes through a channel relation. */
  isRelationOrder: boolean;
  /** A partner's page takes payments, also of orders that the supplier opposes. */
  partnerPays: boolean;
}

export type NextStep = 'view' | 'pay' | 'partnerPay' | 'goOn';

/** Whether the order leads straight to its payment. */
export function paysAtOnce(order: Order, conditions: ResultConditions): boolean {
  const { sending, pricesHidden, mayPay, biz, isRelationOrder } = conditions;
  return (
    sending === 'submit' &&
    mayPay &&
    order.oPayWayCode?.cCode === 'FIRSTPAY' &&
    order.cNextStatus !== 'OPPOSE' &&
    Number(order.fPayMoney) > 0 &&
    !!biz?.entersPayment &&
    !biz.paysOnceConfirmed &&
    !isRelationOrder &&
    !pricesHidden
  );
}

/** What the user is offered once a new order has been taken. */
export function nextSteps(order: Order, conditions: ResultConditions): NextStep[] {
  const { sending, pricesHidden, mayPay, biz, isRelationOrder, partnerPays } = conditions;
  const payable = sending === 'submit' && !pricesHidden && !isRelationOrder && Number(order.fPayMoney ?? 0) !== 0;
  if (order.cNextStatus === 'OPPOSE') {
    return payable && partnerPays && Number(order.fPayMoney) > 0 ? ['partnerPay', 'goOn'] : ['goOn'];
  }
  const isPaid = ['FINISHPAYMENT', 'CONFIRMPAYMENT_ALL'].includes(order.cPayStatusCode ?? '');
  const offersPayment = payable && !isPaid && mayPay && !!biz && !biz.paysOnceConfirmed;
  return offersPayment ? ['view', 'pay', 'goOn'] : ['view', 'goOn'];
}
