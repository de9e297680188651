/*
 * Defines three views for GoodsList: general prices, customer prices and customer discounts. Each
 * names the right it needs, builds its filter rows, turns the chosen filter into a request and
 * maps the records to folded rows. The two price views share their record type and row mapping and
 * send conditions; the discount view has its own record type and sends plain parameters. The field
 * names in the filter rows must match those that the functions in queries read, or a choice would
 * have no effect on the request.
 */
import { fetchPage } from '../../app/query';
import { router } from '../../app/router';
import { session } from '../../app/session';
import { FloatCalc, type Numeric } from '../../records/decimal';
import { moneyText } from '../../records/money';
import { fetchOptions, salesOrgRow } from '../../services/filters/choices';
import type { FilterRow, FilterValues } from '../../services/filters/filterForm';
import { specText } from '../../services/goods/goodsLine';
import { price, unitPriceText } from '../../services/goods/productView';
import { html, texts, when } from '../../services/ui';
import { type FoldedRow, foldedRows } from './foldedRow';
import type { GoodsView } from './GoodsList';
import { customerPriceConditions, discountParams, FIRST_DIMENSION, FOR_CLASSES, listPriceConditions } from './queries';

const t = texts('corpPages', 'priceViews');

/** What a product costs from a quantity on, for everybody or for some customers. */
interface PriceRecord {
  product: { code: string; name: string; unit?: { name: string } };
  /** Absent when the price holds for the whole product. */
  sku?: { specDescription?: string };
  lowerLimit?: number;
  price: Numeric;
  startDate?: string;
  endDate?: string;
  /** The customer, or what he belongs to. */
  refObj?: { name: string };
}

/**
 * Holds both spellings of code and name, all optional; rateRow tries the c-prefixed ones first.
 */
interface Named {
  code?: string;
  name?: string;
  cCode?: string;
  cName?: string;
}

/** A discount for the customers of one dimension. */
interface RateRecord {
  oAgent?: Named;
  oAgentCategory?: Named;
  oAgentLevel?: Named;
  oAgentArea?: Named;
  oProductClass?: Named;
  oProduct?: Named;
  /** 0.95 for 95 %; a mask when it is hidden. */
  iRate: Numeric;
  dUpdateTime?: string;
  oUser?: { fullName: string };
  cMemo?: string;
}

/**
 * The record's price is renamed to each because price is also the imported function that formats
 * it.
 */
function priceRow({ product, sku, lowerLimit, price: each, startDate, endDate, refObj }: PriceRecord): FoldedRow {
  const unit = product.unit?.name;
  const amount = price(unitPriceText(each));
  const details: FoldedRow['details'] = [[t('价格(元)'), amount]];
  if (unit) details.push([t('计量单位'), unit]);
  // A limit of 0 adds no line, like a missing one. With 12 and the unit 箱 the details show 12, and
  // the glance shows "12箱起".
  if (lowerLimit) details.push([t('数量下限'), lowerLimit]);
  // The range hangs on the first day: from 2026-06-01 without a last day it reads
  // "2026-06-01～无限期", while a last day alone is not shown.
  if (startDate) details.push([t('有效日期'), `${startDate}～${endDate || t('无限期')}`]);
  return {
    code: product.code,
    name: product.name,
    notes: [specText(sku?.specDescription), refObj?.name && t('客户名称: {0}', refObj.name)],
    glance: html`
      <span>${amount}${when(unit, () => `/${unit}`)}</span>
      ${when(lowerLimit, () => html`<span class="tag">${t('{0}起', `${lowerLimit}${unit ?? ''}`)}</span>`)}`,
    details,
  };
}

