/*
 * Puts together the filter rows that a delivery list can offer, in a fixed order, and hands them
 * to `rowsFor` along with the fields of the list at hand. The session is asked on each call, so
 * the rows follow whoever is logged in at that moment.
 */
import { isStaff } from '../../../app/session';
import { categoryRow, customerRow, payStatuses } from '../../filters/choices';
import { type FilterRow, rowsFor } from '../../filters/filterForm';
import { texts } from '../../ui';

const t = texts('services', 'deliveryFilter');

/** The rows of a list of deliveries, by the fields that it is searched for. */
export function deliveryFilter(fields: string[]): FilterRow[] {
  // Customer and category rows exist for staff alone; for others an empty array is spread, which
  // leaves no gap in the list.
  const rows: FilterRow[] = [
    { kind: 'text', field: 'deliveryNo', label: t('发货单单号') },
    { kind: 'text', field: 'orderNo', label: t('订单编号') },
    ...(isStaff() ? [customerRow()] : []),
    { kind: 'text', field: 'logisticsBillNo', label: t('物流单号'), placeholder: t('请输入单号') },
    { kind: 'text', field: 'logisticsFullName', label: t('物流公司'), placeholder: t('请输入物流公司') },
    { kind: 'days', fields: ['orderStartDate', 'orderEndDate'], label: t('发货日期'), stays: true },
    { kind: 'chips', field: 'orderPayType', label: t('付款状态'), options: payStatuses() },
    {
      kind: 'chips',
      field: 'existLogisticWay',
      label: t('物流信息'),
      options: [
        { value: 'true', text: t('有') },
        { value: 'false', text: t('无') },
      ],
    },
    ...(isStaff() ? [categoryRow()] : []),
  ];
  return rowsFor(rows, fields);
}
