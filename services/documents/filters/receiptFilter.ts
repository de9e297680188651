/*
 * Lists the filter rows for receipts. Unlike the other filters here it takes no fields and returns
 * every row as it is. The customer category and area rows are the shared ones with their `field`
 * replaced, because receipts are searched by other names for them.
 */
import { router } from '../../../app/router';
import { payType } from '../../../records/payment';
import { areaRow, categoryRow, customerRow, fetchOptions } from '../../filters/choices';
import { type FilterRow, valueIn } from '../../filters/filterForm';
import { texts } from '../../ui';

const t = texts('services', 'receiptFilter');

/** The rows of a list of receipts. */
export const receiptFilter = (): FilterRow[] => [
  { kind: 'text', field: 'payNo', label: t('支付单号') },
  { kind: 'text', field: 'orderNo', label: t('核销单号') },
  customerRow(),
  { kind: 'days', fields: ['orderStartDate', 'orderEndDate'], label: t('支付时间') },
  {
    kind: 'chips',
    field: 'orderType',
    label: t('类型'),
    options: [
      { value: 'NORMAL', text: t('普通') },
      { value: 'QICHU', text: t('期初') },
    ],
  },
  {
    kind: 'chips',
    field: 'orderPayType',
    label: t('支付类型'),
    options: fetchOptions(router.HTTP_PAYMENT_GETPAYTYPES, 'value'),
  },
  {
    kind: 'chips',
    field: 'orderSettlementWays',
    label: t('支付方式'),
    options: [
      { value: '3', text: t('Ostrel支付') },
      { value: '4', text: t('支付宝') },
      { value: '5', text: t('微信') },
    ],
    // The ways of paying appear only while the chosen payment type is the online one. The chosen
    // value is compared as text, hence the `String` around the code.
    isShown: (values) => valueIn(values, 'orderPayType') === String(payType.online),
  },
  { ...categoryRow(), field: 'agentCategory' },
  { ...areaRow(), field: 'agentArea' },
];
