/*
 * Works out the action buttons of one order on the detail screen. The side in use picks one of two
 * tables, whose rows name an action, its text, the right it needs and whether the order allows it
 * now. Rows that pass both tests become buttons, the tenant's own buttons are added behind them,
 * and the whole goes through emphasised together with the list of leading actions. Nothing is kept
 * between calls, so a changed order or changed conditions need a new call.
 */
import type { Rights, Side } from '../../../app/session';
import { buttonsOnOrder, type FieldDefinition } from '../../../records/defines';
import type { Order } from '../../../records/order';
import type { ActionButton } from '../../../services/documents/actionBar';
import { emphasised } from '../../../services/documents/emphasised';
import { texts } from '../../../services/ui/texts';

const t = texts('pages', 'orderButtons');

/** What decides on the buttons of an order besides the order itself. */
export interface ButtonConditions {
  side: Side;
  /** He orders through a channel relation. */
  isRelationOrder: boolean;
  /** Those of the user's side. */
  rights: Rights;
  /**
   * Takes away the way to pay on either side, even if the order has isShowPayBtn.
   */
  pricesHidden: boolean;
  /** Delivering and collecting take one tap. */
  isSimple: boolean;
  /** The customer has paid something that the supplier has not confirmed yet. */
  hasWaitingReceipt: boolean;
}

/**
 * The kinds that the built-in rows can have. The tenant's buttons carry the names of their
 * definitions instead, so whoever handles a press must expect other kinds too.
 */
export type OrderAction =
  | 'confor'
  | 'reject'
  | 'del'
  | 'edit'
  | 'confirmBack'
  | 'close'
  | 'open'
  | 'createDelivery'
  | 'confirmPayments'
  | 'payfor'
  | 'toShoppingCart'
  | 'SaleReturn'
  | 'submitfor'
  | 'received';

/** What leads an order on, the most urgent first. */
const LEADING_ON: string[] = [
  'confor',
  'submitfor',
  'createDelivery',
  'payfor',
  'received',
  'toShoppingCart',
] satisfies OrderAction[];

/**
 * isPossible is unknown because it is often a flag that may be absent, or a chain of conditions.
 * Just its truthiness counts.
 */
type Row = [kind: OrderAction, text: string, right: string, isPossible: unknown];

/**
 * Serves a manager in his own name as well as on behalf of a customer. Closing, opening, rolling
 * back and delivering need the side company; deleting, buying again and returning need onBehalf.
 * Confirming, rejecting, editing and paying don't ask which of the two it is.
 */
function managerRows(order: Order, conditions: ButtonConditions): Row[] {
  const { side, isRelationOrder, isSimple, pricesHidden, hasWaitingReceipt } = conditions;
  const forCompany = side === 'company';
  const isOnBehalf = side === 'onBehalf';
  // The sequence of the rows is the sequence of the buttons before emphasised gets them. A
  // submitted order with isShowDelBtn shows no 删除 to a manager in his own name, because that row
  // also asks for isOnBehalf.
  return [
    ['confor', t('确认订单'), 'orderConfirm', order.isShowConfirmBtn],
    ['reject', t('驳回'), 'orderReject', order.isShowOpposeBtn],
    ['del', t('删除'), 'agentOrderDel', isOnBehalf && order.isShowDelBtn],
    ['edit', t('编辑'), 'orderModify', order.cNextStatus === 'CONFIRMORDER'],
    ['confirmBack', t('回退'), 'orderReturn', forCompany && order.isShowOrderRollBack],
    ['close', t('关闭'), 'closedOrderDetail', forCompany && order.isShowClosedDetail],
    ['open', t('打开'), 'openOrderDetail', forCompany && order.isShowOpenDetail],
    [
      'createDelivery',
      isSimple ? t('一键发货') : t('发货'),
      'createDeliveryOrder',
      forCompany && order.isShowCreateDeliveryBtn,
    ],
    ['confirmPayments', t('一键收款'), 'receivablesConfrim', forCompany && isSimple && hasWaitingReceipt],
    ['payfor', t('去付款'), 'orderPay', order.isShowPayBtn && !isRelationOrder && !pricesHidden],
    ['toShoppingCart', t('再次购买'), 'agentBuyProduct', isOnBehalf],
    ['SaleReturn', t('退货'), 'agentOrderReturns', isOnBehalf && order.isShowSaleReturnBtn],
  ];
}

/**
 * The same kind can need another right here than in managerRows: edit asks for agentOrderModify,
 * not orderModify. A customer may also edit while the order is still at SUBMITORDER, which a
 * manager may not.
 */
function customerRows(order: Order, { pricesHidden }: ButtonConditions): Row[] {
  // Without a next status the empty text matches none of the states below, so neither editing nor
  // the receipt is offered.
  const { cNextStatus = '' } = order;
  return [
    ['toShoppingCart', t('再次购买'), 'agentBuyProduct', true],
    ['submitfor', t('提交'), 'agentOrderSubmit', order.isShowAgentUserSubmitBtn],
    ['edit', t('编辑'), 'agentOrderModify', ['CONFIRMORDER', 'SUBMITORDER'].includes(cNextStatus)],
    ['del', t('删除'), 'agentOrderDel', order.isShowDelBtn],
    ['SaleReturn', t('退货'), 'agentOrderReturns', order.isShowSaleReturnBtn],
    ['received', t('查看收货单'), 'agentDeliveryList', cNextStatus === 'TAKEDELIVERY'],
    ['payfor', t('去付款'), 'agentOrderPay', order.isShowPayBtn && !pricesHidden],
  ];
}

/** The tenant's own buttons. */
function definedButtons(definitions: FieldDefinition[], side: Side): ActionButton[] {
  // Acting on behalf of a customer counts as the supplier's side here: the flag is false for the
  // side customer alone.
  const buttons = buttonsOnOrder(definitions, side !== 'customer');
  return buttons.map(({ name, showCaption }) => ({ kind: name, text: showCaption }));
}

/** What the user can do with an order, the most important first. */
export function orderButtons(
  order: Order,
  conditions: ButtonConditions,
  definitions: FieldDefinition[],
): ActionButton[] {
  const { side, rights } = conditions;
  const rows = side === 'customer' ? customerRows(order, conditions) : managerRows(order, conditions);
  // A built-in row needs both the state of the order and the right. The tenant's buttons are not
  // checked against the rights, so they appear even for a user who has none.
  const buttons: ActionButton[] = [
    ...rows.filter(([, , right, isPossible]) => isPossible && rights[right]).map(([kind, text]) => ({ kind, text })),
    ...definedButtons(definitions, side),
  ];
  return emphasised(buttons, LEADING_ON);
}
