import { router } from '../../app/router';
import type { Withdrawal, WithdrawalStatus } from '../../records/withdrawal';
import { type ListRequest, select } from '../conditions';
import { daysAgo } from '../dates';
import { type Endpoint, post } from '../endpoints';
import { type Customer, seed as seedCompany } from '../people/company';
import { listedCustomers } from '../people/customers';

const statusNames: Record<WithdrawalStatus, string> = { 0: '待审核', 1: '待提现', 2: '待提现', 3: '提现成功' };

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

export const endpoints: Endpoint[] = [
  post<ListRequest>(router.HTTP_WITHDRAWAL_GETLISTSCHEMA, (call) => {
    const agentIds = listedCustomers(call).map(({ agentId }) => agentId);
    const own = call.world.withdrawals.filter(({ agent }) => agentIds.includes(agent.id)).reverse();
    return select(own, call.body);
  }),
];
