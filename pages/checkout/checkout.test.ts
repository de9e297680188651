/*
 * Tests how a checkout collects changes, asks for prices and takes over the answers. Each test
 * gets its own checkout with a pricing function that records what it was asked and waits, so the
 * test chooses when, in which order and whether answers arrive. Time is faked: nothing is sent
 * until a test advances the clock.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import type { Order } from '../../records/order';
import { type Change, Checkout } from './checkout';

/** A server that answers when the test says so. */
function pricing() {
  // One entry for each request, in the order of asking. Calling `answer` without an order stands
  // for a pricing that failed.
  const asked: { points: unknown; changes: Change[]; answer: (order?: Order) => void }[] = [];
  const price = (order: Order, changes: ReadonlySet<Change>) =>
    new Promise<Order | undefined>((answer) => asked.push({ points: order.iPoints, changes: [...changes], answer }));
  const checkout = new Checkout({ iPoints: 0 } as Order, price, () => {});
  const setPoints = (iPoints: number, kind: Change = 'points') =>
    checkout.change(kind, (order) => Object.assign(order, { iPoints }));
  return { asked, checkout, setPoints };
}

const priced = (iPoints: number, fPayMoney: number) => ({ iPoints, fPayMoney }) as Order;
/**
 * Long enough after a change for its request to leave.
 */
const quiet = () => vi.advanceTimersByTimeAsync(300);

beforeEach(() => void vi.useFakeTimers());
afterEach(() => void vi.useRealTimers());

test('quick changes show at once and are priced together', async () => {
  const { asked, checkout, setPoints } = pricing();
  setPoints(1);
  await vi.advanceTimersByTimeAsync(200);
  setPoints(2, 'lines');
  expect([checkout.order.iPoints, checkout.isPriced]).toEqual([2, false]);
  await quiet();
  // The second change came 200 ms after the first, yet one request carries the latest points and
  // both reasons.
  expect(asked).toMatchObject([{ points: 2, changes: ['points', 'lines'] }]);
  asked[0]!.answer(priced(2, 20));
  expect(await checkout.settled()).toBe(true);
  expect(checkout.order).toEqual(priced(2, 20));
});

test('what has changed is priced at once, though an earlier answer got lost or comes late', async () => {
  const { asked, checkout, setPoints } = pricing();
  setPoints(1);
  await quiet();
  setPoints(2);
  await quiet();
  expect(asked.map(({ points }) => points)).toEqual([1, 2]);
  asked[1]!.answer(priced(2, 20));
  expect(await checkout.settled()).toBe(true);
  // The answer to the first request comes after that to the second, and must not bring back 1
  // point.
  asked[0]!.answer(priced(1, 10));
  await quiet();
  expect(checkout.order).toEqual(priced(2, 20));

  setPoints(3);
  const settled = checkout.settled();
  await vi.advanceTimersByTimeAsync(12_000);
  // Nobody answers the third request, so within 12 seconds the same points are asked for again,
  // and the answer to that repetition settles the order.
  expect(asked.slice(2)).toMatchObject([{ points: 3 }, { points: 3 }]);
  asked[3]!.answer(priced(3, 30));
  expect(await settled).toBe(true);
  expect(checkout.order).toEqual(priced(3, 30));
});

test('what could not be priced stays in the order, and is priced before it goes on', async () => {
  const { asked, checkout, setPoints } = pricing();
  setPoints(5);
  const settled = checkout.settled();
  await quiet();
  asked[0]!.answer();
  expect(await settled).toBe(false);
  expect([checkout.order.iPoints, checkout.isPriced]).toEqual([5, false]);
  // Asking again is enough to repeat the request, as the reason 'points' has not been forgotten.
  const again = checkout.settled();
  await quiet();
  expect(asked[1]).toMatchObject({ points: 5, changes: ['points'] });
  asked[1]!.answer(priced(5, 50));
  expect(await again).toBe(true);
});
