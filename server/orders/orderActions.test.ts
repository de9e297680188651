/*
 * Checks over HTTP that the server itself refuses forbidden order, payment and delivery actions,
 * and that a refusal leaves the data as it was. One server serves all the cases, which works
 * because none of them may change its world.
 */
import { afterAll, beforeAll, expect, test } from 'vitest';
import { format, router } from '../../app/router';
import { type RunningServer, startServer } from '../startServer';
import { testClient } from '../testClient';

let server: RunningServer;

beforeAll(async () => {
  server = await startServer();
});

afterAll(() => server.close());

const noRight = '您没有此操作的权限';
const submitted = 'XSDD-2001-0004';
const ended = 'XSDD-2001-0001';
const confirm = format(router.HTTP_ORDER_ORDERBATCHCONFIRM, 'true');
const memo = { opposeMemo: '缺货', cMemo: '缺货' };

// Each row holds the user, path, body and expected message. The third mixes an order that could be
// confirmed with one that has ended, so it also shows that a batch is refused as a whole. Some
// users are told that the order doesn't exist instead of that they lack the right.
test.each<[string, string, object, string]>([
  ['dealer', confirm, { orderNos: [submitted] }, noRight],
  ['clerk', confirm, { orderNos: [submitted] }, noRight],
  ['manager', confirm, { orderNos: [submitted, ended] }, '订单已完成，不能进行此操作'],
  ['platform', confirm, { orderNos: [submitted] }, '单据不存在'],
  ['dealer', router.HTTP_ORDER_OPPOSE, { cOrderNo: submitted, ...memo }, noRight],
  ['manager', router.HTTP_ORDER_OPPOSE, { cOrderNo: submitted, opposeMemo: ' ' }, '请输入驳回理由'],
  ['manager', router.HTTP_ORDER_DEL, { cOrderNo: submitted }, noRight],
  ['hidden', router.HTTP_ORDER_DEL, { cOrderNo: submitted }, '单据不存在'],
  ['manager', router.HTTP_ORDER_CONFIRMBACK, { cOrderNo: submitted }, '订单待确认，不能进行此操作'],
  ['dealer', router.HTTP_ORDER_CLOSE, { cOrderNo: 'XSDD-2001-0003', ...memo }, noRight],
  ['dealer', router.HTTP_ORDER_MODIFYSENDDATE, { cOrderNo: submitted, dSendDate: '2099-01-01' }, noRight],
  ['dealer', router.HTTP_PAYMENT_ONEKEYPAYMENT, { voucherNos: [submitted] }, noRight],
  ['dealer', router.HTTP_DELIVERY_BATCHDELIVERY, { orderNos: ['XSDD-2001-0003'] }, noRight],
  ['dealer', router.HTTP_DELIVERY_CONFIRM, { cDeliveryNos: ['FHDD-2001-0004'] }, noRight],
  ['manager', router.HTTP_DELIVERY_TACK, { deliveryNo: 'FHDD-2001-0003' }, noRight],
])('what %s may not do is refused without any button, too: %s %j', async (user, path, body, message) => {
  const client = testClient(server.url);
  await client.login(user);
  // The server's world is reachable from the test and may be changed in place, so a deep copy is
  // needed: plain references would be compared with themselves and always match.
  const before = structuredClone([server.world.orders, server.world.deliveries, server.world.payments]);
  expect(await client.post(path, body)).toMatchObject({ code: 999, message });
  expect([server.world.orders, server.world.deliveries, server.world.payments]).toEqual(before);
});
