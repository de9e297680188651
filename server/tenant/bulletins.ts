/*
 * Turns the state of business documents into messages for the people concerned. `statesOf` brings
 * five kinds of documents into one shape, and `tellChanges` compares their titles with those
 * remembered in `bulletins.told`, writes one message per reader and then renews that memory.
 * `seed` fills the messages and the memory together, so that the first look finds only real
 * changes. The endpoints reach the stored messages through `own`, which keeps each asker to his
 * own.
 */
import { router } from '../../app/router';
import type { Bulletin } from '../../records/bulletin';
import type { Numeric } from '../../records/decimal';
import type { LoginContext } from '../../records/session';
import type { Asker } from '../asker';
import { daysAgo, now } from '../dates';
import { type Call, type Endpoint, get, post } from '../endpoints';
import { seedOrders } from '../orders/orderSeed';
import { seed as seedRebates } from '../orders/rebates';
import { statusNames as returnStates, seedReturns } from '../orders/returns';
import { statusNames as expenseStates, seed as seedExpenses } from '../payments/expenseOrders';
import { seedPayments } from '../payments/paymentSeed';
import { statusNames as paymentStates } from '../payments/payments';
import { seed as seedAccounts, TOURIST } from '../people/accounts';
import { seed as seedCompany } from '../people/company';
import type { World } from '../world';

type Id = LoginContext['userId'];

export interface StoredBulletin extends Bulletin {
  userId: Id;
}

/**
 * Narrower than `World`, so that `seed` can pass freshly seeded data before a world exists.
 */
type Documents = Pick<World, 'orders' | 'returns' | 'payments' | 'expenseOrders' | 'rebates'>;
type People = Pick<World, 'accounts' | 'company'>;

/** A document as it stands, as far as people are told about it. */
interface State {
  type: string;
  number: string;
  agentId: number;
  /** "订单已确认". */
  title: string;
  date?: string;
  amount?: Numeric;
  img?: string;
}

/**
 * The title is what readers see and also what changes are detected by: a new amount under the same
 * title raises no message. An order in SAVEORDER has no state here, so it counts as new once it
 * leaves that status. Its title comes from the first status record.
 */
const statesOf = ({ orders, returns, payments, expenseOrders, rebates }: Documents): State[] => [
  ...orders
    .filter(({ cStatusCode }) => cStatusCode !== 'SAVEORDER')
    .map(({ cOrderNo = '', iAgentId, oStatusRecord, fPayMoney, oOrderDetails }) => ({
      type: 'ORDER',
      number: cOrderNo,
      agentId: iAgentId,
      title: `订单${oStatusRecord?.[0]?.cName}`,
      date: oStatusRecord?.[0]?.dCreated,
      amount: fPayMoney,
      img: oOrderDetails[0]?.cProductImgUrl,
    })),
  ...returns.map(({ cSaleReturnNo, agent, cSaleReturnStatus, dCreatedDate, fPayMoney, oSaleReturnDetails }) => ({
    type: 'SALERETURN',
    number: cSaleReturnNo,
    agentId: agent,
    title: `退货单${returnStates[cSaleReturnStatus]}`,
    date: dCreatedDate,
    amount: fPayMoney,
    img: oSaleReturnDetails[0]?.cProductImgUrl,
  })),
  ...payments.vouchers.map(({ cPayType, cPayNo, iAgentId, iPayMentStatusCode, dPayCreateDate, iAmount }) => ({
    type: cPayType,
    number: cPayNo,
    agentId: iAgentId,
    title: `${cPayType === 'REFUND' ? '退款单' : '支付单'}${paymentStates[iPayMentStatusCode].statusName}`,
    date: dPayCreateDate,
    amount: iAmount,
  })),
  ...expenseOrders.map(({ expenseOrderNo, agentId, statusCode, createDate, price }) => ({
    type: 'EXPENSEORDER',
    number: expenseOrderNo,
    agentId,
    title: `费用单${expenseStates[statusCode]}`,
    date: createDate,
    amount: price,
  })),
  ...rebates.map(({ cRebateNo, agent, isAudited, createDate, confirmDate, fRebateMoney }) => ({
    type: 'REBATE',
    number: cRebateNo,
    agentId: agent,
    title: `返利单${isAudited ? '已审核' : '待审核'}`,
    date: confirmDate ?? createDate,
    amount: fRebateMoney,
  })),
];

/** Whom a document concerns: the customer's users and his supplier's. */
function readersOf({ accounts, company }: People, agentId: number): Id[] {
  // Users with `isAgent` are matched by `agentId`, without tourists; the others by the `corpId`
  // that stands in the customer's record.
  const corpId = company.customers.find((customer) => customer.agentId === agentId)?.corpId;
  return accounts
    .map(({ user }) => user)
    .filter((user) => (user.isAgent ? user.agentId === agentId && user.userType !== TOURIST : user.corpId === corpId))
    .map(({ userId }) => userId);
}

