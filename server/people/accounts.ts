/*
 * Builds the accounts that people log in with and lets them change their own data. The seed
 * combines companies and customers with persons, giving ordinary logins, one demo per industry, a
 * manager demo and a tourist for each company. They all pass through newAccount, which sets the
 * user context and picks the rights. The endpoints then work on the asker's account in place, or
 * read rights from the accounts in the world.
 */
import { router } from '../../app/router';
import type { HidePriceSetting, LoginContext } from '../../records/session';
import { type Endpoint, get, post, refuse } from '../endpoints';
import { type Company, type Customer, seed as seedCompany } from './company';
import { dealerRights, managerRights } from './rights';

/**
 * One way into one company. A person who works for two companies has two accounts with the same
 * name and mobile number.
 */
export interface Account {
  user: LoginContext;
  /** Without one, no password lets anyone in. */
  password?: string;
  /** A password that must be changed before it lets anyone in. */
  passwordState?: 'default' | 'expired';
  /** What a demo login names it by. */
  demoKey?: string;
  rights: string[];
  hiddenPrices: HidePriceSetting[];
  /** What to try with it. */
  about?: string;
}

/**
 * The userType of a visitor without an account; newAccount gives 1 to managers and 2 to dealers
 * unless told otherwise.
 */
export const TOURIST = 6;

const hiddenPrices = [
  'fSalePrice',
  'fOriginalSalePrice',
  'fTransactionPrice',
  'fTotalMoney',
  'fRealMoney',
  'fPayMoney',
  'fPromotionMoney',
  'fParticularlyMoney',
  'fRebateMoney',
].map((cFieldsCode) => ({ cSettingCode: 'HIDPRICE', cFieldsCode, cReplaceValue: '***' }));

/**
 * The keys become demo keys. Their leading zeros keep them from counting as array indexes, so
 * Object.entries yields them in the order written here.
 */
const industries = {
  '00004': '酒水饮料',
  '00021': '服装鞋帽',
  '00006': '建材',
  '00008': '手机数码',
  '00010': '汽车用品',
  '00012': '机电',
  '00014': '母婴',
  '00016': '个护化妆',
  '00018': '食品',
  '00023': '家居装饰',
  '00002': '餐饮连锁',
  '00025': '通用',
};

export function newAccount(
  userId: number,
  company: Company,
  customer: Customer | undefined,
  user: Partial<LoginContext>,
): Account {
  // The given user data comes last and wins over the defaults. A tourist, for example, has no
  // customer and would be a manager, but passes isAgent true and his own userType.
  const context: LoginContext = {
    userId,
    isAgent: !!customer,
    userType: customer ? 2 : 1,
    corpId: company.corpId,
    alias: company.alias,
    bizMode: company.bizMode,
    bizId: company.units[0]?.bizId,
    corpName: company.name,
    bizName: company.name,
    agentId: customer?.agentId,
    agentName: customer?.name,
    countryCode: '86',
    userName: user.cUserName,
    ...user,
  };
  // Rights follow the finished context and not the customer, so a tourist gets dealer rights. The
  // rights arrays are shared between accounts: give an account a new array instead of changing the
  // one it holds.
  return { user: context, rights: context.isAgent ? dealerRights : managerRights, hiddenPrices: [] };
}

/** Whoever comes by a company's address without an account of his own. */
export const touristOf = (userId: number, company: Company): Account =>
  newAccount(userId, company, undefined, { isAgent: true, userType: TOURIST, fullName: '游客' });

