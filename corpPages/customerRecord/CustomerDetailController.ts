/*
 * Shows one customer record in three situations, told apart by the page's query: stored, new, or
 * an applicant under review. `read()` joins the record, the tenant's field definitions and the
 * user's kept changes into a `CustomerForm`; the form reports edits to `changed`, which hands them
 * to `unsaved` and redraws. `save` checks the form, asks for confirmation and sends its result.
 * The other tabs are lists that `show` makes when they are first opened, which needs the id of the
 * loaded record.
 */
import { testCorpAut } from '../../app/corpRights';
import { needCountries } from '../../app/login/countries';
import { publish } from '../../app/pageLoader';
import { readUnmasked } from '../../app/readUnmasked';
import { rest } from '../../app/rest';
import { format, router } from '../../app/router';
import type { Page } from '../../app/Screen';
import { actsForCompany, ownRights, session } from '../../app/session';
import type { CustomerRecord } from '../../records/customerRecord';
import { archive, type Field, type FieldDefinition, fieldsOnForm } from '../../records/defines';
import { LoadedScreen } from '../../services/screens/LoadedScreen';
import { RecordPost } from '../../services/screens/RecordPost';
import { readNow } from '../../services/screens/readNow';
import {
  editButton,
  html,
  icon,
  keyed,
  manySegments,
  navbar,
  oneAtATime,
  showError,
  showProblem,
  texts,
  toast,
  when,
} from '../../services/ui';
import { CustomerForm } from './CustomerForm';
import { type FormRecord, PARTS } from './customerRules';
import { type CustomerTab, makeTab, offeredTabs, type TabKey } from './customerTabs';

const t = texts('corpPages', 'customerDetail');

/** A customer as his supplier keeps him; also a new one, or one who has applied to become a customer. */
export class CustomerDetailController extends LoadedScreen<CustomerForm> {
  private readonly unsaved = new RecordPost<FormRecord>(PARTS);
  private isEditing = false;
  private tab: TabKey | 'base' = 'base';
  /** The lists that have been opened. */
  private lists = new Map<TabKey | 'base', CustomerTab>();

  override pageInit(page: Page) {
    this.tab = 'base';
    this.lists = new Map();
    // Opened before `super.pageInit`, since `read()` takes the kept changes from `unsaved`.
    const left = this.unsaved.open(page.url);
    // A new customer or an applicant opens for editing at once, as does a stored one with changes
    // left over from before; without the right to edit, none does.
    this.isEditing = this.mayEdit && (!this.isStored || !!left);
    if (!this.mayEdit && !this.isStored) toast(testCorpAut('agentEdit', session.corpAutData).errMessage, 'tips');
    needCountries();
    super.pageInit(page);
  }

  /** An entry may have been changed on the page that was left. */
  afterFromPageBack() {
    void this.lists.get(this.tab)?.list.refresh(true);
  }

  beforeRemove(page: Page) {
    if (page === this.page) this.unsaved.close();
  }

  private get isReview(): boolean {
    return this.page.query.type === 'review';
  }

  /** He is a customer already. */
  private get isStored(): boolean {
    return !this.isReview && !this.page.query.isNew;
  }

  protected async read() {
    const { changes } = this.unsaved;
    const [fields, record] = await Promise.all([fetchFields(), this.fetchRecord()]);
    // A missing answer to either request is passed on instead of a form.
    return fields && record && new CustomerForm(record, fields, changes, this.changed);
  }

  /** The lists wait for the record: it says whose they are. */
  protected override async load() {
    await super.load();
    // A tab chosen while the record was still loading got no list then, so it gets one now.
    this.show(this.tab);
  }

  private show = (tab: TabKey | 'base') => {
    this.tab = tab;
    const { id, name, user } = this.data?.record ?? {};
    // Without an id, as for a new customer, no list is made and `view()` falls back to the base
    // form. A list that exists is kept, so going back to its tab doesn't start it again.
    if (tab !== 'base' && id && !this.lists.has(tab)) {
      const owner = {
        agentId: id,
        customerName: name,
        userId: user?.userId,
        mayEdit: this.mayEdit,
        update: () => this.update(),
      };
      this.lists.set(tab, makeTab(tab, owner));
      void this.lists.get(tab)!.list.restart();
    }
    this.update();
  };

