/*
 * Loads pages of sales orders for a list and carries out what the user taps on a row. Each page
 * takes two requests, one for the orders and one for the flags that decide on their buttons; both
 * are joined by order number. A tap goes through run, which locks that order while the action
 * lasts and has the list updated before and after. Submitting reads the order again first, and
 * both deleting and submitting end by renewing the list. The set of busy order numbers is shared
 * between run and the cards.
 */
import { unitOption } from '../../../app/options';
import { fetchRows } from '../../../app/query';
import { toPage } from '../../../app/reply';
import { rest } from '../../../app/rest';
import { router } from '../../../app/router';
import {
  actsForCompany,
  isStaff,
  ownRights,
  pricesHidden,
  type Rights,
  rememberSide,
  session,
} from '../../../app/session';
import { open } from '../../../app/views';
import type { OrderRow, OrderRowFlags } from '../../../records/order';
import { checkRowStillAsRead } from '../../../services/documents/checkStillAsRead';
import { orderPayment } from '../../../services/documents/documentPages';
import { customerName, orderCard } from '../../../services/documents/kinds/orderKind';
import type { DocumentQuery } from '../../../services/documents/list/documentType';
import type { Search } from '../../../services/documents/list/searching';
import { readFlags } from '../../../services/documents/readFlags';
import { confirm, type ListPage, showError, type TemplateResult, texts, toast } from '../../../services/ui';
import { orderRowButtons, type RowAction, type RowButton } from './orderRowButtons';
import { orderParams } from './queries';

const t = texts('pages', 'orderRows');

interface ListedOrder extends OrderRow {
  /**
   * Worked out once, when the page arrives. They change when the list is fetched again, not when a
   * card is drawn again.
   */
  buttons: RowButton[];
  /** What the list was searched for when it came. */
  search: Search;
}

interface OrderList {
  /**
   * Called when an order becomes busy or free, since the cards read that when they are drawn.
   */
  update(): void;
  /** Something in the list has changed. */
  renew(): Promise<unknown>;
}

/** A manager has none, unless he orders for a customer: those that a tenant script has loaded don't count. */
const customerRights = (): Rights =>
  (!actsForCompany() && typeof session.autData === 'object' && session.autData) || {};

/**
 * Two sources of rights meet here: editing, deleting, submitting and returning follow the
 * customer's rights, while paying follows the user's own, under a name that depends on his side. A
 * manager who acts for the company has no customer rights, so paying is the one button he can get.
 */
function buttonsOf(flags: OrderRowFlags): RowButton[] {
  const rights = customerRights();
  return orderRowButtons(flags, {
    isStaff: isStaff(),
    isRelationOrder: isStaff() && session.isRelationOrder,
    rights,
    mayPay: !!ownRights()[isStaff() ? 'orderPay' : 'agentOrderPay'],
    pricesHidden: pricesHidden(),
    paysConfirmedOnly: unitOption(flags.bizId, 'ORDERPAYFORCONFIRM') === true,
  });
}

/** The sales orders of a list, with what can be done with each right there. */
export class OrderRows {
  /** The orders on which something is being done. */
  private readonly busy = new Set<string>();

  constructor(private readonly list: OrderList) {}

  /**
   * An arrow function held in a field, because the document type takes it over as a bare function
   * and it must keep its this. The same goes for card.
   */
  readonly fetchPage = async (query: DocumentQuery): Promise<ListPage<ListedOrder> | undefined> => {
    const { page: pageIndex, pageSize, ...search } = query;
    const reply = await rest.getJSON({
      url: router.HTTP_ORDER_GETORDERS,
      params: { pageIndex, pageSize, ...orderParams(search) },
      isAwaited: pageIndex === 1,
    });
    // Undefined tells the caller that there is no page, as opposed to an empty one.
    if (!reply) return undefined;
    const { rows: orders, total } = toPage<OrderRow>(reply.data, pageIndex, pageSize);
    // An empty page needs no second request. The empty record is truthy, so the page is still
    // returned, with no rows and its total. If the flags can't be read, the result is falsy and
    // the orders are not shown without their buttons.
    const flags = orders.length > 0 ? await this.fetchFlags(orders, pageIndex > 1) : {};
    return (
      flags && {
        rows: orders.map((order) => {
          // An order for which no flags came stays in the list, without buttons.
          const own = flags[order.cOrderNo];
          return { ...order, buttons: own ? buttonsOf(own) : [], search };
        }),
        total,
      }
    );
  };

