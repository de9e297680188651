/*
 * Tests how UnsavedQuantities gathers typed quantities, sends them and reports the outcome. Each
 * test enters quantities against a pretend server, moves a fake clock on, and then compares the
 * log of requests with the entries still unsaved.
 */
import { beforeEach, expect, test, vi } from 'vitest';
import { UnsavedQuantities } from './unsavedQuantities';

beforeEach(() => {
  vi.useFakeTimers();
});

/** A server that answers after 100 ms and refuses 99. Without a network there is no answer. */
function setUp() {
  const log: string[] = [];
  // An object, so that a test can switch the network while the server function keeps reading the
  // current state.
  const network = { isOn: true };
  const unsaved = new UnsavedQuantities<{ key: string; quantity: number }>(
    async ({ key, quantity }) => {
      // Logged before the wait, so a request counts as sent even if no answer comes.
      log.push(`${key}=${quantity}`);
      await new Promise((resolve) => setTimeout(resolve, 100));
      return network.isOn ? quantity !== 99 : undefined;
    },
    async () => log.push('saved'),
  );
  // Typing and leaving the field in one go; a change without leave counts as still being typed.
  const enter = (key: string, quantity: number) => {
    unsaved.change({ key, quantity });
    unsaved.leave(key);
  };
  return { unsaved, log, enter, network };
}

test('taps in a row are sent as one, what is being typed waits', async () => {
  const { unsaved, log, enter } = setUp();
  enter('a', 2);
  unsaved.change({ key: 'b', quantity: 1 });
  enter('a', 3);
  enter('a', 4);
  // No flush is called here: a quantity that was left goes out by itself as time passes.
  await vi.runAllTimersAsync();
  expect(log).toEqual(['a=4', 'saved']);
  expect(unsaved.entries).toEqual([{ key: 'b', quantity: 1 }]);
  enter('b', 12);
  await vi.runAllTimersAsync();
  expect(log.slice(2)).toEqual(['b=12', 'saved']);
  expect(unsaved.entries).toEqual([]);
});

test('a quantity that changes while it is sent follows the first', async () => {
  const { unsaved, log, enter } = setUp();
  enter('a', 2);
  const first = unsaved.flush();
  // Halfway through the 100 ms, so the first request is still under way when 3 is entered.
  await vi.advanceTimersByTimeAsync(50);
  enter('a', 3);
  const second = unsaved.flush();
  expect(unsaved.entries).toEqual([{ key: 'a', quantity: 3 }]);
  await vi.runAllTimersAsync();
  expect([await first, await second]).toEqual([true, true]);
  expect(log).toEqual(['a=2', 'saved', 'a=3', 'saved']);
});

test('a refused quantity is told and not sent again', async () => {
  const { unsaved, log, enter } = setUp();
  enter('a', 99);
  // Awaited only after the timers have run, as the answer depends on the fake clock.
  const flushed = unsaved.flush();
  await vi.runAllTimersAsync();
  // The second flush gives true because nothing is left to send.
  expect([await flushed, await unsaved.flush()]).toEqual([false, true]);
  expect(log).toEqual(['a=99']);
});

test('a quantity without an answer is kept and sent again', async () => {
  const { unsaved, log, enter, network } = setUp();
  network.isOn = false;
  enter('a', 5);
  const lost = unsaved.flush();
  await vi.runAllTimersAsync();
  expect(await lost).toBe(false);
  // Unlike a refusal, which also gives false, a missing answer leaves the entry in place for the
  // next flush.
  expect(unsaved.entries).toEqual([{ key: 'a', quantity: 5 }]);
  network.isOn = true;
  const sent = unsaved.flush();
  await vi.runAllTimersAsync();
  expect(await sent).toBe(true);
  expect(log).toEqual(['a=5', 'a=5', 'saved']);
  expect(unsaved.entries).toEqual([]);
});
