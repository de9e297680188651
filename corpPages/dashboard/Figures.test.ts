/*
 * Plays a series of replies, among them failures and late ones, through one Figures object and
 * checks after each what is shown.
 */
import { expect, test } from 'vitest';
import type { Envelope } from '../../records/envelope';
import { Figures } from './Figures';

test('what is shown outlasts a failure, unless something else was asked for', async () => {
  const answers: ((reply?: Envelope<string | null>) => void)[] = [];
  const figures = new Figures<string>(
    () => new Promise((resolve) => answers.push(resolve)),
    () => {},
  );
  const answer = async (asked: Promise<void>, data?: string | null) => {
    // The newest request is answered first. Its resolver is already there, since refresh calls
    // fetch before it first waits.
    answers.pop()!(data === undefined ? undefined : { code: 200, data });
    await asked;
    return [figures.value, figures.hasFailed];
  };
  expect(await answer(figures.refresh())).toEqual([undefined, true]);
  expect(await answer(figures.refresh(), null)).toEqual([null, false]);
  expect(await answer(figures.refresh(), '今天')).toEqual(['今天', false]);
  expect(await answer(figures.refresh())).toEqual(['今天', false]);
  expect(await answer(figures.refresh(), null)).toEqual(['今天', false]);

  const week = figures.ask();
  const month = figures.ask();
  expect(await answer(month, '本月')).toEqual(['本月', false]);
  // The week's reply comes after the month's and is dropped, so '本月' stays.
  expect(await answer(week, '本周')).toEqual(['本月', false]);
  expect(await answer(figures.ask())).toEqual([undefined, true]);
});
