/*
 * Checks the state of a rebate at a fixed moment, including which rule wins when several apply and
 * which quantity counts for goods.
 */
import { expect, test } from 'vitest';
import type { RebateRow } from '../../../records/rebate';
import { rebateState } from './rebateState';

/**
 * Noon on 15 June: an end date of that day has already begun at midnight, one of 16 June hasn't.
 */
const now = new Date(2020, 5, 15, 12);

test.each<[string, Partial<RebateRow>, string]>([
  ['used up and over', { fSurplusMoney: '0.00', dValidEndDate: '2020-01-01 00:00:00' }, 'FINISH'],
  ['on its last day', { fSurplusMoney: 5, dValidEndDate: '2020-06-15 23:59:59' }, 'TIMEOUT'],
  ['on the day before', { fSurplusMoney: 5, dValidEndDate: '2020-06-16 00:00:00' }, 'USABLE'],
  ['without limit', { fSurplusMoney: 5 }, 'USABLE'],
  ['in goods, of which some are left', { cUseWayCode: 'NUMBERPRODUCT', iSurplusQuantity: 3 }, 'USABLE'],
  ['in goods, all taken', { cUseWayCode: 'NUMBERPRODUCT', iSurplusQuantity: 0, fSurplusMoney: 5 }, 'FINISH'],
])('a rebate %s', (_, row, state) => {
  expect(rebateState({ cUseWayCode: 'TOORDER', ...row } as RebateRow, now)).toBe(state);
});
