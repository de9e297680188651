/*
 * Shows a form for the invoice of one delivery, filled from its order, and posts it once the
 * entries pass the check. Reading builds the invoice from the order and lays the user's unsaved
 * changes over it; each entry then goes both into the document and into those changes. Sending has
 * to cope with an earlier post whose outcome is unknown: it first asks the server whether an
 * invoice has been issued since, and posts only if none has. The page is left only when sending
 * answers that the user is done.
 */
import { publish } from '../../app/pageLoader';
import { rest } from '../../app/rest';
import { router } from '../../app/router';
import type { Page } from '../../app/Screen';
import { leave } from '../../app/views';
import { amountOf } from '../../pages/checkout/amounts';
import type { Order } from '../../records/order';
import { DocumentScreen } from '../../services/documents/DocumentScreen';
import { fetchDelivery } from '../../services/documents/deliveryRequests';
import { OneTimePost } from '../../services/documents/OneTimePost';
import { money } from '../../services/goods/productView';
import { UnsavedChanges } from '../../services/screens/UnsavedChanges';
import {
  bottomButton,
  busy,
  chipsField,
  dialog,
  html,
  navbar,
  oneAtATime,
  showError,
  shownField,
  showProblem,
  textField,
  texts,
  toast,
  when,
} from '../../services/ui';
import { type DeliveryInvoice, type InvoicedDelivery, newInvoice, problemOf, TYPE } from './deliveryInvoice';

const t = texts('corpPages', 'electronicInvoice');

/** Issues the electronic invoice of a delivery. */
export class ElectronicInvoiceController extends DocumentScreen<DeliveryInvoice> {
  /** What the order says of its invoice: it holds where the user has left nothing. */
  private usual?: Pick<DeliveryInvoice, 'buyerTaxNo' | 'invoiceContent'>;
  /** The field that was found wrong. */
  private wrong?: keyof DeliveryInvoice;
  private post = new OneTimePost();
  /** The invoice as it was sent last. */
  private sent?: string;
  private readonly unsaved = new UnsavedChanges<DeliveryInvoice>();

  override pageInit() {
    // A post that belongs to changes still open is kept, because its `mayBeDone` tells `send` to
    // ask the server first. Otherwise a new one starts. The changes are opened before the base
    // class goes on, as `read` merges them.
    if (!this.unsaved.open(this.page.query.cDeliveryNo)) this.post = new OneTimePost();
    super.pageInit();
  }

  beforeRemove(page: Page) {
    // Another page may be the one that is removed; the changes then stay open.
    if (page === this.page) this.unsaved.close();
  }

  private get delivery(): InvoicedDelivery {
    const { delivery, cDeliveryNo } = this.page.query;
    // The number from the query wins over one inside `delivery`, which may be absent altogether.
    return { ...delivery, cDeliveryNo };
  }

  protected async read() {
    this.wrong = undefined;
    const [order, types] = await Promise.all([
      rest.getJSON<Order | null>({
        url: router.HTTP_ORDER_GETDETAILFLOW,
        params: { cOrderNo: this.page.query.cOrderNo },
        isAwaited: true,
        error: showError,
      }),
      // Without them the type only has no name.
      rest.getJSON<{ name: string; title: string }[] | null>({
        url: router.HTTP_BASE_GETINVOICETYPEINFO,
        error: showError,
      }),
    ]);
    // A reply without an order gives null, while a failed request passes on its own empty result,
    // so the two stay distinct.
    if (!order?.data) return order && null;
    const invoice = newInvoice(order.data, this.delivery, types?.data?.find(({ name }) => name === TYPE)?.title);
    // Copied before the unsaved changes are laid over, so that an emptied field falls back on the
    // order's value and not on something typed earlier.
    this.usual = { ...invoice };
    return { ...invoice, ...this.unsaved.changes };
  }

  private set(part: Partial<DeliveryInvoice>) {
    Object.assign(this.document!, part);
    this.unsaved.typed(part);
    this.update();
  }

