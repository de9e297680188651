/*
 * Lists the memos of one order and opens the page on which one is added or revised. The list is
 * read by order number and read again on each return from another page, so that a new or changed
 * memo shows up. A tap on a memo that can't be edited only gives a hint.
 */
import { publish } from '../../../app/pageLoader';
import { open } from '../../../app/views';
import type { OrderMemo } from '../../../records/order';
import { loadMemos, memoText } from '../../../services/documents/memos';
import { LoadedScreen } from '../../../services/screens/LoadedScreen';
import { empty, html, icon, navbar, texts, toast } from '../../../services/ui';

const t = texts('pages', 'allMessage');

/** All that was said about an order. */
export class AllMessageController extends LoadedScreen<OrderMemo[]> {
  override pageInit() {
    // Drops what an earlier opening left, so that the memos of one order don't show under another.
    this.data = undefined;
  }

  /** One of them may have been written on the page that was left. */
  afterFromPageBack() {
    void this.load();
  }

  protected read() {
    return loadMemos(this.page.query.cOrderNo);
  }

  private write(memo: { type: 'add' } | { type: 'revise'; iMemoId: number }) {
    return open('pages/addMessage.html', { ...memo, cOrderNo: this.page.query.cOrderNo });
  }

  private revise({ id, isEdit, bEnable }: OrderMemo) {
    // Both flags must be set: one that is editable but not enabled gets the hint.
    if (isEdit && bEnable) void this.write({ type: 'revise', iMemoId: id });
    else toast(t('该条留言不可编辑!'), 'tips');
  }

  view() {
    const add = html`<button class="navbar-link" @click=${() => this.write({ type: 'add' })}>${t('添加留言')}</button>`;
    const title = this.data?.length ? t('全部留言({0})', this.data.length) : t('全部留言');
    return html`
      ${navbar({ title, right: add })}
      <div class="page-content">${this.content((memos) => this.list(memos))}</div>`;
  }

  private list(memos: OrderMemo[]) {
    if (memos.length === 0) return empty({ icon: icon('message-square-text'), text: t('暂无留言') });
    return html`
      <div class="card">
        ${memos.map(
          (memo) => html`
            <button class="cell" @click=${() => this.revise(memo)}>${memoText(memo, memo.dModified)}</button>`,
        )}
      </div>`;
  }
}
publish({ AllMessageController });
