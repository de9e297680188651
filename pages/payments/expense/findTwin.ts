import { between, equals, fetchPage } from '../../../app/query';
import { router } from '../../../app/router';
import type { ExpenseOrder, WrittenExpense } from '../../../records/expenseOrder';

/**
 * Looks for a new expense order that says the same: the server may have taken one though its answer got lost.
 * Null when there is none, nothing when that can't be known.
 */
export async function findTwin(written: WrittenExpense): Promise<string | null | undefined> {
  const latest = await fetchPage<ExpenseOrder>({
    url: router.HTTP_EXPENSEORDER_GETLISTSCHEMA,
    conditions: [
      equals('bizId', written.bizId),
      equals('statusCode', 'NOTCONFIRM'),
      between('price', written.price, written.price, 'DOUBLE'),
    ],
  });
  const isSame = ({ agent, expenseOrderTypeId }: ExpenseOrder) =>
    agent.id === written.agentId && expenseOrderTypeId === written.expenseOrderTypeId;
  return latest && (latest.rows.find(isSame)?.expenseOrderNo ?? null);
}
