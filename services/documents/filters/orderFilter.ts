/*
 * Puts together the filter rows for sales orders and, derived from them, those for presale orders.
 * Rows that depend on a tenant option or on the session are written as conditions within one list,
 * which keeps the order readable; failed conditions are sifted out before `rowsFor` gets the list.
 * The presale variant runs after that, on the finished rows, so it needs no conditions of its own.
 */
import { option } from '../../../app/options';
import { router } from '../../../app/router';
import { actsForCompany } from '../../../app/session';
import {
  areaRow,
  categoryRow,
  channelCustomerRow,
  customerRow,
  fetchIndustries,
  fetchLevels,
  fetchOptions,
  operatorRow,
  payStatuses,
  presaleRow,
  productClassRow,
  productRow,
  salesOrgRow,
  settlementOrgRow,
  supplierRow,
  transactionTypeRow,
} from '../../filters/choices';
import { type ChipsRow, type FilterRow, type RangeRow, rowsFor } from '../../filters/filterForm';
import { suppliersShown } from '../../goods/productView';
import { texts } from '../../ui';

const t = texts('services', 'orderFilter');

/**
 * `fields` holds the start of the range first and its end second; `presaleFilter` finds its labels
 * by that first field.
 */
const days = (label: string, fields: RangeRow['fields'], stays = false): RangeRow => ({
  kind: 'days',
  label,
  fields,
  stays,
});

const chips = (label: string, field: string, options: ChipsRow['options']): ChipsRow => ({
  kind: 'chips',
  label,
  field,
  options,
});

/** The rows of a list of sales orders, by the fields that it is searched for. */
export function orderFilter(fields: string[]): FilterRow[] {
  // Those who act for the company get this range only with the option `MODIFYORDERDATE`; for all
  // others it is in the list without a condition.
  const documentDate = days(t('单据日期'), ['orderDateStart', 'orderDateEnd'], true);
  // `fetchLevels` and `fetchIndustries` are passed uncalled, so building the rows doesn't start
  // them.
  const rows: (FilterRow | false | undefined)[] = [
    { kind: 'text', field: 'orderNo', label: t('订单编码') },
    customerRow(),
    channelCustomerRow(),
    days(t('订单日期'), ['orderStartDate', 'orderEndDate'], true),
    (!actsForCompany() || option('MODIFYORDERDATE')) && documentDate,
    days(t('确认时间'), ['orderConfirmStart', 'orderConfirmEnd']),
    days(t('期望收货时间'), ['hopeReceiveStartDate', 'hopeReceiveEndDate']),
    chips(t('付款状态'), 'orderPayType', payStatuses()),
    option('OPENPRESALE') && presaleRow(),
    chips(t('单据类型'), 'orderPresell', [
      { value: 'false', text: t('普通订单') },
      { value: 'true', text: t('预售订单') },
    ]),
    chips(t('客户级别'), 'orderAgentLevel', fetchLevels),
    chips(t('客户行业'), 'orderAgentIndustry', fetchIndustries),
    chips(t('下单方式'), 'orderSource', [
      { value: '0', text: t('电脑端') },
      { value: '1', text: t('移动端') },
    ]),
    chips(t('下载状态'), 'orderDownloadStatus', [
      { value: 'failed', text: t('失败') },
      { value: 'successful', text: t('成功') },
      { value: 'notDownload', text: t('未下载') },
    ]),
    chips(t('结算方式'), 'orderSettlementWays', fetchOptions(router.HTTP_AGENT_GETAGENTSETTLEMENTWAYLIST)),
    option('SETTINGTRANSACTIONTYPES') && transactionTypeRow(),
    operatorRow(),
    suppliersShown() && salesOrgRow(),
    supplierRow(),
    suppliersShown() && settlementOrgRow(),
    categoryRow(),
    areaRow(),
    productClassRow(),
    productRow(),
  ];
  // A failed condition leaves `false` or `undefined` behind, which isn't a row and has to go
  // first.
  return rowsFor(
    rows.filter((row) => !!row),
    fields,
  );
}

/** The same for presale orders: two of the ranges mean other days, and all days can be chosen. */
export function presaleFilter(fields: string[]): FilterRow[] {
  // Keyed by the first field of a range, so these names must match those in `orderFilter`.
  const labels: Record<string, string> = {
    orderConfirmStart: t('预售发货时间'),
    hopeReceiveStartDate: t('预售截止时间'),
  };
  // A range starting with `orderConfirmStart` is renamed, while one starting with `orderStartDate`
  // finds no label here and keeps its own. Both get `anyDay`; rows of other kinds pass unchanged.
  return orderFilter(fields).map((row) =>
    row.kind === 'days' ? { ...row, label: labels[row.fields[0]] ?? row.label, anyDay: true } : row,
  );
}
