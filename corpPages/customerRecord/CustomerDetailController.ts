import { loadMobileCountry } from '../../app/login/countries';
import { publish } from '../../app/pageLoader';
import { rest } from '../../app/rest';
import { format, router } from '../../app/router';
import { type Page, Screen } from '../../app/Screen';
import { ownRights, session } from '../../app/session';
import { leave } from '../../app/views';
import type { CustomerRecord } from '../../records/customerRecord';
import { archive, type FieldDefinition } from '../../records/defines';
import { UnsavedForm } from '../../services/business/UnsavedForm';
import { readUnmasked } from '../../services/documents/DocumentScreen';
import { type Field, fieldsFor } from '../../services/pickers/useDefines/fields';
import {
  editButton,
  html,
  icon,
  keyed,
  loadFailed,
  manySegments,
  navbar,
  once,
  showError,
  showMissing,
  skeletonRows,
  texts,
  toast,
  when,
} from '../../services/ui';
import { CustomerForm } from './CustomerForm';
import type { FormRecord } from './customerRules';
import { type CustomerTab, makeTab, offeredTabs, type TabKey } from './customerTabs';

const t = texts('corpPages', 'customerDetail');

/** A customer as his supplier keeps him; also a new one, or one who has applied to become a customer. */
export class CustomerDetailController extends Screen {
  /** Absent until the record is there. */
  private form?: CustomerForm;
  private readonly unsaved = new UnsavedForm<FormRecord>();
  /** What the last login has left. */
  private begun?: FormRecord;
  private hasFailed = false;
  private isEditing = false;
  private tab: TabKey | 'base' = 'base';
  /** The lists that have been opened. */
  private lists = new Map<TabKey | 'base', CustomerTab>();

  pageInit({ url }: Page) {
    this.form = undefined;
    this.tab = 'base';
    this.lists = new Map();
    this.begun = this.unsaved.open(url);
    this.isEditing = !this.isStored || !!this.begun;
    if (!session.countryCodes) void loadMobileCountry();
    void this.load();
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

  private async load() {
    const { page } = this;
    this.hasFailed = false;
    this.update();
    const [fields, record] = await Promise.all([fetchFields(), this.fetchRecord()]);
    if (page !== this.page) return;
    this.hasFailed = !fields || !record;
    if (fields && record) this.form = new CustomerForm(record, fields, (form) => this.changed(form), this.begun);
    this.show(this.tab);
  }

  private show = (tab: TabKey | 'base') => {
    this.tab = tab;
    const { id, name, user } = this.form?.record ?? {};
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

  /** Whoever becomes a customer gets a code of his own. */
  private async fetchRecord(): Promise<CustomerRecord | null | undefined> {
    const { id } = this.page.query;
    if (this.isStored) return readUnmasked(format(router.HTTP_AGENT_CORPAGENTINFOVO, id));
    const [applicant, code] = await Promise.all([
      this.isReview ? readUnmasked<CustomerRecord>(format(router.HTTP_AGENT_TRANSFER, id)) : newCustomer(),
      readUnmasked<string>(router.HTTP_AGENT_CREATENEWCODE),
    ]);
    return applicant && code ? { ...applicant, code } : undefined;
  }

  /** A picture may arrive after its visit has ended. */
  private changed(form: CustomerForm) {
    if (form !== this.form) return;
    this.unsaved.typed(form.record);
    this.update();
  }

  private edit = () => {
    this.isEditing = true;
    this.update();
  };

  private save = once(async () => {
    const { page, form } = this;
    if (!form) return;
    const problem = form.problem();
    this.update();
    if (problem) {
      toast(problem, 'tips');
      showMissing(page.container);
      return;
    }
    if (!(await form.confirm())) return;
    const url = router.HTTP_AGENT_SAVEAGENTINFO;
    if (!(await rest.postData({ url, params: form.result(), showPreloader: true, error: showError }))) return;
    toast(t('保存成功'), 'success');
    void leave(page);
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
    return html`
      ${navbar({
        title: this.title,
        note: isStored ? this.form?.record.name : undefined,
        right: html`${when(this.form && this.mayEdit, () => this.button())}`,
      })}
      ${when(isStored, () => manySegments({ items, value: tab, choose: this.show }))} ${keyed(tab, this.content())}`;
  }

  private button() {
    if (this.tab === 'base') return editButton(this.isEditing, this.edit, this.save);
    const add = this.lists.get(this.tab)?.add;
    return when(
      add,
      () => html`<button class="navbar-link" aria-label=${add!.label} @click=${add!.open}>${icon('plus')}</button>`,
    );
  }

  private content() {
    const { form, hasFailed } = this;
    const list = this.lists.get(this.tab);
    if (list) return list.view();
    const record = () => (form ? form.view(this.isEditing) : skeletonRows());
    return html`<div class="page-content">${hasFailed ? loadFailed(() => this.load()) : record()}</div>`;
  }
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
  const filler = { corpUser: !!session.corpUser, isAgentOrder: session.isAgentOrder };
  return reply && fieldsFor(reply.data ?? [], filler);
}
