import { between, equals } from '../../../app/query';
import { router } from '../../../app/router';
import type { ExpenseOrder, WrittenExpense } from '../../../records/expenseOrder';
import { twinIn } from '../../../services/documents/DocumentSaving';

/**
 * Looks for a new expense order that says the same: the server may have taken one though its answer got lost. Lists know
 * only the names of its customer and of its type.
 */
export const findTwin = (written: WrittenExpense, customer: string, type: string) =>
  twinIn<ExpenseOrder>(
    {
      url: router.HTTP_EXPENSEORDER_GETLISTSCHEMA,
      conditions: [
        equals('bizId', written.bizId),
        equals('statusCode', 'NOTCONFIRM'),
        between('price', written.price, written.price, 'DOUBLE'),
      ],
    },
    ({ agent, expenseOrderTypeName }) => agent?.name === customer && expenseOrderTypeName === type,
    ({ expenseOrderNo: number, createDate }) => ({ number, createDate }),
  );