function rateRow(record: RateRecord): FoldedRow {
  // The fields that aren't named here, such as dUpdateTime, oUser and cMemo, are gathered in rate.
  const { oAgent, oAgentCategory, oAgentLevel, oAgentArea, oProductClass, oProduct, iRate, ...rate } = record;
  // The first holder present wins, from the single customer to the area; the empty object keeps
  // the reads below from failing when there is none.
  const holder = oAgent ?? oAgentCategory ?? oAgentLevel ?? oAgentArea ?? {};
  const goods = oProduct ?? oProductClass;
  // A rate that Number can't read, such as "***", is shown as it came. Otherwise 0.95 times 100
  // gives 95, which moneyText formats.
  const percent = Number.isNaN(Number(iRate)) ? iRate : moneyText(FloatCalc.mult(iRate, 100));
  return {
    code: holder.cCode ?? holder.code,
    name: holder.cName ?? holder.name ?? '',
    notes: [goods && `${goods.cName} ${goods.cCode ?? ''}`],
    glance: html`${t('折扣')} <b>${percent}%</b>`,
    details: [
      [t('折扣(%)'), percent],
      [t('调价人'), rate.oUser?.fullName],
      [t('操作时间'), rate.dUpdateTime],
      ...(rate.cMemo ? [[t('备注'), rate.cMemo] as [string, string]] : []),
    ],
  };
}

/**
 * The label may be a function of the current filter values, as in customerRow, where it follows
 * the chosen priceType.
 */
const named = (field: string, label: Extract<FilterRow, { kind: 'text' }>['label']): FilterRow => ({
  kind: 'text',
  field,
  label,
  placeholder: t('名称/编码'),
});

/** Called by what is searched for: the customers, or what they have in common. */
const customerRow = () => named('agentName', ({ priceType }) => priceType?.name ?? t('客户名称'));

/** By what customers are told apart when prices are made. */
const dimensionRow = (first?: string): FilterRow => ({
  kind: 'chips',
  field: 'priceType',
  label: t('定价维度'),
  options: fetchOptions(router.HTTP_PRODUCT_GETCUSTOMERJUSTIFYTYPE, 'value'),
  first,
});

/**
 * Both fields reach the server as one range on conditionDate, and only if startDate is filled in.
 */
const daysRow = (): FilterRow => ({ kind: 'days', fields: ['startDate', 'endDate'], label: t('开始时间') });

const organisationRows = (): FilterRow[] => (session.context?.isShowOrgs ? [salesOrgRow()] : []);

/**
 * Takes the address and the condition builder once, when the view is made, and returns the
 * function that GoodsList calls for each page. The conditions are built anew on each call from the
 * filter passed in.
 */
const fetchPrices =
  (url: string, conditionsOf: (filter: FilterValues) => object[]): GoodsView<PriceRecord>['fetchPage'] =>
  (pager, filter) =>
    fetchPage({ url, conditions: conditionsOf(filter), ...pager });

export const priceList = (): GoodsView<PriceRecord> => ({
  name: t('商品价格表'),
  right: 'productPriceShow',
  // Being a function, it builds the rows afresh on each call, so the organisation row follows the
  // session as it is then.
  filter: () => [named('productCode', t('商品名称')), daysRow(), ...organisationRows()],
  fetchPage: fetchPrices(router.HTTP_PRODUCT_GETPRODUCTPRICES, listPriceConditions),
  rows: (rows) => foldedRows(rows, priceRow),
});

export const customerPriceList = (): GoodsView<PriceRecord> => ({
  name: t('客户价格表'),
  right: 'agnPriceShow',
  filter: () => [named('productCode', t('商品名称')), customerRow(), daysRow(), dimensionRow(), ...organisationRows()],
  fetchPage: fetchPrices(router.HTTP_PRODUCT_GETCUSTOMERPRODUCTPRICES, customerPriceConditions),
  rows: (rows) => foldedRows(rows, priceRow),
});

export const discountList = (): GoodsView<RateRecord> => ({
  name: t('客户折扣'),
  right: 'agentSalesShow',
  // The two constants given as first are also what discountParams falls back to, so the form and
  // an untouched search agree on where they start. The label of cateageName switches to products
  // when discountType is '1'.
  filter: () => [
    customerRow(),
    named('cateageName', ({ discountType }) => (discountType?.value === '1' ? t('商品名称') : t('商品分类'))),
    dimensionRow(FIRST_DIMENSION),
    {
      kind: 'chips',
      field: 'discountType',
      label: t('折扣类型'),
      options: [
        { value: FOR_CLASSES, text: t('商品分类') },
        { value: '1', text: t('商品') },
      ],
      first: FOR_CLASSES,
    },
  ],
  fetchPage: ({ page, pageSize }, filter) =>
    fetchPage({ url: router.HTTP_PRODUCT_GETRATESBYSEARCH, params: discountParams(filter), page, pageSize }),
  rows: (rows) => foldedRows(rows, rateRow),
});
