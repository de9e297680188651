import { randomUUID } from 'node:crypto';
import { router } from '../../app/router';
import type { LoginAccount, LoginContext, LoginResult } from '../../records/session';
import { type Endpoint, get, open, post, refuse } from '../endpoints';
import type { World } from '../world';
import { type Account, seed as seedAccounts, TOURIST } from './accounts';
import { redeemCode } from './codes';
import type { Customer } from './company';

type Id = LoginContext['userId'];

/** A person's accounts, of which he must choose one. */
interface Choice {
  accounts: Id[];
  /** He proved himself by more than a password. */
  isProven: boolean;
}

export function seed() {
  const accounts = seedAccounts();
  const idOf = (name: string) =>
    accounts.find(({ user }) => user.cUserName === name || user.fullName === name)!.user.userId;
  return {
    /** User ids by the `authorization` that speaks for them. These two come with a link from outside. */
    logins: new Map<string, Id>([
      ['ZPK identity', idOf('dealer')],
      ['VESK member', idOf('游客')],
    ]),
    /** By `randomCode`. */
    choices: new Map<string, Choice>(),
    /** The phones that get push messages. */
    devices: [] as { userId: Id; cDeviceId: string; cDeviceType: string }[],
    /** How a partner's site signs its links to the client. */
    partner: { appkey: 'partner', sign: 'signed' },
  };
}

export const findAccount = (world: World, id: unknown): Account | undefined =>
  world.accounts.find(({ user }) => String(user.userId) === String(id));

export const findByName = (world: World, name: string): Account[] =>
  world.accounts.filter(({ user }) => [user.cUserName, user.mobile, user.email].includes(name));

/** The other accounts of a person: those with his number or e-mail address. */
const accountsOf = (world: World, { user }: Account): Account[] =>
  world.accounts.filter(
    (other) =>
      other.user.userId !== user.userId &&
      ((user.mobile && other.user.mobile === user.mobile) || (user.email && other.user.email === user.email)),
  );

const TOLD = [
  'userId',
  'cUserName',
  'fullName',
  'isAgent',
  'isBiz',
  'userType',
  'bizMode',
  'corpId',
  'agentId',
  'bizId',
  'alias',
  'mobile',
  'mobileValid',
  'email',
  'emailValid',
  'countryCode',
  'hasAuthentication',
  'corpLogo',
  'bizName',
  'agentName',
] as const;

/** What a login tells about a user. The rest stands in his own record. */
const told = ({ user }: Account): LoginContext => ({
  ...(Object.fromEntries(TOLD.map((name) => [name, user[name]])) as unknown as LoginContext),
  ...(!user.cUserName && { userName: user.userName }),
});

const relationsOf = (customer?: Customer) =>
  customer?.relations.map(({ id, bizId, currency }) => ({ id, bizId, currency }));

/** Lets an account in: every way of logging in ends here. */
function enter(world: World, account: Account): LoginResult {
  const { userId, agentId } = account.user;
  const token = randomUUID();
  world.session.logins.set(`Bearer ${token}`, userId);
  const customer = world.company.customers.find((one) => one.agentId === agentId);
  // Marked, the record would make the client ask for one more check code.
  return { token, detail: [{ ...told(account), hasAuthentication: false }], relations: relationsOf(customer) };
}

/** Lets a person go on to one of these accounts, and answers with the code that stands for him. */
export const offer = (world: World, accounts: Account[], isProven: boolean): string => {
  const randomCode = randomUUID();
  world.session.choices.set(randomCode, { accounts: accounts.map(({ user }) => user.userId), isProven });
  return randomCode;
};

/** Takes a person who has shown who he is one step further towards one of his accounts. */
function admit(world: World, accounts: Account[], isProven: boolean): LoginResult {
  const [account] = accounts;
  if (!account) throw refuse('用户名或密码错误');
  const detail = accounts.map(told);
  if (accounts.length > 1) {
    return { token: '', detail, needNextLogin: true, randomCode: offer(world, accounts, isProven) };
  }
  if (isProven) return enter(world, account);
  if (account.passwordState === 'default') throw refuse('请修改默认密码', 997, { detail });
  if (account.passwordState === 'expired') {
    const randomCode = offer(world, accounts, isProven);
    throw refuse('您的密码已过期，请修改密码后登录', 993, { detail: [{ ...told(account), randomCode }] });
  }
  return account.user.hasAuthentication ? { token: '', detail } : enter(world, account);
}

