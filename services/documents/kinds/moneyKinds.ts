/*
 * Describes expense orders, refunds, rebates and withdrawals to the document list: how a page is
 * fetched, what identifies a row and how its card looks. The caller supplies the function that
 * turns a search into conditions, and `listBy` binds it to the address of each list. Refunds take
 * a second request, whose status names are merged into the rows before any card is drawn. Rebates
 * and withdrawals leave the tabs to the caller, and withdrawals the key as well.
 */
import { rest } from '../../../app/rest';
import { router } from '../../../app/router';
import { actsForCompany, session } from '../../../app/session';
import { customerNameIn } from '../../../records/customerInList';
import type { ExpenseOrder } from '../../../records/expenseOrder';
import { paymentStatus, type RefundRow, type RefundStatus } from '../../../records/payment';
import { isInGoods, type RebateRow } from '../../../records/rebate';
import type { Withdrawal } from '../../../records/withdrawal';
import { inCurrencyOf, money, price } from '../../goods/productView';
import { html, type ListPage, showError, texts } from '../../ui';
import { documentPage } from '../documentPages';
import { endingOf, expenseEnding, withdrawalEnding } from '../documentState';
import { documentCard } from '../list/documentCard';
import { allTab, type DocumentQuery, type DocumentType } from '../list/documentType';
import { type ConditionsOf, listBy } from './listBy';
import { type Fact, sellers, soldBy } from './sellers';

const t = texts('services', 'moneyKinds');

/** `page` is the one that a tap opens. */
export const expenseCard = (expense: ExpenseOrder, page = documentPage('expenseOrder', expense.expenseOrderNo)) =>
  inCurrencyOf(expense, () =>
    documentCard({
      number: expense.expenseOrderNo,
      marks: expense.expenseOrderTypeName ? [html`<span class="tag">${expense.expenseOrderTypeName}</span>`] : [],
      state: expense.statusName,
      ending: expenseEnding(expense),
      party: expense.agent?.name,
      facts: [...(session.context?.isShowOrgs ? soldBy(expense) : []), [t('创建时间：'), expense.createDate]],
      amount: { label: t('金额：'), value: price(expense.price) },
      page,
    }),
  );

/**
 * An audited expense stands under 已审核 but isn't over until it is paid: with `ENDCONFIRM` and any
 * `payStatusCode` other than `FINISHPAYMENT`, `expenseEnding` gives nothing and the card stays in
 * colour.
 */
export const expenseKind = (conditionsOf: ConditionsOf): DocumentType<ExpenseOrder> => ({
  key: 'expenseOrders',
  name: t('费用单'),
  tabs: [
    allTab(),
    { code: 'NOTCONFIRM', text: t('待审核'), count: 'NOTCONFIRM' },
    { code: 'PAYMENT', text: t('待付款'), count: 'notPAYMENT' },
    { code: 'ENDCONFIRM', text: t('已审核'), count: 'ENDCONFIRM' },
  ],
  fetchPage: listBy(router.HTTP_EXPENSEORDER_GETLISTSCHEMA, conditionsOf),
  keyOf: ({ expenseOrderNo }) => expenseOrderNo,
  // Wrapped so that only the row gets through; a second argument would be taken for the page to
  // open.
  card: (expense) => expenseCard(expense),
});

/**
 * The status fields are optional because a refund whose code matches no known status is still
 * listed, without a name.
 */
type NamedRefund = RefundRow & Partial<RefundStatus>;

/** Only the supplier's own people see which organisation sells and which keeps the books. */
const refundSellers = ({ salesOrgName, settlementOrgName }: RefundRow): Fact[] =>
  actsForCompany() && session.context?.isShowOrgs
    ? [
        [t('销售组织：'), salesOrgName],
        [t('财务组织：'), settlementOrgName],
      ]
    : [];

/**
 * The names of the statuses are asked for again with each page, so nothing is kept between calls.
 */
