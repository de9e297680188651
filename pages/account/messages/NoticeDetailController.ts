import { publish } from '../../../app/pageLoader';
import { rest } from '../../../app/rest';
import { format, router } from '../../../app/router';
import { Screen } from '../../../app/Screen';
import { html, loadFailed, navbar, showError, skeletonRows, texts, when } from '../../../services/ui';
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
export class NoticeDetailController extends Screen {
  private notice?: Notice;
  private hasFailed = false;

  pageInit() {
    const { notice } = this.page.query;
    this.notice = notice;
    this.hasFailed = false;
    if (!notice) void this.load();
  }

  private async load() {
    const { page } = this;
    this.hasFailed = false;
    this.update();
    const notice = await this.fetch();
    if (page !== this.page) return;
    this.notice = notice;
    this.hasFailed = !notice;
    this.update();
  }

  private async fetch(): Promise<Notice | undefined> {
    const { id, type } = this.page.query;
    const request = { error: showError, isAwaited: true };
    if (type !== 'help') {
      return (await rest.getJSON<Notice>({ url: format(router.HTTP_AGENT_GETNOTICE, id), ...request }))?.data;
    }
    const url = format(router.HTTP_AGENT_GETARTICLE, id);
    const reply = await rest.getJSON<Article>({ url, params: { id }, ...request });
    return reply && { title: reply.data.name, noticeDetail: reply.data.articleDetail };
  }

  view() {
    const { notice, hasFailed } = this;
    const content = () => (hasFailed ? loadFailed(() => void this.load()) : skeletonRows());
    return html`
      ${navbar({ title: t('公告') })}
      <div class="page-content">${notice ? this.text(notice) : content()}</div>`;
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
