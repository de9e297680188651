/*
 * Describes the document lists that a user can switch between: name, tabs, search fields and how a
 * page is fetched. Each maker starts from a shared kind and overrides what differs here, so what
 * stands after the spread wins. The conditions come from the query functions, while sales orders
 * take their fetching and cards from the OrderRows object passed in. At the end visibleTypes picks
 * the keys for this reader, and the makers of those keys are run.
 */
import { option } from '../../../app/options';
import { fetchPage } from '../../../app/query';
import { router } from '../../../app/router';
import { isStaff, ownRights, session, sideInUse } from '../../../app/session';
import { settings } from '../../../app/settings';
import { open } from '../../../app/views';
import type { DeliveryRow } from '../../../records/delivery';
import { deliveryFilter } from '../../../services/documents/filters/deliveryFilter';
import { expenseFilter } from '../../../services/documents/filters/expenseFilter';
import { orderFilter } from '../../../services/documents/filters/orderFilter';
import { returnFilter } from '../../../services/documents/filters/returnFilter';
import { deliveryKind, returnKind } from '../../../services/documents/kinds/goodsKinds';
import { expenseKind, rebateKind, refundKind, withdrawalKind } from '../../../services/documents/kinds/moneyKinds';
import { orderKind } from '../../../services/documents/kinds/orderKind';
import { allTab, type DocumentType } from '../../../services/documents/list/documentType';
import { texts } from '../../../services/ui';
import type { OrderRows } from './OrderRows';
import {
  deliveryBody,
  deliveryConditions,
  expenseConditions,
  rebateConditions,
  refundConditions,
  returnConditions,
  withdrawalConditions,
} from './queries';
import { type DocumentKey, visibleTypes } from './visibleTypes';

const t = texts('pages', 'documentTypes');

/** Dealers of several suppliers also search for one of them, unless they choose him above the list. */
function supplierField(): string[] {
  // Returned as a list so that it can be spread into the fields. With isMultBiz set and isShowOrgs
  // not, a customer gets ['bizId'] and staff get nothing.
  const { isMultBiz, isShowOrgs } = session.context ?? {};
  return isMultBiz && !isShowOrgs && !isStaff() ? ['bizId'] : [];
}

const salesOrders = (orders: OrderRows): DocumentType => {
  const fields = [
    'orderNo',
    'orderDateStart',
    'orderDateEnd',
    'orderPayType',
    'orderProductCategory',
    'orderProductSpecified',
  ];
  const kind = orderKind();
  // Staff keep the name that the kind brings; a customer reads 我的订单 instead.
  return {
    ...kind,
    name: isStaff() ? kind.name : t('我的订单'),
    voucher: 'order',
    filter: {
      // A function, so the options and the session are read when the rows are asked for, not when
      // the type is made.
      rows: () => orderFilter([...fields, ...supplierField(), ...(option('OPENPRESALE') ? ['orderPresell'] : [])]),
      days: ['orderDateStart', 'orderDateEnd'],
    },
    fetchPage: orders.fetchPage,
    card: orders.card,
  };
};

const deliveries = (): DocumentType<DeliveryRow> => {
  const fields = [
    'orderNo',
    'deliveryNo',
    'cLogisticsBillNo',
    'orderAgentName',
    'orderStartDate',
    'orderEndDate',
    'orderPayType',
    'orderAgentCategory',
  ];
  const kind = deliveryKind();
  // The tab NOTDELIVER is left out in the environment q9x and stays in the others.
  return {
    ...kind,
    name: isStaff() ? kind.name : t('收货单'),
    tabs: kind.tabs.filter(({ code }) => settings.runtime.env !== 'q9x' || code !== 'NOTDELIVER'),
    voucher: 'delivery',
    filter: { rows: () => deliveryFilter(fields), days: ['orderStartDate', 'orderEndDate'] },
    // Splits the paging from the search: deliveryConditions gets the tab, the filter and the
    // supplier, while page and pageSize go to the request as they are.
    fetchPage: ({ page, pageSize, ...query }) =>
      fetchPage({
        url: router.HTTP_DELIVERY_GETDELIVERYLISTSCHEMA,
        within: 'querySchema',
        conditions: deliveryConditions(query),
        body: deliveryBody,
        page,
        pageSize,
      }),
  };
};

