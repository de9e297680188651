/*
 * Checks which kinds of documents a reader is offered, and in what order. The rows of the table
 * build on one manager, and the keys are joined into a string before they are compared, so that a
 * missing, an extra or a displaced one fails alike. The last test turns to the money tab, where
 * rights alone decide.
 */
import { expect, test } from 'vitest';
import { managerRights } from '../../server/people/rights';
import { type Reader, visibleMoney, visibleTypes } from './visibleTypes';

/**
 * A right that is not named is absent rather than false, so a rule reads undefined for it.
 */
const rightsOf = (names: string[]) => Object.fromEntries(names.map((name) => [name, true as const]));

/**
 * His rights come from the server's own list, so a change there can alter the keys expected below.
 */
const manager: Reader = {
  rights: rightsOf(managerRights),
  hasPresales: false,
  runsChannel: false,
  worksForUnit: false,
};

test.each<[string, Reader, string | undefined, string]>([
  ['a manager', manager, undefined, 'salesOrder deliveryOrder saleReturnOrder expenseOrders withdrawalOrderList'],
  [
    'a manager who runs a channel',
    { ...manager, runsChannel: true, hasPresales: true },
    undefined,
    'salesOrder preSaleOrders deliveryOrder saleReturnOrder receiptOrder expenseOrders refundOrderList rebateOrderList ' +
      'withdrawalOrderList',
  ],
  [
    'a manager of one unit',
    { ...manager, worksForUnit: true },
    undefined,
    'salesOrder deliveryOrder saleReturnOrder withdrawalOrderList',
  ],
  [
    'one who may only see withdrawals',
    { ...manager, rights: { withdrawalList: true } },
    undefined,
    'withdrawalOrderList',
  ],
  [
    'one who was led to what others have a tab for',
    { ...manager, rights: { orderList: true, rebateMoney: true } },
    'rebateOrderList',
    'salesOrder rebateOrderList',
  ],
  [
    'one who was led to what he has no right to',
    { ...manager, rights: { orderList: true } },
    'withdrawalOrderList',
    'salesOrder',
  ],
])('%s chooses from what he may see', (_, reader, asked, keys) => {
  expect(visibleTypes(reader, asked).join(' ')).toBe(keys);
});

test('either right to rebates is enough', () => {
  expect(visibleMoney({ rebateProduct: true })).toEqual(['rebateOrderList']);
  // Refunds come first although rebateMoney is named first: the order follows the rules, not the
  // rights.
  expect(visibleMoney({ rebateMoney: true, refundList: true })).toEqual(['refundOrderList', 'rebateOrderList']);
});
