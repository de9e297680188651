/*
 * Shows the tracking of goods from what the page's address tells: way id, waybill number, driver,
 * phone and car. preprocess lets the page open only if at least one of them is there. read then
 * asks for the carrier's record if there is a way id, and otherwise answers with an empty one, so
 * that the details from the address can still be drawn. way puts both together, the carrier's
 * events above the card with the details.
 */
import { publish } from '../../../app/pageLoader';
import { rest } from '../../../app/rest';
import { router } from '../../../app/router';
import { back } from '../../../app/views';
import type { Tracking } from '../../../records/logistics';
import { DocumentScreen } from '../../../services/documents/DocumentScreen';
import { empty, html, icon, navbar, showError, shownField, texts, toast, when } from '../../../services/ui';
import { timeline } from '../status/timeline';

const t = texts('pages', 'logisticsInfor');

/** The tracking service has only something to say. */
const MESSAGE = 201;

/**
 * Number makes "3" and 3 alike. An empty record gives NaN and so counts as not signed.
 */
const isSigned = ({ state }: Tracking): boolean => Number(state) === 3;

/** Where goods are that a carrier brings, or who brings them in a car of his own. */
export class logisticsInforController extends DocumentScreen<Tracking> {
  /**
   * The page is shown only through next; leaving it uncalled and giving a hint is how an address
   * without details is turned away. An empty value counts as missing, and so does an address
   * without a question mark.
   */
  async preprocess(content: HTMLElement, url: string, next: (content: HTMLElement) => void) {
    const query = new URLSearchParams(url.split('?')[1]);
    if (['wayId', 'billNo', 'name', 'phone', 'cartNum'].some((known) => query.get(known))) next(content);
    else toast(t('物流编号为空！'), 'tips');
  }

  protected async read() {
    const { billNo = '', wayId, phone, name, cartNum, tickTime, logisticName } = this.page.query;
    // Without a way id there is no carrier to ask. The empty record counts as read, whereas a
    // falsy answer would stand for a failure.
    if (!wayId) return {};
    const reply = await rest.getJSON<Tracking | null>({
      url: router.HTTP_DELIVERY_GETLOGISTICINFO,
      params: {
        cLogisticsBillNo: billNo,
        iCorprationLogisticsId: wayId,
        phone,
        name,
        cartNum,
        tickTime,
        fullName: logisticName,
        logisticName,
        state: false,
      },
      isAwaited: true,
      error: showError,
    });
    // A hint, not a failure: the record is still returned and drawn. Where the message is empty,
    // nu is shown in its place.
    if (reply?.data?.status === MESSAGE) toast(reply.data.message || reply.data.nu, 'tips');
    // A falsy reply is passed on as it is, so a failed request stays apart from an answer without
    // data, which becomes an empty record and is drawn as having no events.
    return reply && (reply.data ?? {});
  }

  view() {
    return html`
      ${navbar({ title: t('物流信息') })}
      <div class="page-content">${this.content((tracking) => this.way(tracking))}</div>`;
  }

  private way(tracking: Tracking) {
    const { wayId, billNo, name, phone, cartNum, tickTime } = this.page.query;
    // A link instead of a plain field, so that a tap dials the number.
    const call = () => html`
      <a class="field" href="tel:${phone}">
        <span class="field-label">${t('司机电话：')}</span><span class="field-value">${phone}</span>${icon('phone')}
      </a>`;
    // Each entry needs its value, and the filter drops those without one, so the card disappears
    // if nothing is left. The time given in the address shows only without a carrier or once the
    // goods are signed for; in between, the events speak for themselves.
    const courier = [
      name && shownField(t('司机姓名：'), name),
      cartNum && shownField(t('车牌号码：'), cartNum),
      phone && call(),
      (!wayId || isSigned(tracking)) && tickTime && shownField(t('物流状态：'), tickTime),
      billNo && shownField(t('物流单号：'), billNo),
    ].filter(Boolean);
    return html`
      ${when(wayId, () => this.events(tracking))}
      ${when(courier.length > 0, () => html`<section class="card">${courier}</section>`)}`;
  }

  /** What the carrier says. */
  private events(tracking: Tracking) {
    // The default covers the empty record from read, which then leads to the hint with the way
    // back. The first event is drawn as the current one, so the list has to begin with the latest.
    const { nu, data: events = [] } = tracking;
    return html`
      <section class="card">
        <div class="cell">
          ${icon('truck')}
          <span class="cell-text">
            ${this.page.query.logisticName}${when(nu, () => html`<span class="cell-note pick-note">${nu}</span>`)}
          </span>
          ${when(isSigned(tracking), () => html`<span class="tag">${t('已签收')}</span>`)}
        </div>
      </section>
      ${
        events.length > 0
          ? timeline(
              events.map(({ context, time }, index) => ({
                name: context,
                time,
                state: index === 0 ? 'current' : 'none',
              })),
            )
          : empty({
              icon: icon('package-search'),
              text: t('未查到此物流信息'),
              note: t('可能是单号错误或单号尚未录入系统'),
              action: html`<button class="button soft" @click=${() => back()}>${t('返回订单')}</button>`,
            })
      }`;
  }
}
publish({ logisticsInforController });