const returns = (): DocumentType => {
  const fields = [
    'searchSaleReturnNo',
    'orderNo',
    'returnOrderStartDate',
    'returnOrderEndDate',
    'cReturnStatus',
    'cReturnSourceType',
  ];
  // Without the right agentOrderReturns, create is a falsy value instead of a function, so there
  // is nothing to call. With it, void drops the promise of open.
  return {
    ...returnKind(returnConditions),
    voucher: 'saleReturn',
    filter: {
      rows: () => returnFilter([...fields, ...supplierField()]),
      days: ['returnOrderStartDate', 'returnOrderEndDate'],
    },
    create: ownRights().agentOrderReturns && (() => void open('pages/newReturnOrder.html?type=add')),
  };
};

const expenses = (): DocumentType => {
  const fields = ['orderNo', 'orderMinMoney', 'orderMaxMoney', 'orderStartDate', 'orderEndDate', 'orderPayType'];
  return {
    ...expenseKind(expenseConditions),
    voucher: 'expense',
    filter: {
      rows: () => expenseFilter([...fields, ...supplierField()]),
      days: ['orderStartDate', 'orderEndDate'],
    },
  };
};

const refunds = (): DocumentType => ({ ...refundKind(refundConditions), voucher: 'refund' });

/**
 * The codes of the tabs have to match the keys in rebateConditions. A code unknown there would
 * bring the rebates of both states.
 */
const rebates = (): DocumentType => ({
  ...rebateKind(rebateConditions),
  tabs: [allTab(), { code: 'ABLEUSED', text: t('可使用') }, { code: 'UNUSEABLE', text: t('不可用') }],
});

const withdrawals = (): DocumentType => {
  // Kept in a variable because fetchPage below calls the one of the kind that it replaces.
  const kind = withdrawalKind(withdrawalConditions);
  return {
    ...kind,
    key: 'agentWithdrawalList',
    tabs: [allTab(), { code: '1', text: t('待提现') }, { code: '2', text: t('提现成功') }],
    // Filters after the fetch, so a page can show fewer rows than came: of 20 with three at status
    // 0, rows holds 17 and received still holds the 20.
    async fetchPage(query) {
      const found = await kind.fetchPage(query);
      // The customer doesn't see them before the supplier has agreed.
      const rows = found?.rows.filter(({ statusCode }) => Number(statusCode) !== 0);
      // A page that could not be fetched stays undefined rather than turning into an empty one.
      return found && rows && { ...found, rows, received: found.rows };
    },
  };
};

/** The kinds of documents that the user may choose from. One that he was led to is among them. */
export function documentTypes(orders: OrderRows, asked?: string): DocumentType[] {
  // Functions rather than finished types, so a list that the user may not see is never put
  // together. The Record makes the compiler ask for a maker as soon as DocumentKey gets a new
  // member.
  const makers: Record<DocumentKey, () => DocumentType> = {
    salesOrder: () => salesOrders(orders),
    deliveryOrder: deliveries,
    saleReturnOrder: returns,
    expenseOrders: expenses,
    refundOrderList: refunds,
    rebateOrderList: rebates,
    agentWithdrawalList: withdrawals,
  };
  // The context may be absent; both values are then undefined and are passed on like that.
  const { isBiz, userType } = session.context ?? {};
  const reader = {
    side: sideInUse(),
    rights: ownRights(),
    isBiz,
    userType,
    env: settings.runtime.env,
  };
  // The types come out in the sequence of the keys that visibleTypes returns.
  return visibleTypes(reader, asked).map((key) => makers[key]());
}
