import { randomInt } from 'node:crypto';
import { router } from '../../app/router';
import { type Endpoint, open, refuse } from '../endpoints';
import type { World } from '../world';

const VALID_FOR = 5 * 60_000;

/** The check codes on their way, by the mobile number or e-mail address they were sent to. */
export const seed = () => new Map<string, { code: string; until: number }>();

export function sendCode(world: World, receiver: string): void {
  const code = String(randomInt(1_000_000)).padStart(6, '0');
  world.codes.set(receiver, { code, until: Date.now() + VALID_FOR });
  world.report(`Check code for ${receiver}: ${code}`);
}

/** Refuses any but the code that was sent to this receiver last. It is good for one use. */
export function redeemCode(world: World, receiver: string, code: string): void {
  const sent = world.codes.get(receiver);
  if (sent?.code !== code || sent.until < Date.now()) throw refuse('验证码错误或已失效');
  world.codes.delete(receiver);
}

export const endpoints: Endpoint[] = [
  open.post(router.HTTP_AGENT_LOGINSENDMSGCODE, ({ world }, mobile, _purpose, countryCode) => {
    const isKnown = world.accounts.some(
      ({ user }) => user.mobile === mobile && (!countryCode || user.countryCode === countryCode),
    );
    if (!isKnown) throw refuse('该手机号尚未注册');
    sendCode(world, mobile);
  }),
];