export function refundKind(conditionsOf: ConditionsOf): DocumentType<NamedRefund> {
  const fetchRefunds = listBy<RefundRow>(router.HTTP_REFUND_GETREFUNDLISTSCHEMA, conditionsOf, 'querySchema');
  // The tabs are searched by words but counted by payment status: the counts are looked up under
  // the status number written as text.
  return {
    key: 'refundOrderList',
    name: t('退款单'),
    tabs: [
      allTab(),
      { code: 'ENDCONFIRM', text: t('已审核'), count: String(paymentStatus.confirmed) },
      { code: 'CLOSE', text: t('已关闭'), count: String(paymentStatus.closed) },
    ],
    async fetchPage(query: DocumentQuery): Promise<ListPage<NamedRefund> | undefined> {
      // Neither request needs the other's answer, so they run together and a page takes as long as
      // the slower one.
      const [found, names] = await Promise.all([
        fetchRefunds(query),
        rest.getJSON<RefundStatus[] | null>({ url: router.HTTP_REFUND_GETREFUNDSTATUS, error: showError }),
      ]);
      // If either request fails there is no page at all, as cards without a state would mislead. A
      // reply whose `data` is null does pass, and leaves the refunds unnamed.
      if (!found || !names) return undefined;
      // Both sides go through `Number`, so a code sent as text, such as "2", still meets the
      // number 2.
      const nameOf = (refund: RefundRow) =>
        names.data?.find(({ value }) => Number(value) === Number(refund.iPayMentStatusCode));
      // Where no status was found, spreading `undefined` adds nothing. Where one was, its fields
      // win over fields of the same name in the refund. The rest of the page is kept as it came.
      return { ...found, rows: found.rows.map((refund) => ({ ...refund, ...nameOf(refund) })) };
    },
    keyOf: ({ cPayNo }) => cPayNo,
    // The state comes from the merged name, the ending from the refund's own code, so a nameless
    // refund can still turn grey.
    card: (refund) =>
      documentCard({
        number: refund.cPayNo,
        state: refund.refundStatusName,
        ending: endingOf(refund.iPayMentStatusCode),
        party: customerNameIn(refund),
        facts: [...refundSellers(refund), [t('退款时间：'), refund.dPayCreateDate]],
        amount: { label: t('退款金额：'), value: price(refund.iAmount) },
        page: documentPage('refund', refund.cPayNo),
      }),
  };
}

/**
 * The tabs are left out of the type, so whoever completes this kind has to add them.
 */
export const rebateKind = (conditionsOf: ConditionsOf): Omit<DocumentType<RebateRow>, 'tabs'> => ({
  key: 'rebateOrderList',
  name: t('返利单'),
  fetchPage: listBy(router.HTTP_REBATE_LISTSCHEMA, conditionsOf, 'querySchema'),
  keyOf: ({ cRebateNo }) => cRebateNo,
  // Only two statuses have words here; any other leaves the state empty. A rebate in goods shows
  // the quantity that is left, one in money its amount, and either counts as 0 when missing.
  card: (rebate) =>
    documentCard({
      number: rebate.cRebateNo,
      state: { NOTCONFIRM: t('待审核'), ENDCONFIRM: t('已审核') }[rebate.cRebateStatus],
      ending: endingOf(rebate.cRebateStatus),
      party: customerNameIn(rebate),
      facts: [...sellers(rebate), [t('创建时间：'), rebate.dCreateDate]],
      amount: isInGoods(rebate)
        ? { label: t('可用返货数量：'), value: html`<span class="price">${rebate.iSurplusQuantity ?? 0}</span>` }
        : { label: t('返利金额：'), value: price(rebate.fRebateMoney ?? 0) },
      page: documentPage('rebate', rebate.cRebateNo),
    }),
});

/**
 * Both `key` and `tabs` are left to the caller. `name` and `title` are two different words for the
 * same document.
 */
export const withdrawalKind = (conditionsOf: ConditionsOf): Omit<DocumentType<Withdrawal>, 'key' | 'tabs'> => ({
  name: t('提现单'),
  title: t('提款单'),
  fetchPage: listBy(router.HTTP_WITHDRAWAL_GETLISTSCHEMA, conditionsOf),
  keyOf: ({ withdrawalNo }) => withdrawalNo,
  // Only status 3, as a number or as text, counts as ended; with any other the card stays in
  // colour. Both organisations are listed here whatever `isShowOrgs` says, unlike on the cards of
  // expenses and refunds.
  card: (withdrawal) =>
    documentCard({
      number: withdrawal.withdrawalNo,
      state: withdrawal.statusName,
      ending: withdrawalEnding(withdrawal),
      party: withdrawal.agent?.name,
      facts: [
        [t('销售组织：'), withdrawal.salesOrgName],
        [t('财务组织: '), withdrawal.settlementOrgName],
        [t('创建时间: '), withdrawal.createDate],
      ],
      amount: { label: t('提现金额: '), value: html`<span class="price">${money(withdrawal.amount)}</span>` },
      page: documentPage('withdrawal', withdrawal.withdrawalNo),
    }),
});
