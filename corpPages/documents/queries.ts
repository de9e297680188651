/*
 * Translates a search, that is the tab, the filter and the chosen organisation, into conditions
 * for the server. Entries without a value come out falsy and `given` drops them, so the lists can
 * be written down without branches. Functions build on one another: orders and presales share
 * `anyOrder`, the channel's put one condition before the supplier's, and returns and expenses
 * extend those of the customers' pages. Filter fields are looked up by name, so a field renamed in
 * a filter silently loses its condition here.
 */
import { type Condition, contains, equals, oneOf } from '../../app/conditions';
import * as customers from '../../pages/orders/list/queries';
import { paymentStatus, payType } from '../../records/payment';
import { ALL } from '../../services/documents/list/documentType';
import { daysBetween, equalsId, given, rangeFrom, type Search } from '../../services/documents/list/searching';
import { valueIn } from '../../services/filters/filterForm';

/** How the lists of the supplier's documents are asked for what a manager has searched. */

const equalsText = (name: string, value: string) => value && equals(name, value);
/**
 * An empty text is returned as it is, for `given` to drop; otherwise an untouched field would
 * search for nothing.
 */
const containsText = (name: string, value: string) => value && contains(name, value);

/** What the server calls the ids that an order is searched by, by the fields of the filter. */
const orderIds = {
  orderAgentName: 'iAgentId',
  channelAgentName: 'iAgentId',
  orderAgentLevel: 'iAgentLevelId',
  orderAgentIndustry: 'iAgentIndustryId',
  orderAgentCategory: 'iAgentCategoryId',
  orderAgentArea: 'iAgentAreaId',
  orderProductCategory: 'iPrdouctClassId',
  orderProductSpecified: 'iProductId',
  orderCreater: 'iSubmiterId',
  transactionId: 'iTransactionTypeId',
  orderSettlementWays: 'settlementId',
  orderSource: 'source',
  presaleId: 'presaleId',
  salesOrgId: 'salesOrgId',
  settlementOrgId: 'settlementOrgId',
};

/**
 * Still has gaps, so callers must pass it through `given`. PAYMENT is no order state: it asks for
 * `payStatus`, while other tabs ask for `statusCode` and the tab for all adds nothing. A payment
 * status from the filter doesn't replace that of the tab: PAYMENT with PARTPAYMENT sends both.
 */
const anyOrder = ({ tab, filter, orgId }: Search) => [
  equalsId('orgId', orgId),
  tab === 'PAYMENT' ? equals('payStatus', 'NOTPAYMENT') : tab !== ALL && equals('statusCode', tab),
  containsText('searchOrderNo', valueIn(filter, 'orderNo')),
  daysBetween('orderDate', filter, ['orderStartDate', 'orderEndDate'], 'STRING'),
  equalsText('payStatus', valueIn(filter, 'orderPayType')),
  equalsText('downloadStatus', valueIn(filter, 'orderDownloadStatus')),
  ...Object.entries(orderIds).map(([field, name]) => equalsId(name, valueIn(filter, field))),
];

/**
 * `confirmDate` is compared with times, from 00:00:00 to 23:59:59, and so goes through
 * `daysBetween`; `rangeFrom` passes on the two values as they were typed.
 */
export const orderConditions = (search: Search): Condition[] =>
  given([
    ...anyOrder(search),
    daysBetween('confirmDate', search.filter, ['orderConfirmStart', 'orderConfirmEnd'], 'STRING'),
    // Days without a time.
    rangeFrom(
      'hopeReceiveDate',
      valueIn(search.filter, 'hopeReceiveStartDate'),
      valueIn(search.filter, 'hopeReceiveEndDate'),
      'STRING',
    ),
  ]);

/** Their filter has the same fields, two of which mean other days. */
export const presaleConditions = (search: Search): Condition[] =>
  given([
    equals('isPresell', true),
    ...anyOrder(search),
    daysBetween('presaleDeliveryDate', search.filter, ['orderConfirmStart', 'orderConfirmEnd']),
    daysBetween('presaleEndDate', search.filter, ['hopeReceiveStartDate', 'hopeReceiveEndDate']),
  ]);

/** What others sell on the supplier's platform. */
const ofOthers = equals('isOtherFranchiser', true);

/**
 * The channel's filter has two pairs of days for `orderDate`: `orderStartDate` is handled in
 * `anyOrder`, `orderDateStart` here. If both are filled in, both ranges are sent.
 */
export const channelOrderConditions = (search: Search): Condition[] =>
  given([
    ofOthers,
    ...orderConditions(search),
    daysBetween('orderDate', search.filter, ['orderDateStart', 'orderDateEnd'], 'STRING'),
  ]);

/** Deliveries compare some of their fields in no other way. */
const like = (condition: Condition): Condition => ({ ...condition, conditionType: 'like' });

