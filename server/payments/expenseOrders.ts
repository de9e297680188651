import { router } from '../../app/router';
import type { ExpenseOrder } from '../../records/expenseOrder';
import { type ListRequest, select } from '../conditions';
import { daysAgo } from '../dates';
import { type Endpoint, get, post } from '../endpoints';
import { type Customer, seed as seedCompany } from '../people/company';
import { findDocument, listedCustomers } from '../people/customers';
import { entryOf, idOf } from '../tenant/masterData';
import type { World } from '../world';
import { moneyOf } from './ledger';

/** What has been paid of it stands in the ledger. */
type StoredExpense = Omit<ExpenseOrder, 'payStatusCode' | 'statusName' | 'confirmPrice' | 'unConfirmPrice'>;

const statusNames = { NOTCONFIRM: '未审核', ENDCONFIRM: '已审核', CANCEL: '已关闭' };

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
export function toExpenseOrder(world: World, stored: StoredExpense): ExpenseOrder {
  const { paid, unconfirmed, status } = moneyOf(world, stored.expenseOrderNo);
  const statusName = statusNames[stored.statusCode];
  return { ...stored, statusName, payStatusCode: status, confirmPrice: paid, unConfirmPrice: unconfirmed };
}

export const findExpense = (call: Parameters<typeof findDocument>[0], number: unknown): StoredExpense => {
  const documents = call.world.expenseOrders.map((stored) => ({ stored, iAgentId: stored.agentId }));
  return findDocument(call, documents, ({ stored }) => stored.expenseOrderNo === number).stored;
};

export const endpoints: Endpoint[] = [
  post<ListRequest>(router.HTTP_EXPENSEORDER_GETLISTSCHEMA, (call) => {
    const agentIds = listedCustomers(call).map(({ agentId }) => agentId);
    const own = call.world.expenseOrders
      .filter(({ agentId }) => agentIds.includes(agentId))
      .map((stored) => toExpenseOrder(call.world, stored))
      .sort((one, other) => other.createDate.localeCompare(one.createDate));
    // Dealers choose a business unit where managers choose one of its organisations.
    const units = call.world.company.companies.flatMap((company) => company.units);
    const named = [call.body.conditions ?? []].flat().find(({ name }) => name === 'salesOrgId')?.v1;
    const isUnit = units.some(({ bizId }) => bizId === Number(named));
    return select(own, call.body, { orgId: 'salesOrgId', salesOrgId: isUnit ? 'bizId' : 'salesOrgId' });
  }),

  get(router.HTTP_EXPENSEORDER_LOAD, (call, number) => toExpenseOrder(call.world, findExpense(call, number))),
];
