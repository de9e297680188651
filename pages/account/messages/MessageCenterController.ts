/*
 * Lists messages about the user's documents for a chosen period, and lets him open, delete or
 * clear them. `choosePeriod` restarts the paged list, which gets its rows through `fetchPage`.
 * Tapping a row marks the message as read and opens its document, independently of each other.
 * Deleting takes the row off the screen at once and only then tells the server; `leaving` keeps
 * such messages out of pages that arrive in between. Changes to the read state and deletions are
 * announced through a `messageChange` event on the document.
 */
import { publish } from '../../../app/pageLoader';
import { toPage } from '../../../app/reply';
import { rest } from '../../../app/rest';
import { router } from '../../../app/router';
import { Screen } from '../../../app/Screen';
import { pricesHidden, session } from '../../../app/session';
import { currentPage, open } from '../../../app/views';
import type { Bulletin } from '../../../records/bulletin';
import { price } from '../../../services/goods/productView';
import {
  confirm,
  empty,
  html,
  icon,
  type ListPage,
  navbar,
  oneAtATime,
  PagedList,
  pagedContent,
  pagedRows,
  productPicture,
  segments,
  showError,
  swipeRow,
  texts,
  when,
} from '../../../services/ui';
import { bulletinView, lastMonths } from './bulletinView';
import { findDocument } from './findDocument';

const t = texts('pages', 'messageCenter');

const PAGE_SIZE = 10;

/**
 * Both values serve twice, as the months given to `lastMonths` and as the value of a segment in
 * `view`, so they must differ.
 */
const RECENT = 1;
const EARLIER = 3;

/** What has happened to the documents that concern the user. */
export class MessageCenterController extends Screen {
  /** How many of them the list goes back. */
  private months = RECENT;
  /** Messages that are being deleted: they are off the screen already. */
  private leaving = new Set<number>();
  private list = new PagedList<Bulletin>(
    (page) => this.fetchPage(page),
    () => this.update(),
  );

  pageInit() {
    this.choosePeriod(RECENT);
  }

  private choosePeriod = (months: number) => {
    // Set before the restart, because `fetchPage` reads the period from this field when it builds
    // its request.
    this.months = months;
    void this.list.restart();
  };

  private async fetchPage(pageindex: number): Promise<ListPage<Bulletin> | undefined> {
    const reply = await rest.getJSON({
      url: router.HTTP_AGENT_GETBULLETINSFORNEWSERVICE,
      params: { pageindex, pagesize: PAGE_SIZE, ...lastMonths(this.months) },
      isAwaited: pageindex === 1,
    });
    if (!reply) return undefined;
    const found = toPage<Bulletin>(reply.data, pageindex, PAGE_SIZE);
    // The server may still send a message whose deletion is under way; without this filter it
    // would come back to the screen for a moment.
    const rows = found.rows.filter(({ bulletinId }) => !this.leaving.has(bulletinId));
    // `received` keeps the page as the server sent it: if 10 rows come and one of them is leaving,
    // `rows` has 9 and `received` still has 10.
    return { ...found, rows, received: found.rows };
  }

  private show(bulletin: Bulletin) {
    // Neither call waits for the other, so a slow or failed status change does not hold up the
    // document.
    void this.markRead(bulletin);
    void this.openDocument(bulletin);
  }

  private async markRead(bulletin: Bulletin) {
    if (bulletin.readed) return;
    const reply = await rest.postData({
      url: router.HTTP_AGENT_MODIFYBULLETINSTATUS,
      params: [bulletin.bulletinId],
      error: showError,
    });
    // The message stays unread on the screen unless the server confirms with 200, so the mark does
    // not run ahead of the server.
    if (reply?.code !== 200) return;
    bulletin.readed = true;
    this.countAgain();
  }

  private openDocument = oneAtATime(async ({ voucherType, bulletinVo }: Bulletin) => {
    // Finding the document can take a request. The page is remembered first, so that the document
    // does not open over another page the user has gone to meanwhile.
    const { page } = this;
    const address = await findDocument(voucherType, bulletinVo?.voucherNo ?? '');
    if (address && page === currentPage()) await open(address);
  });

  /** Every mark of unread messages follows. */
  private countAgain() {
    document.dispatchEvent(new Event('messageChange'));
    this.update();
  }

  /** No id stands for all messages. */
  private async remove(ids: number[]) {
    const reply = await rest.postData({ url: router.HTTP_AGENT_DELBULLETINALL, params: ids, error: showError });
    // Without a reply nothing is announced; the callers reload the list in either case.
    if (reply) this.countAgain();
  }

  private async removeOne({ bulletinId }: Bulletin) {
    const { list, leaving } = this;
    // The id is noted before the row goes, so a page that arrives from now on is filtered as well.
    leaving.add(bulletinId);
    list.rows = list.rows?.filter((one) => one.bulletinId !== bulletinId);
    this.update();
    await this.remove([bulletinId]);
    // Released only after the server has answered and before the list is renewed. If the deletion
    // failed, the message is no longer filtered out and can show up again.
    leaving.delete(bulletinId);
    await list.renew();
  }

  private removeAll = oneAtATime(async () => {
    if (!(await confirm(t('您确定清空全部消息?'), { title: t('确认提示') }))) return;
    await this.remove([]);
    await this.list.refresh();
  });

  view() {
    const clear = () => html`<button class="navbar-link" @click=${this.removeAll}>${t('清空全部')}</button>`;
    return html`
      ${navbar({ title: t('消息中心'), right: when(this.list.rows?.length, clear) })}
      ${segments({
        items: [
          { value: RECENT, text: t('近一个月消息') },
          { value: EARLIER, text: t('历史消息') },
        ],
        value: this.months,
        choose: this.choosePeriod,
      })}
      ${pagedContent({
        list: this.list,
        rows: (bulletins) => html`
          <section class="card">
            ${pagedRows(
              bulletins,
              ({ bulletinId }) => bulletinId,
              (bulletin) =>
                swipeRow(this.row(bulletin), { text: t('删除'), tapped: () => void this.removeOne(bulletin) }),
            )}
          </section>`,
        empty: empty({ icon: icon('bell'), text: t('暂时没有消息！') }),
      })}`;
  }

  /**
   * Draws one message from the fields that `bulletinView` works out. Messages about goods show a
   * product picture and others a receipt icon, both only if the session shows images. The amount
   * line is left out when there is no amount.
   */
  private row(bulletin: Bulletin) {
    const { title, document, amount, isAboutGoods, picture, time } = bulletinView(bulletin, pricesHidden());
    return html`
      <button class="cell message" @click=${() => this.show(bulletin)}>
        ${when(session.showImage, () =>
          isAboutGoods ? productPicture(picture) : html`<span class="message-kind">${icon('receipt-text')}</span>`,
        )}
        <span class="cell-text">
          <span class="message-head">
            <b>
              ${title}${when(!bulletin.readed, () => html`<span class="badge dot" role="img" aria-label=${t('未读')}></span>`)}
            </b>
            <span class="cell-note">${time}</span>
          </span>
          <span class="cell-note pick-note">${document}</span>
          ${when(amount, () => html`<span class="cell-note pick-note">${t('单据金额：')}${price(amount!)}</span>`)}
        </span>
      </button>`;
  }
}
publish({ MessageCenterController });
