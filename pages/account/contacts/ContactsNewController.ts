/*
 * Shows a contact, and serves as the form for changing him or adding a new one; the id in the
 * page's query decides which. Without an id the form starts from what was left unsaved or from
 * nothing, and no record is fetched. With one, the record is read and unsaved changes are laid
 * over it. Typed values go both into the data on screen and into the unsaved changes, which also
 * do the sending when the contact is saved or deleted.
 */
import { isPhone, needCountries } from '../../../app/login/countries';
import { publish } from '../../../app/pageLoader';
import { rest } from '../../../app/rest';
import { format, router } from '../../../app/router';
import type { Page } from '../../../app/Screen';
import { actsForCompany, isStaff, ownRights, session } from '../../../app/session';
import type { Contact } from '../../../records/contact';
import { regs } from '../../../records/patterns';
import { isSubAccount } from '../../../services/business/contacts';
import { mayMaintain } from '../../../services/business/mayMaintain';
import { dialCode, phoneField } from '../../../services/business/phoneField';
import { LoadedScreen } from '../../../services/screens/LoadedScreen';
import { RecordPost } from '../../../services/screens/RecordPost';
import { readNow } from '../../../services/screens/readNow';
import {
  confirm,
  editButton,
  html,
  navbar,
  oneAtATime,
  showError,
  shownField,
  showProblem,
  switchField,
  textField,
  texts,
  when,
} from '../../../services/ui';
import { callLink, numberRow, phoneRow } from './links';

const t = texts('pages', 'contactsNew');

/**
 * The fields that form can treat alike, since each is plain text under its own name. The mobile
 * number isn't among them because it changes together with its dial code.
 */
type TextName = 'fullName' | 'department' | 'position' | 'telePhone' | 'email' | 'outSysKey';

/** Shows one of a customer's people, changes him or adds another. */
export class ContactsNewController extends LoadedScreen<Partial<Contact>> {
  private readonly unsaved = new RecordPost<Partial<Contact>>();
  private isEditing = false;
  private mayEdit = false;
  /** The user has tried to save: what is missing shows. */
  private checked = false;

  override pageInit(page: Page) {
    const { query } = page;
    // The customer and the contact are both named, as unsaved changes belong to that one pair.
    const left = this.unsaved.open([query.agentId, query.id]);
    // A new contact has nothing to be shown first, and changes left from before are taken up where
    // the user stopped.
    this.isEditing = !query.id || !!left;
    this.mayEdit = false;
    this.checked = false;
    needCountries();
    void this.askWhetherToEdit();
    // A new contact gets his data at once, an empty object if nothing was left. It is a copy,
    // because set writes into the data directly. For an existing one the data stays undefined
    // until read delivers it.
    super.pageInit(page, query.id ? undefined : { ...left });
  }

  beforeRemove(page: Page) {
    // The removal of another page must not end the unsaved changes of the current one.
    if (page === this.page) this.unsaved.close();
  }

  private async askWhetherToEdit() {
    const { page } = this;
    // For staff their own rights decide without a request; everybody else has to wait for
    // mayMaintain.
    const may = isStaff() ? !!ownRights().agentEdit : await mayMaintain();
    // By now the user may have moved on to another contact, whose page asks for itself.
    if (page !== this.page) return;
    this.mayEdit = may;
    this.update();
  }

  protected read() {
    return this.unsaved.over(this.fetch());
  }

  private async fetch(): Promise<Partial<Contact> | null | undefined> {
    const reply = await rest.getJSON<Contact | null>({
      url: format(router.HTTP_AGENT_GETAGENTCONTACTBYID, this.page.query.id, isSubAccount() ? 5 : 4),
      isAwaited: true,
      error: showError,
    });
    // Keeps two cases apart: undefined when there was no reply, null when the server replied but
    // has no such contact.
    return reply && (reply.data ?? null);
  }

  /**
   * The data on screen shows the change now, and the unsaved changes bring it back when save reads
   * the contact again.
   */
  private set(part: Partial<Contact>) {
    Object.assign(this.data!, part);
    this.unsaved.typed(part);
    this.update();
  }

  /**
   * Answers with the first thing that is wrong, in the order name, number, email, so the user sees
   * one message at a time. An email may be missing but not malformed.
   */
  private problem({ fullName, mobile, countryCode, email }: Partial<Contact>): string | undefined {
    if (!fullName?.trim()) return t('请输入姓名');
    if (!mobile?.trim()) return t('请输入联系电话');
    // Whether a number is valid depends on its country, so the dial code is worked out first.
    if (!isPhone(mobile, dialCode({ countryCode, mobile }))) return t('请输入正确的电话号码');
    return email && !regs.email.test(email) ? t('请输入正确格式的邮箱') : undefined;
  }

