/*
 * Lets the user write a new memo on an order or revise an old one, with the text kept by
 * UnsavedForm in case the page opens again before it was closed. A new memo starts empty and is
 * sent through one OneTimePost, together with the memos known beforehand; a revision first reads
 * the old text. Leaving happens only after a successful save.
 */
import { publish } from '../../../app/pageLoader';
import { unlessRefused } from '../../../app/rest';
import type { Page } from '../../../app/Screen';
import { isLoggedIn } from '../../../app/session';
import { leave } from '../../../app/views';
import type { OrderMemo } from '../../../records/order';
import { addMemo, LENGTH, loadMemos, reviseMemo } from '../../../services/documents/memos';
import { OneTimePost } from '../../../services/documents/OneTimePost';
import { LoadedScreen } from '../../../services/screens/LoadedScreen';
import { UnsavedForm } from '../../../services/screens/UnsavedForm';
import { bottomButton, busy, html, navbar, oneAtATime, textArea, texts, toast, when } from '../../../services/ui';

const t = texts('pages', 'addMessage');

/** Writes a memo on an order, or revises one. */
export class AddMessageController extends LoadedScreen<string> {
  private post = new OneTimePost();
  /** What had been said before: the same may be said again. */
  private earlier?: Promise<OrderMemo[] | undefined>;
  private readonly unsaved = new UnsavedForm<string>();

  override pageInit(page: Page) {
    const { cOrderNo, iMemoId } = page.query;
    const left = this.unsaved.open([cOrderNo, iMemoId]);
    // Only a fresh start gets a new post and a new list of earlier memos. Where text was left
    // over, both stay, so that another attempt to send it works with what was known before the
    // first one.
    if (left === undefined) {
      this.post = new OneTimePost();
      this.earlier = iMemoId ? undefined : loadMemos(cOrderNo);
    }
    // An empty string is a finished value for a new memo, while undefined means that the text of
    // the old one is still to be read.
    super.pageInit(page, left ?? (iMemoId ? undefined : ''));
  }

  beforeRemove(page: Page) {
    // The controller may already show another page by now, whose text must not be given up with
    // the old one.
    if (page === this.page) this.unsaved.close();
  }

  protected async read() {
    const { cOrderNo, iMemoId } = this.page.query;
    const memos = await loadMemos(cOrderNo);
    // The ids are compared strictly, so the one from the query is made a number first.
    const memo = memos?.find(({ id }) => id === Number(iMemoId));
    // It may have been emptied.
    return memo && (memo.cRemark ?? '');
  }

  /** Answers whether the order has the memo; if not, the user has been told. */
  private async add(cOrderNo: string, text: string): Promise<boolean> {
    // Taken before the wait below, since pageInit may put another post in its place meanwhile.
    const { post } = this;
    const readAgain = () => unlessRefused((refused) => loadMemos(cOrderNo, true, () => isLoggedIn() && refused()), []);
    // Known before anything is sent: later the new one may be among them.
    this.earlier = this.earlier!.then((memos) => memos ?? readAgain());
    const earlier = await busy(this.earlier);
    // Without a list of earlier memos nothing is sent. An empty list is fine: it is truthy, and ??
    // above doesn't read it again either.
    return !!earlier && addMemo(cOrderNo, text, post, earlier);
  }

  /** A memo that could not be saved stays on the screen. */
  private save = oneAtATime(async () => {
    const { page, data: text = '' } = this;
    const { type, cOrderNo, iMemoId } = page.query;
    const isNew = type === 'add';
    // Only a new memo needs text; a revision may empty the old one.
    if (isNew && !text.trim()) {
      toast(t('请输入留言!'), 'tips');
      return;
    }
    const isSaved = isNew ? await this.add(cOrderNo, text) : await reviseMemo(cOrderNo, text, Number(iMemoId));
    if (!isSaved) return;
    toast(isNew ? t('增加留言成功!') : t('修改留言成功!'), 'success');
    await leave(page, { submit: true });
  });

  view() {
    return html`
      ${navbar({ title: t('留言') })}
      <div class="page-content">${this.content((text) => this.field(text))}</div>
      ${when(this.data !== undefined, () => bottomButton(t('提交'), this.save))}`;
  }

  private field(value: string) {
    const changed = (text: string) => {
      this.data = text;
      // The data is what save sends; this copy is what pageInit finds when the same order and memo
      // are opened again.
      this.unsaved.typed(text);
    };
    return html`
      <div class="card message-text">
        ${textArea({
          value,
          label: t('留言'),
          name: 'cRemark',
          placeholder: t('添加留言(255字以内）'),
          maxLength: LENGTH,
          tooLong: t('最多只能输入255个字'),
          changed,
        })}
      </div>`;
  }
}
publish({ AddMessageController });
