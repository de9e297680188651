/*
 * Puts together the filter rows that an expense list can offer and hands them to `rowsFor` along
 * with the fields of the list at hand. The three rows about organisations come last and depend on
 * `suppliersShown()`, which is asked on each call.
 */
import { payStatuses, relationRow, salesOrgRow, settlementOrgRow, supplierRow } from '../../filters/choices';
import { type FilterRow, rowsFor } from '../../filters/filterForm';
import { suppliersShown } from '../../goods/productView';
import { texts } from '../../ui';

const t = texts('services', 'expenseFilter');

/** The rows of a list of expense orders, by the fields that it is searched for. */
export function expenseFilter(fields: string[]): FilterRow[] {
  // A function, so that these rows are built only where suppliers are shown. The payee row is the
  // general supplier row with its own label, title and text for all.
  const organisations = () => [
    supplierRow({ label: t('收款方'), title: t('选择销售组织'), all: t('全部组织') }),
    salesOrgRow(),
    settlementOrgRow(),
  ];
  const rows: FilterRow[] = [
    { kind: 'text', field: 'orderNo', label: t('费用单号') },
    relationRow(),
    { kind: 'amounts', fields: ['orderMinMoney', 'orderMaxMoney'], label: t('金额'), lowest: '0' },
    { kind: 'days', fields: ['orderStartDate', 'orderEndDate'], label: t('创建时间'), stays: true },
    {
      kind: 'chips',
      field: 'orderStatus',
      label: t('单据状态'),
      options: [
        { value: 'NOTCONFIRM', text: t('未审核') },
        { value: 'ENDCONFIRM', text: t('已审核') },
        { value: 'CANCEL', text: t('已关闭') },
      ],
    },
    { kind: 'chips', field: 'orderPayType', label: t('付款状态'), options: payStatuses() },
    ...(suppliersShown() ? organisations() : []),
  ];
  return rowsFor(rows, fields);
}
