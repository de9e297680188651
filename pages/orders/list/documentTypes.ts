import { option } from '../../../app/options';
import { fetchPage } from '../../../app/query';
import { rest } from '../../../app/rest';
import { router } from '../../../app/router';
import { ownRights, session } from '../../../app/session';
import { settings } from '../../../app/settings';
import { open } from '../../../app/views';
import type { DeliveryRow, DeliveryStatus } from '../../../records/delivery';
import type { ExpenseOrder } from '../../../records/expenseOrder';
import { paymentStatus, type RefundRow, type RefundStatus } from '../../../records/payment';
import type { RebateRow } from '../../../records/rebate';
import type { SaleReturnRow, SaleReturnStatus } from '../../../records/saleReturn';
import type { Withdrawal } from '../../../records/withdrawal';
import { documentPage } from '../../../services/documents/documentPages';
import { deliveryFilter } from '../../../services/documents/filters/deliveryFilter';
import { expenseFilter } from '../../../services/documents/filters/expenseFilter';
import { orderFilter } from '../../../services/documents/filters/orderFilter';
import { returnFilter } from '../../../services/documents/filters/returnFilter';
import { documentCard } from '../../../services/documents/list/documentCard';
import { ALL, type DocumentTab, type DocumentType } from '../../../services/documents/list/documentType';
import { masked, money, price } from '../../../services/goods/productView';
import { html, type ListPage, showError, texts } from '../../../services/ui';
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
import { sellers } from './sellers';
import { type DocumentKey, visibleTypes } from './visibleTypes';

const t = texts('pages', 'documentTypes');

const all = (): DocumentTab => ({ code: ALL, text: t('全部') });

/** Dealers of several suppliers also search for one of them. */
const supplierField = () => (session.context?.isMultBiz && !session.corpUser ? ['bizId'] : []);

const salesOrders = (orders: OrderRows): DocumentType => {
  const name = session.corpUser ? t('订单') : t('我的订单');
  const fields = [
    'orderNo',
    'orderDateStart',
    'orderDateEnd',
    'orderPayType',
    'orderProductCategory',
    'orderProductSpecified',
  ];
  return {
    key: 'salesOrder',
    name,
    tabs: [
      { ...all(), count: 'notall' },
      { code: 'CONFIRMORDER', text: t('待确认'), count: 'notCONFIRMORDER' },
      { code: 'PAYMENT', text: t('待付款'), count: 'notPAYMENT' },
      { code: 'DELIVERGOODS', text: t('待发货'), count: 'notDELIVERGOODS' },
      { code: 'TAKEDELIVERY', text: t('待收货'), count: 'notTAKEDELIVERY' },
    ],
    voucher: 'order',
    filter: {
      rows: () => orderFilter([...fields, ...supplierField(), ...(option('OPENPRESALE') ? ['orderPresell'] : [])]),
      days: ['orderDateStart', 'orderDateEnd'],
    },
    fetchPage: orders.fetchPage,
    keyOf: ({ cOrderNo }) => cOrderNo,
    card: orders.card,
  };
};

const deliveries = (): DocumentType<DeliveryRow> => {
  const states: Record<DeliveryStatus, string> = {
    NOTDELIVER: t('待审核'),
    DELIVERING: t('已发货'),
    DELIVERED: t('已收货'),
  };
  const tabs = [
    { code: 'NOTDELIVER', text: t('未发货'), count: 'NOTDELIVER' },
    { code: 'DELIVERING', text: t('已发货'), count: 'DELIVERING' },
    { code: 'DELIVERED', text: t('已收货'), count: 'DELIVERED' },
  ];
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
  return {
    key: 'deliveryOrder',
    name: session.corpUser ? t('发货单') : t('收货单'),
    tabs: [all(), ...tabs.slice(settings.runtime.env === 'q9x' ? 1 : 0)],
    voucher: 'delivery',
    filter: { rows: () => deliveryFilter(fields), days: ['orderStartDate', 'orderEndDate'] },
    fetchPage: ({ page, pageSize, ...query }) =>
      fetchPage({
        url: router.HTTP_DELIVERY_GETDELIVERYLISTSCHEMA,
        within: 'querySchema',
        conditions: deliveryConditions(query),
        body: deliveryBody,
        page,
        pageSize,
      }),
    keyOf: ({ cDeliveryNo }) => cDeliveryNo,
    card: (delivery) =>
      documentCard({
        number: delivery.cDeliveryNo,
        state: states[delivery.cStatusCode] ?? delivery.cStatusName,
        isOver: delivery.cStatusCode === 'DELIVERED',
        party: delivery.iAgentId_cName,
        facts: [...sellers(delivery), [t('关联订单：'), delivery.cOrderNo], [t('发货时间：'), delivery.dSendDate]],
        page: documentPage('delivery', delivery.cDeliveryNo),
      }),
  };
};

