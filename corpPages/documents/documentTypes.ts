/*
 * Builds the document types that a supplier's manager can list. `documentTypes` gathers rights,
 * options and facts about the organisation, lets `visibleTypes` pick the keys and runs the makers
 * of just those. A maker starts from a general kind and overrides what differs for the supplier,
 * such as filter fields, conditions or tabs. Rights and session are read while this happens, so
 * they must be loaded before the first call.
 */
import { option } from '../../app/options';
import { runsChannel, worksForUnit } from '../../app/organisations';
import { router } from '../../app/router';
import { ownRights, session } from '../../app/session';
import { open } from '../../app/views';
import type { ExpenseOrder } from '../../records/expenseOrder';
import { documentPage } from '../../services/documents/documentPages';
import { deliveryFilter } from '../../services/documents/filters/deliveryFilter';
import { expenseFilter } from '../../services/documents/filters/expenseFilter';
import { orderFilter, presaleFilter } from '../../services/documents/filters/orderFilter';
import { returnFilter } from '../../services/documents/filters/returnFilter';
import { deliveryKind, returnKind } from '../../services/documents/kinds/goodsKinds';
import { listBy } from '../../services/documents/kinds/listBy';
import { expenseCard, expenseKind, withdrawalKind } from '../../services/documents/kinds/moneyKinds';
import { orderKind } from '../../services/documents/kinds/orderKind';
import { allTab, type DocumentType } from '../../services/documents/list/documentType';
import { texts } from '../../services/ui';
import { orderFields, ordersBy, returnFields } from './goodsLists';
import { moneyTypes } from './moneyTypes';
import {
  deliveryConditions,
  expenseConditions,
  orderConditions,
  presaleConditions,
  returnConditions,
  withdrawalConditions,
} from './queries';
import { type DocumentKey, visibleTypes } from './visibleTypes';

const t = texts('corpPages', 'documentTypes');

/** Who works with several organisations also searches by them. */
const organisationFields = () => (session.context?.isShowOrgs ? ['salesOrgId', 'settlementOrgId'] : []);

const supplierOrderFields = [...orderFields, 'orderAgentName', 'transactionId', 'orderSettlementWays', 'orderSource'];

const salesOrders = (): DocumentType => ({
  ...orderKind(),
  filter: {
    // The rows are a function, so `isShowOrgs` is read when the filter asks for them and not when
    // the type is made.
    rows: () => orderFilter([...supplierOrderFields, 'orderCreater', ...organisationFields()]),
    days: ['orderStartDate', 'orderEndDate'],
  },
  fetchPage: ordersBy(orderConditions),
});

/**
 * Built on the same kind as ordinary orders, so it needs a key and a name of its own.
 * `presaleConditions` reads the confirmation and receiving days of this filter as days of presale
 * delivery and presale end.
 */
const presales = (): DocumentType => ({
  ...orderKind(),
  key: 'preSaleOrders',
  name: t('预售订单'),
  filter: {
    rows: () => presaleFilter([...supplierOrderFields, 'presaleId']),
    days: ['orderStartDate', 'orderEndDate'],
  },
  fetchPage: ordersBy(presaleConditions),
});

const deliveries = (): DocumentType => {
  const fields = [
    'orderNo',
    'deliveryNo',
    'logisticsFullName',
    'logisticsBillNo',
    'orderAgentName',
    'orderStartDate',
    'orderEndDate',
    'orderPayType',
    'existLogisticWay',
    'orderAgentCategory',
  ];
  // The spread has to come first: the filter and `fetchPage` after it win over those of the kind.
  return {
    ...deliveryKind(),
    filter: { rows: () => deliveryFilter(fields), days: ['orderStartDate', 'orderEndDate'] },
    fetchPage: listBy(router.HTTP_DELIVERY_LISTSCHEMA, deliveryConditions, 'querySchema'),
  };
};

const returns = (): DocumentType => ({
  ...returnKind(returnConditions),
  filter: {
    rows: () => returnFilter([...returnFields, 'orderAgentName']),
    days: ['returnOrderStartDate', 'returnOrderEndDate'],
  },
});

const expenses = (): DocumentType<ExpenseOrder> => {
  const fields = [
    'orderNo',
    'orderAgentName',
    'orderMinMoney',
    'orderMaxMoney',
    'orderStartDate',
    'orderEndDate',
    'orderStatus',
    'orderPayType',
  ];
  // Kept in a variable because `fetchPage` below wraps the one that the kind brings.
  const kind = expenseKind(expenseConditions);
  return {
    ...kind,
    filter: {
      rows: () => expenseFilter([...fields, ...organisationFields()]),
      days: ['orderStartDate', 'orderEndDate'],
    },
    create: ownRights().expenseOrderAdd && (() => void open('pages/expenseOrder.html?state=add')),
    // Stamps the rows with the organisation that was searched, so that the card can hand it on: a
    // search with `orgId` 110 gives each row 110, one without leaves a row its own. A falsy answer
    // is returned as it is, before its rows are touched.
    async fetchPage(query) {
      const found = await kind.fetchPage(query);
      return found && { ...found, rows: found.rows.map((row) => ({ ...row, orgId: query.orgId ?? row.orgId })) };
    },
    // Where a row has no organisation the address ends in `orgId=`; without the fallback it would
    // carry the word "undefined".
    card: (expense) =>
      expenseCard(expense, `${documentPage('expenseOrder', expense.expenseOrderNo)}&orgId=${expense.orgId ?? ''}`),
  };
};

/**
 * Tab '1' covers two states, since `withdrawalConditions` asks for '1' and '2' there. That is why
 * '2' has no tab.
 */
const withdrawals = (): DocumentType => ({
  ...withdrawalKind(withdrawalConditions),
  key: 'withdrawalOrderList',
  tabs: [
    allTab(),
    { code: '0', text: t('待审核') },
    { code: '1', text: t('待提现') },
    { code: '3', text: t('提现成功') },
  ],
});

/** The kinds of documents that the manager may choose from. One that he was led to is among them. */
export function documentTypes(asked?: string): DocumentType[] {
  // The `Record` type makes the compiler demand a maker for each `DocumentKey`, so a new key can't
  // be forgotten here.
  const makers: Record<DocumentKey, () => DocumentType> = {
    salesOrder: salesOrders,
    preSaleOrders: presales,
    deliveryOrder: deliveries,
    saleReturnOrder: returns,
    ...moneyTypes,
    expenseOrders: expenses,
    withdrawalOrderList: withdrawals,
  };
  const reader = {
    rights: ownRights(),
    hasPresales: !!option('OPENPRESALE'),
    runsChannel: runsChannel(),
    worksForUnit: worksForUnit(),
  };
  // The types come in the order in which `visibleTypes` returns the keys.
  return visibleTypes(reader, asked).map((key) => makers[key]());
}
