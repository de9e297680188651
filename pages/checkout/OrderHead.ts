/*
 * Draws the card above the goods of a checkout: address, basic data, invoice, payment terms and
 * the tenant's own fields. The order is read from the checkout at each drawing and not kept here;
 * besides what it is given, this class holds only whether the card is unfolded. The first four
 * rows open an editor, and its answer goes back through `edit` when the prices can stay, or
 * through `change` with a reason when the server must price the order anew. An editor that hands
 * back nothing leaves the order alone.
 */
import { option } from '../../app/options';
import { actsForCompany, isStaff } from '../../app/session';
import type { Order } from '../../records/order';
import { infoRow, moreRow, showsAllRows } from '../../services/documents/orderParts';
import { money } from '../../services/goods/productView';
import { html, type TemplateResult, texts, when } from '../../services/ui';
import { amountOf } from './amounts';
import type { Checkout } from './checkout';
import { hasFreight } from './conditions';
import type { OrderDefines } from './defines/OrderDefines';
import {
  addressOf,
  baseInfoOf,
  invoiceOf,
  paymentTermsOf,
  takeAddress,
  takeBaseInfo,
  takeInvoice,
  takePaymentTerms,
} from './headParts';
import { chooseAddress, chooseInvoice, choosePaymentTerms, editBaseInfo } from './subScreens';

const t = texts('pages', 'orderHead');

/** For whom an order is, where it goes, how it is paid: the rows above its goods. */
export class OrderHead {
  /**
   * Decides whether the rows below the address are drawn. Nothing watches this field, so whoever
   * sets it must call `update` afterwards.
   */
  private isOpen = showsAllRows();

  constructor(
    private readonly checkout: Checkout,
    private readonly defines: OrderDefines,
    private readonly update: () => void,
  ) {}

  private async changeAddress() {
    const address = await chooseAddress(addressOf(this.checkout.order));
    // An answer without `iReceiveId` is dropped like a cancelled choice.
    if (address?.iReceiveId) this.checkout.edit((order) => takeAddress(order, address));
  }

  private async changeBaseInfo() {
    const { order } = this.checkout;
    // Kept as the user saw it: the answer is compared with it below, and `takeBaseInfo` gets it
    // too.
    const shown = { ...baseInfoOf(order), showfReight: hasFreight(order) };
    const info = await editBaseInfo(shown);
    if (!info) return;
    this.checkout.edit((current) => takeBaseInfo(current, info, shown));
    // Both sides become numbers first, so an empty freight equals 0, and '12.50' equals 12.5. Only
    // a real difference asks for new prices.
    if (Number(info.fReight ?? 0) !== Number(shown.fReight ?? 0)) {
      this.checkout.freight = info.fReight;
      this.checkout.change('formulas');
    }
    // Independent of the freight: when both have changed, both reasons are reported, and quick
    // changes are priced in one request.
    if (info.dOrderDate !== shown.dOrderDate) this.checkout.change('promotions');
  }

  private async changeInvoice() {
    const before = this.checkout.order;
    const invoice = await chooseInvoice(before.iAgentId, invoiceOf(before));
    if (!invoice) return;
    const take = (order: Order) => takeInvoice(order, invoice);
    // While the type stays, the other invoice data go in without new prices. `before` was read
    // before the editor opened, so it still tells the old type.
    if (invoice.cInvoiceType === before.cInvoiceType) this.checkout.edit(take);
    else this.checkout.change('invoice', take);
  }

  /**
   * The payment way is offered only to those who act for the company, just as `paymentTerms` shows
   * it only to them. No answer from here asks for new prices.
   */
  private async changePaymentTerms() {
    const terms = await choosePaymentTerms({
      ...paymentTermsOf(this.checkout.order),
      isShowPayway: actsForCompany(),
    });
    if (terms) this.checkout.edit((order) => takePaymentTerms(order, terms));
  }

