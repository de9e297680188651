/*
 * Draws the body of the expense order page: its head, the amounts, and the details with the
 * attachments. It keeps no state and is drawn anew from the order and the balance it is given, so
 * it also works before the balance is there. A press on the amounts leads to the payment record,
 * one on the attachments to their list.
 */
import { isStaff, session } from '../../../app/session';
import { open } from '../../../app/views';
import { type ExpenseOrder, unPaidMoney } from '../../../records/expenseOrder';
import { expenseEnding } from '../../../services/documents/documentState';
import { documentHead, infoRow } from '../../../services/documents/orderParts';
import { price, signedMoney } from '../../../services/goods/productView';
import { html, icon, shownField, type TemplateResult, texts, toast, when } from '../../../services/ui';
import type { Balance } from './expenseMoney';

const t = texts('pages', 'expenseView');

/** The customer sees how far it is paid; the supplier sees what is due, and the customer's funds. */
function amounts(expense: ExpenseOrder, balance?: Balance | null): string[] {
  const unpaid = unPaidMoney(expense);
  if (isStaff()) {
    // Undefined as long as no balance has come, or when it came as null. The second line is then
    // an empty text, and the unpaid amount still shows.
    const funds = balance?.iPayNotUsedAmount;
    return [t('未付金额：') + signedMoney(unpaid), funds === undefined ? '' : t('公司资金：') + signedMoney(funds)];
  }
  // Missing amounts count as 0, so the customer gets three lines in any case.
  return [
    t('已确认付款：') + signedMoney(expense.confirmPrice ?? 0),
    t('支付待审核：') + signedMoney(expense.unConfirmPrice ?? 0),
    t('尚未支付：') + signedMoney(unpaid),
  ];
}

/** A charge that the supplier has raised. The balance is only told to the supplier's people. */
export function expenseView(expense: ExpenseOrder, balance?: Balance | null): TemplateResult {
  const { statusName, expenseOrderNo, createDate, agent, bizName, salesOrgName } = expense;
  // The default covers an order without the attachments field, so the count below shows 0.
  const { expenseOrderTypeName, corpContactUserName, attachments = [], remark } = expense;
  const showFiles = () => {
    // With no files a short message appears and the list page is not opened.
    if (attachments.length === 0) toast(t('无附件信息'), 'tips');
    else void open('pages/enclosureList.html', { files: attachments, isCorp: isStaff() });
  };
  const head = documentHead({
    state: statusName,
    ending: expenseEnding(expense),
    number: expenseOrderNo,
    note: t('创建时间：{0}', createDate),
  });
  // The payment record page receives the order object itself and shows it without loading it
  // again. The customer's name is drawn for staff alone, the seller and the sales organisation
  // only when the session shows organisations, and the salesman only when there is one. An empty
  // remark is replaced by a word for "none".
  return html`
    <section class="card">${head}</section>
    <section class="card">
      ${infoRow(price(expense.price), amounts(expense, balance), () =>
        open('pages/paymentRecord.html', { expenseOrder: expense }),
      )}
    </section>
    <section class="card">
      ${when(isStaff(), () => shownField(t('客户名称'), agent?.name))}
      ${when(session.context?.isShowOrgs, () => html`${shownField(t('商家'), bizName)}${shownField(t('销售组织'), salesOrgName)}`)}
      ${shownField(t('费用类型'), expenseOrderTypeName)}
      ${when(corpContactUserName, () => shownField(t('业务员'), corpContactUserName))}
      <button class="field" @click=${showFiles}>
        <span class="field-label">${t('附件({0})', attachments.length)}</span>
        <span class="field-value"></span>${icon('chevron-right')}
      </button>
      ${shownField(t('备注'), remark || t('无'))}
    </section>`;
}
