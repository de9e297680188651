import { publish } from '../../../app/pageLoader';
import { rest } from '../../../app/rest';
import { router } from '../../../app/router';
import { type Page, Screen } from '../../../app/Screen';
import { actsForCompany, orderingFor } from '../../../app/session';
import { back } from '../../../app/views';
import type { Numeric } from '../../../records/decimal';
import {
  bottomButton,
  html,
  navbar,
  oneAtATime,
  pickCell,
  showError,
  switchField,
  texts,
  when,
} from '../../../services/ui';
import type { PaymentTerms } from '../subScreens';
import { fetchPayWays, fetchSettlements, fetchShippings, type Way } from './ways';

const t = texts('pages', 'paymentPage');

/** The ways of one kind, of which one may be chosen. */
class Ways {
  /** Absent until they are there. */
  private ways?: Way[];
  private hasFailed = false;

  constructor(
    private readonly title: string,
    private readonly fetch: () => Promise<Way[] | undefined>,
    private key: Numeric | undefined,
    private readonly update: () => void,
  ) {
    void this.load();
  }

  /** Nothing is chosen among ways that could not be shown. */
  get chosen(): Way | undefined {
    return this.ways?.find(({ key }) => key === String(this.key));
  }

  /** They have been read. */
  get areKnown(): boolean {
    return !!this.ways;
  }

  private async load() {
    this.hasFailed = false;
    this.ways = await this.fetch();
    this.hasFailed = !this.ways;
    this.update();
  }

  view() {
    const retry = () => {
      void this.load();
      this.update();
    };
    const choose = ({ key }: Way) => {
      this.key = key;
      this.update();
    };
    const waiting = () =>
      this.hasFailed
        ? html`<button class="cell load-again" @click=${retry}><span class="cell-text link">${t('重新加载')}</span></button>`
        : html`<p class="cell cell-note" aria-busy="true">${t('加载中...')}</p>`;
    return html`
      <section class="card">
        <h2 class="card-title">${this.title}</h2>
        ${this.ways?.map((way) => pickCell({ ...way, chosen: way === this.chosen }, () => choose(way))) ?? waiting()}
      </section>`;
  }
}

/** How an order is paid, settled and shipped. */
export class PaymentPageController extends Screen {
  /** Only who acts for his company says how an order is paid. */
  private payWay?: Ways;
  private settlement!: Ways;
  private shipping!: Ways;
  private isDefault = false;

  pageInit({ query }: Page) {
    const update = () => this.update();
    this.isDefault = false;
    this.payWay = actsForCompany() ? new Ways(t('支付方式'), fetchPayWays, query.paywayCode, update) : undefined;
    this.settlement = new Ways(t('结算方式'), fetchSettlements, query.settlementuid, update);
    this.shipping = new Ways(t('发运方式'), fetchShippings, query.shippingCode, update);
  }

  private terms(): PaymentTerms {
    const [payWay, settlement, shipping] = [this.payWay, this.settlement, this.shipping].map((ways) => ways?.chosen);
    return {
      paywayCode: payWay?.key ?? '',
      paywayName: payWay?.name ?? '',
      settlementuid: settlement?.key ?? '',
      settlementName: settlement?.name ?? '',
      shippingCode: shipping?.key ?? '',
      shippingId: String(shipping?.id ?? ''),
      shippingName: shipping?.name ?? '',
      isShowPayway: actsForCompany(),
    };
  }

  /** The order gets what was chosen, whether or not it can be kept for later ones. */
  private save = oneAtATime(async () => {
    const paymentData = this.terms();
    if (this.isDefault) {
      const { settlementuid, shippingId, bizId } = this.page.query;
      void rest.postData({
        url: router.HTTP_AGENT_SAVEAGENTWAYS,
        params: {
          // Where nothing could be chosen, the order's way is kept.
          iSettlementWayId: this.settlement.areKnown ? paymentData.settlementuid : settlementuid,
          iShippingChoiceId: this.shipping.areKnown ? paymentData.shippingId : shippingId,
          cPaywayCode: paymentData.paywayCode,
          bizId,
        },
        // By then he may have sent the order: a lost answer would seem to be that one's.
        quiet: true,
        error: showError,
      });
    }
    await back({ paymentData });
  });

  view() {
    const keep = (isDefault: boolean) => {
      this.isDefault = isDefault;
      this.update();
    };
    return html`
      ${navbar({ title: t('支付及发运方式'), note: orderingFor() })}
      <div class="page-content">
        ${this.payWay?.view()} ${this.settlement.view()} ${this.shipping.view()}
        ${when(!actsForCompany(), () => html`<div class="card">${switchField(t('默认支付及发运方式'), this.isDefault, keep)}</div>`)}
      </div>
      ${bottomButton(t('保存'), this.save)}`;
  }
}
publish({ PaymentPageController });
