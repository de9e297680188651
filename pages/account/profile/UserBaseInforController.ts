/*
 * Shows the user's record as a card of rows, some of which open the screen that edits one field.
 * Coming back from there reads the record again. The avatar is changed in place: the picture is
 * uploaded, its address saved, and then the shown record and the session both take it over.
 */
import { publish } from '../../../app/pageLoader';
import { changeUser, isStaff } from '../../../app/session';
import { settings } from '../../../app/settings';
import { open } from '../../../app/views';
import type { LoginContext } from '../../../records/session';
import { addPicture } from '../../../services/device/pictures';
import { LoadedScreen } from '../../../services/screens/LoadedScreen';
import { avatar, html, icon, navbar, oneAtATime, texts, toast, when } from '../../../services/ui';
import { type FieldName, textOf, userFields } from './userFields';
import { fetchUser, saveAvatar } from './userRequests';

const t = texts('pages', 'userBaseInfor');

/** Who the user is, with his picture. */
export class UserBaseInforController extends LoadedScreen<LoginContext> {
  protected read = fetchUser;

  override pageInit() {
    this.data = undefined;
  }

  /** What was changed on the page above shows at once. */
  afterFromPageBack() {
    void this.load();
  }

  private changeAvatar = oneAtATime(async () => {
    const { data: user } = this;
    const picture = await addPicture('mf/uploadAttachments', 'avators');
    // Nothing changes when there is no record, no picture was added or the server refuses. Saving
    // comes first, so a refused avatar isn't shown.
    if (!user || !picture?.cUrl || !(await saveAvatar(picture.cUrl))) return;
    // Changing the loaded record itself lets update draw the new picture without another reading.
    user.userAvatar = picture.cUrl;
    changeUser({ userAvatar: picture.cUrl });
    toast(t('上传成功！'), 'success');
    this.update();
  });

  view() {
    return html`
      ${navbar({ title: t('基本信息') })}
      <div class="page-content">${this.content((user) => this.rows(user))}</div>`;
  }

  private rows(user: LoginContext) {
    // In this environment no row can be tapped, not even the avatar, and the arrows are left out.
    const isFixed = settings.runtime.env === 'q9x';
    // Here open is the parameter, and a row without it is plain text. The field function below
    // calls the imported open.
    const row = (label: string, value: unknown, open?: () => unknown) => {
      const content = html`
        <span class="cell-text">${label}</span><span class="cell-value">${value}</span>
        ${when(open && !isFixed, () => icon('chevron-right'))}`;
      return open && !isFixed
        ? html`<button class="cell" @click=${open}>${content}</button>`
        : html`<div class="cell">${content}</div>`;
    };
    // An absent value comes as '' from textOf, so the hint needs || and would not show with ??. An
    // empty qq reads 添加.
    const field = (name: FieldName, isOpen: boolean, hint = '') =>
      row(
        userFields()[name].label,
        textOf(user, name) || hint,
        isOpen ? () => open(`pages/userBaseInfoEdit.html?fieldName=${name}`) : undefined,
      );
    // Only staff may open fullName. Mobile and email are just shown, as they are changed on the
    // pages that AccountSafetyController opens.
    return html`
      <div class="card">
        ${row(t('头像'), avatar(user.userAvatar), this.changeAvatar)} ${row(t('登录账号'), user.userName ?? user.cUserName)}
        ${field('fullName', isStaff())} ${field('department', true)} ${field('position', true)}
        ${field('mobile', false)} ${field('email', false)} ${field('qq', true, t('添加'))}
      </div>`;
  }
}
publish({ UserBaseInforController });
