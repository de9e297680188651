import type { Rights } from '../../../app/session';
import type { OrderRowFlags } from '../../../records/order';
import { texts } from '../../../services/ui/texts';

const t = texts('pages', 'orderRowButtons');

/** What decides on the buttons of an order in a list besides the order itself. */
export interface RowConditions {
  isStaff: boolean;
  /** He orders through a channel relation. */
  isRelationOrder: boolean;
  /** Those of a customer, also while a manager acts for him. */
  rights: Rights;
  /** The user's right to pay, whichever side he is on. */
  mayPay: boolean;
  pricesHidden: boolean;
  /** An order is paid only once the supplier has confirmed it. */
  paysConfirmedOnly: boolean;
}

export type RowAction = 'edit' | 'del' | 'submitfor' | 'payfor' | 'SaleReturn';

export interface RowButton {
  kind: RowAction;
  text: string;
}

/** What can be done with an order right in the list. */
export function orderRowButtons(flags: OrderRowFlags, conditions: RowConditions): RowButton[] {
  const { cNextStatus, cPayStatusCode = '', isShowPayBtn, isShowSaleReturnBtn, isDeliverying } = flags;
  const { isStaff, isRelationOrder, rights, mayPay, pricesHidden, paysConfirmedOnly } = conditions;
  const isSaved = cNextStatus === 'SUBMITORDER';
  const isSubmitted = cNextStatus === 'CONFIRMORDER';
  const isPayable =
    isShowPayBtn &&
    !['FINISHPAYMENT', 'CONFIRMPAYMENT_ALL'].includes(cPayStatusCode) &&
    !(paysConfirmedOnly && (isSaved || isSubmitted));
  const isReturnable = cNextStatus === 'TAKEDELIVERY' || isDeliverying || (cNextStatus === 'ENDORDER' && !isStaff);
  const rows: [kind: RowAction, text: string, isPossible: unknown][] = [
    ['edit', t('编辑'), (isSubmitted || isSaved) && rights.agentOrderModify],
    ['del', t('删除'), isSubmitted && rights.agentOrderDel],
    ['submitfor', t('提交'), isSaved && rights.agentOrderSubmit],
    ['payfor', t('去付款'), isPayable && mayPay && !isRelationOrder && !pricesHidden],
    ['SaleReturn', t('退货'), isReturnable && isShowSaleReturnBtn && rights.agentOrderReturns],
  ];
  return rows.filter(([, , isPossible]) => isPossible).map(([kind, text]) => ({ kind, text }));
}
