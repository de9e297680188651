import { rest } from '../../../app/rest';
import { router } from '../../../app/router';
import { isStaff } from '../../../app/session';
import {
  areaRow,
  categoryRow,
  channelCustomerRow,
  customerRow,
  fetchOptions,
  supplierRow,
} from '../../filters/choices';
import { type FilterOption, type FilterRow, rowsFor } from '../../filters/filterForm';
import { showError, texts } from '../../ui';

const t = texts('services', 'returnFilter');

/** Each property of what the server sends is one type: its code with its name. One without a name says nothing. */
async function fetchSourceTypes(): Promise<FilterOption[] | undefined> {
  const url = router.HTTP_SALERETURN_GETSOURCETYPES;
  const reply = await rest.getJSON<Record<string, string | null>[] | null>({ url, error: showError });
  return (
    reply &&
    (reply.data ?? []).flatMap((types) =>
      Object.entries(types ?? {}).flatMap(([value, text]) => (text ? [{ value, text }] : [])),
    )
  );
}

/** The rows of a list of returns, by the fields that it is searched for. */
export function returnFilter(fields: string[]): FilterRow[] {
  const rows: FilterRow[] = [
    { kind: 'text', field: 'searchSaleReturnNo', label: t('退货单编码') },
    { kind: 'text', field: 'orderNo', label: t('订单编码') },
    ...(isStaff() ? [customerRow(), channelCustomerRow()] : []),
    { kind: 'days', fields: ['returnOrderStartDate', 'returnOrderEndDate'], label: t('退货时间'), stays: true },
    {
      kind: 'chips',
      field: 'cReturnStatus',
      label: t('退款状态'),
      options: fetchOptions(router.HTTP_SALERETURN_GETREFUNDSTATUS, 'cCode'),
    },
    { kind: 'chips', field: 'cReturnSourceType', label: t('退货类型'), options: fetchSourceTypes },
    supplierRow({ title: t('选择组织') }),
    ...(isStaff() ? [categoryRow(), areaRow()] : []),
  ];
  return rowsFor(rows, fields);
}
