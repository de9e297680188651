import { option, unitOption } from '../../../app/options';
import { rest } from '../../../app/rest';
import { router } from '../../../app/router';
import { pricesHidden, rememberLogin, session } from '../../../app/session';
import { settings } from '../../../app/settings';
import { open } from '../../../app/views';
import { qzFormatDate } from '../../../records/date';
import type { Order } from '../../../records/order';
import { couponName } from '../../../services/documents/couponName';
import { documentState, endingOf } from '../../../services/documents/documentState';
import { countPieces } from '../../../services/documents/orderGoods';
import { documentNumber, infoRow, moreRow, showsAllRows, totalRow } from '../../../services/documents/orderParts';
import { textOrLink } from '../../../services/documents/textOrLink';
import { price } from '../../../services/goods/productView';
import { dateField, html, icon, readAgain, type TemplateResult, texts, toast, when } from '../../../services/ui';
import { amountRows, wholeOrderOffers } from './amountRows';
import { type DefinedValue, headerValues, tellsSendDate } from './definedTexts';
import type { Fulfilment } from './Fulfilment';
import { countEntries } from './OrderGoods';
import type { OrderScreen } from './openedOrder';

const t = texts('pages', 'orderInfo');

/** What is said of an order besides its goods: where it stands, for whom it is, what it costs. */
export class OrderInfo {
  private isOpen = showsAllRows();
  private sending = Promise.resolve();
  private chosenDate?: string;
  /** The order, after a date that has found no answer. */
  private reading: Promise<unknown> = Promise.resolve();

  constructor(
    private readonly screen: OrderScreen,
    private readonly fulfilment: Fulfilment,
    /** The expected send date can't be changed here. */
    private readonly isFixed: boolean,
  ) {}

  private async setSendDate(dSendDate: string) {
    const { screen } = this;
    const { cOrderNo } = screen.opened.order;
    const reply = await rest.postData({
      url: router.HTTP_ORDER_MODIFYSENDDATE,
      params: { cOrderNo, dSendDate },
      showPreloader: true,
    });
    if (!reply) {
      this.reading = screen.reload();
      await readAgain(Promise.all([this.reading, this.fulfilment.load()]));
      return;
    }
    const show = () => {
      const { order } = screen.opened;
      if (order.cOrderNo === cOrderNo) order.dSendDate = dSendDate;
      screen.update();
    };
    show();
    toast(t('更改成功'), 'tips');
    // An order that is still on its way brings an earlier date.
    void this.reading.then(show);
  }

  /** One request after the other: the date that was chosen last stays. Those before it needn't be sent any more. */
  private chooseSendDate(dSendDate: string) {
    const isSameLogin = rememberLogin();
    this.chosenDate = dSendDate;
    this.sending = this.sending.then(async () => {
      if (dSendDate === this.chosenDate && isSameLogin()) await this.setSendDate(dSendDate);
    });
  }

  head(): TemplateResult {
    const { order } = this.screen.opened;
    const { cOrderNo = '', dOrderDate = '', dDeliveryDate, cStatusCode, cNextStatusName } = order;
    return html`
      <section class="card">
        <button class="cell order-state" @click=${() => open(`pages/orderStatus.html?orderId=${cOrderNo}`)}>
          ${documentState(cNextStatusName, endingOf(cStatusCode))}
          <span class="cell-note">${t('订单状态')}</span>${icon('chevron-right')}
        </button>
        <div class="cell">
          <span class="cell-text">
            ${documentNumber(cOrderNo)}
            ${when(order.isAgentSubmit === false, () => html`<span class="tag">${t('代下单')}</span>`)}
            ${when(Number(order.cSource) === 1, () => html`<span class="tag amber">${t('手机下单')}</span>`)}
            <span class="cell-note order-note">${t('单据日期：')}${dOrderDate}</span>
            ${when(
              cStatusCode === 'TAKEDELIVERY' && dDeliveryDate,
              () => html`<span class="cell-note order-note">${t('发货时间：')}${dDeliveryDate}</span>`,
            )}
          </span>
        </div>
        ${this.sendDate(order)}
      </section>`;
  }

  private sendDate(order: Order) {
    const { side } = this.screen.opened;
    const value = order.dSendDate ?? '';
    const label = t('预计发货日期');
    if (side !== 'customer' && !this.isFixed && order.cNextStatus === 'CONFIRMORDER') {
      const changed = (day: string) => void (day && this.chooseSendDate(day));
      const from = qzFormatDate(new Date(), 'yyyy-MM-dd');
      return dateField({ label, value: value.slice(0, 10), from, changed });
    }
    return when(value && tellsSendDate(order, side), () => infoRow(`${label}：${value}`, []));
  }

  private headerValues(): DefinedValue[] {
    const { order, definitions, defineConditions, side } = this.screen.opened;
    const values = headerValues(order, definitions.header, defineConditions);
    const type = { name: t('交易类型'), value: order.oTransactionType?.cName ?? '' };
    return side !== 'customer' && option('SETTINGTRANSACTIONTYPES') ? [...values, type] : values;
  }

