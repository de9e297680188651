/*
 * Draws a voucher for the supplier or for the customer: the money at the top, then the facts with
 * the parties, bank cards, pictures and extra fields, then the reason for a rejection and the
 * record of uses. voucherView passes the same voucher down to the parts, and asSupplier goes along
 * to where the parties are named. The parts only build templates; missing values are left out or
 * replaced by a fixed text as they are met.
 */
import { isStaff, session } from '../../../app/session';
import { type DateFormat, qzFormatDate } from '../../../records/date';
import type { Numeric } from '../../../records/decimal';
import type { FieldDefinition } from '../../../records/defines';
import type { PaymentDetail, PaymentVerification, VoucherCard } from '../../../records/payment';
import { documentState, endingOf } from '../../../services/documents/documentState';
import { moneyHead } from '../../../services/documents/moneyHead';
import { photos } from '../../../services/documents/photos';
import { textOrLink } from '../../../services/documents/textOrLink';
import { money } from '../../../services/goods/productView';
import { logoAddress } from '../../../services/pickers/smartSelect/bankLogo';
import { html, shownField, type TemplateResult, texts, when } from '../../../services/ui';
import { cardRow } from '../pay/bankCards';

const t = texts('pages', 'voucherView');

const head = (voucher: PaymentDetail): TemplateResult => {
  const { oPaymentStatus, iAmount, factorageMoney, iUsedMoney, iNotUsedMoney } = voucher;
  return moneyHead({
    title: documentState(oPaymentStatus?.statusName, endingOf(oPaymentStatus?.value)),
    amount: iAmount,
    note: Number(factorageMoney) ? t('(手续费：{0})', money(factorageMoney!)) : undefined,
    parts: [
      [t('已付金额(元)'), money(iUsedMoney)],
      [t('余额(元)'), money(iNotUsedMoney)],
    ],
  });
};

/** The supplier sees who has paid, the customer who was paid. */
function parties(voucher: PaymentDetail, asSupplier: boolean): TemplateResult {
  const { oAgent, bizName, settlementOrgId, settlementOrgName, salesOrgId, salesOrgName } = voucher;
  const { isShowOrgs, isMultBiz } = session.context ?? {};
  // The same organisation is shown to both readers under different labels, so the label is left
  // open while the condition is shared.
  const booksKeptBy = (label: string) =>
    when(isShowOrgs && settlementOrgId, () => shownField(label, settlementOrgName));
  if (asSupplier) {
    return html`
      ${when(oAgent, () => html`${shownField(t('客户名称'), oAgent!.cName)}${shownField(t('客户编码'), oAgent!.cCode)}`)}
      ${booksKeptBy(t('财务组织'))}`;
  }
  return html`
    ${when(isMultBiz && !isStaff(), () => shownField(t('收款方'), bizName))} ${booksKeptBy(t('收款组织'))}
    ${when(isShowOrgs && salesOrgId, () => shownField(t('销售组织'), salesOrgName))}`;
}

/**
 * The bank's name falls back to the one on the card, but a default value steps in only for
 * undefined, not for null or an empty text.
 */
function bankCard(label: string, card?: VoucherCard | null, bank = card?.oBank?.name, branch = '', account = '') {
  // Trimming removes the space left by a missing part: a bank "A" without a branch gives "A". With
  // neither, the name is empty and cardRow gets undefined instead of a card.
  const name = `${bank ?? ''} ${branch}`.trim();
  const logo = logoAddress(card?.oBank?.phoneImage);
  return cardRow(label, name ? { id: account, name, account, logo } : undefined);
}

/**
 * Draws the paying and the receiving account. An empty bank name is turned into undefined, so that
 * bankCard takes the name from the card instead.
 */
const transfer = (voucher: PaymentDetail): TemplateResult => {
  const { oAgentFinancial, cAgentBank, cAgentBankBranch, cAgentBankCartNo } = voucher;
  const { oCorpFinancial, cCorpBank, cCorpBankBranch, cCorpBankCartNo } = voucher;
  return html`
    ${bankCard(t('汇款'), oAgentFinancial, cAgentBank || undefined, cAgentBankBranch, cAgentBankCartNo)}
    ${bankCard(t('收款'), oCorpFinancial, cCorpBank || undefined, cCorpBankBranch, cCorpBankCartNo)}`;
};

const NO_DATE = '---';

/**
 * The first 19 characters reach as far as the seconds in a text of the form yyyy-MM-dd hh:mm:ss; a
 * fraction or zone behind them is cut off. The pattern is translated too, hence the cast.
 */