/**
 * `like` changes only the comparison and keeps value and type, so the customer's id, a text in the
 * filter, is still sent as LONG. For `existLogisticWay` the text 'false' is truthy and gives a
 * condition with the boolean false; only an empty choice gives none.
 */
export function deliveryConditions({ tab, filter, orgId }: Search): Condition[] {
  const value = (field: string) => valueIn(filter, field);
  return given([
    equalsId('orgId', orgId),
    tab !== ALL && equals('statusCode', tab),
    containsText('orderNo', value('orderNo')),
    containsText('deliveryNo', value('deliveryNo')),
    containsText('logisticsFullName', value('logisticsFullName')),
    containsText('logisticsBillNo', value('logisticsBillNo')),
    value('orderAgentName') && like(equals('agentId', value('orderAgentName'), 'LONG')),
    daysBetween('createdDate', filter, ['orderStartDate', 'orderEndDate']),
    equalsText('payStatusCode', value('orderPayType')),
    value('existLogisticWay') && like(equals('existLogisticWay', value('existLogisticWay') === 'true')),
    equalsId('agentCategoryId', value('orderAgentCategory')),
  ]);
}

/**
 * Tab and organisation are dealt with in the customers' conditions, so adding them here would send
 * them twice. The supplier's filter calls the customer `orderAgentName`, the channel's
 * `channelAgentName`; one line serves both, and the first wins if both are set.
 */
export const returnConditions = (search: Search): Condition[] =>
  given([
    ...customers.returnConditions(search),
    equalsId('agentId', valueIn(search.filter, 'orderAgentName') || valueIn(search.filter, 'channelAgentName')),
    equalsId('agentCategoryId', valueIn(search.filter, 'orderAgentCategory')),
    equalsId('agentAreaId', valueIn(search.filter, 'orderAgentArea')),
  ]);

/**
 * Needs no `given`: the added condition is fixed and the others have been through it.
 */
export const channelReturnConditions = (search: Search): Condition[] => [ofOthers, ...returnConditions(search)];

/**
 * The customer is matched by `agentRelationId` here, not by `agentId` as for returns, so the
 * filter has to supply the id of the relation. The organisation chosen for the list comes in with
 * the customers' conditions.
 */
export const expenseConditions = (search: Search): Condition[] =>
  given([
    ...customers.expenseConditions(search),
    equalsId('agentRelationId', valueIn(search.filter, 'orderAgentName')),
    equalsText('statusCode', valueIn(search.filter, 'orderStatus')),
    equalsId('salesOrgId', valueIn(search.filter, 'salesOrgId')),
    equalsId('settlementOrgId', valueIn(search.filter, 'settlementOrgId')),
  ]);

export function receiptConditions({ tab, filter, orgId }: Search): Condition[] {
  const value = (field: string) => valueIn(filter, field);
  // A payment online is known by its channel, where one is chosen.
  const isOnline = value('orderPayType') === String(payType.online);
  // With type 1, which is online, and channel 4 this gives 4; with type 2 and channel 4 it gives
  // 2; channel 4 alone gives nothing. Online without a channel falls back to 1.
  const way = (isOnline && value('orderSettlementWays')) || value('orderPayType');
  return given([
    equalsId('orgId', orgId),
    tab !== ALL && equals('payMentStatusCode', tab),
    containsText('payNo', value('payNo')),
    containsText('orderNo', value('orderNo')),
    equalsId('agentId', value('orderAgentName')),
    daysBetween('payCreateDate', filter, ['orderStartDate', 'orderEndDate']),
    equalsId('agentCategoryId', value('agentCategory')),
    equalsId('agentAreaId', value('agentArea')),
    way && equals('paytype', Number(way), 'INTEGER'),
    equalsText('voucherType', value('orderType')),
  ]);
}

export function refundConditions({ tab, orgId }: Search): Condition[] {
  const { waiting, confirmed, closed } = paymentStatus;
  // A tab that isn't listed, such as the one for all, gives undefined and so no condition. The
  // check below goes by truthiness, so a status of 0 would be dropped as well.
  const status = { NOTCONFIRM: waiting, ENDCONFIRM: confirmed, CLOSE: closed }[tab];
  return given([equalsId('orgId', orgId), status && equals('payMentStatusCode', status, 'INTEGER')]);
}

/**
 * The chosen organisation is sent as `salesOrgId`, and the filter isn't read at all.
 */
export const rebateConditions = ({ tab, orgId }: Search): Condition[] =>
  given([equalsId('salesOrgId', orgId), tab !== ALL && equals('rebateStatus', tab)]);

/** Two of the states wait to be carried out. */
export const withdrawalConditions = ({ tab, orgId }: Search): Condition[] =>
  given([
    equalsId('orgId', orgId),
    tab === '1' ? oneOf('statusCode', ['1', '2']) : tab !== ALL && equals('statusCode', tab),
  ]);
