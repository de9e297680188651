/*
 * Gives people a new password. Those who can't log in pass a captcha, get a code by mobile or
 * e-mail and trade it for a random code, which `offer` keeps in `world.session.choices` with the
 * accounts it speaks for. `reset` accepts that random code once. Whoever is logged in shows his
 * old password instead, and both ways end in `setPassword`.
 */
import { router } from '../../app/router';
import { type Endpoint, type OpenCall, open, post, refuse } from '../endpoints';
import type { World } from '../world';
import type { Account } from './accounts';
import { checkCaptcha } from './captchas';
import { redeemCode, sendCode } from './codes';
import { findAccount, findByName, offer } from './session';

interface Typed {
  data: string;
}

/**
 * An account without a password has none to recover, so it is refused just like an unknown one.
 */
function accountOf(world: World, userId: unknown): Account {
  const account = findAccount(world, userId);
  if (!account?.password) throw refuse('用户不存在');
  return account;
}

/** Where an account's check codes go. */
const receiverOf = ({ user }: Account): string => {
  // E-mail wins only when it is confirmed and the mobile isn't. With neither confirmed, the code
  // goes to the mobile.
  const receiver = (!user.mobileValid && user.emailValid && user.email) || user.mobile;
  if (!receiver) throw refuse('该账号没有可用的手机或邮箱，请联系商家');
  return receiver;
};

/**
 * Checks before it writes, so a refusal leaves the account as it was. Removing `passwordState` is
 * what lets `admit` stop refusing a default or expired password.
 */
function setPassword(account: Account, password: string): void {
  if (typeof password !== 'string' || password.length < 6) throw refuse('密码至少6位');
  if (password === account.password) throw refuse('新密码不能与原密码相同');
  account.password = password;
  delete account.passwordState;
}

/** Sets the password of an account for whom a code speaks that he was given for it. */
function reset({ world }: OpenCall<unknown>, userId: unknown, code: string, password: string): void {
  const account = accountOf(world, userId);
  // Expired-password logins leave their code in the same map, so it counts here as well.
  if (!world.session.choices.get(code)?.accounts.includes(account.user.userId)) throw refuse('验证已失效，请重新验证');
  setPassword(account, password);
  // Comes after `setPassword`, so whoever typed too short a password can try again with the same
  // code.
  world.session.choices.delete(code);
}

const holdersOf = (world: World, mobile: string) => {
  const accounts = world.accounts.filter(({ user, password }) => password && user.mobile === mobile);
  if (accounts.length === 0) throw refuse('该手机号尚未注册');
  return accounts;
};

export const seed = () => ({});

export const endpoints: Endpoint[] = [
  open.post<Typed>(router.HTTP_AGENT_RELATIONS, (call, name) => {
    checkCaptcha(call, 'forgotpassword', call.body.data);
    const { countryCode } = call.query;
    const accounts = findByName(call.world, name).filter(
      ({ user, password }) => password && (!countryCode || user.countryCode === countryCode),
    );
    if (accounts.length === 0) throw refuse('账号不存在');
    return accounts.map(({ user }) => user);
  }),

  open.post<Typed>(router.HTTP_FORGET_SENDVALIDCODE, (call, userId) => {
    checkCaptcha(call, 'forgotpassword', call.body.data);
    sendCode(call.world, receiverOf(accountOf(call.world, userId)));
  }),

  open.post<Typed>(router.HTTP_FORGET_CHECKVALIDCODE, ({ world, body }, userId) => {
    const account = accountOf(world, userId);
    // Works out the receiver again just as for sending, since the code is looked up by it.
    redeemCode(world, receiverOf(account), body.data);
    return offer(world, [account], false);
  }),

  open.post<Typed>(router.HTTP_FORGET_SAVENEWPASSWORD, (call, userId, code) =>
    reset(call, userId, code, call.body.data),
  ),

  // Who may not keep the password that he was given proves himself by his number.
  open.post<Typed>(router.HTTP_FORGET_SENDNEWPHONECODE, (call, mobile) => {
    checkCaptcha(call, 'changepassword', call.body.data);
    holdersOf(call.world, mobile);
    sendCode(call.world, mobile);
  }),

  open.post<Typed>(router.HTTP_FORGET_CHECKCOMVALIDCODE, ({ world, body }, mobile) => {
    redeemCode(world, mobile, body.data);
    return offer(world, holdersOf(world, mobile), false);
  }),

  open.post<{ newPassword: string; userId: string }>(router.HTTP_FORGET_CHANGENEWPASSWORD, (call, _mobile, code) =>
    reset(call, call.body.userId, code, call.body.newPassword),
  ),

  post<{ oldPassword: string; newPassword: string; userId: number }>(router.HTTP_AGENT_CHANGEPASSWORD, (call) => {
    const { world, asker, body } = call;
    const { account } = asker;
    if (body.userId !== account.user.userId) throw refuse('用户不存在');
    if (body.oldPassword !== account.password) throw refuse('原密码错误');
    setPassword(account, body.newPassword);
    // Ends every login of the account, the asker's own included. A Map may lose entries while it
    // is being walked.
    for (const [token, userId] of world.session.logins) {
      if (userId === account.user.userId) world.session.logins.delete(token);
    }
  }),
];