  /** Answers nothing when that can't be known. */
  private async isIssued(): Promise<boolean | undefined> {
    const { cDeliveryNo, invoiceSerialNo } = this.delivery;
    const reply = await fetchDelivery(cDeliveryNo!);
    const issued = reply?.data?.invoiceSerialNo;
    // Three answers: undefined without a reply, true for a serial number other than the one the
    // page was opened with, and false otherwise. An invoice that was already known therefore
    // doesn't count as the result of the last post.
    return reply && !!issued && issued !== invoiceSerialNo;
  }

  /** Answers whether the user is done with it: he has been told how it went. */
  private async send(invoice: DeliveryInvoice): Promise<boolean> {
    const params = {
      ...invoice,
      buyerTaxNo: invoice.buyerTaxNo || this.usual!.buyerTaxNo,
      invoiceContent: invoice.invoiceContent || this.usual!.invoiceContent,
      mobile: Number(invoice.mobile),
    };
    const asSent = JSON.stringify(params);
    const isIssued = this.post.mayBeDone ? await busy(this.isIssued(), t('正在确认发票是否已开具')) : false;
    // Nothing is posted while the outcome of the earlier post is unknown, since that could issue a
    // second invoice. The form stays open for another try.
    if (isIssued === undefined) return false;
    // The server has issued the earlier text, and what was changed afterwards is not in it. With
    // an unchanged text the code goes on and reports success without posting again.
    if (isIssued && asSent !== this.sent) {
      await dialog({
        kind: 'warning',
        title: t('提示信息'),
        text: t('刚才的发票已开具，其中没有您之后的修改。'),
        buttons: [{ text: t('知道了'), value: true, strong: true }],
      });
      return true;
    }
    // Noted before the post, so that the text is there to compare with even if no answer comes
    // back.
    this.sent = asSent;
    const isDone = isIssued || (await this.post.send(router.HTTP_DELIVERY_SAVEINVOICE, params))?.code === 200;
    if (isDone) toast(t('开票成功'), 'success');
    return isDone;
  }

  private readonly issue = oneAtATime(async () => {
    // Held from the start, so that the page left after the waiting is the one on which the user
    // began.
    const { page } = this;
    const invoice = this.document!;
    const problem = problemOf(invoice);
    // Without a problem this clears the mark of the last attempt, and the update shows that before
    // anything is sent.
    this.wrong = problem?.field;
    this.update();
    if (problem) {
      showProblem(problem.text, page.container);
      return;
    }
    if (await this.send(invoice)) await leave(page);
  });

  view() {
    return html`
      ${navbar({ title: t('电子发票') })}
      <div class="page-content">${this.content((invoice) => this.form(invoice))}</div>
      ${when(this.document, () => bottomButton(t('开票'), this.issue))}`;
  }

  private form(invoice: DeliveryInvoice) {
    const typed = (
      name: 'buyerTaxNo' | 'invoiceTitle' | 'email' | 'mobile' | 'invoiceContent',
      label: string,
      keyboard: 'text' | 'code' | 'email' | 'integer' = 'text',
    ) =>
      textField({
        label,
        name,
        keyboard,
        value: String(invoice[name]),
        required: name !== 'invoiceContent',
        isWrong: this.wrong === name,
        maxLength: name === 'mobile' ? 11 : undefined,
        long: keyboard === 'text',
        changed: (text) => this.set({ [name]: text }),
      });
    // Choosing another type changes only `type`. A tax number typed before stays in the invoice
    // while its field is not shown.
    return html`
      <section class="card">
        ${shownField(t('发票类型'), invoice.invoiceTypeName)}
        ${chipsField({
          label: t('抬头类型'),
          items: [
            { value: 'business' as const, text: t('企业') },
            { value: 'perosn' as const, text: t('个人') },
          ],
          value: invoice.type,
          choose: (type) => this.set({ type }),
        })}
        ${when(invoice.type === 'business', () => typed('buyerTaxNo', t('纳税人识别号'), 'code'))}
        ${typed('invoiceTitle', t('发票抬头'))} ${typed('invoiceContent', t('发票内容'))}
      </section>
      <section class="card">
        ${typed('email', t('邮箱地址'), 'email')} ${typed('mobile', t('手机号码'), 'integer')}
        ${shownField(t('可开票金额'), money(amountOf({ fPayMoney: invoice.invoiceMoney }, 'fPayMoney')))}
      </section>`;
  }
}
publish({ ElectronicInvoiceController });