export function seed(): Account[] {
  const { companies, customers } = seedCompany();
  const [supplier, platform] = companies as [Company, Company];
  // Taken by position, so the order of the customers in the company seed decides who belongs to
  // which login.
  const [grocer, wineShop, chain, visitor] = customers as [Customer, Customer, Customer, Customer];
  let lastId = 100;

  function account(company: Company, customer: Customer | undefined, user: Partial<LoginContext>): Account {
    // Ids follow the order in which accounts are made, beginning with 101. The eleven logins take
    // 101 to 111 and the demos go on from 112, so a login put in between shifts the ids after it.
    lastId += 1;
    return newAccount(lastId, company, customer, user);
  }

  /** An account that a person logs in to by name or mobile number. */
  const login = (
    about: string,
    company: Company,
    customer: Customer | undefined,
    person: Partial<LoginContext>,
    rest: Partial<Account> = {},
  ): Account => ({ ...account(company, customer, person), password: '123456', about, ...rest });

  // With an industry the demo is a dealer tied to the visitor customer; without one it is a
  // manager.
  const demo = (demoKey: string, industry?: string): Account => ({
    ...account(supplier, industry ? visitor : undefined, {
      userName: `demo${demoKey}`,
      fullName: `${industry ?? '管理端'}体验用户`,
    }),
    demoKey,
  });

  const person = (cUserName: string, fullName: string, mobile: string) => ({
    cUserName,
    fullName,
    mobile,
    mobileValid: true,
  });
  // Used for two accounts below, one of a manager and one of a dealer. Each gets its own copy of
  // the fields, so a later change to one account leaves the other alone.
  const both = person('both', '林若溪', '13800000007');
  const secure = { ...person('secure', '何静怡', '13800000008'), hasAuthentication: true };
  const clerkRights = ['orderList', 'deliveryOrderList'];

  return [
    login('dealer', supplier, grocer, person('dealer', '周雨桐', '13800000001')),
    login('dealer with two trade relations', platform, chain, person('chain', '沈立群', '13800000002')),
    login('dealer who may not see prices', supplier, wineShop, person('hidden', '陈思远', '13800000003'), {
      hiddenPrices,
    }),
    login('manager with all rights', supplier, undefined, person('manager', '顾明哲', '13800000004')),
    login('manager who may only see orders', supplier, undefined, person('clerk', '方小满', '13800000005'), {
      rights: clerkRights,
    }),
    login('manager of a platform', platform, undefined, person('platform', '罗嘉宁', '13800000006')),
    login('one person with two accounts: a manager’s', supplier, undefined, both),
    login('… and a dealer’s', platform, chain, both),
    login('must also enter a code sent by SMS', supplier, grocer, secure),
    login('must replace the default password', supplier, wineShop, person('fresh', '马晓峰', '13800000009'), {
      passwordState: 'default',
    }),
    login('must replace an expired password', supplier, wineShop, person('expired', '吴海燕', '13800000010'), {
      passwordState: 'expired',
    }),
    ...Object.entries(industries).map(([key, industry]) => demo(key, industry)),
    demo('00024'),
    ...companies.map((company) => {
      // Tourists draw on the same counter as the logins and demos, which keeps their ids distinct.
      lastId += 1;
      return touristOf(lastId, company);
    }),
  ];
}

/** What a user may say about himself. */
const OWN = ['fullName', 'department', 'position', 'mobile', 'email', 'qq'] as const;

export const endpoints: Endpoint[] = [
  post<LoginContext>(router.HTTP_AGENT_SAVEUSER, ({ asker, body }) => {
    const { user } = asker.account;
    if (body.userId !== user.userId) throw refuse('只能修改自己的信息');
    if (!body.fullName?.trim()) throw refuse('姓名不能为空');
    // Copies the listed fields alone, so rights-bearing fields such as isAgent or agentId in the
    // body have no effect. A listed field that the body leaves out is cleared.
    for (const name of OWN) user[name] = body[name];
  }),

  post<{ data: string }>(router.HTTP_AGENT_SAVEAVATAR, ({ asker, body }) => {
    asker.account.user.userAvatar = body.data;
  }),

  // A manager who is about to order for a customer asks for that customer's rights.
  get(router.HTTP_COMMON_QUERYAUTHS, ({ world, asker: { account }, query }) => {
    // A dealer who sends an iAgentId still gets his own rights.
    const isForCustomer = query.iAgentId && !account.user.isAgent;
    const dealer = world.accounts.find(({ user }) => user.agentId === Number(query.iAgentId));
    // A customer for whom no account exists is given the ordinary dealer rights.
    const rights = isForCustomer ? (dealer?.rights ?? dealerRights) : account.rights;
    return rights.map((name) => ({ name }));
  }),

  get(router.HTTP_AGENT_GETUSESETTINGFORHIDEPRICE, ({ asker }) => asker.account.hiddenPrices),
];
