/*
 * Runs the manager's lists against a started server and compares them with what other parts of it
 * say. Prices are checked against a real order, stock per warehouse against its total, and the
 * merchants' list against the full one. Each test gets its own server and a client logged in as
 * manager; some then change the sender, the login or the server's world directly.
 */
import { afterEach, beforeEach, expect, test } from 'vitest';
import { contains } from '../../app/conditions';
import { router } from '../../app/router';
import type { Order } from '../../records/order';
import { type RunningServer, startServer } from '../startServer';
import { testClient } from '../testClient';
import { sample } from './catalogueSeed';

let server: RunningServer;
let client: ReturnType<typeof testClient>;

beforeEach(async () => {
  server = await startServer();
  client = testClient(server.url);
  await client.login('manager');
});
afterEach(() => server.close());

const pager = { pageIndex: 1, pageSize: 20 };

test('what a manager reads of customer prices is what the customer pays', async () => {
  const { bizProductId, bizId, saleOrgId, lsProductSkus, cName } = sample.tiers;
  const { data: prices } = await client.post<{ content: object[] }>(router.HTTP_PRODUCT_GETCUSTOMERPRODUCTPRICES, {
    conditions: [contains('productCode', cName), contains('agent.name', '职工食堂')],
    pager,
  });
  expect(prices.content).toMatchObject([
    { lowerLimit: 0, price: 113.52 },
    { lowerLimit: 10, price: 107.84 },
    { lowerLimit: 50, price: 102.17 },
  ]);

  // The same part of the name picks the customer here and in the price conditions above, so both
  // halves speak of one customer.
  const { agentId, relations } = server.world.company.customers.find(({ name }) => name.includes('职工食堂'))!;
  const insteadAgent = { agentId, agentRelationId: relations[0]!.id };
  // This must come before the order is generated: the manager then orders in the customer's place.
  Object.assign(client.sender, { isAgentOrder: true, iAgentId: agentId, insteadAgent });
  // A quantity of 12 reaches the limit of 10 but not that of 50, so the second tier's 107.84 is
  // expected.
  const items = [{ iSKUId: lsProductSkus[0]!.id, iQuantity: 12, bizId, bizProductId, saleOrgId }];
  await client.post(router.HTTP_ORDER_GENERATEORDER, { items });
  const { data: order } = await client.get<Order>(router.HTTP_ORDER_GETNEWORDER);
  expect(order.oOrderDetails).toMatchObject([{ fSalePrice: 107.84 }]);
});

test('the stock of all warehouses adds up, less what is ordered', async () => {
  const levels = async () => {
    const params = { keyword: sample.plain.cCode, exsits: true, ...pager };
    const reply = await client.get<{ data: Record<string, number>[] }>(router.HTTP_PRODUCT_GETINVENTORIES, params);
    return reply.data.data;
  };
  const [total] = await levels();
  // With nothing ordered, the subtraction below would prove little.
  expect(total!.iUsedInventory).toBeGreaterThan(0);
  expect(total!.iNotUsedInventory).toBe(total!.iInventory! - total!.iUsedInventory!);

  // The option is switched on in the running server, so the same request now gives one row per
  // warehouse instead of the total.
  server.world.tenant.options.OPENSTOCK = true;
  const parts = await levels();
  expect(parts).toHaveLength(3);
  for (const field of ['iInventory', 'iUsedInventory', 'iNotUsedInventory'])
    expect(parts.reduce((sum, part) => sum + part[field]!, 0)).toBe(total![field]);
});

test('what others sell through a company is listed apart from all its goods', async () => {
  await client.login('platform');
  // Reduces the first page to its distinct `bizId` values in order of appearance; `toEqual`
  // therefore checks the order of the units too.
  const units = async (more: object) => {
    const body = { status: '-1', keyword: '八角', ...pager, ...more };
    const reply = await client.post<{ data: { bizId: number }[] }>(router.HTTP_PRODUCT_GETMACORPPRODUCTS, body);
    return [...new Set(reply.data.data.map(({ bizId }) => bizId))];
  };
  expect(await units({ needPrice: true })).toEqual([11, 12]);
  // The company's first unit, 11, drops out and leaves 12.
  expect(await units({ bizSelfProduct: true })).toEqual([12]);
});
