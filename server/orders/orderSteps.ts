import type { Order } from '../../records/order';
import { now } from '../dates';

/** The steps of an order, in their order. Instead of the next one it may also end as "OPPOSE". */
const steps = {
  SAVEORDER: '保存',
  SUBMITORDER: '提交',
  CONFIRMORDER: '确认',
  DELIVERGOODS: '发货',
  TAKEDELIVERY: '收货',
  ENDORDER: '完成',
  OPPOSE: '驳回',
};

export type Step = keyof typeof steps;

const codes = Object.keys(steps) as Step[];

/** Notes that an order has taken a step, or was led back to one, and what it waits for now. */
export function reach(
  order: Order,
  step: Step,
  cFullName?: string,
  dCreated = now(),
  cName = `已${steps[step]}`,
): void {
  const isOver = step === 'ENDORDER' || step === 'OPPOSE';
  const next = isOver ? step : codes[codes.indexOf(step) + 1]!;
  order.cStatusCode = step;
  order.cNextStatus = next;
  order.cNextStatusName = isOver ? cName : `待${steps[next]}`;
  order.oStatusRecord = [{ cCode: step, cName, dCreated, oCreater: { cFullName } }, ...(order.oStatusRecord ?? [])];
}

/** The way of an order: what it has behind it, with the time, and what is still to come. */
export function timelineOf({
  cStatusCode,
  oStatusRecord = [],
}: Order): Pick<Order, 'oOrderStatuses' | 'iCurrentStatus'> {
  const way: Step[] =
    cStatusCode === 'OPPOSE'
      ? ['SUBMITORDER', 'OPPOSE']
      : ['SUBMITORDER', 'CONFIRMORDER', 'DELIVERGOODS', 'TAKEDELIVERY', 'ENDORDER'];
  return {
    oOrderStatuses: way.map((step) => ({
      cName: steps[step],
      dCreated: oStatusRecord.find(({ cCode }) => cCode === step)?.dCreated,
    })),
    iCurrentStatus: way.indexOf(cStatusCode as Step),
  };
}
