import { rest } from '../../../app/rest';
import { router } from '../../../app/router';
import { currentPage, leave, open } from '../../../app/views';
import type { Delivery } from '../../../records/delivery';
import type { Envelope } from '../../../records/envelope';
import type { OrderDetail } from '../../../records/order';
import type { RequestBody } from '../../../records/shown';
import { amountsText } from '../../../services/documents/amountsText';
import { askReason } from '../../../services/documents/askReason';
import { checkStillAsRead } from '../../../services/documents/checkStillAsRead';
import { auditDelivery, type Outcome, unauditDelivery } from '../../../services/documents/deliveryRequests';
import { orderPayment } from '../../../services/documents/documentPages';
import { pressDefined } from '../../../services/documents/pressDefined';
import { storedKinds } from '../../../services/documents/storedKinds';
import { canPrint, printDeliveries } from '../../../services/printing/printDeliveries';
import { confirm, oneAtATime, readAgain, showError, texts, toast } from '../../../services/ui';
import { confirmOrder } from './confirmOrder';
import type { Fulfilment, FulfilmentActions } from './Fulfilment';
import type { OrderScreen } from './openedOrder';
import type { OrderAction } from './orderButtons';

const t = texts('pages', 'orderActions');

/** Until the server lists a delivery that it has just made, and until a printer has taken its receipts. */
const SETTLED = 2000;

const pause = () => new Promise((resolve) => setTimeout(resolve, SETTLED));

/** What a tap on the buttons of an order does. */
export class OrderActions implements FulfilmentActions {
  /** Goes back, unless the user has moved on himself: by then he may have opened the same order again. */
  private readonly leave: () => void;

  constructor(
    private readonly screen: OrderScreen,
    private readonly fulfilment: Fulfilment,
  ) {
    const { page } = screen;
    this.leave = () => void leave(page);
  }

  /** The order has gone on, and takes along what its user has to say. If that doesn't arrive, it stays in its field. */
  private async sayAndLeave(remark: string) {
    const { screen } = this;
    const { page } = screen;
    if (!remark.trim() || (await screen.sayRemark(remark)) || page !== currentPage()) {
      this.leave();
      return;
    }
    // It isn't done twice, even if the order can't be read again.
    Object.assign(screen.opened.order, { isShowConfirmBtn: false, isShowAgentUserSubmitBtn: false });
    await screen.reopen();
  }

  private get orderNo(): string {
    return this.screen.opened.order.cOrderNo!;
  }

  /** Asks the server to do something. When it refuses, the user is told why, and sees the order as it is now. */
  private async send<T>(url: string, params: RequestBody, done?: string): Promise<Envelope<T> | undefined> {
    const reply = await rest.postData<T>({ url, params, showPreloader: true, error: showError });
    if (!reply) await this.screen.reopen();
    else if (done) toast(done, 'success');
    return reply;
  }

  private async sendAndLeave(url: string, params: RequestBody, done: string): Promise<boolean> {
    const isDone = !!(await this.send(url, params, done));
    if (isDone) this.leave();
    return isDone;
  }

  private isStillAsRead(): Promise<boolean> {
    const { screen } = this;
    const agreed = () => {
      const { realOrder } = screen.opened;
      return [realOrder.fPayMoney, amountsText(storedKinds.order, realOrder)];
    };
    return checkStillAsRead(agreed, () => screen.reload());
  }

  private readonly confirm = async () => {
    const { screen } = this;
    const { remark } = screen;
    if (!(await this.isStillAsRead())) return;
    const outcome = await confirmOrder(screen.opened.realOrder, () => this.isStillAsRead());
    if (outcome === 'refused') await screen.reopen();
    if (outcome !== 'confirmed') return;
    toast(t('确认订单成功!'), 'success');
    await this.sayAndLeave(remark);
  };

  private readonly submit = async () => {
    const { orderNo: cOrderNo } = this;
    const { remark } = this.screen;
    if (!(await this.isStillAsRead())) return;
    const reply = await this.send(router.HTTP_ORDER_AGENTSUBMITORDERFORSECONDUSER, { cOrderNo }, t('提交订单成功'));
    if (reply) await this.sayAndLeave(remark);
  };

  private readonly reject = async () => {
    const { orderNo: cOrderNo } = this;
    askReason({
      title: t('驳回理由'),
      hint: t('请输入驳回理由'),
      send: (opposeMemo) => this.sendAndLeave(router.HTTP_ORDER_OPPOSE, { cOrderNo, opposeMemo }, t('驳回成功')),
    });
  };

  private readonly remove = async () => {
    if (!(await confirm(t('是否确定要删除此条订单信息？')))) return;
    await this.sendAndLeave(router.HTTP_ORDER_DEL, { cOrderNo: this.orderNo }, t('删除订单成功'));
  };

  /** Closes the whole order, or one of its lines: what is left of it is not delivered. */
  private close(line?: OrderDetail) {
    askReason({
      title: t('关闭原因'),
      hint: t('请输入关闭原因'),
      lineId: line?.id,
      send: (cMemo) => this.turn(router.HTTP_ORDER_CLOSE, t('订单关闭成功'), { cMemo }, line),
    });
  }

