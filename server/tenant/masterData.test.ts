/*
 * Checks that a search by category, area or settlement way also finds documents filed under a
 * descendant of the entry asked for. Each case gets a server of its own, logs in as a manager and
 * posts one query per entry of `places`. The table pairs a path with its condition names and the
 * list each of them chooses from.
 */
import { afterEach, beforeEach, expect, test } from 'vitest';
import { equals } from '../../app/conditions';
import { router } from '../../app/router';
import { waysOf } from '../orders/orderHeader';
import { type RunningServer, startServer } from '../startServer';
import { testClient } from '../testClient';
import { idOf } from './masterData';

let server: RunningServer;

beforeEach(async () => {
  server = await startServer();
});
afterEach(() => server.close());

/** Where a customer and his documents belong, after what lies above it and before what lies beside it. */
const places = {
  categories: ['流通渠道', '批发部', '便利店'],
  areas: ['华东大区', '浙江', '绍兴', '宁波'],
  settlementWays: ['银行转账', '对公转账', '个人网银'],
};

test.each<[string, Record<string, keyof typeof places>]>([
  [router.HTTP_AGENT_GETAGENTLIST, { agentCategoryId: 'categories', agentAreaId: 'areas' }],
  [
    router.HTTP_ORDER_GETALLORDERSFORCORP,
    { iAgentCategoryId: 'categories', iAgentAreaId: 'areas', settlementId: 'settlementWays' },
  ],
  [router.HTTP_DELIVERY_LISTSCHEMA, { agentCategoryId: 'categories' }],
  [router.HTTP_DELIVERY_GETDELIVERYLISTSCHEMA, { 'iAgentId.iAgentCategoryId': 'categories' }],
  [router.HTTP_SALERETURN_LISTSCHEMA, { agentCategoryId: 'categories', agentAreaId: 'areas' }],
  [router.HTTP_PAYMENT_GETPAYMENTVOUCHERSCHEMA, { agentCategoryId: 'categories', agentAreaId: 'areas' }],
])('%s finds also what lies below the entry that is asked for', async (path, conditions) => {
  const client = testClient(server.url);
  await client.login('manager');
  // Puts the orders under 对公转账 before any query runs, so that its parent 银行转账 must find them and
  // its sibling 个人网银 must not.
  for (const order of server.world.orders) {
    Object.assign(order, waysOf({ iSettlementWayId: idOf('settlementWays', '对公转账') }));
  }
  for (const [name, list] of Object.entries(conditions)) {
    const finding = places[list].map(async (entry) => {
      const query = { conditions: [equals(name, idOf(list, entry))] };
      // The same conditions stand at the top of the body and under `querySchema`, so one form of
      // request serves all the paths in the table.
      const reply = await client.post(path, { ...query, querySchema: query });
      return JSON.stringify(reply).includes('百味源') && entry;
    });
    // The last entry of a list is the sibling, hence `false`: categories must give 流通渠道, 批发部,
    // false. Names instead of `true` show which entry failed.
    expect(await Promise.all(finding), name).toEqual([...places[list].slice(0, -1), false]);
  }
});
