/*
 * Keeps the expense orders that managers write for customers and moves them through their states.
 * A new one is NOTCONFIRM and may be changed, confirmed, opposed or deleted; confirming can be
 * taken back, and after CANCEL only deletion is left. `findFor` guards these steps by right,
 * customer and state, and `written` builds the content for both adding and modifying. Amounts paid
 * aren't stored: `toExpenseOrder` reads them from the ledger by the document's number, which is
 * why a number must not be given out twice.
 */
import { router } from '../../app/router';
import type { ExpenseOrder, WrittenExpense } from '../../records/expenseOrder';
import { checkRight } from '../asker';
import { type ListRequest, select } from '../conditions';
import { daysAgo, now } from '../dates';
import { type Call, del, type Endpoint, get, post, put, refuse } from '../endpoints';
import { type Customer, seed as seedCompany } from '../people/company';
import { customerOf, findDocument, listedCustomers } from '../people/customers';
import { keepFiles, keptFiles } from '../tenant/files';
import { entryOf, idOf } from '../tenant/masterData';
import type { World } from '../world';
import { moneyOf } from './ledger';
import { payeeOf } from './payees';

/** What has been paid of it stands in the ledger. */
type StoredExpense = Omit<ExpenseOrder, 'payStatusCode' | 'statusName' | 'confirmPrice' | 'unConfirmPrice'>;

export const statusNames = { NOTCONFIRM: '未审核', ENDCONFIRM: '已审核', CANCEL: '已关闭' };

function expense(
  customer: Customer,
  number: number,
  days: number,
  type: string,
  price: number,
  statusCode: ExpenseOrder['statusCode'],
  remark?: string,
): StoredExpense {
  const { agentId, name, relations } = customer;
  // Takes the first relation, so a seeded customer must have at least one.
  const { id, bizId, bizName, saleOrgId, orgName } = relations[0]!;
  const expenseOrderTypeId = idOf('expenseTypes', type)!;
  return {
    expenseOrderNo: `FYD-${agentId}-${String(number).padStart(4, '0')}`,
    statusCode,
    createDate: daysAgo(days),
    agent: { id: agentId, name },
    agentId,
    agentRelationId: id,
    bizId,
    bizName,
    salesOrgId: saleOrgId,
    salesOrgName: orgName ?? bizName,
    expenseOrderTypeId,
    expenseOrderTypeName: entryOf('expenseTypes', expenseOrderTypeId)?.name,
    price,
    remark,
    attachments: [],
  };
}

export function seed(): StoredExpense[] {
  // The seeds rely on the order of the first three customers.
  const [grocer, wineShop, chain] = seedCompany().customers as [Customer, Customer, Customer];
  return [
    expense(grocer, 1, 20, '陈列费', 800, 'ENDCONFIRM', '柯桥店端架陈列，一季度'),
    expense(grocer, 2, 6, '运费补贴', 126.5, 'NOTCONFIRM'),
    expense(grocer, 3, 30, '促销费', 2000, 'CANCEL'),
    expense(wineShop, 1, 11, '进场费', 5000, 'ENDCONFIRM'),
    expense(chain, 1, 3, '促销费', 3600, 'NOTCONFIRM', '年货节堆头'),
  ];
}

/** An expense order with what has been paid of it. */
function toExpenseOrder(world: World, stored: StoredExpense): ExpenseOrder {
  const { paid, unconfirmed, status } = moneyOf(world, stored.expenseOrderNo);
  const statusName = statusNames[stored.statusCode];
  return {
    ...stored,
    attachments: keptFiles(world, stored.attachments),
    statusName,
    payStatusCode: status,
    confirmPrice: paid,
    unConfirmPrice: unconfirmed,
  };
}

