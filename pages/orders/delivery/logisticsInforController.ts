import { publish } from '../../../app/pageLoader';
import { rest } from '../../../app/rest';
import { router } from '../../../app/router';
import { back } from '../../../app/views';
import { withoutNulls } from '../../../records/absent';
import type { Tracking } from '../../../records/logistics';
import { DocumentScreen } from '../../../services/documents/DocumentScreen';
import { empty, html, icon, navbar, showError, shownField, texts, toast, when } from '../../../services/ui';
import { timeline } from '../status/timeline';

const t = texts('pages', 'logisticsInfo');

/** The tracking service has only something to say. */
const MESSAGE = 201;

/** Where goods are that a carrier brings. */
export class logisticsInforController extends DocumentScreen<Tracking> {
  async preprocess(content: HTMLElement, url: string, next: (content: HTMLElement) => void) {
    if (new URLSearchParams(url.split('?')[1]).get('wayId')) next(content);
    else toast(t('物流编号为空！'), 'tips');
  }

  protected async read() {
    const { billNo = '', wayId, phone, name, cartNum, tickTime, logisticName } = this.page.query;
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
    if (reply?.data?.status === MESSAGE) toast(reply.data.message ?? reply.data.nu, 'tips');
    return reply && withoutNulls(reply.data ?? {});
  }

  view() {
    return html`
      ${navbar({ title: t('物流信息') })}
      <div class="page-content">${this.content((tracking) => this.way(tracking))}</div>`;
  }

  private way({ nu, state, data: events = [] }: Tracking) {
    const { billNo, logisticName, name, phone, cartNum, tickTime } = this.page.query;
    const isSigned = Number(state) === 3;
    const call = () => html`
      <a class="field" href="tel:${phone}">
        <span class="field-label">${t('司机电话：')}</span><span class="field-value">${phone}</span>${icon('phone')}
      </a>`;
    const courier = [
      name && shownField({ label: t('司机姓名：'), value: name }),
      cartNum && shownField({ label: t('车牌号码：'), value: cartNum }),
      phone && call(),
      isSigned && tickTime && shownField({ label: t('物流状态：'), value: tickTime }),
      billNo && shownField({ label: t('物流单号：'), value: billNo }),
    ].filter(Boolean);
    return html`
      <section class="card">
        <div class="cell">
          ${icon('truck')}
          <span class="cell-text">${logisticName}${when(nu, () => html`<span class="cell-note pick-note">${nu}</span>`)}</span>
          ${when(isSigned, () => html`<span class="tag">${t('已签收')}</span>`)}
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
      }
      ${when(courier.length > 0, () => html`<section class="card">${courier}</section>`)}`;
  }
}
publish({ logisticsInforController });