const createdAt = ({ dPayCreateDate }: PaymentDetail): string =>
  qzFormatDate(dPayCreateDate?.slice(0, 19), t('yyyy年MM月dd hh时mm分') as DateFormat) ?? NO_DATE;

/**
 * Shows one extra field, whose name is the key to its value in oPaymentDefine. A missing value
 * leaves the field in place with an empty text, so its caption can still be read.
 */
const define = (
  { showCaption, name, fieldType }: FieldDefinition,
  { oPaymentDefine }: PaymentDetail,
): TemplateResult => html`
  <div class="field">
    <span class="field-label">${showCaption}</span>
    <span class="field-value">${textOrLink(String(oPaymentDefine?.[name] ?? ''), fieldType)}</span>
  </div>`;

function facts(voucher: PaymentDetail, defines: FieldDefinition[], asSupplier: boolean): TemplateResult {
  const { cBuyerAccount, cVoucherType, oPayType, iPayType, remark, lsPaymentAttachments = [] } = voucher;
  // An attachment without an address adds nothing to the list, so the heading for the pictures
  // appears only if at least one can be shown.
  const pictures = lsPaymentAttachments.flatMap(({ cFullUrl }) => cFullUrl ?? []);
  return html`
    <section class="card">
      ${parties(voucher, asSupplier)} ${shownField(t('付款单号'), voucher.cPayNo)} ${shownField(t('付款时间'), createdAt(voucher))}
      ${when(cBuyerAccount, () => shownField(t('支付账号'), cBuyerAccount))}
      ${shownField(t('类型'), cVoucherType === 'NORMAL' ? t('普通') : t('期初'))} ${shownField(t('支付类型'), oPayType?.cName)}
      ${shownField(t('支付时间'), voucher.dPayFinishDate || NO_DATE)}
      ${shownField(t('到账时间'), voucher.dReceiptDate || NO_DATE)}
      ${when(iPayType === 1, () => shownField(t('付款方式'), voucher.cCyberbankName))}
      ${shownField(t('结算方式'), voucher.cSettlementWay)} ${when(oPayType?.value !== 1, () => transfer(voucher))}
      ${shownField(t('备注'), remark || t('无'))}
      ${when(
        pictures.length > 0,
        () => html`
          <h2 class="card-title">${t('付款凭证')}</h2>
          ${photos({ addresses: pictures })}`,
      )}
      ${defines.map((definition) => define(definition, voucher))}
    </section>`;
}

/**
 * Only the three listed kinds of document are coloured by their status; other uses get a plain
 * tag. A confirmed one has no colour either.
 */
const useStyle = ({ cVoucherType, cStatus }: PaymentVerification): string => {
  const isDocument = ['ORDER', 'EXPENSEORDER', 'SHIPPING'].includes(cVoucherType);
  return isDocument ? { CANCEL: 'grey', CONFIRM: '', UNCONFIRM: 'amber' }[cStatus] : '';
};

/** What left the voucher counts against it. */
const turned = (amount: Numeric): string =>
  Number(amount) < 0 ? money(String(amount).replace('-', '')) : `-${money(amount)}`;

/**
 * The signs are turned round by turned(): a use of 50 is shown as money(50) with a minus before
 * it, and one of -50 as 50 without it, since it gives money back to the voucher.
 */
const uses = (verifications: PaymentVerification[]): TemplateResult => html`
  <section class="card">
    <h2 class="card-title">${t('核销记录')}</h2>
    ${verifications.map(
      (use) => html`
        <div class="cell">
          <span class="cell-text">${use.cVoucherNo}<span class="cell-note pick-note">${use.dPayDate}</span></span>
          <span class="cell-value">${turned(use.iAmount)}</span>
          <span class="tag ${useStyle(use)}">${use.cStatusName}</span>
        </div>`,
    )}
  </section>`;

/** All that is known of a voucher, as the supplier reads it or as the customer does. */
export function voucherView(voucher: PaymentDetail, defines: FieldDefinition[], asSupplier: boolean): TemplateResult {
  // A missing list of uses counts as an empty one, and its section is then left out with its
  // heading.
  const { cRejectMemo, lsPaymentVerifications = [] } = voucher;
  return html`
    ${head(voucher)} ${facts(voucher, defines, asSupplier)}
    ${when(cRejectMemo, () => html`<section class="card">${shownField(t('驳回原因'), cRejectMemo)}</section>`)}
    ${when(lsPaymentVerifications.length > 0, () => uses(lsPaymentVerifications))}`;
}