  /** The day on which the goods are hoped for is required, and still empty. Who acts for his company can't fill it in. */
  get lacksDate(): boolean {
    const { isShowHopeReceiveDate, isRequiredHopeReceiveDate, dHopeReceiveDate } = this.checkout.order;
    return !actsForCompany() && !!isShowHopeReceiveDate && !!isRequiredHopeReceiveDate && !dHopeReceiveDate;
  }

  unfold(): void {
    this.isOpen = true;
    this.update();
  }

  view(): TemplateResult {
    const { order } = this.checkout;
    const toggle = () => {
      this.isOpen = !this.isOpen;
      this.update();
    };
    return html`
      <section class="card">
        ${this.address(order)}
        ${when(this.isOpen, () => [this.baseInfo(order), this.invoice(order), this.paymentTerms(order), this.defines.row()])}
        ${moreRow(this.isOpen, toggle)}
      </section>`;
  }

  private address({ cReceiver, cReceiveMobile, cReceiveAddress }: Order) {
    const title = cReceiver
      ? html`<b>${cReceiver}</b> <span class="order-aside">${cReceiveMobile}</span>`
      : t('请选择收货地址');
    return infoRow(title, [cReceiveAddress], actsForCompany() ? undefined : () => void this.changeAddress());
  }

  private baseInfo(order: Order) {
    const { dOrderDate, dHopeReceiveDate, cReceiveContacter, cReceiveContacterPhone } = order;
    // Conditions that fail leave `false` in the list. `lacksDate` holds only while the date is
    // empty, so the filled and the missing date never stand together.
    return infoRow(
      order.oAgent?.cName ?? '',
      [
        t('单据日期：{0}', dOrderDate ?? ''),
        !!option('SHOWHOPERERECEIVEDATE') && !!dHopeReceiveDate && t('期望收货日期：{0}', dHopeReceiveDate),
        this.lacksDate &&
          html`<span class="missing"><span class="empty-value">${t('期望收货日期：{0}', t('请选择'))}</span></span>`,
        t('联系人：{0}', cReceiveContacter ?? ''),
        t('联系电话：{0}', cReceiveContacterPhone ?? ''),
        hasFreight(order) && t('运费:{0}', money(amountOf(order, 'fReight'))),
        isStaff() && t('业务员：{0}', order.cCorpContactUserName ?? ''),
      ],
      () => void this.changeBaseInfo(),
    );
  }

  private invoice(order: Order) {
    const { cInvoiceType, cInvoiceAddress, cInvoiceTelephone } = order;
    // A function, so that these lines are built only when there is an invoice: with no type, or
    // with 'NONE', the row gets an empty list.
    const profile = () => [
      t('发票名称：{0}', order.cInvoiceTitle ?? ''),
      t('纳税人识别号：{0}', order.cTaxNum ?? ''),
      t('开户行：{0}', `${order.cBankName ?? ''}${order.cSubBankName ?? ''}`),
      t('账户：{0}', order.cBankAccount ?? ''),
      t('发票内容：{0}', order.cInvoiceContent ?? ''),
      !!cInvoiceAddress && t('营业地址：{0}', cInvoiceAddress),
      !!cInvoiceTelephone && t('营业电话：{0}', cInvoiceTelephone),
    ];
    return infoRow(
      html`${t('发票信息')} <span class="order-aside">${order.oDefaultInvoiceType?.cName}</span>`,
      cInvoiceType && cInvoiceType !== 'NONE' ? profile() : [],
      actsForCompany() ? undefined : () => void this.changeInvoice(),
    );
  }

  private paymentTerms({ oPayWayCode, oSettlementWay, oShippingChoice }: Order) {
    return infoRow(
      t('支付及发运方式'),
      [
        actsForCompany() && t('支付方式：{0}', oPayWayCode?.cName ?? ''),
        t('结算方式：{0}', oSettlementWay?.cName ?? ''),
        t('发运方式：{0}', oShippingChoice?.cName ?? ''),
      ],
      () => void this.changePaymentTerms(),
    );
  }
}