const findExpense = (call: Pick<Call, 'world' | 'asker'>, number: unknown): StoredExpense => {
  // `findDocument` gets the customer as `iAgentId`, hence the wrapper. `stored` is the object in
  // the world itself, so callers can change it in place.
  const documents = call.world.expenseOrders.map((stored) => ({ stored, iAgentId: stored.agentId }));
  return findDocument(call, documents, ({ stored }) => stored.expenseOrderNo === number).stored;
};

/** The next number of a customer. Those of deleted documents may still stand on his payments. */
function nextNumber({ expenseOrders, payments }: World, agentId: number): string {
  const numbers = [
    ...expenseOrders.map(({ expenseOrderNo }) => expenseOrderNo),
    ...payments.uses.map(({ cVoucherNo }) => cVoucherNo),
    ...payments.vouchers.map(({ cOrderNo = '' }) => cOrderNo),
  ];
  // The closing dash keeps customer 200 from matching the numbers of customer 2001.
  const prefix = `FYD-${agentId}-`;
  const used = numbers.filter((number) => number.startsWith(prefix)).map((number) => Number(number.slice(-4)));
  // One above the highest, without filling gaps: 0001 and 0003 give 0004, and a customer without
  // any starts at 0001.
  return prefix + String(Math.max(0, ...used) + 1).padStart(4, '0');
}

/** What a manager has written, with the names that go with it. */
function written(call: Call<WrittenExpense>, saved?: StoredExpense) {
  const { world, body } = call;
  const { agentId, bizId, salesOrgId, settlementOrgId, expenseOrderTypeId, corpContactId, remark } = body;
  const { name, relations } = customerOf(call, agentId);
  // Without a `salesOrgId` the first relation with the unit counts.
  const shop = relations.find((one) => one.bizId === bizId && (!salesOrgId || one.saleOrgId === Number(salesOrgId)));
  const type = entryOf('expenseTypes', expenseOrderTypeId);
  if (!shop) throw refuse('该客户与销售组织没有交易关系');
  if (!type) throw refuse('费用类型不存在');
  // Put this way round, it also refuses what isn't a number: NaN fails such comparisons, so a test
  // for `< 0` would let it through. Zero is allowed.
  if (!(Number(body.price) >= 0)) throw refuse('请输入正确的金额');
  // The files that it has already come without their ids.
  const files = body.attachments?.map(
    (file) => saved?.attachments?.find((one) => one.fileName === file.fileName) ?? file,
  );
  // Sets no number, state or creation date of its own: adding supplies them, modifying keeps the
  // old ones.
  return {
    agent: { id: agentId, name },
    agentId,
    agentRelationId: shop.id,
    ...payeeOf(world, { bizId, salesOrgId: shop.saleOrgId, settlementOrgId }),
    bizId,
    expenseOrderTypeId,
    expenseOrderTypeName: type.name,
    price: Number(body.price),
    corpContactId,
    corpContactUserName: world.contacts.salesmen.find(({ id }) => id === Number(corpContactId))?.fullName,
    remark,
    attachments: keepFiles(world, 'expense', files),
  };
}

/** Finds one for a manager who wants to change its state. */
function findFor(call: Call<object>, right: string, number: unknown, ...states: ExpenseOrder['statusCode'][]) {
  checkRight(call.asker, 'manager', right);
  const expense = findExpense(call, number);
  // `states` are those from which the step may start.
  if (!states.includes(expense.statusCode)) throw refuse('费用单状态已变化，请刷新后重试');
  return expense;
}

/** Lists name the customer and the type, without their ids. */
const toRow = ({ agentId, expenseOrderTypeId, agent, ...row }: ReturnType<typeof toExpenseOrder>) => ({
  ...row,
  agent: { name: agent?.name },
});

