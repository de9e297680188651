/*
 * Seeds sample withdrawals and moves them from audit to payment. A manager's confirmation takes
 * one from status 0 to 1, and the buyer's payment takes it from 1 to 3. Both go through step,
 * which finds the document for the asker, refuses a status other than the expected one and changes
 * the stored object in place. The list shows withdrawals of the customers that the asker may list.
 */
import { router } from '../../app/router';
import type { Withdrawal, WithdrawalStatus } from '../../records/withdrawal';
import { checkReader, checkRight } from '../asker';
import { type ListRequest, select } from '../conditions';
import { daysAgo } from '../dates';
import { type Call, type Endpoint, get, post, refuse } from '../endpoints';
import { type Customer, seed as seedCompany } from '../people/company';
import { findDocument, listedCustomers } from '../people/customers';

/**
 * Statuses 1 and 2 share one label, so the label alone does not tell them apart.
 */
const statusNames: Record<WithdrawalStatus, string> = { 0: '待审核', 1: '待提现', 2: '待提现', 3: '提现成功' };

/**
 * Builds a sample whose other fields agree with its status: a confirmer from status 1 on, a payer
 * and a confirmed verification at 3 alone. Number 2 gives a withdrawalNo ending in -0002. The
 * customer needs at least one relation, because the first supplies the organisation names.
 */
function withdrawal(
  customer: Customer,
  number: number,
  days: number,
  amount: number,
  statusCode: WithdrawalStatus,
): Withdrawal {
  const { agentId, name, contact, relations } = customer;
  const { bizName, orgName } = relations[0]!;
  return {
    withdrawalNo: `TX-${agentId}-${String(number).padStart(4, '0')}`,
    statusCode,
    statusName: statusNames[statusCode],
    amount,
    createDate: daysAgo(days, '11:05:00'),
    createName: contact,
    confirmerName: statusCode > 0 ? '顾明哲' : undefined,
    payName: statusCode === 3 ? contact : undefined,
    withdrawalWay: 'OFFLINE',
    settlementWayName: '对公转账',
    payBank: '钱塘银行',
    payBankBranch: '杭州下沙支行',
    payBankCartNo: '571908****0021',
    receiptBank: '越丰农村商业银行',
    receiptBankBranch: '柯桥支行',
    receiptBankCartNo: '6228****9017',
    verifications: [
      {
        payNo: `SK-${agentId}-0001`,
        payDate: daysAgo(days, '11:05:00'),
        amount,
        status: statusCode === 3 ? 'CONFIRM' : 'UNCONFIRM',
      },
    ],
    agent: { id: agentId, name },
    salesOrgName: orgName ?? bizName,
    settlementOrgName: orgName ?? bizName,
  };
}

/** Withdrawals in every state. */
export function seed(): Withdrawal[] {
  const [grocer] = seedCompany().customers as [Customer];
  return [
    withdrawal(grocer, 1, 33, 1500, 3),
    withdrawal(grocer, 2, 6, 286.4, 1),
    withdrawal(grocer, 3, 4, 98, 2),
    withdrawal(grocer, 4, 1, 320, 0),
  ];
}

const findWithdrawal = (call: Pick<Call, 'world' | 'asker'>, number: unknown): Withdrawal => {
  // Each withdrawal is wrapped with an iAgentId beside it, as its own customer id sits deeper, in
  // agent.id. Unwrapping returns the stored object itself, which step relies on to change it.
  const documents = call.world.withdrawals.map((withdrawal) => ({ withdrawal, iAgentId: withdrawal.agent.id }));
  return findDocument(call, documents, ({ withdrawal }) => withdrawal.withdrawalNo === number).withdrawal;
};

/** One side takes a withdrawal on from this status. */
function step(call: Call<object>, number: unknown, from: WithdrawalStatus, to: WithdrawalStatus): Withdrawal {
  const withdrawal = findWithdrawal(call, number);
  // Guards against a stale page or a repeated request: paying twice finds status 3 instead of 1
  // and is refused.
  if (withdrawal.statusCode !== from) throw refuse('提现单状态已变化，请刷新后重试');
  // Code and label are set together, since the label is stored and not worked out on reading.
  return Object.assign(withdrawal, { statusCode: to, statusName: statusNames[to] });
}

export const endpoints: Endpoint[] = [
  post<ListRequest>(router.HTTP_WITHDRAWAL_GETLISTSCHEMA, (call) => {
    checkReader(call.asker, 'withdrawalList');
    const customers = new Map(listedCustomers(call).map((customer) => [customer.agentId, customer]));
    // The filter makes a new array, so reverse does not disturb the stored order. It also ensures
    // that the customer lookup in the next line finds an entry.
    const own = call.world.withdrawals.filter(({ agent }) => customers.has(agent.id)).reverse();
    // A withdrawal carries no organisation id, so a condition on orgId is answered with the one
    // from its customer's first relation.
    return select(own, call.body, { orgId: ({ agent }) => customers.get(agent.id)!.relations[0]!.saleOrgId });
  }),

  get(router.HTTP_WITHDRAWAL_GETWITHDRAWALDETAIL, findWithdrawal),

  post(router.HTTP_WITHDRAWAL_CONFIRM, (call: Call<{ withdrawalNo: string }>) => {
    // The right is checked before step, because step already changes the withdrawal.
    checkRight(call.asker, 'anyManager');
    step(call, call.body.withdrawalNo, 0, 1).confirmerName = call.asker.account.user.fullName;
  }),
  post(router.HTTP_WITHDRAWAL_PAY, (call, number) => {
    checkRight(call.asker, 'buyer');
    const withdrawal = step(call, number, 1, 3);
    withdrawal.payName = call.asker.account.user.fullName;
    // The verifications follow the withdrawal to its paid state; a withdrawal without a list of
    // them is left as it is.
    for (const record of withdrawal.verifications ?? []) record.status = 'CONFIRM';
  }),
];
