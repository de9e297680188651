import { router } from '../../app/router';
import { FloatCalc, sum } from '../../records/decimal';
import type { Order } from '../../records/order';
import { type Call, type Endpoint, get, post, refuse } from '../endpoints';
import { moneyOf } from '../payments/ledger';
import type { Customer } from '../people/company';
import { customerOf } from '../people/customers';
import type { World } from '../world';
import { countingOrders } from './countingOrders';

export const seed = () => ({
  /** "ALLCONTROL" and "ORDERCONTROL" refuse an order beyond the credit, "true" asks, all others let it pass. */
  control: 'ORDERCONTROL',
  /** How far a customer may go, at each of his suppliers. Who has no line isn't held to one. */
  lines: { 2001: 200_000, 2002: 50_000, 2003: 300_000 } as Record<number, number>,
});

/** What an order, or one supplier's part in it, takes of the credit: all that hasn't arrived. */
function owed(world: World, { cOrderNo, oOrderDetails, bBizs }: Order, bizId?: number): number {
  const { total, paid } = moneyOf(world, cOrderNo!);
  const rest = Math.max(0, Number(FloatCalc.sub(total, paid)));
  if (!bBizs || !bizId) return rest;
  const share = sum(oOrderDetails.filter((line) => line.bizId === bizId).map(({ fSalePayMoney }) => fSalePayMoney));
  return Math.min(rest, share);
}

/** What a customer may still order at a supplier, this order's own share included. */
export function creditOf(world: World, agentId: number, bizId?: number, orderNo?: string) {
  const line = world.credit.lines[agentId];
  if (line === undefined) return undefined;
  const orders = countingOrders(world, agentId, orderNo).filter(
    ({ oOrderBizGroups }) => !bizId || oOrderBizGroups.some((group) => group.bizId === bizId),
  );
  return {
    line,
    balance: Number(FloatCalc.sub(line, sum(orders.map((order) => owed(world, order, bizId))))),
  };
}

/** The customer as his order names him, with what he may still order. */
export function agentOf(
  world: World,
  { agentId, name }: Pick<Customer, 'agentId' | 'name'>,
  order: Order,
): Order['oAgent'] {
  const customer = world.company.customers.find((one) => one.agentId === agentId);
  const credit = creditOf(world, agentId, order.bizId, order.cOrderNo);
  return {
    id: agentId,
    agentId,
    cName: name,
    bizId: order.bizId,
    isEnableAgent: customer?.activate !== false,
    iCusCreLine: credit?.line,
    iCreditValue: credit?.balance,
  };
}

/** Refuses an order that its customer's credit doesn't cover. */
export function checkCredit(world: World, { agentId }: Customer, order: Order): void {
  if (!['ALLCONTROL', 'ORDERCONTROL'].includes(world.credit.control)) return;
  for (const { bizId } of order.oOrderBizGroups) {
    const credit = creditOf(world, agentId, bizId, order.cOrderNo);
    if (!credit || credit.balance >= Number(order.fPayMoney)) continue;
    const { line, balance } = credit;
    throw refuse(`您的信用额度是:${line},当前余额是:${balance},该订单提交会超出信用余额,不能提交该订单!`);
  }
}

export const endpoints: Endpoint[] = [
  // The balance stands in the order, where an order that is being changed doesn't count against itself.
  get(router.HTTP_AGENT_CREDITCTRLUSE, (call) => {
    const { agentId, name } = customerOf(call, call.query.iAgentId);
    const credit = creditOf(call.world, agentId, Number(call.query.bizId));
    return { creditCtrl: !!credit, value: call.world.credit.control, oAgent: { id: agentId, cName: name } };
  }),

  post(router.HTTP_AGENT_ISCREDITCTRLUSE, (call: Call<{ queryVo: { bizIds: number[]; agentId: number } }>) => {
    const { bizIds, agentId } = call.body.queryVo;
    const customer = customerOf(call, agentId);
    const entries = bizIds.map((bizId) => {
      const credit = creditOf(call.world, customer.agentId, Number(bizId));
      return [bizId, { cusCreCtl: !!credit, cusCreLine: credit?.line, creditValue: credit?.balance }];
    });
    return { ...Object.fromEntries(entries), value: call.world.credit.control };
  }),
];
