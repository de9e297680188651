/*
 * Edits a single field of the user's record, the one named in the page's address. What is typed is
 * held apart from the loaded record and goes before it. Saving checks the text with problemOf and
 * puts it into a freshly read record, which is then sent whole.
 */
import { publish } from '../../../app/pageLoader';
import type { Page } from '../../../app/Screen';
import { currentPage, leave } from '../../../app/views';
import type { LoginContext } from '../../../records/session';
import { LoadedScreen } from '../../../services/screens/LoadedScreen';
import { readNow } from '../../../services/screens/readNow';
import { UnsavedForm } from '../../../services/screens/UnsavedForm';
import { html, navbar, oneAtATime, textField, texts, toast, when } from '../../../services/ui';
import { type FieldName, problemOf, textOf, userFields } from './userFields';
import { fetchUser, saveUser } from './userRequests';

const t = texts('pages', 'userBaseInfoEdit');

/** Changes one thing about the user. The address names it. */
export class UserBaseInfoEditController extends LoadedScreen<LoginContext> {
  private readonly unsaved = new UnsavedForm<string>();
  /** Absent until something has been typed. */
  private typed?: string;
  protected read = fetchUser;

  private get fieldName(): FieldName {
    return this.page.query.fieldName;
  }

  override pageInit(page: Page) {
    // Set before super.pageInit, so that whatever that draws already has the text open gives back.
    this.typed = this.unsaved.open();
    super.pageInit(page);
  }

  beforeRemove(page: Page) {
    // The removal of some other page must not end the form that is open here.
    if (page === this.page) this.unsaved.close();
  }

  private get text(): string {
    // A cleared field is '' and not undefined, so it stays empty instead of falling back to the
    // stored value.
    return this.typed ?? textOf(this.data, this.fieldName);
  }

  private type = (text: string) => {
    this.typed = text;
    this.unsaved.typed(text);
    this.update();
  };

  private save = oneAtATime(async () => {
    const { page, data, fieldName } = this;
    const text = this.text.trim();
    const problem = problemOf(fieldName, text);
    if (problem) toast(problem, 'tips');
    if (problem || !data) return;
    // The other fields are sent along, so they must be those of now, not of when the screen was
    // loaded. If reading or saving fails, the typed text stays and no success is reported.
    const user = await readNow(fetchUser());
    if (!user || !(await saveUser({ ...user, [fieldName]: text }))) return;
    toast(t('保存用户信息成功'), 'success');
    if (page !== currentPage()) await leave(page);
  });

  view() {
    const { fieldName: name, text: value, type: changed } = this;
    // A field is required when problemOf refuses empty text: fullName, mobile and email are,
    // department, position and qq are not.
    const field = { ...userFields()[name], required: !!problemOf(name, '') };
    const save = () => html`<button class="navbar-link" @click=${this.save}>${t('保存')}</button>`;
    return html`
      ${navbar({ title: field.label, right: html`${when(this.data, save)}` })}
      <div class="page-content">
        ${this.content(() => html`<div class="card">${textField({ ...field, name, value, changed })}</div>`)}
      </div>`;
  }
}
publish({ UserBaseInfoEditController });
