import { publish } from '../../../app/pageLoader';
import { type Page, Screen } from '../../../app/Screen';
import { back, currentPage } from '../../../app/views';
import { addMemo, LENGTH, loadMemos, reviseMemo } from '../../../services/documents/memos';
import { OneTimePost } from '../../../services/documents/OneTimePost';
import {
  bottomButton,
  html,
  loadFailed,
  navbar,
  once,
  skeletonRows,
  textArea,
  texts,
  toast,
  when,
} from '../../../services/ui';

const t = texts('pages', 'addMessage');

/** Writes a memo on an order, or revises one. */
export class AddMessageController extends Screen {
  /** Absent until the memo to revise is there. */
  private text?: string;
  private hasFailed = false;
  private post = new OneTimePost();

  pageInit({ query }: Page) {
    this.text = query.iMemoId ? undefined : '';
    this.hasFailed = false;
    this.post = new OneTimePost();
    if (query.iMemoId) void this.load();
  }

  private async load() {
    const { page } = this;
    const { cOrderNo, iMemoId } = page.query;
    this.hasFailed = false;
    this.update();
    const memos = await loadMemos(cOrderNo);
    if (page !== this.page) return;
    this.text = memos?.find(({ id }) => id === Number(iMemoId))?.cRemark;
    this.hasFailed = this.text === undefined;
    this.update();
  }

  /** A memo that could not be saved stays on the screen. */
  private save = once(async () => {
    const { page, text = '' } = this;
    const { type, cOrderNo, iMemoId } = page.query;
    const isNew = type === 'add';
    if (isNew && !text.trim()) {
      toast(t('请输入留言!'), 'tips');
      return;
    }
    const isSaved = isNew
      ? await addMemo(cOrderNo, text, this.post)
      : await reviseMemo(cOrderNo, text, Number(iMemoId));
    if (!isSaved) return;
    toast(isNew ? t('增加留言成功!') : t('修改留言成功!'), 'success');
    if (page === currentPage()) await back({ submit: true });
  });

  view() {
    const { text } = this;
    const content = () => (this.hasFailed ? loadFailed(() => this.load()) : skeletonRows(1));
    return html`
      ${navbar({ title: t('留言') })}
      <div class="page-content">${text === undefined ? content() : this.field(text)}</div>
      ${when(text !== undefined, () => bottomButton(t('提交'), this.save))}`;
  }

  private field(value: string) {
    const changed = (text: string) => {
      this.text = text;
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
