/*
 * Checks which document kinds visibleTypes gives to six readers. The keys are joined with spaces,
 * so a case fails on a wrong order as well as on a wrong choice.
 */
import { expect, test } from 'vitest';
import { dealerRights, managerRights } from '../../../server/people/rights';
import { type Reader, visibleTypes } from './visibleTypes';

/**
 * Turns a list of names into a rights object; a name that isn't listed reads as undefined, which
 * the rules take as a refusal.
 */
const rightsOf = (names: string[]) => Object.fromEntries(names.map((name) => [name, true as const]));

const dealer: Reader = { side: 'customer', rights: rightsOf(dealerRights), userType: 2 };
/**
 * Differs from the dealer in side, rights and userType. As env stays unset, agentWithdrawalList is
 * still expected here.
 */
const onBehalf: Reader = { ...dealer, side: 'onBehalf', rights: rightsOf(managerRights), userType: 1 };

test.each<[string, Reader, string | undefined, string]>([
  [
    'a dealer',
    dealer,
    undefined,
    'salesOrder deliveryOrder saleReturnOrder expenseOrders refundOrderList rebateOrderList agentWithdrawalList',
  ],
  [
    'a dealer who may only return goods',
    { ...dealer, rights: { agentRetunListShow: true }, env: 'q9x' },
    undefined,
    'saleReturnOrder',
  ],
  ['a dealer who may see nothing', { ...dealer, rights: {}, env: 'q9x' }, undefined, 'salesOrder'],
  ['a manager for a customer', onBehalf, undefined, 'salesOrder deliveryOrder agentWithdrawalList'],
  [
    'a user of a business unit',
    { ...dealer, isBiz: true, env: 'q9x' },
    undefined,
    'salesOrder deliveryOrder saleReturnOrder',
  ],
  ['one who was led to it', { ...dealer, rights: {}, env: 'q9x' }, 'refundOrderList', 'refundOrderList'],
])('%s chooses from what he may see', (_, reader, asked, keys) => {
  expect(visibleTypes(reader, asked).join(' ')).toBe(keys);
});
