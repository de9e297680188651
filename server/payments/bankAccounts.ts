/*
 * Keeps the bank accounts of customers and hands out those where business units take their money.
 * Loading, changing, stopping and deleting a customer's account go through `findAccount`, which
 * finds it only for those who may see its customer. It returns the stored object itself, so
 * stopping changes the account in place, while saving and deleting put a new list into the world.
 * The units' accounts are only read.
 */
import { router } from '../../app/router';
import type { BankAccount } from '../../records/bankAccount';
import { type ListRequest, select } from '../conditions';
import { type Call, del, type Endpoint, get, post, refuse } from '../endpoints';
import { nextId } from '../ids';
import { customerOf, customersOf } from '../people/customers';

function account(
  id: number,
  name: string,
  phoneImage: string | undefined,
  bankName: string | undefined,
  bankAccount: string,
  rest: Partial<BankAccount> = {},
): BankAccount {
  // Both fields share one object, and `rest` is spread last so that it can override the defaults.
  const bank = { name, phoneImage };
  return { id, bank, bankEntity: bank, bankName, bankAccount, isDefault: false, isEnabled: true, ...rest };
}

export const seed = () => ({
  /** The customers' own. */
  accounts: [
    account(1, '越丰农村商业银行', 'banks/yuefeng.png', '绍兴柯桥轻纺城支行', '6228430129017734562', { agentId: 2001 }),
    account(2, '江海城市商业银行', undefined, '绍兴分行营业部', '330501616132000001287', {
      agentId: 2001,
      isDefault: true,
    }),
    account(3, '钱塘银行', 'https://static.bank.example/qiantang.png', '杭州武林支行', '571908846110203', {
      agentId: 2001,
      isEnabled: false,
    }),
    account(4, '东湖银行', undefined, undefined, '8110801012600473329', { agentId: 2003 }),
  ],
  /** Where each business unit takes its money. */
  ofUnits: {
    11: [
      account(21, '钱塘银行', undefined, '杭州下沙经济技术开发区支行', '571909001710888', { isDefault: true }),
      account(22, '东湖银行', undefined, '杭州分行', '8110801013500012876'),
      account(24, '越丰农村商业银行', 'banks/yuefeng.png', '绍兴柯桥轻纺城支行', '6228430129011100473', {
        isEnabled: false,
      }),
    ],
    12: [account(23, '浣溪民营银行股份有限公司', 'banks/huanxi.png', '萧山临浦支行', '3301040160012345678')],
  } as Record<string, BankAccount[]>,
});

/** Finds an account for its customer and for the managers of his supplier. */
function findAccount(call: Pick<Call, 'world' | 'asker'>, id: unknown): BankAccount {
  const found = call.world.bankAccounts.accounts.find((one) => one.id === Number(id));
  // An account of a customer out of the asker's reach gets the same refusal as one that doesn't
  // exist.
  if (!found || !customersOf(call).some(({ agentId }) => agentId === found.agentId)) throw refuse('银行账户不存在');
  return found;
}

export const endpoints: Endpoint[] = [
  get(router.HTTP_AGENT_GETAGENTFINANCIALSBYID, findAccount),

  post<Partial<BankAccount>>(router.HTTP_AGENT_SAVEAGENTFINANCIAL, (call) => {
    const { bankAccounts, masterData } = call.world;
    const { id, bankId, bankAccount } = call.body;
    const before = id ? findAccount(call, id) : undefined;
    // An existing account stays with its customer, whatever `agentId` was sent.
    const agentId = before?.agentId ?? customerOf(call, call.body.agentId).agentId;
    // The number must be unique among the accounts of all customers. `before` is left out, or
    // saving an account with its number unchanged would be refused.
    if (bankAccounts.accounts.some((one) => one !== before && one.bankAccount === bankAccount)) {
      throw refuse('该银行账号已存在');
    }
    const chosen = masterData.banks.find((one) => one.outSysKey === bankId || one.id === Number(bankId));
    // Without a match among the known banks an existing account keeps its bank; a new one has none
    // and is refused below.
    const bank = chosen ? { id: chosen.id, name: chosen.name, phoneImage: chosen.cPhoneImage } : before?.bank;
    if (!bank || !bankAccount) throw refuse('请选择银行');
    // What wasn't sent stays as it was. `id` and `agentId` come after the body, so that it can't
    // replace them.
    const saved = { ...before, ...call.body, id: before?.id ?? nextId(bankAccounts.accounts), agentId, bankAccount };
    const account: BankAccount = { ...saved, bank, bankEntity: bank };
    // There is one default.
    const others = bankAccounts.accounts.map((one) =>
      account.isDefault && one.agentId === agentId ? { ...one, isDefault: false } : one,
    );
    // Finds the old account by id, since clearing the default may have put a copy in its place. A
    // changed account keeps its position, a new one goes to the end.
    bankAccounts.accounts = before
      ? others.map((one) => (one.id === account.id ? account : one))
      : [...others, account];
    return account;
  }),

  post<{ id: number; enabled: boolean }>(router.HTTP_AGENT_STOPAGENTFINANCIAL, (call) =>
    Object.assign(findAccount(call, call.body.id), { isEnabled: call.body.enabled }),
  ),

  del(router.HTTP_AGENT_DELETEAGENTFINANCIAL, (call, id) => {
    const account = findAccount(call, id);
    const { bankAccounts } = call.world;
    bankAccounts.accounts = bankAccounts.accounts.filter((one) => one !== account);
  }),

  post<ListRequest>(router.HTTP_AGENT_GETAGENTFINANCIALLISTWITHOUTSTOPED, (call) => {
    const agentIds = customersOf(call).map(({ agentId }) => agentId);
    const accounts = call.world.bankAccounts.accounts.filter(({ agentId }) => agentIds.includes(agentId!));
    // All users of a customer have the same accounts.
    return select(accounts, call.body, { userId: null });
  }),

  get(
    router.HTTP_AGENT_GETCORPRATIONFINNACIALLIST,
    ({ world, query }) => world.bankAccounts.ofUnits[query.bizId ?? ''] ?? [],
  ),

  get(router.HTTP_AGENT_GETCORPRATIONFINNACIALACTIVELIST, ({ world, query }) =>
    (world.bankAccounts.ofUnits[query.bizId ?? ''] ?? []).filter(({ isEnabled }) => isEnabled),
  ),
];
