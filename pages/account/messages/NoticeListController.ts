/*
 * Lists the supplier's notices page by page and opens the one that is tapped. A notice that is
 * only a link is followed directly. For others `show` fetches the notice first and passes it to
 * the detail page; if it cannot be had, the user is told and the list is refreshed. Tourists get
 * an empty list without a request.
 */
import { checkTourist } from '../../../app/login/otherLogins';
import { publish } from '../../../app/pageLoader';
import { fetchPage } from '../../../app/query';
import { rest } from '../../../app/rest';
import { format, router } from '../../../app/router';
import { Screen } from '../../../app/Screen';
import { session } from '../../../app/session';
import { currentPage, open } from '../../../app/views';
import { followLink } from '../../../services/business/followLink';
import { documentPage } from '../../../services/documents/documentPages';
import {
  busy,
  empty,
  html,
  icon,
  navbar,
  oneAtATime,
  PagedList,
  pagedContent,
  texts,
  toast,
} from '../../../services/ui';

const t = texts('pages', 'noticeList');

/**
 * One entry of the list. It has no text of its own, which is why `show` fetches the notice by its
 * `id`.
 */
interface NoticeRow {
  id: number;
  title: string;
  /** "URL" for one that is only a link. */
  noticeType?: string;
  url?: string;
  noticeCategoryName?: string;
  createdDate: string;
}

/** What the supplier has published. */
export class NoticeListController extends Screen {
  private list = new PagedList<NoticeRow>(
    (page) => fetchPage({ url: router.HTTP_AGENT_GETAGENTNOTICES, conditions: [], page, pageSize: 10 }),
    () => this.update(),
    ({ id }) => id,
  );

  pageInit() {
    // A user who comes from the notices that pop up has seen them.
    if (this.page.query.notips === 'true') session.closePopNotices = true;
    // The empty array stands for a list that has been loaded and has no rows.
    if (checkTourist()) this.list.rows = [];
    else void this.list.restart();
  }

  private show = oneAtATime(async ({ id, noticeType, url }: NoticeRow) => {
    if (noticeType === 'URL') {
      followLink(url);
      return;
    }
    // Remembered before the request, so that a late answer does not open the notice over another
    // page.
    const { page } = this;
    // Serves both ways a notice can be missing: as the handler of a failed request, and for an
    // answer that has no data.
    const gone = () => {
      toast(t('这条公告跑丢了，换一条看看吧!'), 'tips');
      void this.list.refresh();
    };
    const reply = await busy(
      rest.getJSON<object | null>({ url: format(router.HTTP_AGENT_GETNOTICE, id), error: gone, isAwaited: true }),
    );
    // Only an answer without data is handled here. A falsy reply does nothing more, since `gone`
    // was already given to the request as its error handler.
    if (reply && !reply.data) gone();
    else if (reply && page === currentPage()) await open(documentPage('notice', id), { notice: reply.data });
  });

  view() {
    return html`
      ${navbar({ title: t('公告列表') })}
      ${pagedContent({
        list: this.list,
        rows: (notices) => html`
          <section class="card">
            ${notices.map(
              (notice) => html`
                <button class="cell" @click=${() => this.show(notice)}>
                  <span class="cell-text">
                    ${notice.title}
                    <span class="cell-note pick-note">${notice.noticeCategoryName} ${notice.createdDate}</span>
                  </span>
                </button>`,
            )}
          </section>`,
        empty: empty({ icon: icon('megaphone'), text: t('暂无公告') }),
      })}`;
  }
}
publish({ NoticeListController });
