import { publish } from '../../../app/pageLoader';
import { Screen } from '../../../app/Screen';
import { ask } from '../../../app/views';
import type { OrderMemo } from '../../../records/order';
import { loadMemos, memoText } from '../../../services/documents/memos';
import { empty, html, icon, loadFailed, navbar, skeletonRows, texts, toast } from '../../../services/ui';

const t = texts('pages', 'allMessage');

/** All that was said about an order. */
export class AllMessageController extends Screen {
  /** Absent until they are there. */
  private memos?: OrderMemo[];
  private hasFailed = false;

  pageInit() {
    this.memos = undefined;
    void this.load();
  }

  private async load() {
    const { page } = this;
    this.hasFailed = false;
    this.update();
    const memos = await loadMemos(page.query.cOrderNo);
    if (page !== this.page) return;
    this.memos = memos ?? this.memos;
    this.hasFailed = !this.memos;
    this.update();
  }

  private async write(memo: { type: 'add' } | { type: 'revise'; iMemoId: number }) {
    const { cOrderNo } = this.page.query;
    await ask('pages/addMessage.html', { ...memo, cOrderNo });
    await this.load();
  }

  private revise({ id, isEdit, bEnable }: OrderMemo) {
    if (isEdit && bEnable) void this.write({ type: 'revise', iMemoId: id });
    else toast(t('该条留言不可编辑!'), 'tips');
  }

  view() {
    const { memos } = this;
    const add = html`<button class="navbar-link" @click=${() => this.write({ type: 'add' })}>${t('添加留言')}</button>`;
    const title = memos?.length ? t('全部留言({0})', memos.length) : t('全部留言');
    const content = () => {
      if (this.hasFailed) return loadFailed(() => this.load());
      return memos ? this.list(memos) : skeletonRows();
    };
    return html`
      ${navbar({ title, right: add })}
      <div class="page-content">${content()}</div>`;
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
