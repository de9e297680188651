/*
 * Checks how filter values become request conditions and parameters, without a server: prices
 * first, then discounts, then stock.
 */
import { expect, test } from 'vitest';
import type { FilterValues } from '../../services/filters/filterForm';
import { customerPriceConditions, discountParams, listPriceConditions, stockParams } from './queries';

/**
 * Wraps plain texts the way the filter holds them: { productCode: 'SP' } becomes { productCode: {
 * value: 'SP' } }.
 */
const values = (fields: Record<string, string>): FilterValues =>
  Object.fromEntries(Object.entries(fields).map(([field, value]) => [field, { value }]));

const days = { startDate: '2026-06-01', endDate: '2026-06-30' };

test('prices are searched for with what was filled in', () => {
  // toMatchObject ignores extra fields but demands the same number and order of conditions. The
  // organisation goes in as '120' and comes out as the number 120.
  expect(listPriceConditions(values({ productCode: '山核桃', ...days, salesOrgId: '120' }))).toMatchObject([
    { name: 'productName', conditionType: 'like', valueType: 'STRING', v1: '山核桃' },
    { name: 'conditionDate', conditionType: 'between', valueType: 'LOCALDATETIME', v1: '2026-06-01', v2: '2026-06-30' },
    { name: 'saleOrgId', conditionType: 'eq', valueType: 'LONG', v1: 120 },
  ]);
  expect(customerPriceConditions(values({ productCode: 'SP', priceType: '2', agentName: '酒楼' }))).toMatchObject([
    { name: 'productCode', v1: 'SP' },
    { name: 'type', conditionType: 'eq', valueType: 'LONG', v1: 2 },
    { name: 'agent.name', v1: '酒楼' },
  ]);
  // A last day without a first one yields no condition at all.
  expect(listPriceConditions(values({ endDate: '2026-06-30' }))).toEqual([]);
});

test('discounts are those of one dimension, for classes unless products are chosen', () => {
  // An empty filter falls back to the first dimension and to classes.
  expect(discountParams({})).toMatchObject({ type: '1', isProductClass: '0' });
  expect(discountParams(values({ priceType: '3', discountType: '1' }))).toMatchObject({
    type: '3',
    isProductClass: '1',
  });
});

test('warehouses are only asked for where the tenant keeps several', () => {
  const filter = values({ exsits: 'true', stockType: '601', isCehckAllStock: 'true', startInventory: '5' });
  expect(stockParams(filter, true)).toMatchObject({
    exsits: true,
    iStockId: '601',
    searchTotalStock: true,
    startNum: '5',
  });
  // The same filter as above: the flag alone drops warehouse '601' and the total search, while
  // exsits stays.
  expect(stockParams(filter, false)).toMatchObject({ exsits: true, iStockId: '', searchTotalStock: false });
});
