/*
 * Turns a sales order into a card and describes orders to the document list. `orderCard` gathers
 * the marks, the state, the customer's name and the facts, and leaves the layout to
 * `documentCard`; it is exported with options so that other places can show the same card with
 * their own sellers, page or buttons. The list itself uses it plain, through `orderKind`, which
 * leaves the fetching to its user.
 */
import { actsForCompany } from '../../../app/session';
import type { OrderRow } from '../../../records/order';
import { inCurrencyOf, price, signedMoney } from '../../goods/productView';
import { html, icon, type TemplateResult, texts } from '../../ui';
import { documentPage } from '../documentPages';
import { endingOf } from '../documentState';
import { type CardButton, documentCard } from '../list/documentCard';
import { allTab, type DocumentBasics } from '../list/documentType';
import { type Fact, sellers } from './sellers';

const t = texts('services', 'orderKind');

/**
 * An order without any `oAgent` also counts as one whose customer was deleted and reads just
 * (已删除). A customer counts as present unless `isEnableAgent` is exactly `false`, so a missing flag
 * adds nothing to the name.
 */
export const customerName = ({ oAgent }: Pick<OrderRow, 'oAgent'>): string => {
  const deleted = oAgent && oAgent.isEnableAgent !== false ? '' : t('(已删除)');
  return `${oAgent?.cName ?? ''}${deleted}`;
};

/** The supplier's own systems that take over orders. */
const systems: Record<string, string> = { 1: 'Q9', 9: 'Velk', 10: 'Q5', 11: 'q9x' };

/**
 * Gives one mark or none, as an array so that it can be spread among the others. An order with no
 * source, or one that `systems` doesn't list, gets none.
 */
function systemMark({ cDownloadSource = '', isDownSuccess, cDownloadMsg }: OrderRow): TemplateResult[] {
  const name = systems[cDownloadSource];
  if (!name) return [];
  // The icon alone tells success from failure, so the label says it in words for screen readers.
  const mark = (style: string, sign: TemplateResult, told: string) =>
    html`<span class="tag ${style}" role="img" aria-label=${told}>${sign}${name}</span>`;
  // Success is looked at first: a message left on an order that did arrive doesn't turn its mark
  // red.
  if (isDownSuccess) return [mark('grey', icon('check'), t('已下载到{0}', name))];
  // Without a message nothing has failed yet, so the order carries no mark.
  return cDownloadMsg ? [mark('red', icon('x'), t('下载到{0}失败', name))] : [];
}

/** How it came about: as a presale, through a manager, by phone; for the company, also whether its system has it. */
const marksOf = (order: OrderRow): TemplateResult[] => [
  ...(order.presaleId ? [html`<span class="tag amber">${t('预')}</span>`] : []),
  ...(order.isAgentSubmit ? [] : [html`<span class="tag">${t('代')}</span>`]),
  ...(Number(order.cSource)
    ? [html`<span class="tag grey" role="img" aria-label=${t('手机下单')}>${icon('smartphone')}</span>`]
    : []),
  ...(actsForCompany() ? systemMark(order) : []),
];

/**
 * `sellers` and `page` have defaults, and an empty `sellers` array shows none; without `buttons`
 * the card gets none from here.
 */
interface OrderCardOptions {
  sellers?: Fact[];
  page?: string;
  buttons?: CardButton[];
}

export function orderCard(order: OrderRow, options: OrderCardOptions = {}): TemplateResult {
  const { cOrderNo, cStatusCode } = order;
  const isFinished = cStatusCode === 'ENDORDER';
  // A finished order has its own word in place of the next step. Missing parts are dropped before
  // joining, so an order with only a payment status shows that alone, without a stray dot.
  const states = [isFinished ? t('已完成') : order.cNextStatusName, order.cOrderPaymentStatusName];
  // All amounts, the one among the facts included, are formatted inside the callback, where the
  // order's currency applies.
  return inCurrencyOf(order, () =>
    documentCard({
      number: cOrderNo,
      marks: marksOf(order),
      state: states.filter(Boolean).join(' · '),
      ending: endingOf(cStatusCode),
      party: customerName(order),
      facts: [
        ...(options.sellers ?? sellers(order)),
        [t('订单金额：'), `${signedMoney(order.fPayMoney)}${t('（{0}种）', order.iDetailCount)}`],
        [t('单据日期：'), order.dOrderDate],
      ],
      amount: { label: t('应付金额：'), value: price(order.fRealMoney) },
      page: options.page ?? documentPage('order', cOrderNo),
      buttons: options.buttons,
    }),
  );
}

/**
 * The tab for all orders is given a count too, under `notall`; the other counts are found under
 * the tab's code with `not` in front, so `PAYMENT` is counted by `notPAYMENT`.
 */
export const orderKind = (): DocumentBasics<OrderRow> => ({
  key: 'salesOrder',
  name: t('订单'),
  tabs: [
    { ...allTab(), count: 'notall' },
    { code: 'CONFIRMORDER', text: t('待确认'), count: 'notCONFIRMORDER' },
    { code: 'PAYMENT', text: t('待付款'), count: 'notPAYMENT' },
    { code: 'DELIVERGOODS', text: t('待发货'), count: 'notDELIVERGOODS' },
    { code: 'TAKEDELIVERY', text: t('待收货'), count: 'notTAKEDELIVERY' },
  ],
  keyOf: ({ cOrderNo }) => cOrderNo,
  card: (order) => orderCard(order),
});
