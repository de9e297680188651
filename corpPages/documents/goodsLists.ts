import { maskPrices } from '../../app/reply';
import { router } from '../../app/router';
import { session } from '../../app/session';
import type { OrderRow } from '../../records/order';
import { type ConditionsOf, listBy } from '../../services/documents/kinds/listBy';
import type { DocumentType } from '../../services/documents/list/documentType';

/** What the lists of the supplier and those of his channel have in common. */

/** By what a manager searches any orders. */
export const orderFields = [
  'orderNo',
  'orderStartDate',
  'orderEndDate',
  'orderConfirmStart',
  'orderConfirmEnd',
  'hopeReceiveStartDate',
  'hopeReceiveEndDate',
  'orderPayType',
  'orderDownloadStatus',
  'orderAgentLevel',
  'orderAgentIndustry',
  'orderAgentCategory',
  'orderAgentArea',
  'orderProductCategory',
  'orderProductSpecified',
];

/** And returns. */
export const returnFields = [
  'searchSaleReturnNo',
  'orderNo',
  'returnOrderStartDate',
  'returnOrderEndDate',
  'cReturnStatus',
  'cReturnSourceType',
  'orderAgentCategory',
  'orderAgentArea',
];

export const ordersBy =
  (conditionsOf: ConditionsOf): DocumentType<OrderRow>['fetchPage'] =>
  async (query) => {
    const found = await listBy<OrderRow>(router.HTTP_ORDER_GETALLORDERSFORCORP, conditionsOf, 'querySchema')(query);
    // The server masks nothing.
    return found && { ...found, rows: maskPrices(found.rows, session.hidePrice) };
  };