const returns = (): DocumentType<SaleReturnRow> => {
  const states: Record<SaleReturnStatus, string> = {
    SUBMITSALERETURN: t('待审核'),
    CONFIRMSALERETURNORDER: t('待退货'),
    SALERETURNING: t('退货中'),
    ENDSALERETURN: t('已完成'),
    OPPOSESALERETURN: t('已驳回'),
  };
  const fields = [
    'searchSaleReturnNo',
    'orderNo',
    'returnOrderStartDate',
    'returnOrderEndDate',
    'cReturnStatus',
    'cReturnSourceType',
  ];
  const tabs = ['SUBMITSALERETURN', 'CONFIRMSALERETURNORDER', 'SALERETURNING', 'ENDSALERETURN'] as const;
  return {
    key: 'saleReturnOrder',
    name: t('退货单'),
    tabs: [all(), ...tabs.map((code) => ({ code, text: states[code], count: code }))],
    voucher: 'saleReturn',
    filter: {
      rows: () => returnFilter([...fields, ...supplierField()]),
      days: ['returnOrderStartDate', 'returnOrderEndDate'],
    },
    create: ownRights().agentOrderReturns && (() => void open('pages/newReturnOrder.html?type=add')),
    fetchPage: ({ page, pageSize, ...query }) =>
      fetchPage({
        url: router.HTTP_SALERETURN_LISTSCHEMA,
        within: 'querySchema',
        conditions: returnConditions(query),
        page,
        pageSize,
      }),
    keyOf: ({ cSaleReturnNo }) => cSaleReturnNo!,
    card: (saleReturn) => {
      const { cSaleReturnNo = '', cSaleReturnStatus = 'SUBMITSALERETURN' } = saleReturn;
      return documentCard({
        number: cSaleReturnNo,
        state: states[cSaleReturnStatus],
        isOver: ['ENDSALERETURN', 'OPPOSESALERETURN'].includes(cSaleReturnStatus),
        party: saleReturn.agent_cName,
        facts: [...sellers(saleReturn), [t('退货时间：'), saleReturn.dCreatedDate]],
        amount: { label: t('退货金额：'), value: price(masked(saleReturn.fTotalMoney)) },
        page: documentPage('saleReturn', cSaleReturnNo),
      });
    },
  };
};

const expenses = (): DocumentType<ExpenseOrder> => {
  const fields = ['orderNo', 'orderMinMoney', 'orderMaxMoney', 'orderStartDate', 'orderEndDate', 'orderPayType'];
  return {
    key: 'expenseOrders',
    name: t('费用单'),
    tabs: [
      all(),
      { code: 'NOTCONFIRM', text: t('待审核'), count: 'NOTCONFIRM' },
      { code: 'PAYMENT', text: t('待付款'), count: 'notPAYMENT' },
      { code: 'ENDCONFIRM', text: t('已审核'), count: 'ENDCONFIRM' },
    ],
    voucher: 'expense',
    filter: {
      rows: () => expenseFilter([...fields, ...supplierField()]),
      days: ['orderStartDate', 'orderEndDate'],
    },
    fetchPage: ({ page, pageSize, ...query }) =>
      fetchPage({
        url: router.HTTP_EXPENSEORDER_GETLISTSCHEMA,
        conditions: expenseConditions(query),
        page,
        pageSize,
      }),
    keyOf: ({ expenseOrderNo }) => expenseOrderNo,
    card: (expense) =>
      documentCard({
        number: expense.expenseOrderNo,
        marks: [html`<span class="tag">${expense.expenseOrderTypeName}</span>`],
        state: expense.statusName,
        isOver: expense.statusCode === 'CANCEL',
        party: expense.agent.name,
        facts: [...sellers(expense), [t('创建时间：'), expense.createDate]],
        amount: { label: t('金额：'), value: price(expense.price) },
        page: documentPage('expenseOrder', expense.expenseOrderNo),
      }),
  };
};

type NamedRefund = RefundRow & Partial<RefundStatus>;

