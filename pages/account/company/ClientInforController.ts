/*
 * Shows a dealer the record that the supplier keeps about him and lets him correct part of it when
 * he may. The record as read and the corrections are held side by side, and each correction is
 * also noted in the unsaved changes. Saving reads the record afresh, lays those changes over it
 * and sends the whole of it back. The right to edit is asked for separately, so the page can be
 * read before the answer is there.
 */
import { publish } from '../../../app/pageLoader';
import { readUnmasked } from '../../../app/readUnmasked';
import { maskField } from '../../../app/reply';
import { rest } from '../../../app/rest';
import { format, router } from '../../../app/router';
import type { Page } from '../../../app/Screen';
import { session } from '../../../app/session';
import { leave } from '../../../app/views';
import type { CustomerRecord } from '../../../records/customerRecord';
import { isSubAccount } from '../../../services/business/contacts';
import { addLicence, licencesCard } from '../../../services/business/licences';
import { mayMaintain } from '../../../services/business/mayMaintain';
import { money } from '../../../services/goods/productView';
import { chooseRegion } from '../../../services/pickers/corpPages/region/chooseRegion';
import { chooseEntry } from '../../../services/pickers/smartSelect/chooseEntry';
import { LoadedScreen } from '../../../services/screens/LoadedScreen';
import { readNow } from '../../../services/screens/readNow';
import { UnsavedChanges } from '../../../services/screens/UnsavedChanges';
import {
  choiceField,
  editButton,
  html,
  navbar,
  oneAtATime,
  showError,
  shownField,
  showProblem,
  textField,
  texts,
  toast,
  when,
} from '../../../services/ui';
import { type CustomerChanges, changedRecord, changesOf } from './customerChanges';

const t = texts('pages', 'clientInfor');

interface Correction {
  /** With its true amounts: the whole record goes back to the server. */
  record: CustomerRecord;
  /**
   * What the fields show while editing. They stay apart from the record until changedRecord joins
   * the two for saving.
   */
  changes: CustomerChanges;
}

/** What the supplier keeps about the dealer. */
export class ClientInforController extends LoadedScreen<Correction> {
  private readonly unsaved = new UnsavedChanges<CustomerChanges>();
  private mayEdit = false;
  private isEditing = false;
  /** The user has tried to save: what is missing shows. */
  private isChecked = false;

  override pageInit(page: Page) {
    // Set anew at each opening, so that neither the right to edit nor a failed attempt to save
    // carries over from an earlier visit.
    this.mayEdit = false;
    this.isChecked = false;
    // With changes left from before, the page starts in editing mode, so the user can go on with
    // them.
    this.isEditing = !!this.unsaved.open();
    super.pageInit(page);
    if (!isSubAccount()) void this.askWhetherToEdit();
  }

  beforeRemove(page: Page) {
    // A page other than the current one may be removed; closing then would end the changes that
    // belong to the page in view.
    if (page === this.page) this.unsaved.close();
  }

  private async askWhetherToEdit() {
    const { page } = this;
    const may = await mayMaintain();
    // The answer may arrive when another page is already open, and it must not decide about that
    // one.
    if (page !== this.page) return;
    this.mayEdit = may;
    this.update();
  }

  protected async read() {
    const { changes } = this.unsaved;
    const relation = session.context?.relations?.[0]?.id ?? '';
    const record = await readUnmasked<CustomerRecord>(format(router.HTTP_AGENT_CORPAGENTINFOVO, relation));
    // The order matters: values from the server come first and unsaved ones win. If the server has
    // the name A and zip code 1 and only the name B was typed, the result is B and 1. A failed
    // reading is passed on as it is.
    return record && { record, changes: { ...changesOf(record), ...changes } };
  }

  /**
   * Notes a change twice: in the data on screen, and in the unsaved changes that read lays over a
   * fresh record. Without the second, saving would send the old value. The data must have been
   * loaded before.
   */
  private set(part: Partial<CustomerChanges>) {
    Object.assign(this.data!.changes, part);
    this.unsaved.typed(part);
    this.update();
  }

  /**
   * Marks the entry chosen last on this page, or else the one in the record, whose id stands under
   * the same name with Id added, such as settlementWayId.
   */
  private async chooseWay(name: 'settlementWay' | 'shippingChoice', pageTitle: string, serverUrl: string) {
    const { record, changes } = this.data!;
    const chosen = await chooseEntry({
      pageTitle,
      serverUrl,
      fieldName: 'name',
      selectValue: changes[name]?.id ?? record[`${name}Id`],
    });
    if (chosen) this.set({ [name]: { id: Number(chosen.value), name: chosen.name } });
  }

  private async chooseRegion() {
    const chosen = await chooseRegion();
    if (chosen) this.set({ region: chosen });
  }

