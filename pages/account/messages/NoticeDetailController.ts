/*
 * Shows the title, date and rich text of one notice or one help article. `read` chooses the
 * request by the `type` in the page's query and brings an article into the shape of a `Notice`, so
 * that `text` can draw both alike. A notice that the opener already holds comes in through the
 * query, and `pageInit` hands it to the base class.
 */
import { publish } from '../../../app/pageLoader';
import { rest } from '../../../app/rest';
import { format, router } from '../../../app/router';
import type { Page } from '../../../app/Screen';
import { LoadedScreen } from '../../../services/screens/LoadedScreen';
import { html, navbar, showError, texts, when } from '../../../services/ui';
import { richText } from '../../../services/ui/richText';

const t = texts('pages', 'noticeDetail');

interface Notice {
  title: string;
  createdDate?: string;
  noticeDetail?: { content?: string };
}

interface Article {
  name: string;
  articleDetail?: { content?: string };
}

/** A notice, or an article of the help centre. */
export class NoticeDetailController extends LoadedScreen<Notice> {
  override pageInit(page: Page) {
    // The notice list passes the notice it has just fetched; the help centre gives only `type` and
    // `id`, so `notice` is undefined there.
    super.pageInit(page, page.query.notice);
  }

  protected async read(): Promise<Notice | null | undefined> {
    const { id, type } = this.page.query;
    const request = { error: showError, isAwaited: true };
    if (type !== 'help') {
      return (await rest.getJSON<Notice>({ url: format(router.HTTP_AGENT_GETNOTICE, id), ...request }))?.data;
    }
    const url = format(router.HTTP_AGENT_GETARTICLE, id);
    const reply = await rest.getJSON<Article | null>({ url, params: { id }, ...request });
    // An article has no `createdDate`, so `text` leaves the date line out for it. An answer
    // without data stays falsy instead of becoming a notice without a title.
    return reply?.data && { title: reply.data.name, noticeDetail: reply.data.articleDetail };
  }

  view() {
    return html`
      ${navbar({ title: t('公告') })}
      <div class="page-content">${this.content((notice) => this.text(notice))}</div>`;
  }

  private text({ title, createdDate, noticeDetail }: Notice) {
    return html`
      <article class="card notice">
        <h2>${title}</h2>
        ${when(createdDate, () => html`<p class="cell-note">${createdDate}</p>`)}
        <div class="notice-text">${richText(noticeDetail?.content)}</div>
      </article>`;
  }
}
publish({ NoticeDetailController });