  rows(): TemplateResult {
    const { order } = this.screen.opened;
    const toggle = () => {
      this.isOpen = !this.isOpen;
      this.screen.update();
    };
    return html`
      <section class="card">
        ${infoRow(html`<b>${order.cReceiver}</b> <span class="order-aside">${order.cReceiveMobile}</span>`, [order.cReceiveAddress])}
        ${when(this.isOpen, () => [
          this.customer(order),
          this.organisations(order),
          this.processing(order),
          ...this.fulfilment.logistics(),
          this.invoice(order),
          this.terms(order),
          this.others(),
        ])}
        ${moreRow(this.isOpen, toggle)}
      </section>`;
  }

  private customer(order: Order) {
    return infoRow(order.oAgent?.cName ?? '', [
      t('联系人：{0}', order.cReceiveContacter ?? ''),
      t('联系电话：{0}', order.cReceiveContacterPhone ?? ''),
      !!order.isShowHopeReceiveDate && t('期望收货日期：{0}', order.dHopeReceiveDate ?? ''),
      this.screen.opened.side !== 'customer' && t('业务员：{0}', order.cCorpContactUserName ?? ''),
    ]);
  }

  private organisations({ stockOrgId, salesOrgId, settlementOrgId, ...order }: Order) {
    return when(session.context?.isShowOrgs && (stockOrgId || salesOrgId || settlementOrgId), () =>
      infoRow(t('组织信息'), [
        t('库存组织：{0}', order.stockOrgIdName ?? ''),
        t('销售组织：{0}', order.salesOrgName ?? ''),
        t('财务组织：{0}', order.settlementOrgName ?? ''),
      ]),
    );
  }

  private processing({ oStatusRecord = [] }: Order) {
    const [last] = oStatusRecord;
    const show = () => void (oStatusRecord.length > 1 && open('pages/processInfo.html', { oStatusRecord }));
    return when(last, () =>
      infoRow(
        html`${last!.oCreater?.cFullName} <span class="order-step">${last!.cName}</span>`,
        [last!.dCreated],
        show,
      ),
    );
  }

  private invoice({ cOrderNo, cInvoiceType = '', cInvoiceTitle, cInvoiceContent }: Order) {
    const kinds: Record<string, string> = {
      VAT: t('增'),
      PLAIN: t('普'),
      ECPLAIN: t('电'),
      sVehicleSalesUnifiedInvoice: t('机动车销售统一发票'),
    };
    if (cInvoiceType === 'NONE') return infoRow(t('收据'), []);
    const show = () => void open(`pages/orderStatus-invoice.html?orderId=${cOrderNo}`);
    return when(kinds[cInvoiceType], () =>
      infoRow(html`<span class="tag">${kinds[cInvoiceType]}</span> ${cInvoiceTitle}`, [cInvoiceContent], show),
    );
  }

  private terms({ oPayWayCode, oSettlementWay, oShippingChoice }: Order) {
    return infoRow(t('支付及发运方式'), [
      t('支付方式：{0}', oPayWayCode?.cName ?? ''),
      t('结算方式：{0}', oSettlementWay?.cName ?? ''),
      t('发运方式：{0}', oShippingChoice?.cName ?? ''),
    ]);
  }

  private others() {
    const values = this.headerValues().filter(({ value }) => value);
    return when(values.length > 0, () =>
      infoRow(
        t('其他'),
        values.map(({ name, value, type }) => html`${name}：${textOrLink(value, type)}`),
      ),
    );
  }

  amounts(): TemplateResult {
    const { opened } = this.screen;
    const { order } = opened;
    const { pieces, inAuxUnits } = countPieces(order);
    const sellerIds = order.bizId ? [order.bizId] : (order.oOrderBizGroups ?? []).map(({ bizId }) => bizId);
    const rows = amountRows(order, {
      isMasked: opened.isMasked,
      pricesHidden: pricesHidden(),
      hidesPromotions: !!option('HIDEPORDERROMOTION'),
      hasRebates: settings.runtime.env !== 'q9x',
      hasFreight: sellerIds.some((id) => unitOption(id, 'OPENFREIGHT')),
      hasPoints: !!option('AGENTSYNCWMB'),
      isPresale: !!option('OPENPRESALE') && !!order.presaleId,
      coupon: option('OPENCOUPONS') ? couponName(order) : '',
    });
    const defined = this.headerValues().filter(({ isFoot, value }) => isFoot && value);
    const said = ({ name, value, type }: DefinedValue) => html`
      <div class="order-total"><dt>${name}</dt><dd>${textOrLink(value, type)}</dd></div>`;
    return html`
      <section class="card">
        <dl class="order-totals">
          ${wholeOrderOffers(order).map(said)} ${rows.map(({ name, sign, amount }) => totalRow(name, sign, amount))}
          ${defined.map(said)}
        </dl>
        <div class="cell order-sum">
          <span class="cell-note">
            ${t('{0}种{1}件', countEntries(order), pieces)}${when(inAuxUnits, () => t('(销售数量:{0})', inAuxUnits))}
          </span>
          <span>${t('实付款：')}${price(order.fPayMoney ?? 0)}</span>
        </div>
      </section>`;
  }
}