  private get mayEdit(): boolean {
    return !!ownRights().agentEdit;
  }

  /** Whoever becomes a customer gets a code of his own. Where the server has none, the user types one. */
  private async fetchRecord(): Promise<CustomerRecord | null | undefined> {
    const { id } = this.page.query;
    if (this.isStored) return readUnmasked(format(router.HTTP_AGENT_CORPAGENTINFOVO, id));
    const [applicant, code] = await Promise.all([
      this.isReview ? readUnmasked<CustomerRecord>(format(router.HTTP_AGENT_TRANSFER, id)) : newCustomer(),
      readUnmasked<string>(router.HTTP_AGENT_CREATENEWCODE),
    ]);
    // An undefined `code` stops the form from opening. One that is empty or null lets it open with
    // the code that the applicant already has; otherwise the new code replaces that one.
    return applicant && code !== undefined ? { cusCreCtl: false, ...applicant, ...(code && { code }) } : undefined;
  }

  /** A picture may arrive after its visit has ended. */
  private readonly changed = (form: CustomerForm, changes: Partial<FormRecord>) => {
    if (form !== this.data) return;
    this.unsaved.typed(changes);
    this.update();
  };

  private edit = () => {
    this.isEditing = true;
    this.update();
  };

  private save = oneAtATime(async () => {
    // Page and form are held here because both may be others by the time the awaited steps end.
    const { page, data: form } = this;
    if (!form) return;
    const problem = form.problem();
    // `problem()` also marks the form as checked, so it is redrawn before anything else to show
    // what is missing.
    this.update();
    if (problem) {
      showProblem(problem, page.container);
      return;
    }
    if (!(await form.confirm())) return;
    const isNew = !this.isStored;
    // A stored customer is read again and the user's changes are laid over him, so what a
    // colleague has saved meanwhile in other fields isn't overwritten with old values.
    const saved = isNew ? form : await readNow(this.read());
    if (!saved) return;
    const writing = { url: router.HTTP_AGENT_SAVEAGENTINFO, params: saved.result(), isNew };
    await this.unsaved.send(writing, t('保存成功'), page);
  });

  private get title(): string {
    if (this.isReview) return t('核准客户');
    return this.isStored ? t('客户详情') : t('新增客户');
  }

  view() {
    const { tab, isStored } = this;
    const items = [
      { value: 'base' as const, text: t('基本信息') },
      ...offeredTabs(this.page.query.isDirect === 'true'),
    ];
    const content = this.lists.get(tab)?.view() ?? this.base();
    return html`
      ${navbar({
        title: this.title,
        note: isStored ? this.data?.record.name : undefined,
        right: html`${when(this.data && this.mayEdit, () => this.button())}`,
      })}
      ${when(isStored, () => manySegments({ items, value: tab, choose: this.show }))} 
      ${keyed(tab, content)}`;
  }

  private button() {
    if (this.tab === 'base') return editButton(this.isEditing, this.edit, this.save);
    // A tab without a list, or whose list has no `add`, shows no button.
    const add = this.lists.get(this.tab)?.add;
    return when(
      add,
      () => html`<button class="navbar-link" aria-label=${add!.label} @click=${add!.open}>${icon('plus')}</button>`,
    );
  }

  private base = () => html`<div class="page-content">${this.content((form) => form.view(this.isEditing))}</div>`;
}
publish({ CustomerDetailController });

const newCustomer = (): CustomerRecord => ({
  code: '',
  name: '',
  user: { countryCode: session.context?.countryCode },
});

/** What the tenant wants to know of his customers beside the usual. */
async function fetchFields(): Promise<Field[] | undefined> {
  const url = format(router.HTTP_ORDER_GETDEFINES, archive.customer);
  const reply = await rest.getJSON<FieldDefinition[] | null>({ url, isAwaited: true, error: showError });
  // No reply keeps `read()` from making a form, while a reply without definitions counts as an
  // empty list.
  return reply && fieldsOnForm(reply.data ?? [], actsForCompany());
}
