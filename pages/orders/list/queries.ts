/*
 * Translates what the user has searched, a tab and the fields of a form, into what each list's
 * request expects. Sales orders take flat parameters, most other lists take conditions in a common
 * form, and deliveries have a form of their own. In the common form an entry that doesn't apply is
 * falsy and given drops it, so a search without limits can end as an empty list. Two ids can come
 * from outside the form: bizId for the supplier chosen above the list and orgId for the customer
 * for whom a manager orders.
 */
import { type Condition, contains, equals, oneOf } from '../../../app/conditions';
import type { Params } from '../../../app/request';
import { paymentStatus, unpaid } from '../../../records/payment';
import { ALL } from '../../../services/documents/list/documentType';
import {
  daysBetween,
  endOf,
  equalsId,
  given,
  rangeFrom,
  type Search,
  startOf,
} from '../../../services/documents/list/searching';
import { valueIn } from '../../../services/filters/filterForm';

/** How each list of documents is asked for what the user has searched. */

export function orderParams({ tab, filter, bizId }: Search): Params {
  // Reads one field of the form; the names passed to it are those of the form, not those of the
  // server.
  const value = (field: string) => valueIn(filter, field);
  // bizId here is the supplier chosen above the list, while the form's own field bizId travels as
  // salesOrgId. The type picked in the form goes before the tab: at PAYMENT with PARTPAYMENT
  // chosen, payStatus is PARTPAYMENT.
  return {
    status: tab === ALL ? '' : tab,
    payStatus: value('orderPayType') || (tab === 'PAYMENT' ? tab : ''),
    bizId,
    searchOrderNo: value('orderNo'),
    startDate: startOf(value('orderDateStart')),
    endDate: endOf(value('orderDateEnd')),
    iPrdouctClassId: value('orderProductCategory'),
    iProductId: value('orderProductSpecified'),
    salesOrgId: value('bizId'),
    isPresell: value('orderPresell'),
  };
}

export function expenseConditions({ tab, filter, bizId, orgId }: Search): Condition[] {
  const value = (field: string) => valueIn(filter, field);
  // The tab PAYMENT is not a status of its own. It stands for orders that are not cancelled and
  // whose payment status is among the unpaid ones, hence two conditions. The other branch holds
  // one condition, or false for the tab of all.
  const ofTab =
    tab === 'PAYMENT'
      ? [{ ...equals('statusCode', 'CANCEL'), conditionType: 'neq' as const }, oneOf('payStatusCode', unpaid)]
      : [tab !== ALL && equals('statusCode', tab)];
  // An amount needs its lower bound: 10 to 99.5 becomes a between, but 99 as the upper bound alone
  // is left out. The days behave alike.
  return given([
    equalsId('orgId', orgId),
    ...ofTab,
    equalsId('bizId', bizId),
    value('orderNo') && contains('expenseOrderNo', value('orderNo')),
    rangeFrom('price', value('orderMinMoney'), value('orderMaxMoney'), 'DOUBLE'),
    daysBetween('createDate', filter, ['orderStartDate', 'orderEndDate']),
    value('orderPayType') && equals('payStatusCode', value('orderPayType')),
    equalsId('salesOrgId', value('bizId')),
  ]);
}

export function returnConditions({ tab, filter, bizId, orgId }: Search): Condition[] {
  const value = (field: string) => valueIn(filter, field);
  // bizId can be asked for twice, once as chosen above the list and once from the form. Empty ones
  // fall away.
  return given([
    equalsId('orgId', orgId),
    equalsId('bizId', bizId),
    tab !== ALL && equals('saleReturnStatus', tab),
    value('searchSaleReturnNo') && contains('saleReturnNo', value('searchSaleReturnNo')),
    value('orderNo') && contains('orderNo', value('orderNo')),
    daysBetween('createdDate', filter, ['returnOrderStartDate', 'returnOrderEndDate']),
    value('cReturnStatus') && equals('refundStatus', value('cReturnStatus')),
    value('cReturnSourceType') && equals('saleReturnSourceType', value('cReturnSourceType')),
    equalsId('bizId', value('bizId')),
  ]);
}