function choose(world: World, { randomCode = '', userId }: LoginAccount): LoginResult {
  const choice = world.session.choices.get(randomCode);
  const account = findAccount(world, userId);
  if (!choice || !account || !choice.accounts.includes(account.user.userId)) throw refuse('登录信息已失效，请重新登录');
  world.session.choices.delete(randomCode);
  return admit(world, [account], choice.isProven);
}

/** The token alone, for hosts whose users we know already. */
function tokenFor(world: World, name: unknown): { token: string } {
  const [account] = findByName(world, String(name));
  if (!account) throw refuse('用户不存在');
  return { token: enter(world, account).token };
}

export const endpoints: Endpoint[] = [
  open.post<LoginAccount>(router.HTTP_AGENT_LOGIN, ({ world, body }) => {
    const { key, password, validCode, userId, clientType } = body;
    if (clientType !== 2 || !key) throw refuse('数据不合法！', 998);
    if (body.randomCode) return choose(world, body);
    if (validCode) {
      redeemCode(world, key, validCode);
      const accounts = world.accounts.filter(({ user }) => user.mobile === key);
      const chosen = accounts.filter(({ user }) => String(user.userId) === String(userId));
      return admit(world, userId ? chosen : accounts, true);
    }
    const accounts = findByName(world, key).filter((account) => account.password && account.password === password);
    return admit(world, accounts, false);
  }),

  open.post<LoginAccount>(router.HTTP_AGENT_TPLOGIN, ({ world, body }, appkey, sign, userkey) => {
    if (body.randomCode) return choose(world, body);
    const { partner } = world.session;
    if (appkey !== partner.appkey || sign !== partner.sign) throw refuse('签名验证失败');
    return admit(world, findByName(world, userkey), true);
  }),

  open.post<{ data: string }>(router.HTTP_AGENT_TOURISTLOGIN, ({ world, body }) => {
    const tourist = world.accounts.find(({ user }) => user.userType === TOURIST && user.alias === body.data);
    if (!tourist) throw refuse('企业不存在');
    return enter(world, tourist);
  }),

  open.post(router.HTTP_AGENT_DEMOLOGIN, ({ world }, key) => {
    const account = world.accounts.find(({ demoKey }) => demoKey === key);
    if (!account) throw refuse('体验账号不存在');
    return enter(world, account);
  }),

  // A code of the Qel host, and a token of a WeChat site, is the name of the account here.
  open.post(router.HTTP_AGENT_MQELLOGIN, ({ world, body }) => tokenFor(world, body.code)),
  open.post(router.HTTP_AGENT_WXLOGIN, ({ world, body }) => tokenFor(world, body.siteheader && body.token)),

  post<{ mobile?: string }>(router.HTTP_AGENT_MEMBERJOIN, ({ world, asker, body }) => {
    if (!asker.authorization.startsWith('VESK ')) throw refuse('非法的请求（禁止访问)', 944);
    const member = world.accounts.find(({ user }) => user.isAgent && user.mobile && user.mobile === body.mobile);
    if (member) return { needJoin: false, context: enter(world, member) };
    return { needJoin: true, alias: asker.account.user.alias, potentialAgent: { mobile: body.mobile } };
  }),

  get(router.HTTP_AGENT_GETUSERINFO, ({ world, asker }) => {
    const { cUserName: _, ...user } = asker.account.user;
    return { ...user, ...world.help.official, relations: relationsOf(asker.customer) };
  }),

  get(router.HTTP_AGENT_GETSWITCHLOGININFO, ({ world, asker }) => accountsOf(world, asker.account).map(told)),

  get(router.HTTP_AGENT_SWITCHLOGININFO, ({ world, asker }, id) => {
    const account = accountsOf(world, asker.account).find(({ user }) => String(user.userId) === id);
    if (!account) throw refuse('没有关联此账号');
    return enter(world, account);
  }),

  open.get(router.HTTP_AGENT_MLOGOUT, ({ world, asker }) => {
    if (asker) world.session.logins.delete(asker.authorization);
  }),

  post<{ cDeviceId: string; cDeviceType: string }>(router.HTTP_AGENT_SAVEMOBILEDEVICE, ({ world, asker, body }) => {
    const others = world.session.devices.filter(({ cDeviceId }) => cDeviceId !== body.cDeviceId);
    world.session.devices = [...others, { ...body, userId: asker.account.user.userId }];
  }),

  post<{ cDeviceId: string }>(router.HTTP_AGENT_DELMOBILEDEVICE, ({ world, body }) => {
    world.session.devices = world.session.devices.filter(({ cDeviceId }) => cDeviceId !== body.cDeviceId);
  }),
];
