import { expect, test } from 'vitest';
import { testCorpAut } from './corpRights';

test.each([
  ['agentRegion', 'agentArea'],
  ['agentType', 'agentCategroy'],
  ['commodityList', 'inventoryShow'],
  ['orderList|expenseOrderList|returnedPurchaseList', 'returnedPurchaseList'],
])('%s is open to holders of %s', (name, right) => {
  expect(testCorpAut(name, { [right]: true }).state).toBe(true);
  expect(testCorpAut(name, { somethingElse: true }).state).toBe(false);
});

test('rights that are missing grant nothing that is listed', () => {
  for (const rights of [undefined, null, 100, {}]) {
    expect(testCorpAut('orderConfirm', rights)).toEqual({ state: false, errMessage: '没有确认订单权限!' });
    expect(testCorpAut('orderDetail', rights)).toMatchObject({ state: false, isDashboard: true });
    expect(testCorpAut('channelIndex', rights)).toEqual({ state: true });
  }
});
