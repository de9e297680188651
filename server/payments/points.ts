/*
 * Keeps no stored balance: a customer's points are worked out anew for each request, by joining
 * the grants in world.points with deductions derived from the orders that count. The total sums
 * that joined list and the paged list shows its rows, so both follow from the same changes. Each
 * endpoint passes the agent id through customerOf before it reads points.
 */
import { router } from '../../app/router';
import { sum } from '../../records/decimal';
import type { PointChange } from '../../records/fund';
import { type ListRequest, select } from '../conditions';
import { daysAgo } from '../dates';
import { type Endpoint, get, post } from '../endpoints';
import { countingOrders } from '../orders/countingOrders';
import { customerOf } from '../people/customers';
import type { World } from '../world';

/** Points that didn't come from an order. */
interface Granted extends PointChange {
  agentId: number;
}

const granted = (agentId: number, days: number, memo: string, chang_points: number): Granted => ({
  agentId,
  memo,
  point_change_time: daysAgo(days, '09:30:00'),
  chang_points,
});

export const seed = (): Granted[] => [
  ...Array.from({ length: 18 }, (_, week) => granted(2001, 3 + week * 7, '每周签到奖励', 100)),
  granted(2001, 16, '积分商城兑换：门店促销物料套装（台卡、吊旗及价签各一份）', -1200),
  granted(2001, 45, '旺季备货达标奖励', 16_200),
  granted(2001, 90, '会员升级礼', 20_000),
  granted(2002, 30, '新会员礼', 1200),
];

function changesOf(world: World, agentId: number, exceptNo?: string): PointChange[] {
  // Nothing is written when an order spends points, so its deduction goes as soon as
  // countingOrders no longer returns it. With 1200 granted and one order using 300, the total is
  // 900.
  const spent = countingOrders(world, agentId, exceptNo)
    .filter(({ iPoints }) => Number(iPoints) > 0)
    .map(({ cOrderNo, dOrderDate, iPoints }) => ({
      memo: `订单抵扣 ${cOrderNo}`,
      point_change_time: dOrderDate ?? '',
      chang_points: -Number(iPoints),
    }));
  // Newest first, compared as text. A deduction without an order date has '' and so comes last.
  return [...spent, ...world.points.filter((one) => one.agentId === agentId)].sort((one, other) =>
    other.point_change_time.localeCompare(one.point_change_time),
  );
}

/** What a customer has left, but for what this order uses. */
export const pointsOf = (world: World, agentId: number, orderNo?: string): number =>
  sum(changesOf(world, agentId, orderNo).map(({ chang_points }) => chang_points));

export const endpoints: Endpoint[] = [
  get(router.HTTP_AGENT_LOADAGENTTOTALPOINT, (call, agentId) => ({
    points: pointsOf(call.world, customerOf(call, agentId).agentId),
  })),

  post<{ agentId: number; pageIndex: number; pageSize: number }>(router.HTTP_AGENT_LOADAGENTPOINTS, (call) => {
    const { agentId, ...pager } = call.body;
    const request: ListRequest = { pager };
    return { content: select(changesOf(call.world, customerOf(call, agentId).agentId), request).content };
  }),
];
