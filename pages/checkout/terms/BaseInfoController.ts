/*
 * Edits the basic data of an order: contact, phone, wished day of receipt, salesman, order date
 * and freight. The page's query is kept as the starting point, and a form opened from it takes the
 * changes, all of them through one setter that also draws the screen. What may be edited depends
 * on who is acting and on a lock that the server may report after the screen is already in use. On
 * confirmation the form is checked and the result handed to the screen before.
 */
import { option } from '../../../app/options';
import { publish } from '../../../app/pageLoader';
import { rest } from '../../../app/rest';
import { router } from '../../../app/router';
import { type Page, Screen } from '../../../app/Screen';
import { actsForCompany, isStaff } from '../../../app/session';
import { back } from '../../../app/views';
import { dialCode, phoneField } from '../../../services/business/phoneField';
import { infoRow } from '../../../services/documents/orderParts';
import { chooseContact } from '../../../services/pickers/people/chooseContact';
import { chooseSalesman } from '../../../services/pickers/people/chooseSalesman';
import {
  bottomButton,
  choiceField,
  dateField,
  html,
  navbar,
  textField,
  texts,
  toast,
  when,
} from '../../../services/ui';
import { amountOf } from '../amounts';
import type { BaseInfo } from '../subScreens';
import { type Editing, earliestReceipt, openForm, problemOf, resultOf } from './baseInfoForm';

const t = texts('pages', 'baseInfo');

/** For whom and when an order is written, and who takes the goods. */
export class BaseInfoController extends Screen {
  /**
   * The data as it came in. It is only read here, as the measure for what may be edited and for
   * the result.
   */
  private before!: BaseInfo;
  private form!: BaseInfo;
  /** The customer's data is kept in another system. */
  private isLocked = false;

  pageInit({ query }: Page) {
    this.before = query as BaseInfo;
    this.form = openForm(this.before);
    // Each opening starts unlocked; for staff the answer to loadLock may change that later.
    this.isLocked = false;
    if (isStaff()) void this.loadLock();
  }

  private async loadLock() {
    const { page } = this;
    const reply = await rest.getJSON<{ cantmaintance?: boolean } | null>({ url: router.HTTP_AGENT_GETAGENTEVNINFO });
    // The reply may come when another page is already shown; the lock must not fall on that one.
    if (page !== this.page || !reply?.data?.cantmaintance) return;
    // Losing the focus can still report what was typed. Done before the lock is set, this leaves
    // the last word to the call of set below.
    page.container.querySelector<HTMLInputElement>('input:focus')?.blur();
    this.isLocked = true;
    // Changes no field, but makes set rebuild the form under the lock and draw it.
    this.set({});
  }

  private get editing(): Editing {
    const { isRequiredHopeReceiveDate, dHopeReceiveDate } = this.before;
    // Looks at the data as it came in, not at the form: otherwise a locked day would close as soon
    // as one was picked, and the pick would be lost.
    const isDayMissing = !!isRequiredHopeReceiveDate && !dHopeReceiveDate;
    // Worked out anew at each use, so it follows the lock at once. Someone acting for a company
    // edits the salesman but not receiver or day; for others it is the other way round. The order
    // date needs the option to be exactly true, while view shows the field for any truthy value.
    return {
      receiver: !actsForCompany() && !this.isLocked,
      // Without it the order can't be sent.
      day: !actsForCompany() && (!this.isLocked || isDayMissing),
      salesman: actsForCompany() && !this.isLocked,
      freight: isStaff() && !this.isLocked && !!this.before.showfReight && !this.isFreightHidden,
      orderDate: isStaff() && !this.isLocked && option('MODIFYORDERDATE') === true,
    };
  }

  private get isFreightHidden(): boolean {
    // Hidden means that amountOf gives something other than the plain number. With a freight of
    // 12, getting 12 back leaves it open, anything else closes it; a missing freight counts as 0.
    // The incoming data is used, so typing in the field can't change the answer.
    return amountOf(this.before, 'fReight') !== (this.before.fReight ?? 0);
  }

