/*
 * Edits one invoice profile as a draft whose type decides which fields are shown and required.
 * `pageInit` builds the draft, `read` fetches the types and fits the draft to its own, and changes
 * by the user go through `set`, which also notes them in `unsaved`. `save` checks the draft, reads
 * an existing profile anew and sends it with what was typed. The rules about types and required
 * fields come from `invoiceRules`.
 */
import { option } from '../../../app/options';
import { publish } from '../../../app/pageLoader';
import { router } from '../../../app/router';
import type { Page } from '../../../app/Screen';
import { actsForCompany, isStaff, orderingFor, ownAgentId, ownUserId, session } from '../../../app/session';
import type { AgentInvoice } from '../../../records/agentInvoice';
import type { Numeric } from '../../../records/decimal';
import { chooseRegion } from '../../../services/pickers/corpPages/region/chooseRegion';
import { LoadedScreen } from '../../../services/screens/LoadedScreen';
import { RecordPost } from '../../../services/screens/RecordPost';
import { readNow, rowIn } from '../../../services/screens/readNow';
import {
  bottomButton,
  chipsField,
  choiceField,
  chooseFromWheel,
  html,
  navbar,
  oneAtATime,
  shownField,
  showProblem,
  switchField,
  textField,
  texts,
  when,
} from '../../../services/ui';
import { chooseBank, chooseBranch } from '../banks/chooseBank';
import { fetchInvoices, fetchInvoiceTypes, findRegions, type InvoiceType } from './invoiceRequests';
import {
  type Draft,
  draftOf,
  type Extent,
  extentOf,
  isRequired,
  offeredKinds,
  problemOf,
  regionOf,
  titleKinds,
  toSave,
  withType,
} from './invoiceRules';

const t = texts('pages', 'invoicePage');

type TypedField = 'title' | 'taxNum' | 'bankAccount' | 'detailAddress' | 'telephone' | 'outSysKey';

/** Shows, corrects or adds an invoice profile. */
export class InvoicePageController extends LoadedScreen<InvoiceType[]> {
  private readonly unsaved = new RecordPost<Draft>();
  private invoice: Draft = { invoiceType: '' };
  /**
   * With "none" the cards for title and account are hidden; "all" adds business address and
   * telephone.
   */
  private extent: Extent = 'usual';
  /** The county's. */
  private regionCode?: Numeric;
  /** The user has tried to save: what is missing shows. */
  private isChecked = false;

  override pageInit(page: Page) {
    const { invoice, agentId } = page.query;
    // What `unsaved` still holds for this profile and customer wins over the profile, as it is
    // spread last. The draft is a new object at each opening, by which `read` recognises it.
    this.invoice = { ...draftOf(invoice), ...this.unsaved.open([invoice?.id, agentId]) };
    this.extent = 'usual';
    // Not part of the draft: `chooseBranch` finds it again from the names of the region.
    this.regionCode = undefined;
    this.isChecked = false;
    super.pageInit(page);
  }

  beforeRemove(page: Page) {
    // An older page that is removed late must not close what a newer one is using.
    if (page === this.page) this.unsaved.close();
  }

  protected async read() {
    const { invoice } = this;
    const types = await fetchInvoiceTypes();
    // If the page was opened anew while the types loaded, the draft is another one and is left
    // alone. A draft without a type gets the first one, or an empty one if there are none.
    if (types && invoice === this.invoice) this.showType(invoice.invoiceType || (types[0]?.cCode ?? ''));
    return types;
  }

  /** The profile as its list has it now. */
  private async fetch(): Promise<Draft | null | undefined> {
    const { id, agentId: owner = ownAgentId() } = this.invoice;
    // The customer in the address comes first, then the profile's own, then the user's. An
    // undefined `userId` makes `fetchInvoices` take the user's own id.
    const { agentId = owner, userId } = this.page.query;
    const invoice = await rowIn(fetchInvoices(agentId, userId), id);
    return invoice && draftOf(invoice);
  }

