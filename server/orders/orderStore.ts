import { router } from '../../app/router';
import type { Order } from '../../records/order';
import { type Call, type Endpoint, get } from '../endpoints';
import { presales } from '../goods/promotionSeed';
import { moneyOf } from '../payments/ledger';
import { findDocument } from '../people/customers';
import { keptFiles } from '../tenant/files';
import type { World } from '../world';
import { agentOf } from './credit';
import { flagsOf } from './orderFlags';
import { seedOrders } from './orderSeed';
import { timelineOf } from './orderSteps';

/** Every order that has been saved, the latest last. */
export const seed = (): Order[] => seedOrders();

export const findOrder = (call: Pick<Call, 'world' | 'asker'>, orderNo: unknown): Order =>
  findDocument(call, call.world.orders, ({ cOrderNo }) => cOrderNo === orderNo);

/** The name of the organisation that sells. */
export function sellerOf({ company }: World, { salesOrgId }: Pick<Order, 'salesOrgId'>): string | undefined {
  const shop = company.companies.flatMap(({ units }) => units).find(({ saleOrgId }) => saleOrgId === salesOrgId);
  return shop?.orgName ?? shop?.bizName;
}

/** An order as somebody sees it now: with its payments, the credit and the files that are there, and his own memos to revise. */
export const toReply = ({ world, asker }: Pick<Call, 'world' | 'asker'>, order: Order): Order => ({
  ...order,
  ...flagsOf(world, order),
  ...timelineOf(order),
  presale: presales.find(({ id }) => id === order.presaleId)?.deposit,
  salesOrgName: sellerOf(world, order),
  cInvoiceTypeName: order.oDefaultInvoiceType?.cName,
  cPayStatusCode: moneyOf(world, order.cOrderNo!).status,
  oAgent: agentOf(world, { agentId: order.iAgentId, name: order.oAgent.cName }, order),
  oAttachments: keptFiles(world, order.oAttachments),
  oOrderMemos: order.oOrderMemos?.map((memo) => ({ ...memo, isEdit: memo.iUserId === asker.account.user.userId })),
});

export const endpoints: Endpoint[] = [
  get(router.HTTP_ORDER_GETDETAILFLOW, (call) => toReply(call, findOrder(call, call.query.cOrderNo))),

  get(router.HTTP_ORDER_GETORDERPAYDETAIL, (call) => {
    const { total, paid } = moneyOf(call.world, findOrder(call, call.query.cOrderNos).cOrderNo!);
    // The amounts stand beside the code.
    return Response.json({ code: 200, fPayMoney: total, paidMoney: paid });
  }),
];
