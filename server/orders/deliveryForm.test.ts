/*
 * Checks over HTTP that a delivery is only written by those who may, within what its order has
 * left, and while it waits. Clients send forms as the app would, and the tests then look straight
 * into the server's world to see what was stored. They rely on the seeded orders and on the
 * numbers of the seeded deliveries.
 */
import { afterEach, beforeEach, expect, test } from 'vitest';
import { router } from '../../app/router';
import type { Delivery } from '../../records/delivery';
import type { OrderRebate } from '../../records/rebate';
import { type RunningServer, startServer } from '../startServer';
import { testClient } from '../testClient';

let server: RunningServer;

// Each test gets a server of its own, as they change orders and deliveries in its memory.
beforeEach(async () => {
  server = await startServer();
});

afterEach(() => server.close());

/** 48 boxes of milk at 5.20 are left of it. */
const cOrderNo = 'XSDD-2001-0003';
const noRight = '您没有此操作的权限';

/** As it is sent: nobody has remarked anything. */
const withoutRemarks = (delivery: Delivery): Delivery => ({
  ...delivery,
  oShippingMemo: { cRemark: '' },
  oDeliveryDetails: delivery.oDeliveryDetails.map((line) => ({ ...line, cRemark: '' })),
});

// Each case spoils a valid form in one point. The dealer and the clerk change nothing, so only the
// missing right can refuse them.
test.each<[string, string, (delivery: Delivery) => void]>([
  ['dealer', noRight, () => {}],
  ['clerk', noRight, () => {}],
  [
    'manager',
    '澄湖牧场娟姗纯牛奶 250ml最多还可发货48盒',
    ({ oDeliveryDetails: [line] }) => Object.assign(line!, { iSendQuantity: 49 }),
  ],
  [
    'manager',
    '整单返利金额超过订单未发货的返利',
    (delivery) => Object.assign(delivery, { fRebateToOrderMoney: 60.01 }),
  ],
  ['manager', '抵现返利金额超过订单未发货的返利', (delivery) => Object.assign(delivery, { fRebateToCashMoney: 0.01 })],
])('what %s may not send is refused: %s', async (user, message, change) => {
  const order = server.world.orders.find((one) => one.cOrderNo === cOrderNo)!;
  // Replaces all rebates of the order, so there is none of the cash kind and even 0.01 of it is
  // too much.
  order.oRebates = [{ cUseWayCode: 'TOORDER', fOrderRebateMoney: 60 } as OrderRebate];
  // The manager fetches the form in each case, because fetching it takes the same right as sending
  // it.
  const manager = testClient(server.url);
  await manager.login('manager');
  const { data } = await manager.get<Delivery>(router.HTTP_DELIVERY_CREATE, { cOrderNo });
  const delivery = withoutRemarks(data);
  // 48 at 5.20 make 249.6, less the rebate of 60.
  expect(delivery).toMatchObject({ fTotalMoney: 249.6, fRebateToOrderMoney: 60, fRealMoney: 189.6 });
  change(delivery);
  const client = testClient(server.url);
  await client.login(user);
  const before = server.world.deliveries.length;
  expect(await client.post(router.HTTP_DELIVERY_SUBMIT, { delivery })).toMatchObject({ code: 999, message });
  expect(server.world.deliveries).toHaveLength(before);
});

test('a delivery that waits can be changed up to what is left besides it, an audited one no more', async () => {
  const client = testClient(server.url);
  await client.login('manager');
  const modify = async (cDeliveryNo: string, iSendQuantity: number) => {
    const { data } = await client.get<Delivery>(router.HTTP_DELIVERY_LOAD, { cDeliveryNo });
    const oDeliveryDetails = data.oDeliveryDetails.map((line) => ({ ...line, iSendQuantity }));
    return client.post(router.HTTP_DELIVERY_MODIFY, { delivery: withoutRemarks({ ...data, oDeliveryDetails }) });
  };
  // The delivery holds 48 itself and 48 more are left, so 96 is the most it can take.
  expect(await modify('FHDD-2001-0004', 96)).toMatchObject({ code: 200 });
  // Still the last one, since a change is written into the stored delivery.
  expect(server.world.deliveries.at(-1)).toMatchObject({ cDeliveryNo: 'FHDD-2001-0004', fTotalMoney: 499.2 });
  expect(await modify('FHDD-2001-0003', 1)).toMatchObject({ message: '发货单已发货，不能进行此操作' });
});
