import { publish } from '../../../app/pageLoader';
import { rest } from '../../../app/rest';
import { format, router } from '../../../app/router';
import { Screen } from '../../../app/Screen';
import { isManager, ownRights, pricesHidden, session } from '../../../app/session';
import { back, currentPage, open } from '../../../app/views';
import { archive, type FieldDefinition, fieldType, isFieldShown } from '../../../records/defines';
import type { PaymentDetail } from '../../../records/payment';
import { actionBar } from '../../../services/documents/actionBar';
import { askReason } from '../../../services/documents/askReason';
import {
  confirm,
  empty,
  html,
  icon,
  loadFailed,
  navbar,
  once,
  showError,
  skeletonRows,
  texts,
  toast,
  when,
} from '../../../services/ui';
import { type VoucherAction, voucherButtons } from './voucherButtons';
import { voucherView } from './voucherView';

const t = texts('pages', 'orderStatusPay');

/** Money that a customer has paid: where it stands, where it went, and what can be done about it. */
export class OrderStatusPayController extends Screen {
  private hasFailed = false;
  /** Null once it has been deleted. */
  private voucher?: PaymentDetail | null;
  private defines: FieldDefinition[] = [];

  pageInit() {
    void this.load();
  }

  private async load() {
    const { page } = this;
    this.voucher = undefined;
    this.hasFailed = false;
    this.update();
    const [voucher, defines] = await Promise.all([this.read(), this.readDefines()]);
    if (page !== this.page) return;
    this.hasFailed = voucher === undefined;
    this.voucher = voucher;
    this.defines = defines;
    this.update();
  }

  /** The voucher with its true amounts: they belong to him who paid. */
  private async read(): Promise<PaymentDetail | null | undefined> {
    const reply = await rest.getJSON<PaymentDetail | null>({
      url: router.HTTP_PAYMENT_GETPAYMENTDETAIL,
      params: { cPayNo: this.page.query.cPayNo },
      isAwaited: true,
      error: showError,
    });
    return reply && ((pricesHidden() && reply.oldData?.data) || reply.data || null);
  }

  private async readDefines(): Promise<FieldDefinition[]> {
    const url = format(router.HTTP_ORDER_GETDEFINES, archive.payment);
    const reply = await rest.getJSON<FieldDefinition[] | null>({ url, error: showError });
    return (reply?.data ?? []).filter((one) => one.fieldType !== fieldType.button && isFieldShown(one, isManager()));
  }

  /** Asks the server to do something. Who is refused is told why, and sees the voucher as it is now. */
  private async send(url: string, done: string, said: object = {}): Promise<boolean> {
    const { page } = this;
    const params = { paymentId: this.voucher!.id, ...said };
    const reply = await rest.postData({ url, params, showPreloader: true, error: showError });
    if (reply?.code !== 200) {
      const voucher = await this.read();
      if (voucher !== undefined && page === this.page) this.voucher = voucher;
      this.update();
      return false;
    }
    toast(done, 'success');
    if (currentPage() === page) await back();
    return true;
  }

  private async remove() {
    if (!(await confirm(t('是否确定要删除此条支付单信息？'), { title: t('提示信息') }))) return;
    await this.send(router.HTTP_PAYMENT_DEL, t('删除成功'));
  }

  private reject() {
    askReason({
      title: t('驳回理由'),
      hint: t('请输入驳回理由'),
      send: (cMemo) => this.send(router.HTTP_PAYMENT_OPPOSE, t('驳回成功'), { cMemo }),
    });
  }

  private async edit() {
    const { cPayNo, salesOrgId, bizId } = this.voucher!;
    const query = new URLSearchParams({
      type: 'payment',
      cPayNo,
      orgId: String(salesOrgId ?? ''),
      bizId: String(bizId ?? ''),
    });
    await open(`pages/newpaybill.html?${query}`, {}, { replace: true });
  }

  private readonly run = once(async (kind: VoucherAction) => {
    if (!this.voucher?.id) {
      toast(t('未获取到单据信息'), 'tips');
      return;
    }
    if (kind === 'delete') await this.remove();
    else if (kind === 'edit') await this.edit();
    else if (kind === 'reject') this.reject();
    else if (kind === 'agree') await this.send(router.HTTP_PAYMENT_CONFIRM, t('确认成功!'));
    else await this.send(router.HTTP_PAYMENT_BACK, t('弃审成功'));
  });

  view() {
    const { voucher } = this;
    const forCorp = !!session.corpUser && this.page.query.fromCorp === 'true';
    const content = () => {
      if (this.hasFailed) return loadFailed(() => void this.load());
      if (voucher === null) return empty({ icon: icon('file-x'), text: t('单据不存在或已删除') });
      return voucher ? voucherView(voucher, this.defines, forCorp) : skeletonRows();
    };
    return html`
      ${navbar({ title: forCorp ? t('收款单详情') : t('账单详情') })}
      <div class="page-content">${content()}</div>
      ${when(voucher, () => this.bar(voucher!))}`;
  }

  private bar(voucher: PaymentDetail) {
    const reader = { isCorpUser: !!session.corpUser, rights: ownRights(), pricesHidden: pricesHidden() };
    return actionBar(voucherButtons(voucher, reader), this.run);
  }
}
publish({ OrderStatusPayController });