export const endpoints: Endpoint[] = [
  post<ListRequest>(router.HTTP_EXPENSEORDER_GETLISTSCHEMA, (call) => {
    const agentIds = listedCustomers(call).map(({ agentId }) => agentId);
    // Adds the ledger's figures before `select`, which thus gets complete expense orders, newest
    // first. `filter` has made a new array, so sorting leaves the stored order alone.
    const own = call.world.expenseOrders
      .filter(({ agentId }) => agentIds.includes(agentId))
      .map((stored) => toExpenseOrder(call.world, stored))
      .sort((one, other) => other.createDate.localeCompare(one.createDate));
    // Dealers choose a business unit where managers choose one of its organisations.
    const units = call.world.company.companies.flatMap((company) => company.units);
    // `conditions` may be one object, a list or missing; `flat` makes a list of each.
    const named = [call.body.conditions ?? []].flat().find(({ name }) => name === 'salesOrgId')?.v1;
    // A value that matches some unit's `bizId` is compared with that field, any other with
    // `salesOrgId`.
    const isUnit = units.some(({ bizId }) => bizId === Number(named));
    const page = select(own, call.body, { orgId: 'salesOrgId', salesOrgId: isUnit ? 'bizId' : 'salesOrgId' });
    return { ...page, content: page.content.map(toRow) };
  }),

  get(router.HTTP_EXPENSEORDER_LOAD, (call, number) => toExpenseOrder(call.world, findExpense(call, number))),

  post(router.HTTP_EXPENSEORDER_ADD, (call: Call<WrittenExpense>) => {
    checkRight(call.asker, 'manager', 'expenseOrderAdd');
    const { expenseOrders } = call.world;
    const expenseOrderNo = nextNumber(call.world, call.body.agentId);
    // `written` runs before the push, so a refusal there leaves nothing behind.
    expenseOrders.push({ expenseOrderNo, statusCode: 'NOTCONFIRM', createDate: now(), ...written(call) });
    return expenseOrderNo;
  }),
  put(router.HTTP_EXPENSEORDER_MODIFY, (call: Call<WrittenExpense & { expenseOrderNo: string }>) => {
    const expense = findFor(call, 'expenseOrderModify', call.body.expenseOrderNo, 'NOTCONFIRM');
    const { paid, unconfirmed } = moneyOf(call.world, expense.expenseOrderNo);
    // Money waiting for confirmation counts as well: with 300 paid and 200 unconfirmed, the price
    // can't go below 500. A price that isn't a number passes here and is refused by `written`.
    if (Number(call.body.price) < paid + unconfirmed) throw refuse('金额不能小于已付金额');
    Object.assign(expense, written(call, expense));
  }),

  put(router.HTTP_EXPENSEORDER_CONFIRM, (call: Call<{ _data: string[] }>) => {
    // All are checked before the first one changes, so one wrong number refuses the whole batch.
    const expenses = call.body._data.map((number) => findFor(call, 'expenseOrderConfirm', number, 'NOTCONFIRM'));
    for (const expense of expenses) expense.statusCode = 'ENDCONFIRM';
  }),
  put(router.HTTP_EXPENSEORDER_ABANDON, (call, number) => {
    // Back in NOTCONFIRM, it can be changed, opposed or deleted again.
    findFor(call, 'expenseOrderAbandon', number, 'ENDCONFIRM').statusCode = 'NOTCONFIRM';
  }),
  put(router.HTTP_EXPENSEORDER_OPPOSE, (call: Call<{ expenseOrderNo: string; rejectMemo: string }>) => {
    const { expenseOrderNo, rejectMemo } = call.body;
    if (!rejectMemo) throw refuse('请输入驳回理由');
    findFor(call, 'expenseOrderReject', expenseOrderNo, 'NOTCONFIRM').statusCode = 'CANCEL';
  }),
  del(router.HTTP_EXPENSEORDER_DEL, (call, number) => {
    const { expenseOrders } = call.world;
    // `findFor` throws before `splice` runs, so the index is that of an entry in the list.
    expenseOrders.splice(expenseOrders.indexOf(findFor(call, 'expenseOrderDel', number, 'NOTCONFIRM', 'CANCEL')), 1);
  }),
];
