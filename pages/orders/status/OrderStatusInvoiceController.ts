/*
 * Shows the invoice details of an order as a card of labelled fields, once the base class has
 * loaded it. Phone and address appear only when they are filled in; the other fields have their
 * place regardless.
 */
import { publish } from '../../../app/pageLoader';
import type { Order } from '../../../records/order';
import { html, shownField, texts, when } from '../../../services/ui';
import { OrderSideScreen } from './OrderSideScreen';

const t = texts('pages', 'orderStatusInvoice');

/** To whom and for what the invoice of an order is made out. */
export class OrderStatusInvoiceController extends OrderSideScreen {
  protected readonly title = t('发票信息');
  protected readonly missing = t('未获取单据编号');

  /**
   * The defaults keep absent bank fields from being printed as "undefined". Bank X, branch Y and
   * account 1 give "XY" above "1"; trim() removes the line break when either side is empty.
   */
  protected side({ cBankName = '', cSubBankName = '', cBankAccount = '', ...order }: Order) {
    return html`
      <div class="card">
        <h2 class="card-title">${order.cInvoiceTypeName}</h2>
        ${shownField(t('名称:'), order.cInvoiceTitle)} ${shownField(t('纳税人识别号:'), order.cTaxNum)}
        ${shownField(t('开户行及账号:'), `${cBankName}${cSubBankName}\n${cBankAccount}`.trim())}
        ${shownField(t('发票内容:'), order.cInvoiceContent)}
        ${when(order.cInvoiceTelephone, () => shownField(t('营业电话:'), order.cInvoiceTelephone))}
        ${when(order.cInvoiceAddress, () => shownField(t('营业地址:'), order.cInvoiceAddress))}
      </div>`;
  }
}
publish({ OrderStatusInvoiceController });