/**
 * The new id is one more than that of the last message, or 1 in an empty list, so the list must
 * stay in ascending order of ids. Amount and picture travel as JSON text in `content`; a document
 * without a picture simply lacks `img` there.
 */
function write(bulletins: StoredBulletin[], userId: Id, state: State, created: string, readed = false): void {
  const { type, number, title, amount, img } = state;
  bulletins.push({
    bulletinId: (bulletins.at(-1)?.bulletinId ?? 0) + 1,
    userId,
    voucherType: type,
    created,
    readed,
    bulletinVo: { title, voucherNo: number, voucherName: '', content: JSON.stringify({ amount, img }) },
  });
}

/**
 * The number alone is the key, without the type, so numbers have to differ across all kinds of
 * documents.
 */
const titlesOf = (states: State[]) => new Map(states.map(({ number, title }) => [number, title]));

/** Writes to everybody concerned, but him who did it, how the documents have changed since the last look. */
export function tellChanges(world: World, by?: Asker): void {
  const { bulletins } = world;
  const states = statesOf(world);
  for (const state of states) {
    // A number that is not in `told` gives undefined, which equals no title, so new documents are
    // told about as well as changed ones.
    if (bulletins.told.get(state.number) === state.title) continue;
    // Without `by` nobody is left out, since no user id equals undefined.
    const readers = readersOf(world, state.agentId).filter((userId) => userId !== by?.account.user.userId);
    for (const userId of readers) write(bulletins.written, userId, state, now());
  }
  // Renewed as a whole and only after the loop, which still needs the old titles. A second call
  // without changes in between writes nothing, and documents that are gone drop out of the memory.
  bulletins.told = titlesOf(states);
}

/** Everybody has been told about the documents that there are; the latest messages are still to be read. */
export function seed() {
  const people = { accounts: seedAccounts(), company: seedCompany() };
  // Sorted by date before writing, so that ids rise with the dates. Each state needs a date here,
  // although the type leaves it optional.
  const states = statesOf({
    orders: seedOrders(),
    returns: seedReturns(),
    payments: seedPayments(),
    expenseOrders: seedExpenses(),
    rebates: seedRebates(),
  }).sort((one, other) => one.date!.localeCompare(other.date!));
  const written: StoredBulletin[] = [];
  for (const state of states) {
    for (const userId of readersOf(people, state.agentId)) {
      // A seeded message bears the date of its document instead of the present time, and counts as
      // read if that lies before `daysAgo(2)`.
      write(written, userId, state, state.date!, state.date! < daysAgo(2));
    }
  }
  return { written, told: titlesOf(states) };
}

/**
 * The array is new but the messages in it are the stored ones: setting `readed` on them lasts,
 * while sorting the result leaves the stored order alone, on which `write` relies for its ids.
 */
const own = ({ world, asker }: Pick<Call, 'world' | 'asker'>): StoredBulletin[] =>
  world.bulletins.written.filter(({ userId }) => userId === asker.account.user.userId);

export const endpoints: Endpoint[] = [
  get(router.HTTP_AGENT_GETBULLETINCOUNTBYUSERID, (call) => own(call).filter(({ readed }) => !readed).length),

  get(router.HTTP_AGENT_GETBULLETINSFORNEWSERVICE, (call) => {
    // The default end '9' sorts after every day of a year that begins with 1 or 2, so leaving it
    // out sets no limit.
    const { pageindex = 1, pagesize = 10, startDate = '', endDate = '9' } = call.query;
    // Pages count from 1: page 2 of size 10 starts at index 10 and ends before 20.
    const start = (Number(pageindex) - 1) * Number(pagesize);
    // Only the first ten characters are compared, so that the last day counts in full: '2024-05-03
    // 14:00' as a whole would sort after '2024-05-03'.
    const content = own(call)
      .filter(({ created }) => created.slice(0, 10) >= startDate && created.slice(0, 10) <= endDate)
      .sort((one, other) => other.created.localeCompare(one.created))
      .slice(start, start + Number(pagesize));
    return { content };
  }),

  post<number[]>(router.HTTP_AGENT_MODIFYBULLETINSTATUS, (call) => {
    // Ids of other people's messages are passed over without an error.
    for (const bulletin of own(call)) if (call.body.includes(bulletin.bulletinId)) bulletin.readed = true;
  }),

  // No id stands for all of them.
  post<number[]>(router.HTTP_AGENT_DELBULLETINALL, (call) => {
    const gone = own(call).filter(({ bulletinId }) => call.body.length === 0 || call.body.includes(bulletinId));
    const { bulletins } = call.world;
    // `told` stays as it is, so a deleted message is not written again until its document changes.
    bulletins.written = bulletins.written.filter((bulletin) => !gone.includes(bulletin));
  }),
];
