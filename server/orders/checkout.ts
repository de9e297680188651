import { randomUUID } from 'node:crypto';
import { router } from '../../app/router';
import type { Order, OrderDetail } from '../../records/order';
import { now } from '../dates';
import { type Call, type Endpoint, get, post } from '../endpoints';
import { customerOf } from '../people/customers';
import { onlyFormulas } from './formulas';
import { findOrder, toReply } from './orderStore';
import { keepOrder } from './submitOrder';
import { price } from './terms';

export const seed = () => ({});

type OrderCall = Call<{ order: Order }>;

/** The same goods as a new order: neither discounts nor papers of the old one come along, but the keys of its lines. */
function copyOf(order: Order): Order {
  const { id, cOrderNo, cStatusCode, cNextStatus, cNextStatusName, cPayStatusCode, ...rest } = order;
  const { oStatusRecord, dOrderCreateDate, ...copied } = rest;
  const oOrderDetails = order.oOrderDetails
    .filter(({ cOrderProductType }) => cOrderProductType === 'SALE')
    .map(({ id, oOrderProductApportions, ...line }): OrderDetail => line);
  return {
    ...copied,
    cDraftNo: randomUUID(),
    dOrderDate: now(),
    bClearGiveaway: true,
    oOrderDetails,
    oRebates: [],
    orderCoupons: [],
    iPoints: 0,
    oOrderMemos: [],
  };
}

/**
 * An order as a price for it comes back: the server keeps no remarks, files or notes before the order is sent, and names
 * quantities in the main unit only.
 */
const withoutNotes = ({ cRemark, oOrderMemos, oAttachments, ...order }: Order): Order => ({
  ...order,
  oOrderDetails: order.oOrderDetails.map(({ cMemo, detailDefine, cRebateNo, iAuxUnitQuantity, ...line }) => line),
});

/** Prices an order anew. */
const recompute = (path: string, prepare: (order: Order) => Order = (order) => order): Endpoint =>
  post(path, (call: OrderCall) => {
    const { order } = call.body;
    return withoutNotes(price(call, customerOf(call, order.iAgentId), prepare(order)));
  });

/** Works out what follows from a few fields of an order. */
const work = (path: string, code = 200, freightOf: (order: Order) => Order['fReight'] = () => undefined): Endpoint =>
  post(path, (call: OrderCall) => {
    const { order } = call.body;
    const priced = price(call, customerOf(call, order.iAgentId), order, freightOf(order));
    return Response.json({ code, data: onlyFormulas(withoutNotes(priced)) });
  });

export const endpoints: Endpoint[] = [
  get(router.HTTP_ORDER_GETORDERDETAIL, (call) => {
    const order = findOrder(call, call.query.cOrderNo);
    if (call.query.source === 'copyOrder') return price(call, customerOf(call, order.iAgentId), copyOf(order));
    return toReply(call, order);
  }),

  recompute(router.HTTP_ORDER_COMPUTEPROMOTION),
  recompute(router.HTTP_ORDER_DEALORDERTAX),
  recompute(router.HTTP_ORDER_CALCORDERRATE),
  work(router.HTTP_ORDER_CALCORDERCOUPONS, 201),
  work(router.HTTP_ORDER_CALCPOINTSAPPORTION),
  // Nowhere else does a freight count that somebody has typed.
  work(router.HTTP_ORDER_GETORDERDEFINEFORMULAVALUE, 200, ({ fReight }) => fReight),
  // Rebates were chosen for other prices. An order that has been saved keeps them.
  recompute(router.HTTP_ORDER_ROLLBACKORDERREBATE, (order) => (order.cOrderNo ? order : { ...order, oRebates: [] })),

  post(router.HTTP_ORDER_SAVE, (call: Call<{ neworder: Order }>) => toReply(call, keepOrder(call, 'SAVEORDER'))),
  post(router.HTTP_ORDER_SUBMIT, (call: Call<{ neworder: Order }>) => toReply(call, keepOrder(call, 'SUBMITORDER'))),
  post(router.HTTP_ORDER_MODIFY, (call: Call<{ neworder: Order }>) => toReply(call, keepOrder(call))),
];
