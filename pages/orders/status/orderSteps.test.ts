/*
 * Checks which steps count as done, current or to come, and which show a time.
 */
import { expect, test } from 'vitest';
import type { Order } from '../../../records/order';
import { orderSteps } from './orderSteps';

const order = (iCurrentStatus: number) =>
  ({
    iCurrentStatus,
    oOrderStatuses: ['a', 'b', 'c', 'd'].map((cName) => ({ cName, dCreated: `at ${cName}` })),
  }) as Order;

// Having reached step 3, the last, the order has no next one to wait for, so that step stays
// current.
test.each([
  [1, ['done at a', 'done at b', 'current', 'none']],
  [3, ['done at a', 'done at b', 'done at c', 'current at d']],
])('an order that has reached step %i', (reached, steps) => {
  expect(orderSteps(order(reached)).map(({ state, time }) => [state, time].filter(Boolean).join(' '))).toEqual(steps);
});