/**
 * Reads nothing from the form, so the tab and the two ids decide alone.
 */
export function refundConditions({ tab, bizId, orgId }: Search): Condition[] {
  const { confirmed, closed } = paymentStatus;
  // A tab that isn't listed gives undefined, and then both states are asked for. CLOSE asks for 5
  // alone, the tab of all for 2 and 5.
  const status = { ENDCONFIRM: confirmed, CLOSE: closed }[tab];
  return given([
    equalsId('orgId', orgId),
    equalsId('bizId', bizId),
    status
      ? equals('payMentStatusCode', status, 'INTEGER')
      : oneOf('payMentStatusCode', [confirmed, closed], 'INTEGER'),
  ]);
}

export function rebateConditions({ tab, bizId, orgId }: Search): Condition[] {
  // The tab of all has no entry here, so state is undefined and the condition is dropped.
  const state = { ABLEUSED: 'usable', UNUSEABLE: 'disable' }[tab];
  return given([equalsId('salesOrgId', orgId), equalsId('bizId', bizId), state && equals('beabled', state)]);
}

/** By the code of the tab: two of the states wait to be carried out. */
export function withdrawalConditions({ tab }: Search): Condition[] {
  // The codes of the tabs are not status codes: tab 1 covers the statuses 1 and 2, and tab 2 the
  // status 3. Another tab sets no condition.
  if (tab === '1') return [oneOf('statusCode', ['1', '2'])];
  return tab === '2' ? [equals('statusCode', '3')] : [];
}

/** Deliveries are asked for in a language of their own, which names every field, empty or not. */
interface DeliveryCondition {
  name: string;
  /**
   * A number for the supplier's id; the values from the form are texts, also where the type is
   * long.
   */
  v1: number | string;
  /**
   * The end of a range, which just the condition on dCreated has. That one goes without op.
   */
  v2?: string;
  type: 'string' | 'long' | 'stringTime';
  op?: 'eq' | 'like';
}

const deliveryFields = [
  'cDeliveryNo',
  'fPayMoney',
  'cOrderNo',
  'dSendDate',
  'dCreated',
  'cStatusCode',
  'cPayStatusCode',
  'cSettVoucherType',
  'iConfirmUserId',
  'cLogisticsBillNo',
  'iAgentId.cName',
  'iAgentId.iAgentCategoryId',
  'bizId',
  'bizName',
];

/**
 * Sent unchanged with each request for deliveries: the fields wanted of a row, and the newest
 * first. Being shared, it must not be altered by a caller.
 */
export const deliveryBody = {
  fields: deliveryFields.map((name) => ({ name })),
  orders: [{ name: 'dCreated', order: 'desc' }],
};

export function deliveryConditions({ tab, filter, bizId }: Search): DeliveryCondition[] {
  const value = (field: string) => valueIn(filter, field);
  // Empty values stay in as empty texts instead of being dropped by given, so these eight entries
  // are there whatever was searched.
  const conditions: DeliveryCondition[] = [
    { name: 'cStatusCode', v1: tab === ALL ? '' : tab, type: 'string', op: 'eq' },
    { name: 'cOrderNo', v1: value('orderNo'), type: 'string', op: 'like' },
    { name: 'cDeliveryNo', v1: value('deliveryNo'), type: 'string', op: 'like' },
    { name: 'cLogisticsBillNo', v1: value('cLogisticsBillNo'), type: 'string', op: 'like' },
    { name: 'iAgentId', v1: value('orderAgentName'), type: 'long', op: 'eq' },
    {
      name: 'dCreated',
      v1: startOf(value('orderStartDate')),
      v2: endOf(value('orderEndDate')),
      type: 'stringTime',
    },
    { name: 'cPayStatusCode', v1: value('orderPayType'), type: 'string', op: 'eq' },
    { name: 'iAgentId.iAgentCategoryId', v1: value('orderAgentCategory'), type: 'long', op: 'eq' },
  ];
  // The supplier is the exception: without one the condition is missing altogether. The orgId of
  // the search is not read here.
  return bizId ? [...conditions, { name: 'bizId', v1: bizId, type: 'long', op: 'eq' }] : conditions;
}
