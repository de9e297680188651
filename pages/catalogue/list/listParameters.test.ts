/*
 * Checks how the state of a list becomes a request: which endpoint serves a kind, which parameters
 * go out and how sorting turns round. The parameters are run through the real address builder, so
 * the cases show what ends up in the address and not just the object before it. The last two tests
 * cover the merging of filter choices.
 */
import { describe, expect, test } from 'vitest';
import { requestAddress } from '../../../app/request';
import { addChoices, emptyFilter, offeredOf } from '../filter/productFilter';
import { endpointOf, type ListState, listParameters, nextSort } from './listParameters';

/**
 * Months count from 0, so this is 31 March, and 30 days earlier is 1 March. At 23:30 a date
 * formatted in UTC would already be 1 April in zones west of Greenwich.
 */
const today = new Date(2026, 2, 31, 23, 30);

/** What reaches the server beside the page size and `needPrice`. */
function sent(state: Partial<ListState>): Record<string, string> {
  // The case without any state expects nothing to be left, so undefined and empty values have to
  // vanish on the way into the address.
  const params = listParameters({ keyword: '', filter: emptyFilter(), ...state }, today);
  const address = requestAddress('http://server', 'list', { lang: 'zh-cn' } as never, params);
  const { language, terminal, clientType, pageSize, needPrice, ...rest } = Object.fromEntries(
    new URL(address).searchParams,
  );
  return rest;
}

// Quick add matters only to kinds without an endpoint of their own: advProduct keeps its path even
// with true.
test.each([
  [undefined, false, 'getMUpProducts'],
  ['allProduct', true, 'getQiuckAllProducts'],
  ['searchProduct', false, 'getMUpProducts'],
  ['haveInventory', true, 'getQiuckAllProducts'],
  ['advProduct', true, 'getRecommendedProducts'],
  ['favoriteProduct', false, 'getProductFavoritePage'],
  ['promotionProducts', true, 'getPromotionProducts'],
  ['historyProduct', false, 'getHistoryPage'],
  ['recentBuyProduct', true, 'getMRecentBuyProduct'],
  ['somethingElse', false, 'getMUpProducts'],
])('products of the kind %s, with quick add %s, come from %s', (kind, quickAdd, path) => {
  // The name must end the address or be followed by "?", so a longer name with the same beginning
  // doesn't pass.
  expect(endpointOf(kind, quickAdd)).toMatch(new RegExp(`/${path}(\\?|$)`));
});

describe('the query of a list', () => {
  const filter = emptyFilter();
  test.each<[string, Partial<ListState>, Record<string, string>]>([
    ['says nothing about what is not chosen', {}, {}],
    ['asks for what is in stock', { kind: 'haveInventory' }, { haveInventory: 'true' }],
    [
      'asks for the purchases of 30 days',
      { kind: 'recentBuyProduct' },
      { startDate: '2026-03-01', endDate: '2026-03-31' },
    ],
    [
      'joins the choices of a row by "," and rows by "|"',
      {
        filter: {
          ...filter,
          specItems: { 颜色: [3, 5], 尺码: [], 包装: [7] },
          paramValues: { 产地: [], 储存方式: ['常温'] },
          brands: [
            { id: 12, name: '茶见' },
            { id: 4, name: '山泉' },
          ],
        },
      },
      { specItemIds: '3,5|7', paramValues: '常温', brandId: '12,4' },
    ],
    [
      'names the class',
      { keyword: '茶 & 水', filter: { ...filter, category: { id: 9, name: '饮料' } } },
      { keyword: '茶 & 水', classid: '9' },
    ],
    [
      'names the class in which a brand was opened apart',
      { filter: { ...filter, brands: [{ id: 4, name: '山泉' }], category: { id: 2, ofBrand: true } } },
      { brandId: '4', cid: '2' },
    ],
    ['sorts', { sort: { order: 'salePrice', orderDirection: 'ASC' } }, { order: 'salePrice', orderDirection: 'ASC' }],
  ])('%s', (_, state, query) => {
    // Compares all that is left, so a surplus parameter fails a case just as a missing one does.
    expect(sent(state)).toEqual(query);
  });
});

test('the sort direction is shared by both keys', () => {
  const sales = nextSort(undefined, 'sales');
  const price = nextSort(sales, 'salePrice');
  // The second tap goes to the other key and still turns DESC into ASC.
  expect(
    [sales, price, nextSort(price, 'salePrice')].map(({ order, orderDirection }) => `${order} ${orderDirection}`),
  ).toEqual(['sales DESC', 'salePrice ASC', 'salePrice DESC']);
});

test('of the choices stay those that another class offers, too', () => {
  // 3 goes because only 5 and 7 are offered; 尺码 isn't offered at all, yet keeps its key with an
  // empty list.
  expect(offeredOf({ 颜色: [3, 5], 尺码: [9] }, { 颜色: [5, 7] })).toEqual({ 颜色: [5], 尺码: [] });
});

test('choices add to those of the same name, each once', () => {
  // 3 is in both and isn't doubled; the new 7 follows the choices already made.
  expect(addChoices({ 颜色: [3, 5] }, { 颜色: [7, 3], 尺码: [9] })).toEqual({ 颜色: [3, 5, 7], 尺码: [9] });
});
