import type { Order } from '../../../records/order';

export const isRejected = ({ cNextStatus, cStatusCode }: Order): boolean =>
  [cNextStatus, cStatusCode].includes('OPPOSE');

export interface OrderStep {
  name: string;
  time?: string | null;
  state: 'done' | 'current' | 'none';
}

/** The steps of an order: those behind it, the one that it waits for, and what is still to come. */
export function orderSteps({ oOrderStatuses = [], iCurrentStatus = -1 }: Order): OrderStep[] {
  const current = Math.min(iCurrentStatus + 1, oOrderStatuses.length - 1);
  return oOrderStatuses.map(({ cName, dCreated }, index) => ({
    name: cName,
    time: index <= iCurrentStatus ? dCreated : undefined,
    state: index === current ? 'current' : index < current ? 'done' : 'none',
  }));
}
