import { between, equals } from '../../../app/query';
import { router } from '../../../app/router';
import type { ExpenseOrder, WrittenExpense } from '../../../records/expenseOrder';
import { twinIn } from '../../../services/documents/DocumentSaving';

/** Looks for a new expense order that says the same: the server may have taken one though its answer got lost. */
export const findTwin = (written: WrittenExpense) =>
  twinIn<ExpenseOrder>(
    {
      url: router.HTTP_EXPENSEORDER_GETLISTSCHEMA,
      conditions: [
        equals('bizId', written.bizId),
        equals('statusCode', 'NOTCONFIRM'),
        between('price', written.price, written.price, 'DOUBLE'),
      ],
    },
    ({ agent, expenseOrderTypeId }) =>
      agent?.id === written.agentId && expenseOrderTypeId === written.expenseOrderTypeId,
    ({ expenseOrderNo: number, createDate }) => ({ number, createDate }),
  );