  private get mayEdit(): boolean {
    return isStaff() || !!option('ALLOWMODIFYINVOICE');
  }

  private set(part: Partial<AgentInvoice>) {
    // Changes the draft in place. Replacing it would make `read` take it for that of another
    // opening.
    Object.assign(this.invoice, part);
    this.unsaved.typed(part);
    this.update();
  }

  /**
   * Doesn't note anything as typed, so the type that `read` fills in doesn't count as the user's
   * input.
   */
  private showType(invoiceType: string) {
    this.extent = extentOf(invoiceType, this.extent);
    Object.assign(this.invoice, withType(this.invoice, invoiceType));
  }

  /**
   * `showType` has to run first: it may change the kind of title, which is then read back from the
   * draft and noted together with the type.
   */
  private setType = (invoiceType: string) => {
    this.showType(invoiceType);
    // It may not suit the type.
    const { invoiceTitleType } = this.invoice;
    const invoiceTypeName = this.data?.find(({ cCode }) => cCode === invoiceType)?.cName;
    this.set({ invoiceType, invoiceTypeName, invoiceTitleType });
  };

  private chooseKind = oneAtATime(async () => {
    const { invoiceType, invoiceTitleType: value } = this.invoice;
    const invoiceTitleType = await chooseFromWheel({ title: t('抬头类型'), items: offeredKinds(invoiceType), value });
    // Compared with undefined, as a kind of 0 would be a choice too.
    if (invoiceTitleType !== undefined) this.set({ invoiceTitleType });
  });

  private chooseBank = oneAtATime(async () => {
    const before = this.invoice.bankEntity;
    const bank = (await chooseBank('id', before?.id))?._data;
    if (!bank) return;
    // A branch belongs to its bank: going from bank 3 to bank 5 empties it, choosing 3 again keeps
    // it. With no bank before, it stays as well.
    const isOther = before && before.id !== bank.id;
    this.set({ bankEntity: bank, ...(isOther && { bankName: '' }) });
  });

  private chooseRegion = oneAtATime(async () => {
    const region = await chooseRegion();
    if (!region) return;
    // Names that the region lacks come out undefined and overwrite the old ones, so no former city
    // or county is left behind.
    const [province, city, area] = region.names;
    this.regionCode = region.code;
    this.set({ country: region.country ?? '', province, city, area });
  });

  private chooseBranch = oneAtATime(async () => {
    const { bankEntity } = this.invoice;
    const region = regionOf(this.invoice);
    // Needed for a stored profile, which brings the names of its region but no code. Once found or
    // chosen, the code is kept.
    if (bankEntity && region && !this.regionCode) {
      const regions = await findRegions(region);
      // A failed search ends here. An empty result goes on without a code.
      if (!regions) return;
      this.regionCode = regions.at(-1)?.code;
    }
    // The bank's number is preferred, its id serves where there is none.
    const bankName = await chooseBranch(bankEntity?.bankNo || bankEntity?.id, this.regionCode);
    // It is this bank's.
    if (bankName) this.set({ bankEntity, bankName });
  });

  private save = oneAtATime(async () => {
    const { page, invoice } = this;
    this.isChecked = true;
    // Redraws before the check, so that the missing fields are marked along with the message.
    this.update();
    const problem = problemOf(invoice);
    if (problem) {
      showProblem(problem, page.container);
      return;
    }
    // An existing profile is read again, so that what is sent starts from its present state and
    // not from the one this page was opened with. A new one has nothing to read.
    const now = invoice.id ? await readNow(this.unsaved.over(this.fetch())) : invoice;
    if (!now) return;
    const { agentId, userId } = page.query;
    const ownId = actsForCompany() ? undefined : ownUserId();
    // Only a new profile is given an owner. The user in the address comes first, except in an
    // agent order; otherwise it is the user himself, or nobody if he acts for the company.
    const owner = invoice.id ? {} : { agentId, userId: (!session.isAgentOrder && userId) || ownId };
    // Applied once more, because the profile read just now hasn't been through `showType`.
    const saved = withType(now, now.invoiceType || invoice.invoiceType);
    const writing = {
      url: router.HTTP_AGENT_SAVEAGENTINVOICE,
      params: { ...toSave(saved), ...owner },
      isNew: !invoice.id,
    };
    // The saved profile goes along as `invoice`, the name under which the list of profiles looks
    // for it in the answer.
    await this.unsaved.send(writing, t('保存成功'), page, { invoice: saved });
  });

