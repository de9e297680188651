import { publish } from '../../../app/pageLoader';
import { type Page, Screen } from '../../../app/Screen';
import type { LoginContext } from '../../../records/session';
import { UnsavedForm } from '../../../services/business/UnsavedForm';
import { html, loadFailed, navbar, once, skeletonRows, textField, texts, toast, when } from '../../../services/ui';
import { type FieldName, problemOf, textOf, userFields } from './userFields';
import { fetchUser, saveUser } from './userRequests';

const t = texts('pages', 'userBaseInfoEdit');

/** Changes one thing about the user. The address names it. */
export class UserBaseInfoEditController extends Screen {
  private user?: LoginContext;
  private hasFailed = false;
  private text = '';
  private readonly unsaved = new UnsavedForm<string>();
  /** What the last login has left. */
  private begun?: string;

  private get fieldName(): FieldName {
    return this.page.query.fieldName;
  }

  pageInit() {
    this.user = undefined;
    this.begun = this.unsaved.open();
    void this.load();
  }

  beforeRemove(page: Page) {
    if (page === this.page) this.unsaved.close();
  }

  private async load() {
    const { page } = this;
    this.hasFailed = false;
    this.update();
    const user = await fetchUser();
    if (page !== this.page) return;
    this.user = user;
    this.hasFailed = !user;
    this.text = this.begun ?? textOf(user, this.fieldName);
    this.update();
  }

  private type(text: string) {
    this.text = text;
    this.unsaved.typed(text);
    this.update();
  }

  private save = once(async () => {
    const { user, fieldName } = this;
    const text = this.text.trim();
    const problem = problemOf(fieldName, text);
    if (problem) toast(problem, 'tips');
    else if (user && (await saveUser({ ...user, [fieldName]: text }))) toast(t('保存用户信息成功'), 'success');
  });

  view() {
    const field = userFields()[this.fieldName];
    const content = () => {
      if (this.hasFailed) return loadFailed(() => this.load());
      if (!this.user) return skeletonRows(1);
      const changed = (text: string) => this.type(text);
      return html`<div class="card">${textField({ ...field, name: this.fieldName, value: this.text, changed })}</div>`;
    };
    const save = () => html`<button class="navbar-link" @click=${this.save}>${t('保存')}</button>`;
    return html`
      ${navbar({ title: field.label, right: html`${when(this.user, save)}` })}
      <div class="page-content">${content()}</div>`;
  }
}
publish({ UserBaseInfoEditController });