  private async reopen(line?: OrderDetail) {
    if (!(await confirm(t('是否确定要打开此条订单行？')))) return;
    await this.turn(router.HTTP_ORDER_OPEN, t('订单行打开成功'), {}, line);
  }

  private async turn(url: string, done: string, said: object, line?: OrderDetail): Promise<boolean> {
    const { orderNo: cOrderNo } = this;
    if (!line) return this.sendAndLeave(url, { cOrderNo, ...said }, done);
    const isDone = !!(await this.send(url, { cOrderNo, iOrderDetailId: line.id, ...said }, done));
    if (isDone) await this.screen.reopen();
    return isDone;
  }

  readonly turnLine = (line: OrderDetail) => (line.isShowClosedDetail ? this.close(line) : void this.reopen(line));

  private readonly deliver = async () => {
    if (!this.screen.isSimple) {
      await open(`corpPages/newDeliverOrder.html?orderNo=${this.orderNo}`);
      return;
    }
    const reply = await this.send<BatchResult>(router.HTTP_DELIVERY_BATCHDELIVERY, { orderNos: [this.orderNo] });
    const result = reply?.data;
    if (!result) return;
    if (result.error) toast(result.responseWrappers?.[0]?.message, 'tips');
    if (!result.success) return;
    this.screen.opened.order.isShowCreateDeliveryBtn = false;
    this.screen.update();
    await readAgain(this.screen.reload());
    void this.printSoon();
  };

  private async printSoon() {
    await pause();
    // Without it only earlier deliveries may be known.
    const isListed = await this.fulfilment.loadDeliveries(canPrint());
    const { deliveries } = this.fulfilment;
    if (!canPrint() || !isListed || deliveries.length === 0 || !(await printDeliveries(deliveries))) return;
    await pause();
    this.leave();
  }

  private async collect(url: string, params: object, done: string) {
    const { fulfilment } = this;
    const amounts = () => fulfilment.receipts.map(({ iAmount }) => iAmount);
    if (!(await checkStillAsRead(amounts, () => fulfilment.loadReceipts(true)))) return;
    if (!(await this.send(url, params, done))) return;
    await readAgain(Promise.all([this.fulfilment.loadReceipts(), this.screen.reload()]));
  }

  readonly confirmReceipt = oneAtATime((paymentId: number) =>
    this.collect(router.HTTP_PAYMENT_CONFIRM, { paymentId }, t('确认成功!')),
  );

  private async follow(outcome: Outcome) {
    if (outcome === 'refused') await this.screen.reopen();
    if (outcome === 'done') this.leave();
  }

  readonly auditDelivery = oneAtATime(async (delivery: Delivery) => this.follow(await auditDelivery(delivery)));

  readonly unauditDelivery = oneAtATime(async (delivery: Delivery) => this.follow(await unauditDelivery(delivery)));

  private async pay() {
    const { order } = this.screen.opened;
    const { oAgent } = order;
    const agent = { id: oAgent?.agentId ?? oAgent?.id, cName: oAgent?.cName, bizId: oAgent?.bizId };
    await open(orderPayment(order), { agent });
  }

  private async pressDefined(name: string) {
    const { definitions, realOrder } = this.screen.opened;
    const button = definitions.header.find((definition) => definition.name === name);
    if (button && name.startsWith('define')) await pressDefined(button, realOrder, 'error');
  }

  /** What a tap has started, and is still going on. */
  running?: string;

  readonly run = oneAtATime(async (kind: string) => {
    this.running = kind;
    this.screen.update();
    try {
      await this.start(kind);
    } finally {
      this.running = undefined;
      this.screen.update();
    }
  });

  private async start(kind: string) {
    const { orderNo } = this;
    const edit = (query: string) => open(`pages/editOrderDetail.html?${query}`, {}, { replace: true });
    const actions: Record<OrderAction, () => unknown> = {
      confor: this.confirm,
      reject: this.reject,
      del: this.remove,
      edit: () => edit(`cOrderNo=${orderNo}`),
      toShoppingCart: () => edit(`type=add&cOrderNo=${orderNo}`),
      confirmBack: () => this.sendAndLeave(router.HTTP_ORDER_CONFIRMBACK, { cOrderNo: orderNo }, t('回退订单成功')),
      close: () => this.close(),
      open: () => this.reopen(),
      createDelivery: this.deliver,
      confirmPayments: () => this.collect(router.HTTP_PAYMENT_ONEKEYPAYMENT, { voucherNos: [orderNo] }, t('收款成功')),
      payfor: () => this.pay(),
      SaleReturn: () =>
        open(`pages/newReturnOrder.html?type=add&oid=${orderNo}&bizId=${this.screen.opened.order.bizId ?? ''}`),
      submitfor: this.submit,
      received: () => open(`pages/deliveryList.html?cOrderNo=${orderNo}`, { cOrderNo: orderNo }),
    };
    await (kind in actions ? actions[kind as OrderAction]() : this.pressDefined(kind));
  }
}

interface BatchResult {
  success?: unknown;
  error?: unknown;
  responseWrappers?: { message?: string }[];
}