  private addLicence = oneAtATime(async () => {
    const { data } = this;
    const licence = await addLicence();
    // The data may have been replaced while the picture was being added, and then it no longer
    // belongs here. A new array is made because the old one can be the record's own
    // businessLicences, which saving still needs unchanged beside the new list.
    if (licence && data && data === this.data) this.set({ licences: [...data.changes.licences, licence] });
  });

  private save = oneAtATime(async () => {
    const { page } = this;
    const { record, changes } = this.data!;
    // The code comes first and can't be typed here, so a record without one is not saved. A name
    // of blanks counts as empty.
    const problem = (!record.code && t('客户编码不能为空')) || (!changes.name.trim() && t('客户名称不能为空'));
    // Set before the problem is reported, so that an empty name is marked in its field as well.
    this.isChecked = true;
    this.update();
    if (problem) {
      showProblem(problem, page.container);
      return;
    }
    // The whole record is sent, so one read when the page opened would undo what others have
    // changed since. This reading already contains the unsaved changes.
    const now = await readNow(this.read());
    if (!now) return;
    const url = router.HTTP_AGENT_SAVEAGENTINFO;
    const params = changedRecord(now.record, now.changes);
    // After a refusal the page stays open with the changes still in it.
    if (!(await rest.postData({ url, params, showPreloader: true, error: showError }))) return;
    toast(t('保存客户信息成功'), 'success');
    void leave(page);
  });

  view() {
    const edit = () => {
      this.isEditing = true;
      this.update();
    };
    const button = () => editButton(this.isEditing, edit, this.save);
    return html`
      ${navbar({ title: t('客户信息'), right: html`${when(this.mayEdit && this.data, button)}` })}
      <div class="page-content">${this.content((correction) => this.fields(correction))}</div>`;
  }

  private fields({ record, changes }: Correction) {
    const { isEditing } = this;
    const readOnly = !isEditing;
    const typed = (name: 'name' | 'taxNo' | 'address' | 'zipCode', label: string) => ({
      name,
      label,
      readOnly,
      value: changes[name],
      changed: (text: string) => this.set({ [name]: text }),
    });
    // The record holds the true amounts because it is saved whole, so they are masked only here,
    // on their way to the screen.
    const credit = (label: string, name: 'cusCreLine' | 'creditValue') =>
      shownField(label, money(maskField(name, record[name] ?? '', session.hidePrice)));
    const name = { required: isEditing, isChecked: this.isChecked };
    const unset = t('未设置');
    // A chosen region replaces all three names together; until then those of the record are shown.
    const region = changes.region?.names ?? [record.address?.province, record.address?.city, record.address?.area];
    const way = (name: 'settlementWay' | 'shippingChoice', label: string, url: string) =>
      choiceField({
        label,
        readOnly,
        value: changes[name]?.name ?? record[name]?.name ?? '',
        choose: () => void this.chooseWay(name, label, url),
      });
    // Each of several suppliers has terms of his own.
    const terms = () => html`
      ${shownField(t('客户分类'), record.agentCategory?.name ?? unset)}
      ${shownField(t('客户区域'), record.agentArea?.name ?? unset)}
      ${shownField(t('客户级别'), record.agentLevel?.name)} ${shownField(t('客户行业'), record.agentIndustry?.name)}
      ${shownField(t('专管业务员'), record.corprationContact?.fullName)} ${credit(t('信用额度'), 'cusCreLine')}
      ${credit(t('信用余额'), 'creditValue')}
      ${way('settlementWay', t('结算方式'), router.HTTP_BASE_GETSETTLEMENTWAYLIST)}
      ${shownField(t('支付方式'), record.payway === 'FIRSTPAY' ? t('款到发货') : t('其他'))}
      ${way('shippingChoice', t('发运方式'), router.HTTP_BASE_GETSHIPPINGCHOICESLIST)}`;
    return html`
      <div class="card">
        ${shownField(t('客户编码'), record.code)} ${textField({ ...typed('name', t('客户名称')), ...name, long: true })}
        ${when((session.context?.relations?.length ?? 0) < 2, terms)} ${textField({ ...typed('taxNo', t('税号')), keyboard: 'code' })}
        ${choiceField({
          label: t('所在地区'),
          readOnly,
          value: region.filter(Boolean).join(' '),
          choose: () => void this.chooseRegion(),
        })}
        ${textField({ ...typed('address', t('详细地址')), long: true, maxLength: 255 })}
        ${textField({ ...typed('zipCode', t('邮编')), keyboard: 'integer' })}
      </div>
      ${licencesCard(
        changes.licences,
        isEditing ? { add: this.addLicence, changed: (licences) => this.set({ licences }) } : undefined,
      )}`;
  }
}
publish({ ClientInforController });
