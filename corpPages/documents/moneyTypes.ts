/*
 * Defines the lists of receipts, refunds and rebates for the supplier. Receipts are described here
 * in full, with their own card and query, while refunds and rebates start from shared kinds and
 * change the tabs and what creating opens. The code of the chosen tab reaches the condition
 * functions as `tab`, so a code changed here must be changed there too.
 */
import { router } from '../../app/router';
import { ownRights, session } from '../../app/session';
import { open } from '../../app/views';
import { type PaymentDetail, paymentStatus } from '../../records/payment';
import { documentPage } from '../../services/documents/documentPages';
import { endingOf } from '../../services/documents/documentState';
import { receiptFilter } from '../../services/documents/filters/receiptFilter';
import { listBy } from '../../services/documents/kinds/listBy';
import { rebateKind, refundKind } from '../../services/documents/kinds/moneyKinds';
import { customerName } from '../../services/documents/kinds/orderKind';
import { documentCard } from '../../services/documents/list/documentCard';
import { allTab, type DocumentType } from '../../services/documents/list/documentType';
import { price, signedMoney } from '../../services/goods/productView';
import { html, texts } from '../../services/ui';
import { rebateConditions, receiptConditions, refundConditions } from './queries';

const t = texts('corpPages', 'moneyTypes');

/**
 * Receipts use these statuses themselves as tab codes, turned into texts; refunds use names, which
 * `refundConditions` maps to the same statuses.
 */
const { waiting, confirmed, closed } = paymentStatus;

const receipts = (): DocumentType<PaymentDetail> => ({
  key: 'receiptOrder',
  name: t('收款单'),
  tabs: [
    allTab(),
    { code: String(waiting), text: t('待审核') },
    { code: String(confirmed), text: t('已审核') },
    { code: String(closed), text: t('已关闭') },
  ],
  filter: { rows: receiptFilter, days: ['orderStartDate', 'orderEndDate'] },
  create: ownRights().newReceipt && (() => void open('pages/newpaybill.html?fromCorp=true')),
  fetchPage: listBy(router.HTTP_PAYMENT_GETPAYMENTVOUCHERSCHEMA, receiptConditions, 'querySchema'),
  keyOf: ({ cPayNo }) => cPayNo,
  card(receipt) {
    const { cPayNo, cPayBusinessCode, iPayMentStatusCode, salesOrgName, settlementOrgName } = receipt;
    // Any other code, or none, gets the mark 现 without the amber colour.
    const isPrepaid = cPayBusinessCode === 'RECHARGE';
    // Where the session doesn't show organisations, both organisation facts get undefined in place
    // of a name, even if the receipt has one.
    return documentCard({
      number: cPayNo,
      marks: [html`<span class="tag ${isPrepaid ? 'amber' : ''}">${isPrepaid ? t('预') : t('现')}</span>`],
      state: receipt.oPaymentStatus?.statusName,
      ending: endingOf(iPayMentStatusCode),
      party: customerName(receipt),
      facts: [
        [t('收款组织：'), session.context?.isShowOrgs ? settlementOrgName : undefined],
        [t('销售组织：'), session.context?.isShowOrgs ? salesOrgName : undefined],
        [t('付款时间：'), receipt.dPayCreateDate],
      ],
      amount: {
        label: t('付款金额：'),
        value: html`${price(receipt.iAmount)} ${t('(余{0})', signedMoney(receipt.iNotUsedMoney))}`,
      },
      page: `${documentPage('payment', cPayNo)}&fromCorp=true`,
    });
  },
});

const refunds = (): DocumentType => {
  const kind = refundKind(refundConditions);
  // Splits off the first tab so that the waiting one can go right behind it: [all, A, B] becomes
  // [all, NOTCONFIRM, A, B]. The `!` relies on the kind having at least one tab, with the one for
  // all in front.
  const [all, ...settled] = kind.tabs;
  return {
    ...kind,
    tabs: [all!, { code: 'NOTCONFIRM', text: t('待审核') }, ...settled],
    create: ownRights().addRefund && (() => void open('corpPages/refundOrderModify.html')),
  };
};

/**
 * These codes are sent unchanged as `rebateStatus`, so they must be the server's own words; for
 * refunds the same NOTCONFIRM is translated first.
 */
const rebates = (): DocumentType => ({
  ...rebateKind(rebateConditions),
  tabs: [allTab(), { code: 'NOTCONFIRM', text: t('待审核') }, { code: 'ENDCONFIRM', text: t('已审核') }],
  create: () => void open('corpPages/rebateModify.html'),
});

/** What customers pay and what they get back. */
export const moneyTypes = { receiptOrder: receipts, refundOrderList: refunds, rebateOrderList: rebates };