  private set(part: Partial<BaseInfo>) {
    Object.assign(this.form, part);
    // What was typed before the lock came doesn't count, and isn't shown.
    if (this.isLocked) this.form = openForm(resultOf(this.form, this.before, this.editing));
    this.update();
  }

  private async chooseContact() {
    const contact = await chooseContact();
    if (!contact) return;
    const { fullName = '', mobile } = contact;
    // A contact without a mobile number leaves phone and dial code as they are; otherwise both
    // change together, so that they fit each other.
    const phone = mobile ? { cReceiveContacterPhone: mobile, countryCode: dialCode(contact) } : {};
    this.set({ cReceiveContacter: fullName, ...phone });
  }

  private async chooseSalesman() {
    const salesman = await chooseSalesman(this.form.iCorpContactId ?? undefined);
    // Id and name are set together; without a choice the form stays as it was.
    if (salesman) this.set({ iCorpContactId: salesman.id, cCorpContactUserName: salesman.fullName });
  }

  private save() {
    // The check gets the same editing rights as the result. A problem keeps the user on the page
    // with the form unchanged.
    const problem = problemOf(this.form, this.editing);
    if (problem) toast(problem, 'tips');
    else void back({ baseInfoData: resultOf(this.form, this.before, this.editing) });
  }

  view() {
    const { form, editing } = this;
    return html`
      ${navbar({ title: t('基本信息') })}
      <div class="page-content">
        <div class="card">${infoRow(form.agentName, [t('下单日期：{0}', form.dOrderCreateDate)])}</div>
        <div class="card">
          ${this.receipt()}
          ${when(actsForCompany(), () =>
            choiceField({
              label: t('业务员'),
              value: form.cCorpContactUserName ?? '',
              readOnly: !editing.salesman,
              choose: () => void this.chooseSalesman(),
            }),
          )}
          ${when(isStaff() && option('MODIFYORDERDATE'), () =>
            dateField({
              label: t('单据日期'),
              name: 'dOrderDate',
              value: form.dOrderDate ?? '',
              readOnly: !editing.orderDate,
              changed: (dOrderDate) => this.set({ dOrderDate }),
            }),
          )}
          ${when(isStaff() && form.showfReight, () =>
            textField({
              label: t('运费'),
              name: 'fReight',
              value: String(this.isFreightHidden ? amountOf(form, 'fReight') : (form.fReight ?? 0)),
              readOnly: !editing.freight,
              keyboard: 'decimal',
              decimals: 2,
              changed: (fReight) => this.set({ fReight }),
            }),
          )}
        </div>
      </div>
      ${bottomButton(t('确定'), () => this.save())}`;
  }

  private receipt() {
    const { form } = this;
    // The two can differ: under the lock, with a required day that came in empty, receiver is
    // false and day is true, so only the day can be filled in.
    const { receiver, day } = this.editing;
    const readOnly = !receiver;
    const { cReceiveContacter, cReceiveContacterPhone, dHopeReceiveDate, isShowHopeReceiveDate } = form;
    const contacts = () => html`<button class="link" @click=${() => this.chooseContact()}>${t('选联系人')}</button>`;
    return html`
      <h2 class="card-title">${t('收货信息')}${when(!readOnly, contacts)}</h2>
      ${textField({
        label: t('联系人'),
        name: 'cReceiveContacter',
        value: cReceiveContacter ?? '',
        required: true,
        readOnly,
        changed: (text) => this.set({ cReceiveContacter: text }),
      })}
      ${phoneField({
        name: 'cReceiveContacterPhone',
        mobile: cReceiveContacterPhone ?? '',
        countryCode: form.countryCode,
        readOnly,
        changed: ({ countryCode, mobile }) => this.set({ countryCode, cReceiveContacterPhone: mobile }),
      })}
      ${when(isShowHopeReceiveDate, () =>
        dateField({
          label: t('期望收货时间'),
          name: 'dHopeReceiveDate',
          value: dHopeReceiveDate ?? '',
          readOnly: !day,
          required: !!form.isRequiredHopeReceiveDate,
          from: earliestReceipt(form.dSendDate),
          changed: (chosen) => this.set({ dHopeReceiveDate: chosen }),
        }),
      )}`;
  }
}
publish({ BaseInfoController });