  view() {
    // The save button waits for the types: before that there is no form to save.
    return html`
      ${navbar({ title: t('发票信息'), note: this.page.query.customerName ?? orderingFor() })}
      <div class="page-content">${this.content((types) => this.form(types))}</div>
      ${when(this.data && this.mayEdit, () => bottomButton(t('保存'), this.save))}`;
  }

  private form(types: InvoiceType[]) {
    const { invoice, extent } = this;
    const label = t('默认发票信息');
    const isDefault = !!invoice.isDefault;
    return html`
      <section class="card">
        ${chipsField({
          label: t('发票类型'),
          items: types.map(({ cCode, cName }) => ({ value: cCode, text: cName })),
          value: invoice.invoiceType,
          readOnly: !this.mayEdit,
          choose: this.setType,
        })}
        ${when(extent !== 'none', () => this.title())}
      </section>
      ${when(extent !== 'none', () => html`<section class="card">${this.account()}</section>`)}
      <section class="card">
        ${
          this.mayEdit
            ? switchField(label, isDefault, (on) => this.set({ isDefault: on }))
            : shownField(label, isDefault ? t('是') : t('否'))
        }
      </section>`;
  }

  /** What all fields have in common. */
  private row(field: keyof AgentInvoice, label: string, value = '') {
    // A branch can only be looked for in a region.
    const required = isRequired(this.invoice, field === 'region' ? 'bankName' : field);
    return { label, value, required, isChecked: this.isChecked, readOnly: !this.mayEdit };
  }

  private typed(name: TypedField, label: string, keyboard: 'text' | 'code' | 'tel' | 'integer' = 'text') {
    // The field's name is also its key in the draft, so one handler serves all the typed fields.
    const changed = (text: string) => this.set({ [name]: text });
    return textField({
      ...this.row(name, label, this.invoice[name]),
      name,
      changed,
      keyboard,
      long: keyboard === 'text' || keyboard === 'code',
    });
  }

  private title() {
    // No kind has the index -1, so the label is undefined, `row` turns it into an empty value, and
    // the placeholder can show.
    const { invoiceTitleType = -1, content = '' } = this.invoice;
    return html`
      ${choiceField({
        ...this.row('invoiceTitleType', t('抬头类型'), titleKinds()[invoiceTitleType]),
        placeholder: t('选择'),
        choose: this.chooseKind,
      })}
      ${this.typed('title', t('发票抬头'))} ${shownField(t('发票内容'), content)}
      ${this.typed('taxNum', t('纳税人识别号'), 'code')}`;
  }

  private account() {
    const { invoice } = this;
    const { name, id = '' } = invoice.bankEntity ?? {};
    // A bank without a name shows its id, and no bank at all gives an empty text.
    const bank = name || String(id);
    const isVat = this.extent === 'all';
    return html`
      ${choiceField({ ...this.row('bankEntity', t('开户银行'), bank), choose: this.chooseBank })}
      ${choiceField({ ...this.row('region', t('开户地区'), regionOf(invoice)), choose: this.chooseRegion })}
      ${choiceField({ ...this.row('bankName', t('支行选择'), invoice.bankName), choose: this.chooseBranch })}
      ${this.typed('bankAccount', t('银行账号'), 'integer')}
      ${when(
        isVat,
        () => html`
          ${this.typed('detailAddress', t('营业地址'))} ${this.typed('telephone', t('营业电话'), 'tel')}`,
      )}
      ${when(actsForCompany(), () => this.typed('outSysKey', t('ERP编码'), 'code'))}`;
  }
}
publish({ invoicePageController: InvoicePageController });
