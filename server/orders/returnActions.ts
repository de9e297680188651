/*
 * Moves a sale return from one state to the next at the request of a customer or a manager. A
 * return goes from SUBMITSALERETURN through CONFIRMSALERETURNORDER and SALERETURNING to
 * ENDSALERETURN; while submitted it can also be opposed or deleted, and a confirmed one can be put
 * back to submitted. Each endpoint is built by action, which makes all checks before its change
 * runs.
 */
import { router } from '../../app/router';
import type { SaleReturnStatus } from '../../records/saleReturn';
import { checkRight, type Side } from '../asker';
import { type Call, type Endpoint, post, refuse } from '../endpoints';
import { findReturn, type StoredReturn, statusNames } from './returns';

export const seed = () => ({});

interface Body {
  cSaleReturnNo: string;
  opposeMemo?: string;
  /** One of the customer's own warehouses. */
  stockId?: number | string;
}

/** What moves a return on: from which state, by whom, with which right. */
const action = (
  path: string,
  [from, by, right]: [from: SaleReturnStatus, by: Side, right?: string],
  change: (found: StoredReturn, call: Call<Body>) => void,
): Endpoint =>
  post(path, (call: Call<Body>) => {
    const found = findReturn(call, call.body.cSaleReturnNo);
    checkRight(call.asker, by, right);
    // The state is compared when the request arrives, so a repeated or outdated request is
    // refused: a second approval no longer finds SUBMITSALERETURN.
    if (found.cSaleReturnStatus !== from) {
      throw refuse(`退货单${statusNames[found.cSaleReturnStatus]}，不能进行此操作`);
    }
    change(found, call);
  });

/**
 * For steps that change nothing but the state.
 */
const reach = (status: SaleReturnStatus) => (found: StoredReturn) => {
  found.cSaleReturnStatus = status;
};

export const endpoints: Endpoint[] = [
  action(
    router.HTTP_SALERETURN_OPPOSE,
    ['SUBMITSALERETURN', 'manager', 'returnedPurchaseReject'],
    (found, { body }) => {
      const reason = body.opposeMemo?.trim();
      // A reason of blanks alone is trimmed to nothing and refused, before the return is touched.
      if (!reason) throw refuse('请输入驳回理由');
      found.cOpposeMemo = reason;
      found.cSaleReturnStatus = 'OPPOSESALERETURN';
    },
  ),

  action(
    router.HTTP_SALERETURN_APPROVE,
    ['SUBMITSALERETURN', 'manager', 'returnedPurchaseConfirm'],
    reach('CONFIRMSALERETURNORDER'),
  ),

  action(
    router.HTTP_SALERETURN_DEL,
    ['SUBMITSALERETURN', 'buyer', 'agentOrderReturnDel'],
    (found, { world: { returns } }) => {
      // found is the very object from the list, which indexOf needs to find its place.
      returns.splice(returns.indexOf(found), 1);
    },
  ),

  action(
    router.HTTP_SALERETURN_CONFIRMBACK,
    ['CONFIRMSALERETURNORDER', 'anyManager', 'salereturnConfirmBack'],
    reach('SUBMITSALERETURN'),
  ),

  action(
    router.HTTP_SALERETURN_BACK,
    ['CONFIRMSALERETURNORDER', 'buyer', 'agentOrderReturnExeute'],
    (found, { body }) => {
      // A missing or unreadable id becomes NaN and, like 0, is stored as undefined.
      found.deliveryStockId = Number(body.stockId) || undefined;
      found.cSaleReturnStatus = 'SALERETURNING';
    },
  ),

  action(router.HTTP_SALERETURN_CONFIRM, ['SALERETURNING', 'manager'], reach('ENDSALERETURN')),
];