const refunds = (): DocumentType<NamedRefund> => ({
  key: 'refundOrderList',
  name: t('退款单'),
  tabs: [
    all(),
    { code: 'ENDCONFIRM', text: t('已审核'), count: String(paymentStatus.confirmed) },
    { code: 'CLOSE', text: t('已关闭'), count: String(paymentStatus.closed) },
  ],
  voucher: 'refund',
  async fetchPage({ page, pageSize, ...query }): Promise<ListPage<NamedRefund> | undefined> {
    const [found, names] = await Promise.all([
      fetchPage<RefundRow>({
        url: router.HTTP_REFUND_GETREFUNDLISTSCHEMA,
        within: 'querySchema',
        conditions: refundConditions(query),
        page,
        pageSize,
      }),
      rest.getJSON<RefundStatus[] | null>({ url: router.HTTP_REFUND_GETREFUNDSTATUS, error: showError }),
    ]);
    if (!found || !names) return undefined;
    const nameOf = (refund: RefundRow) => names.data?.find(({ value }) => value === refund.iPayMentStatusCode);
    return { ...found, rows: found.rows.map((refund) => ({ ...refund, ...nameOf(refund) })) };
  },
  keyOf: ({ cPayNo }) => cPayNo,
  card: (refund) =>
    documentCard({
      number: refund.cPayNo,
      state: refund.refundStatusName,
      isOver: refund.iPayMentStatusCode === paymentStatus.closed,
      party: refund.agent_cName,
      facts: [[t('退款时间：'), refund.dPayCreateDate]],
      amount: { label: t('退款金额：'), value: price(refund.iAmount) },
      page: documentPage('refund', refund.cPayNo),
    }),
});

const rebates = (): DocumentType<RebateRow> => ({
  key: 'rebateOrderList',
  name: t('返利单'),
  tabs: [all(), { code: 'ABLEUSED', text: t('可使用') }, { code: 'UNUSEABLE', text: t('不可用') }],
  fetchPage: ({ page, pageSize, ...query }) =>
    fetchPage({
      url: router.HTTP_REBATE_LISTSCHEMA,
      within: 'querySchema',
      conditions: rebateConditions(query),
      page,
      pageSize,
    }),
  keyOf: ({ cRebateNo }) => cRebateNo,
  card: (rebate) => {
    const isInGoods = rebate.cUseWayCode === 'NUMBERPRODUCT';
    return documentCard({
      number: rebate.cRebateNo,
      state: rebate.cRebateStatus === 'NOTCONFIRM' ? t('待审核') : t('已审核'),
      party: rebate.agent_cName,
      facts: [...sellers(rebate), [t('创建时间：'), rebate.dCreateDate]],
      amount: isInGoods
        ? { label: t('可用返货数量：'), value: html`<span class="price">${rebate.iSurplusQuantity}</span>` }
        : { label: t('返利金额：'), value: price(rebate.fRebateMoney ?? 0) },
      page: documentPage('rebate', rebate.cRebateNo),
    });
  },
});

const withdrawals = (): DocumentType<Withdrawal> => ({
  key: 'agentWithdrawalList',
  name: t('提现单'),
  title: t('提款单'),
  tabs: [all(), { code: '1', text: t('待提现') }, { code: '2', text: t('提现成功') }],
  async fetchPage({ page, pageSize, ...query }) {
    const found = await fetchPage<Withdrawal>({
      url: router.HTTP_WITHDRAWAL_GETLISTSCHEMA,
      conditions: withdrawalConditions(query),
      page,
      pageSize,
    });
    // The customer doesn't see them before the supplier has agreed.
    const rows = found?.rows.filter(({ statusCode }) => Number(statusCode) !== 0);
    return found && rows && { ...found, rows, hidden: found.rows.length - rows.length };
  },
  keyOf: ({ withdrawalNo }) => withdrawalNo,
  card: (withdrawal) =>
    documentCard({
      number: withdrawal.withdrawalNo,
      state: withdrawal.statusName,
      isOver: Number(withdrawal.statusCode) === 3,
      party: withdrawal.agent.name,
      facts: [
        [t('销售组织：'), withdrawal.salesOrgName],
        [t('财务组织: '), withdrawal.settlementOrgName],
        [t('创建时间: '), withdrawal.createDate],
      ],
      amount: { label: t('提现金额: '), value: html`<span class="price">${money(withdrawal.amount)}</span>` },
      page: documentPage('withdrawal', withdrawal.withdrawalNo),
    }),
});

/** The kinds of documents that the user may choose from. One that he was led to is among them. */
export function documentTypes(orders: OrderRows, asked?: string): DocumentType[] {
  const makers: Record<DocumentKey, () => DocumentType> = {
    salesOrder: () => salesOrders(orders),
    deliveryOrder: deliveries,
    saleReturnOrder: returns,
    expenseOrders: expenses,
    refundOrderList: refunds,
    rebateOrderList: rebates,
    agentWithdrawalList: withdrawals,
  };
  const { isBiz, userType } = session.context ?? {};
  const reader = {
    isCorpUser: !!session.corpUser,
    isOnBehalf: session.isAgentOrder,
    rights: ownRights(),
    isBiz,
    userType,
    env: settings.runtime.env,
  };
  return visibleTypes(reader, asked).map((key) => makers[key]());
}
