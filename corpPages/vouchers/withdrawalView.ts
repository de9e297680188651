/*
 * Draws a withdrawal from top to bottom: its state and number, the amount, who handled it and by
 * which banks, the remarks, and the single payments. withdrawalView puts the parts together and
 * leaves the middle cards to facts and the payments to records. Nothing is fetched or changed
 * here; the same record gives the same page.
 */
import type { Withdrawal } from '../../records/withdrawal';
import { withdrawalEnding } from '../../services/documents/documentState';
import { moneyHead } from '../../services/documents/moneyHead';
import { documentHead } from '../../services/documents/orderParts';
import { signedMoney } from '../../services/goods/productView';
import { html, shownField, type TemplateResult, texts, when } from '../../services/ui';

const t = texts('corpPages', 'withdrawalView');

/**
 * Parts that are missing or empty drop out before the join, so no double spaces appear: 'A',
 * undefined and '12' become 'A 12'. With no part left the field gets an empty string.
 */
const row = (label: string, ...parts: (string | undefined)[]) => shownField(label, parts.filter(Boolean).join(' '));

function facts(withdrawal: Withdrawal): TemplateResult {
  const { createName, confirmerName, payName, withdrawalWay, withdrawalChannel, settlementWayName } = withdrawal;
  const { payBank, payBankBranch, payBankCartNo, receiptBank, receiptBankBranch, receiptBankCartNo } = withdrawal;
  const { remark, rejectMemo } = withdrawal;
  // Keyed by the values of withdrawalWay. The lookup below runs only when a way is set, so a
  // record without one passes its empty value on to row.
  const ways = { RETURNTO: t('原路返回'), ONLINE: t('系统外提现（线上）'), OFFLINE: t('系统外提现（线下）') };
  return html`
    <section class="card">
      ${row(t('提现人名称'), createName)} ${row(t('审核人名称'), confirmerName)} ${row(t('执行提现人名称'), payName)}
      ${row(t('提现方式'), withdrawalWay && ways[withdrawalWay])} ${row(t('提现通道'), withdrawalChannel)}
      ${row(t('结算方式'), settlementWayName)}
    </section>
    <section class="card">
      ${row(t('付款银行'), payBank, payBankBranch, payBankCartNo)}
      ${row(t('收款银行'), receiptBank, receiptBankBranch, receiptBankCartNo)}
    </section>
    ${when(
      remark || rejectMemo,
      () => html`
        <section class="card">
          ${when(remark, () => row(t('备注'), remark))} ${when(rejectMemo, () => row(t('驳回信息'), rejectMemo))}
        </section>`,
    )}`;
}

/**
 * Takes the list without null or undefined, so the caller has to check for it first. Only payments
 * with the status UNCONFIRM carry a tag.
 */
const records = (verifications: NonNullable<Withdrawal['verifications']>): TemplateResult => html`
  <section class="card">
    <h2 class="card-title">${t('提现记录')}</h2>
    ${verifications.map(
      ({ payNo, payDate, amount, status }) => html`
        <div class="cell">
          <span class="cell-text">${payNo}<span class="cell-note pick-note">${payDate}</span></span>
          ${when(status === 'UNCONFIRM', () => html`<span class="tag amber">${t('待审核')}</span>`)}
          <span class="cell-value">${signedMoney(amount)}</span>
        </div>`,
    )}
  </section>`;

/** Money that is paid out to a bank account. */
export function withdrawalView(withdrawal: Withdrawal): TemplateResult {
  const { withdrawalNo, statusName, createDate, amount, verifications } = withdrawal;
  const head = documentHead({
    state: statusName,
    ending: withdrawalEnding(withdrawal),
    number: withdrawalNo,
    note: t('提现时间:{0}', createDate),
  });
  return html`
    <section class="card">${head}</section>
    ${moneyHead({ title: t('提现金额'), amount, parts: [] })} ${facts(withdrawal)}
    ${when(verifications, () => records(verifications!))}`;
}