  /**
   * Asks by id, but the answer is keyed by cOrderNo. From the second page on it is read quietly.
   */
  private fetchFlags(orders: OrderRow[], quiet: boolean) {
    return readFlags<Record<string, OrderRowFlags | undefined>>({
      url: router.HTTP_ORDER_GETORDERSBUTTONS,
      params: { orderIds: orders.map(({ id }) => id) },
      none: {},
      quiet,
    });
  }

  readonly card = (order: ListedOrder): TemplateResult =>
    orderCard(order, {
      buttons: order.buttons.map(({ kind, text }) => ({
        text,
        strong: kind === 'payfor' || kind === 'submitfor',
        disabled: this.busy.has(order.cOrderNo),
        press: () => this.run(kind, order),
      })),
    });

  /**
   * The actions are functions, so building the record starts none of them. The order stays locked
   * until the promise of the chosen one settles, including the time a question is on the screen.
   */
  private async run(kind: RowAction, order: ListedOrder) {
    const { cOrderNo, bizId = '' } = order;
    const actions: Record<RowAction, () => Promise<unknown>> = {
      edit: () => open(`pages/editOrderDetail.html?cOrderNo=${cOrderNo}`),
      del: async () => {
        const isMeant = await confirm(t('是否确定要删除此条订单信息？'));
        // If the user declines, nothing is sent and the list isn't renewed; the order is merely
        // unlocked.
        if (isMeant) await this.send(router.HTTP_ORDER_DEL, cOrderNo, t('删除订单成功'));
      },
      submitfor: () => this.submit(order),
      payfor: () => {
        const agent = { id: order.iAgentId, cName: customerName(order) };
        return open(orderPayment(order), { agent });
      },
      SaleReturn: () => open(`pages/newReturnOrder.html?type=add&oid=${cOrderNo}&bizId=${bizId}`),
    };
    // A second tap may come before the disabled button has been drawn. The set is changed before
    // the first await, so the second call finds the order here and leaves.
    if (this.busy.has(cOrderNo)) return;
    this.busy.add(cOrderNo);
    this.list.update();
    try {
      await actions[kind]();
    } finally {
      // Runs after a failure too; otherwise the buttons of this order would stay disabled as long
      // as this object lives.
      this.busy.delete(cOrderNo);
      this.list.update();
    }
  }

  private async submit({ cOrderNo, fPayMoney, search }: ListedOrder) {
    // Has to come before the first await: it remembers the side to compare with after the request.
    const isSameSide = rememberSide();
    // Keeps the search that the row came from and replaces its order number, so that the order is
    // looked up under the same conditions.
    const filter = { ...search.filter, orderNo: { value: cOrderNo } };
    const orders = await fetchRows<OrderRow>({
      url: router.HTTP_ORDER_GETORDERS,
      params: orderParams({ ...search, filter }),
    });
    // It can't be submitted in the name of a customer whose shop the manager has left meanwhile.
    if (!isSameSide()) {
      toast(t('订单没有提交成功'), 'error');
      return;
    }
    if (!orders) return;
    // The request searches by number and may bring other orders as well, so the exact one is
    // picked. It is undefined if the order no longer fits the search.
    const now = orders.find((order) => order.cOrderNo === cOrderNo);
    // Compares the amount that the user saw with the one read just now. Unless they are found to
    // agree, nothing is submitted.
    if (!(await checkRowStillAsRead(fPayMoney, now?.fPayMoney, () => this.list.renew()))) return;
    await this.send(router.HTTP_ORDER_AGENTSUBMITORDERFORSECONDUSER, cOrderNo, t('提交订单成功'));
  }

  /** After a refusal, too, the user sees the order as it is now. */
  private async send(url: string, cOrderNo: string, done: string) {
    const reply = await rest.postData({ url, params: { cOrderNo }, error: showError });
    if (reply) toast(done, 'success');
    await this.list.renew();
  }
}
