/*
 * Runs the countdown on fake timers, so that 76 seconds pass at once, and reads its text and lock.
 */
import { expect, test, vi } from 'vitest';
import { CodeCountdown } from './countdown';

test('a second after a code was sent all seconds are left; a second after the last one another may be sent', async () => {
  vi.useFakeTimers();
  const countdown = new CodeCountdown(75, () => {});
  await countdown.run(async () => true);
  // The seconds are counted from the start, so the clock moves by the difference to the one
  // before: 1, 1, 73 and 1.
  const shown = [1, 2, 75, 76].map((second, index, seconds) => {
    vi.advanceTimersByTime((second - (seconds[index - 1] ?? 0)) * 1000);
    return [countdown.text, countdown.locked];
  });
  vi.useRealTimers();
  expect(shown).toEqual([
    ['75秒后获取', true],
    ['74秒后获取', true],
    ['1秒后获取', true],
    ['获取验证码', false],
  ]);
});

test.each([
  ['goes on while the page sleeps', 70, 5, '1秒后获取'],
  ['is over where it slept for longer', 7200, 1, '获取验证码'],
  ['takes no longer once the clock has been set back', -7200, 75, '1秒后获取'],
])('the countdown %s', async (_, jump, seconds, text) => {
  vi.useFakeTimers();
  const countdown = new CodeCountdown(75, () => {});
  await countdown.run(async () => true);
  // Moves the clock without firing the interval. After a jump of 70 seconds and 5 ticks, 75 of 76
  // seconds are over and 1 is left.
  vi.setSystemTime(Date.now() + jump * 1000);
  vi.advanceTimersByTime(seconds * 1000);
  vi.useRealTimers();
  expect(countdown.text).toBe(text);
});