  private save = oneAtATime(async () => {
    const { data, page } = this;
    if (!data) return;
    // Makes the required fields show what is missing, even though the message names just one
    // problem.
    this.checked = true;
    this.update();
    const problem = this.problem(data);
    if (problem) {
      showProblem(problem, page.container);
      return;
    }
    const isNew = !page.query.id;
    // An existing contact is sent whole, so he is read again to keep what others have changed
    // meanwhile; read adds the user's own changes. A new one exists only on this page.
    const contact = isNew ? data : await readNow(this.read());
    if (!contact) return;
    // The customer named in the query goes before the user's own. The default mark is sent in two
    // forms that must agree: true goes with ['on'], false with an empty list. The dial code is
    // filled in even if the user never touched it.
    const writing = {
      url: router.HTTP_AGENT_SAVECONTACTER,
      isNew,
      params: {
        ...contact,
        agentId: Number(page.query.agentId ?? session.context?.agentId),
        ...(isSubAccount() && { subAgentId: session.context?.userId }),
        isDefault: !!contact.isDefault,
        iStatus: contact.isDefault ? ['on'] : [],
        countryCode: dialCode(contact),
      },
    };
    await this.unsaved.send(writing, t('保存联系人成功！'), page);
  });

  private remove = oneAtATime(async () => {
    const { page } = this;
    // Page and id are taken before the question is asked, so the answer applies to the contact
    // that was on screen then.
    const id = Number(this.data?.id);
    if (!(await confirm(t('确定要删除此联系人吗？')))) return;
    const deletion = { url: router.HTTP_AGENT_DELETEAGENTCONTACT, params: [id] };
    await this.unsaved.send(deletion, t('删除联系人成功！'), page);
  });

  private title() {
    if (!this.page.query.id) return t('新增联系人');
    return this.isEditing ? t('编辑联系人') : t('联系人信息');
  }

  view() {
    const edit = () => {
      this.isEditing = true;
      this.update();
    };
    const button = () => editButton(this.isEditing, edit, this.save);
    // Offered only for a contact that is already stored, as a new one has no id to delete.
    const remove = () => html`
      <div class="card"><button class="button danger wide" @click=${this.remove}>${t('删除联系人')}</button></div>`;
    return html`
      ${navbar({ title: this.title(), note: this.page.query.customerName, right: html`${when(this.mayEdit && this.data, button)}` })}
      <div class="page-content">
        ${this.content((contact) => (this.isEditing ? this.form(contact) : this.shown(contact)))}
        ${when(this.mayEdit && this.data && this.page.query.id, remove)}
      </div>`;
  }

  /**
   * A missing mobile number is passed on as an empty text, for which phoneRow shows neither a
   * number nor links.
   */
  private shown({ fullName, department, position, mobile, countryCode, telePhone, email, ...rest }: Partial<Contact>) {
    return html`
      <div class="card">
        ${shownField(t('姓名'), fullName)} ${shownField(t('部门'), department)} ${shownField(t('职位'), position)}
        ${phoneRow(t('手机号码'), { countryCode, mobile: mobile ?? '' })}
        ${numberRow(t('固定电话'), telePhone ?? '', callLink(telePhone))} ${shownField(t('邮箱'), email)}
        ${when(actsForCompany(), () => shownField(t('ERP编码'), rest.outSysKey))}
        ${shownField(t('默认联系人'), rest.isDefault ? t('是') : t('否'))}
      </div>`;
  }

  private form(contact: Partial<Contact>) {
    const field = (name: TextName, label: string) => ({
      name,
      label,
      value: contact[name] ?? '',
      // The name of the field is also the key in the contact, so one function serves every text
      // field.
      changed: (text: string) => this.set({ [name]: text }),
    });
    const required = { required: true, isChecked: this.checked };
    return html`
      <div class="card">
        ${textField({ ...field('fullName', t('姓名')), ...required })}
        ${textField(field('department', t('部门')))} ${textField(field('position', t('职位')))}
        ${phoneField({
          ...required,
          label: t('手机号码'),
          name: 'mobile',
          mobile: contact.mobile ?? '',
          countryCode: contact.countryCode,
          changed: (phone) => this.set(phone),
        })}
        ${textField({ ...field('telePhone', t('固定电话')), keyboard: 'tel' })}
        ${textField({ ...field('email', t('邮箱')), keyboard: 'email' })}
        ${when(actsForCompany(), () => textField({ ...field('outSysKey', t('ERP编码')), keyboard: 'code' }))}
      </div>
      <div class="card">
        ${switchField(t('默认联系人'), !!contact.isDefault, (isDefault) => this.set({ isDefault }))}
      </div>`;
  }
}
publish({ ContactsNewController });
