/*
 * Sends requests about returns to a running server and checks the replies along with the returns
 * it holds. A table of forbidden steps comes first, then a manager who acts for a customer, then
 * the limits on quantity, price and amount when a return is saved. Each test has a server of its
 * own, started before it and closed after it.
 */
import { afterEach, beforeEach, expect, test } from 'vitest';
import { router } from '../../app/router';
import type { SaleReturn } from '../../records/saleReturn';
import { type RunningServer, startServer } from '../startServer';
import { testClient } from '../testClient';

let server: RunningServer;

beforeEach(async () => {
  server = await startServer();
});

afterEach(() => server.close());

const noRight = '您没有此操作的权限';
/**
 * The numbers depend on the order of the calls in seedReturns. The finished first return is
 * skipped by the empty place in the pattern.
 */
const [, refused, onItsWay, approved, submitted] = [1, 2, 3, 4, 5].map((number) => `THD-2001-000${number}`);

test.each<[string, string, string | undefined, string]>([
  ['dealer', router.HTTP_SALERETURN_APPROVE, submitted, noRight],
  ['clerk', router.HTTP_SALERETURN_APPROVE, submitted, noRight],
  ['manager', router.HTTP_SALERETURN_APPROVE, refused, '退货单已驳回，不能进行此操作'],
  ['platform', router.HTTP_SALERETURN_APPROVE, submitted, '单据不存在'],
  ['dealer', router.HTTP_SALERETURN_OPPOSE, submitted, noRight],
  ['manager', router.HTTP_SALERETURN_OPPOSE, submitted, '请输入驳回理由'],
  ['manager', router.HTTP_SALERETURN_DEL, submitted, noRight],
  ['hidden', router.HTTP_SALERETURN_DEL, submitted, '单据不存在'],
  ['dealer', router.HTTP_SALERETURN_DEL, approved, '退货单待退货，不能进行此操作'],
  ['dealer', router.HTTP_SALERETURN_CONFIRMBACK, approved, noRight],
  ['manager', router.HTTP_SALERETURN_BACK, approved, noRight],
  ['dealer', router.HTTP_SALERETURN_CONFIRM, onItsWay, noRight],
])('what %s may not do is refused without any button, too: %s %s', async (user, path, cSaleReturnNo, message) => {
  const client = testClient(server.url);
  await client.login(user);
  // A deep copy, because the list is the server's live one and would equal itself even after a
  // change.
  const before = structuredClone(server.world.returns);
  expect(await client.post(path, { cSaleReturnNo })).toMatchObject({ code: 999, message });
  expect(server.world.returns).toEqual(before);
});

test('a manager sends goods back on behalf of their customer, but then doesn’t take them', async () => {
  const client = testClient(server.url);
  await client.login('manager');
  // Puts the manager in the place of customer 2001, which opens the step that the table above
  // refuses them for the same return.
  const insteadAgent = { agentId: 2001, agentRelationId: 20010 };
  Object.assign(client.sender, { isAgentOrder: true, iAgentId: 2001, insteadAgent });
  expect(await client.post(router.HTTP_SALERETURN_BACK, { cSaleReturnNo: approved })).toMatchObject({ code: 200 });
  expect(await client.post(router.HTTP_SALERETURN_CONFIRM, { cSaleReturnNo: approved })).toMatchObject({
    message: noRight,
  });
});

test('no more is given back than was received, and at no higher price', async () => {
  const client = testClient(server.url);
  await client.login('dealer');
  const reply = await client.get<SaleReturn>(router.HTTP_SALERETURN_GETNEWSALERETURN, { cOrderNo: 'XSDD-2001-0001' });
  const draft = { ...reply.data, cReasonMark: '包装破损' };
  const [line] = draft.oSaleReturnDetails as [SaleReturn['oSaleReturnDetails'][number]];
  // Changes the line only. The price blocks stay those of the full 40 pieces.
  const save = (change: Partial<typeof line>) => {
    const oSaleReturnDetails = [{ ...line, ...change }];
    return client.post(router.HTTP_SALERETURN_SAVE, { saleReturn: { ...draft, oSaleReturnDetails } });
  };
  expect(line.fReturnQuantity).toBe(40);
  expect(await save({ fReturnQuantity: 41 })).toMatchObject({ message: expect.stringContaining('最多还能退40') });
  expect(await save({ fTransactionPrice: 99_999 })).toMatchObject({ message: '退货价格不能超过成交价' });
  // 39 pieces are within the limit, but the block that is sent along still asks for the amount of
  // 40.
  expect(await save({ fReturnQuantity: 39 })).toMatchObject({ message: '退货金额有误，请重新填写' });
  // The five seeded returns: no refused save has added one.
  expect(server.world.returns).toHaveLength(5);
});
