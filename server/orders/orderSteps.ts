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

/** Notes that an order has taken a step, and what it waits for now. */
export function reach(order: Order, step: Step, cFullName?: string, dCreated = now()): void {
  const codes = Object.keys(steps) as Step[];
  const isOver = step === 'ENDORDER' || step === 'OPPOSE';
  const next = isOver ? step : codes[codes.indexOf(step) + 1]!;
  const record = { cName: `已${steps[step]}`, dCreated, oCreater: { cFullName } };
  order.cStatusCode = step;
  order.cNextStatus = next;
  order.cNextStatusName = isOver ? record.cName : `待${steps[next]}`;
  order.oStatusRecord = [record, ...(order.oStatusRecord ?? [])];
}
