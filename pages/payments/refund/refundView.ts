/*
 * Draws a refund from top to bottom: its head with state and number, the amount with what is left
 * of it, the facts, the reason for a rejection and the record of its uses. refundView puts these
 * together and leaves out the last two when there is nothing to tell. It changes nothing; what it
 * shows depends on the refund, the session's context and whether the reader is staff.
 */
import { isStaff, session } from '../../../app/session';
import type { PaymentDetail, PaymentVerification } from '../../../records/payment';
import { endingOf } from '../../../services/documents/documentState';
import { moneyHead } from '../../../services/documents/moneyHead';
import { documentHead } from '../../../services/documents/orderParts';
import { photos } from '../../../services/documents/photos';
import { money } from '../../../services/goods/productView';
import { html, shownField, type TemplateResult, texts, when } from '../../../services/ui';

const t = texts('pages', 'refundView');

function facts(refund: PaymentDetail): TemplateResult {
  const { oAgent, bizName, salesOrgId, salesOrgName, settlementOrgId, settlementOrgName } = refund;
  const { cSettlementWay, cRefundPayDirectionName, remark, lsPaymentAttachments = [] } = refund;
  // Without a context both switches are undefined, so the fields for the organisations and for the
  // paying business stay hidden.
  const { isShowOrgs, isMultBiz } = session.context ?? {};
  // flatMap drops attachments without an address: the empty array that replaces a missing one adds
  // nothing, so two attachments with one address give one picture.
  const pictures = lsPaymentAttachments.flatMap(({ cFullUrl }) => cFullUrl ?? []);
  return html`
    <section class="card">
      ${shownField(t('客户名称'), oAgent?.cName)}
      ${when(isMultBiz && !isStaff(), () => shownField(t('退款方'), bizName))}
      ${when(isShowOrgs && salesOrgId, () => shownField(t('销售组织'), salesOrgName))}
      ${when(isShowOrgs && settlementOrgId, () => shownField(t('财务组织'), settlementOrgName))}
      ${shownField(t('结算方式'), cSettlementWay)} ${shownField(t('退款去向'), cRefundPayDirectionName)}
      ${shownField(t('备注'), remark || t('无'))} ${when(pictures.length > 0, () => photos({ addresses: pictures }))}
    </section>`;
}

/**
 * Each use is shown with a minus, as it reduces what is left of the refund. The status is looked
 * up by its code, so a new code needs an entry in states.
 */
function uses(verifications: PaymentVerification[]): TemplateResult {
  const states = { CONFIRM: t('已支付'), CANCEL: t('已取消'), UNCONFIRM: t('待确认') };
  return html`
    <section class="card">
      <h2 class="card-title">${t('核销记录')}</h2>
      ${verifications.map(
        ({ dPayDate, iAmount, cStatus }) => html`
          <div class="cell">
            <span class="cell-text">${dPayDate}</span>
            <span class="cell-value">-${money(iAmount)}</span>
            <span class="cell-note">${states[cStatus]}</span>
          </div>`,
      )}
    </section>`;
}

/** Money that the supplier gives back. */
export function refundView(refund: PaymentDetail): TemplateResult {
  // iNotUsedMoney is shown as the server gives it; it is not worked out from the amount and the
  // uses below.
  const { cPayNo, dPayCreateDate, oPaymentStatus, iAmount, iNotUsedMoney } = refund;
  const { cRejectMemo, lsPaymentVerifications = [] } = refund;
  // The text of the state and its ending come from separate fields, refundStatusName and value. A
  // missing name leaves the text empty.
  const head = documentHead({
    state: oPaymentStatus?.refundStatusName ?? '',
    ending: endingOf(oPaymentStatus?.value),
    number: cPayNo,
    note: t('退款时间：{0}', dPayCreateDate),
  });
  return html`
    <section class="card">${head}</section>
    ${moneyHead({ title: t('退款金额(元)'), amount: iAmount, parts: [[t('退款单余额(元)'), money(iNotUsedMoney)]] })}
    ${facts(refund)}
    ${when(cRejectMemo, () => html`<section class="card">${shownField(t('驳回原因'), cRejectMemo)}</section>`)}
    ${when(lsPaymentVerifications.length > 0, () => uses(lsPaymentVerifications))}`;
}
