/*
 * Draws the card that says how much is paid, by whom and to whom, and handles the pickers for the
 * customer, the receiving unit and its organisations. Values are read from the payment and written
 * back through its set method; nothing is kept here. A choice also clears what depended on the
 * earlier one, and then the changed callback tells the owner that the parties differ. For a stored
 * document or voucher the payee is plain text, otherwise it is entered in fields.
 */
import { router } from '../../../app/router';
import type { Numeric } from '../../../records/decimal';
import type { PayableDocument } from '../../../records/payment';
import { financeOrgsUrl, type Seller, salesOrgsUrl } from '../../../services/business/sellers';
import { money } from '../../../services/goods/productView';
import { chooseBillCustomer } from '../../../services/pickers/chooseClient/chooseBillCustomer';
import { chooseEntry } from '../../../services/pickers/smartSelect/chooseEntry';
import {
  choiceField,
  html,
  oneAtATime,
  shownField,
  type TemplateResult,
  texts,
  toast,
  when,
} from '../../../services/ui';
import type { Payment } from './Payment';
import { fetchFinanceOrgs } from './payRequests';

const t = texts('pages', 'parties');

/**
 * A row without a value is left out altogether.
 */
const shown = (label: string, value?: string) => when(value, () => shownField(label, value));

/**
 * A missing amount is shown as 0, so the row stays in place.
 */
const amountRow = (label: string, amount: Numeric = 0, note = '') => shownField(label, money(amount) + note);

/** What is paid, by whom and to whom. */
export class Parties {
  constructor(
    private readonly payment: Payment,
    /** Somebody else pays or gets the money. */
    private readonly changed: () => void,
  ) {}

  private chooseCustomer = oneAtATime(async () => {
    const payer = await chooseBillCustomer();
    if (!payer) return;
    // Both cards were picked for the earlier customer and must not go along with the new one.
    // Replacing the payer object also makes Transfer treat its usual accounts as not yet awaited.
    this.payment.set({ payer, payerCard: undefined, payeeCard: undefined });
    this.changed();
  });

  private chooseUnit = oneAtATime(async () => {
    const { unit, payer } = this.payment.form;
    const chosen = await chooseEntry<Seller>({
      pageTitle: t('选择收款方'),
      serverUrl: router.HTTP_ORGINAZATION_GETLIST,
      fieldName: 'name',
      selectValue: unit?.id,
    });
    if (!chosen) return;
    // The payer remains the same customer, but his bizId follows the unit, so a new object is
    // built. The organisations and the payee's card belonged to the former unit and are emptied,
    // while the payer's card is kept.
    this.payment.set({
      unit: chosen._data,
      payer: { ...payer, bizId: chosen._data.id },
      salesOrg: undefined,
      financeOrg: undefined,
      payeeCard: undefined,
    });
    this.changed();
  });

  private chooseSalesOrg = oneAtATime(async () => {
    const { form } = this.payment;
    const chosen = await chooseEntry({
      pageTitle: t('选择销售组织'),
      serverUrl: salesOrgsUrl(),
      fieldName: 'name',
      selectValue: form.salesOrg?.id,
    });
    if (!chosen) return;
    // The finance organisation is emptied before the request, so that the one of the former sales
    // organisation can't be paid meanwhile, and so that the check below can tell whether the user
    // has picked one himself.
    this.payment.set({ salesOrg: { id: chosen.value, name: chosen.name }, financeOrg: undefined });
    const [first] = (await fetchFinanceOrgs(chosen.value)) ?? [];
    // The form is changed in place, so after the wait it shows the present choice. If another
    // sales organisation or a finance organisation has been picked by then, that choice stands.
    if (form.salesOrg?.id !== chosen.value || form.financeOrg) return;
    // When the list is empty or didn't come, this sets undefined, and the user has to choose for
    // himself.
    this.payment.set({ financeOrg: first });
    this.changed();
  });

  private chooseFinanceOrg = oneAtATime(async () => {
    const { salesOrg, financeOrg } = this.payment.form;
    // The list of finance organisations is fetched for one sales organisation, so that has to be
    // chosen first.
    if (!salesOrg) {
      toast(t('请选择销售组织'), 'tips');
      return;
    }
    const chosen = await chooseEntry({
      pageTitle: t('选择财务组织'),
      serverUrl: financeOrgsUrl(salesOrg.id),
      fieldName: 'name',
      selectValue: financeOrg?.id,
    });
    if (!chosen) return;
    this.payment.set({ financeOrg: { id: chosen.value, name: chosen.name } });
    this.changed();
  });

  view() {
    const { document, known, situation } = this.payment;
    const { side, showsUnits, showsOrgs } = situation;
    const forCompany = side === 'company';
    // A customer who pays ahead, with neither units nor organisations to show, gets no card at
    // all.
    return when(
      document || forCompany || showsUnits || showsOrgs,
      () => html`
        <section class="card">
          ${when(document, () => this.amounts(document!))} ${when(forCompany && !document, () => this.payer())}
          ${known ? this.payee() : this.payeeFields()}
        </section>`,
    );
  }

  private amounts(document: PayableDocument): TemplateResult {
    const { fPayMoney, paidMoney, unConfirmMoney, isPresale, depositPayment, balancePayment } = document;
    // The note appears only for an amount other than zero; a missing one gives NaN, which counts
    // as none.
    const unconfirmed = Number(unConfirmMoney) ? t('({0}元未确认)', money(unConfirmMoney)) : '';
    const parts = () =>
      html`${amountRow(t('定金待支付'), depositPayment)}${amountRow(t('尾款待支付'), balancePayment)}`;
    return html`
      ${amountRow(t('金额'), fPayMoney)}${amountRow(t('已付金额'), paidMoney, unconfirmed)}${when(isPresale, parts)}`;
  }

  private payer() {
    const { voucher, form } = this.payment;
    const label = t('客户名称');
    const value = form.payer.cName ?? '';
    // A stored voucher keeps its customer, so the name is only shown, and left out when empty.
    if (voucher) return shown(label, value);
    return choiceField({ label, value, placeholder: t('请选择客户名称'), required: true, choose: this.chooseCustomer });
  }

  private payee() {
    const { known, situation } = this.payment;
    return html`
      ${when(situation.showsUnits, () => shown(t('收款方'), known?.bizName))}
      ${when(
        situation.showsOrgs,
        () => html`${shown(t('财务组织'), known?.settlementOrgName)}${shown(t('销售组织'), known?.salesOrgName)}`,
      )}`;
  }

  private payeeFields() {
    const { form, situation } = this.payment;
    // The name is the key by which the page that led here can lock a field, so it has to match the
    // entries in disableFields.
    const field = (name: string, label: string, value: string | undefined, choose: () => void) =>
      choiceField({ name, label, value: value ?? '', required: true, choose, readOnly: this.payment.isSettled(name) });
    return html`
      ${when(situation.showsUnits, () => field('bizId', t('收款方'), form.unit?.name, this.chooseUnit))}
      ${when(
        situation.showsOrgs,
        () => html`
          ${field('salesOrgId', t('销售组织'), form.salesOrg?.name, this.chooseSalesOrg)}
          ${field('settlementOrgId', t('财务组织'), form.financeOrg?.name, this.chooseFinanceOrg)}`,
      )}`;
  }
}
