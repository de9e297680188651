/*
 * Plays through the life of an order over HTTP, from draft to pricing, submission and later
 * changes, against a server that runs beside the tests. A draft is generated and read back,
 * perhaps priced anew, and then submitted; each step takes the order that the step before it
 * returned. Replies show what a client sees, while server.world lets the tests look at stored
 * orders and the cart, or change them directly. Who is logged in on the shared client decides what
 * the server accepts, so the order of logins matters within a test.
 */
import { afterEach, beforeEach, describe, expect, it } from 'vitest';
import { equals } from '../../app/conditions';
import { format, router } from '../../app/router';
import type { OrderCoupons } from '../../records/coupon';
import type { Order, OrderDetail } from '../../records/order';
import type { SkuLineItem } from '../../records/product';
import type { UsableRebate } from '../../records/rebate';
import type { Article } from '../goods/articles';
import { sample } from '../goods/catalogueSeed';
import { type RunningServer, startServer } from '../startServer';
import { testClient } from '../testClient';
import { putInCart } from './cart';

const grocer = 2001;
let server: RunningServer;
let client: ReturnType<typeof testClient>;

// Tests change the world, so each one gets a server of its own. Order numbers rely on this: two
// tests both expect XSDD-2001-0006 as the next number of customer 2001.
beforeEach(async () => {
  server = await startServer();
  client = testClient(server.url);
  await client.login('dealer');
});
afterEach(() => server.close());

/**
 * Takes the first SKU, so the article must have at least one. Whatever is in rest comes last and
 * wins, which is how a cart line passes its id along.
 */
const item = (article: Article, iQuantity: number, rest: Partial<SkuLineItem> = {}): SkuLineItem => ({
  iSKUId: article.lsProductSkus[0]!.id,
  iQuantity,
  bizProductId: article.bizProductId,
  saleOrgId: article.saleOrgId,
  ...rest,
});

/**
 * Generating and reading are two requests: the server holds the draft for whoever is logged in,
 * and the second request fetches it. It stays there until the order is submitted, so a refused
 * submission leaves it readable.
 */
async function draft(...items: SkuLineItem[]): Promise<Order> {
  await client.post(router.HTTP_ORDER_GENERATEORDER, { items });
  return (await client.get<Order>(router.HTTP_ORDER_GETNEWORDER)).data;
}

/**
 * Hands on the data alone, so a refusal can't be told from its result. Where the code or message
 * of a refused pricing matters, post directly instead.
 */
const recompute = async (order: Order, address: string = router.HTTP_ORDER_COMPUTEPROMOTION) =>
  (await client.post<Order>(address, { order })).data;
/**
 * The body names the order neworder here, but order when it is priced. The whole reply comes back,
 * because many tests check its code.
 */
const submit = (neworder: Order, address: string = router.HTTP_ORDER_SUBMIT) =>
  client.post<Order>(address, { neworder });
/**
 * The array is new, but the orders in it are the stored ones: setting a status on one of them
 * changes the world of the server.
 */
const ordersOf = (agentId: number) => server.world.orders.filter(({ iAgentId }) => iAgentId === agentId);
/**
 * Boils lines down to type, product and quantity, in their given sequence, so that comparisons
 * also notice a line that moved.
 */
const kinds = ({ oOrderDetails }: Order) =>
  oOrderDetails.map(({ cOrderProductType, iProductId, iQuantity }) => [cOrderProductType, iProductId, iQuantity]);

describe('an order from the cart', () => {
  it('is made once, however often it is sent, and takes its lines out of the cart', async () => {
    const { world } = server;
    for (const article of [sample.plain, sample.twoSpecs, sample.oneSpec]) putInCart(world.cart, grocer, article, 24);
    const lines = world.cart.lines.filter(({ agentId }) => agentId === grocer);
    // The ids tie the items to their cart lines. Picking them by index works only because the
    // articles were put in as plain, twoSpecs, oneSpec and the customer had no lines before.
    const items = [sample.plain, sample.twoSpecs].map((article, index) => item(article, 24, { id: lines[index]!.id }));
    await client.post(router.HTTP_ORDER_GENERATEORDERBYSHOPPINGCART, { items });
    const { data: order } = await client.get<Order>(router.HTTP_ORDER_GETNEWORDER);
    const before = ordersOf(grocer).length;

    // While the order is being written, more of a product comes into the cart, and one is taken off the order.
    putInCart(world.cart, grocer, sample.plain, 6);
    const changed = await recompute({ ...order, oOrderDetails: order.oOrderDetails.slice(0, 1), bClearGiveaway: true });
    // The remark is added after pricing, since a priced order comes back without its cRemark.
    const sent = { ...changed, cRemark: '下午送' };
    const { data: first } = await submit(sent);
    const { data: second } = await submit(sent);
    expect(first).toMatchObject({ cOrderNo: 'XSDD-2001-0006', cNextStatus: 'CONFIRMORDER', fPayMoney: 787.2 });
    // Sending the same order again answers with the number of the first one, and the customer has
    // just one order more.
    expect(second.cOrderNo).toBe(first.cOrderNo);
    expect(ordersOf(grocer)).toHaveLength(before + 1);
    expect(ordersOf(grocer).at(-1)!.oOrderMemos).toMatchObject([{ cRemark: '下午送' }]);
    // Only what was really ordered leaves the cart. Of plain there were 24 + 6 = 30, and 24 were
    // ordered, so 6 stay. The line of twoSpecs was taken off the order before it was sent and
    // stays whole, as does oneSpec, which was never part of it.
    const left = world.cart.lines.filter(({ agentId }) => agentId === grocer);
    expect(left.map(({ iSKUId, iQuantity }) => [iSKUId, iQuantity])).toEqual([
      [sample.plain.lsProductSkus[0]!.id, 6],
      [sample.twoSpecs.lsProductSkus[0]!.id, 24],
      [sample.oneSpec.lsProductSkus[0]!.id, 24],
    ]);
    // A submitted draft is gone, so there is nothing left to read.
    expect(await client.get(router.HTTP_ORDER_GETNEWORDER)).toMatchObject({ code: 999 });
  });

  it('uses up rebates, coupon, points, credit and stock; what is rejected gives them back', async () => {
    const order = await draft(item(sample.plain, 40));
    // Asks what the customer could still use, from the viewpoint of the given order. With an order
    // number, the server leaves that order out of the count; a draft has none, so there every
    // counting order reduces what is left.
    const held = async (given: Order) => {
      const [{ data: rebates }, { data: coupons }, { data: points }, { data: credit }] = await Promise.all([
        client.post<{ data: UsableRebate[] }>(format(router.HTTP_REBATE_GETUSABLEREBATESFORALL, 10, 1), {
          order: given,
        }),
        client.post<OrderCoupons>(router.HTTP_ORDER_GETORDEVALIDCOUPONS, { order: given }),
        client.get<object>(format(router.HTTP_ORDER_GETUSEABLEPOINTS, grocer), { orderno: given.cOrderNo }),
        recompute(given).then(({ oAgent }) => ({ data: oAgent.iCreditValue })),
      ]);
      const goods = rebates.data.find(({ cUseWayCode }) => cUseWayCode === 'NUMBERPRODUCT');
      return {
        rebate: rebates.data[0]!.fSurplusMoney,
        goods: goods?.lsRebateReturnProducts?.[0]?.iSurplusQuantity,
        coupons: coupons.usable.length,
        ...points,
        credit,
      };
    };
    const before = await held(order);
    const { twoSpecs } = sample;
    // This line is paid for by a rebate of goods, which iRebateReturnProductId names. It is no
    // complete order line, hence the cast below.
    const goods = { ...item(twoSpecs, 12), iProductId: twoSpecs.id, iRebateReturnProductId: 80040 };
    const { data: priced } = await client.post<Order>(router.HTTP_ORDER_CALCORDERRATE, {
      order: {
        ...order,
        oOrderDetails: [...order.oOrderDetails, goods as unknown as OrderDetail],
        oRebates: [{ cRebateNo: 'FL-2001-8001', cUseWayCode: 'TOPRODUCT', fOrderRebateMoney: 100 }],
        orderCoupons: [{ couponPk: 'YHQ-0001', type: 1, title: '' }],
        iPoints: 800,
      },
    });
    // The coupon takes off its 30, and 800 points are worth 8. Of the rebates, 100 is the money
    // rebate, and the remaining 81.6 goes with the twelve returned pieces.
    expect(priced).toMatchObject({ fRebateMoney: 181.6, fCouponsMoney: 30, fPointsMoney: 8 });
    const { data: saved } = await submit(priced);
    // YHQ-0001 is good for one order only, so it is no longer among the usable coupons once the
    // order is submitted.
    const after = { ...before, rebate: 580, goods: 36, coupons: 2, maxPoints: 36000 };
    // Asked for the draft, which has no number, so the submitted order counts against it. Credit
    // falls by exactly what is to be paid, after rebates, coupon and points.
    expect(await held(order)).toEqual({ ...after, credit: Number(before.credit) - Number(saved.fPayMoney) });
    // The order itself may use what it has.
    expect(await held(saved)).toEqual(before);
    // A quantity that fits only as long as the submitted order doesn't count: it exceeds the stock
    // now and no longer does after the rejection.
    const stock = [{ bizId: 11, iProductId: 1, iSKUId: 101, iQuantity: 540 }];
    const check = () =>
      client.post(format(router.HTTP_ORDER_GETEXCEEDINVENTORYORDER, 'SUBMIT', ''), { productJson: stock });
    expect(await check()).toMatchObject({ data: { isControl: true, isExceed: true, message: expect.any(String) } });

    // Changing the status is enough to give everything back. Nothing was booked, and
    // countingOrders passes over orders with OPPOSE.
    ordersOf(grocer).at(-1)!.cStatusCode = 'OPPOSE';
    expect(await held(order)).toEqual(before);
    expect(await check()).toMatchObject({ data: { isExceed: false } });
  });
});

// Each row holds a function rather than an order, because client and server exist only once
// beforeEach has run.
it.each<[string, () => Promise<Order>, string]>([
  ['stock', () => draft(item(sample.soldOut, 1)), '封坛酱酒 2012年份 500ml库存不足，仅剩0瓶'],
  ['credit', () => draft(item(sample.longName, 2)), '该订单提交会超出信用余额,不能提交该订单!'],
  [
    'a minimum',
    async () => {
      // The draft starts with the allowed 6 and is lowered to 2 afterwards. Pricing accepts that;
      // only submitting refuses it.
      const order = await draft(item(sample.minimum, 6));
      order.oOrderDetails[0]!.iQuantity = 2;
      return recompute(order);
    },
    '手作桂花糕 200g的起订量为6盒',
  ],
])('refuses for %s, and nothing is lost', async (_, write, message) => {
  const order = await write();
  // A deep copy, since comparing the stored orders with themselves would miss a change made in
  // place.
  const before = structuredClone(server.world.orders);
  expect(await submit(order)).toMatchObject({ code: 999, message: expect.stringContaining(message) });
  expect(server.world.orders).toEqual(before);
  expect(await client.get(router.HTTP_ORDER_GETNEWORDER)).toMatchObject({ code: 200 });
  // Saving the very same order works, because a saved order uses up neither stock nor credit until
  // it is submitted.
  expect(await submit(order, router.HTTP_ORDER_SAVE)).toMatchObject({ data: { cNextStatus: 'SUBMITORDER' } });
});

it('asks when the order costs something else by now', async () => {
  const order = await draft(item(sample.plain, 20));
  // 20 pieces at 32.8 cost 656, so the 600 claimed here is out of date.
  const asked = { ...order, fPayMoney: 600 };
  expect(await submit(asked)).toMatchObject({ code: 987, message: '订单金额已由600变为656，是否继续？' });
  // With isVerify=false the server doesn't ask, but it still charges its own 656 and not the 600
  // that was sent.
  expect(await submit(asked, `${router.HTTP_ORDER_SUBMIT}&isVerify=false`)).toMatchObject({ data: { fPayMoney: 656 } });
});

it('gifts that were chosen stay until the purchase changes', async () => {
  const { withGift, plain, fixedPrice } = sample;
  const order = await draft(item(withGift, 48), item(fixedPrice, 2));
  // A copy, so that order keeps the original gifts for the comparisons below.
  const chosen = structuredClone(order);
  const promotion = chosen.oOrderDetailGroups!.find(({ cApportionName }) => cApportionName === '牛奶买赠')!;
  // These are references into chosen: changing their quantities changes the order that is sent.
  const [first, second] = promotion.lsPreProGroups![0]!.lsGiveawaySteps[0]!.lsGiveawayGroups[0]!.lsGiveaways;
  first!.iQuantity = 0;
  second!.iQuantity = 1;
  const gifts = (given: Order) => kinds(given).filter(([kind]) => kind === 'GIFT');
  const others = [
    ['GIFT', withGift.id, 2],
    ['GIFT', plain.id, 1],
  ];
  expect(gifts(order)).toEqual([['GIFT', plain.id, 1], ...others]);
  // Moving the one gift from the first choice to the second turns plain into fixedPrice; the gifts
  // of the other promotions stay as they were.
  const next = await recompute(chosen);
  expect(gifts(next)).toEqual([['GIFT', fixedPrice.id, 1], ...others]);
  // The choice travels within the priced order, so pricing that order again must not lose it.
  expect(gifts(await recompute(next))).toEqual(gifts(next));
  // Two pieces are more than this promotion gives, so the choice is dropped and the original gifts
  // return.
  second!.iQuantity = 2;
  expect(gifts(await recompute(chosen))).toEqual(gifts(order));
  // bClearGiveaway discards even a valid choice, although next still carries it.
  expect(gifts(await recompute({ ...next, bClearGiveaway: true }))).toEqual(gifts(order));
});

describe('rights and sides', () => {
  // Puts the amount on every line, not once on the order, and replaces the discounts a line
  // already has. The orders here have a single line, so both come to the same.
  const special = (order: Order, amount: number): Order => ({
    ...order,
    oOrderDetails: order.oOrderDetails.map((line) => ({
      ...line,
      oOrderProductApportions: [
        { cApportionName: '', cApportionType: 'PARTICULARLY', cOrderProductType: 'SALE', fApportionMoney: amount },
      ],
    })),
  });

  it('a manager grants a discount, which the dealer keeps and can’t raise', async () => {
    const { data: saved } = await submit(await draft(item(sample.plain, 20)));
    await client.login('manager');
    // 656 less the granted 56 makes 600, under the same order number.
    const { data: granted } = await submit(await recompute(special(saved, 56)), router.HTTP_ORDER_MODIFY);
    expect(granted).toMatchObject({ cOrderNo: saved.cOrderNo, cStatusCode: 'SUBMITORDER', fPayMoney: 600 });

    await client.login('dealer');
    const { data: order } = await client.get<Order>(router.HTTP_ORDER_GETORDERDETAIL, { cOrderNo: saved.cOrderNo });
    // The dealer asks for 300 off but gets the stored 56. In a new order, where nothing was
    // granted, the same wish has no effect and the price stays 656.
    expect(await recompute(special(order, 300))).toMatchObject({ fPayMoney: 600 });
    expect(await recompute(special(await draft(item(sample.plain, 20)), 300))).toMatchObject({ fPayMoney: 656 });
    expect(await submit(order, router.HTTP_ORDER_MODIFY)).toMatchObject({ code: 999 });

    // Set directly in the world; from this status on the dealer can't submit the order again.
    server.world.orders.at(-1)!.cStatusCode = 'CONFIRMORDER';
    expect(await submit(order)).toMatchObject({ code: 999, message: '订单已处理，不能再修改' });
  });

  it('a manager adds gifts and sets the freight, a dealer does neither', async () => {
    const { data: saved } = await submit(await draft(item(sample.plain, 20)));
    const gift = { ...item(sample.oneSpec, 6), cOrderProductType: 'GIFT', bUserAddGiveaway: true } as unknown;
    const wish = { ...saved, fReight: 30, oOrderDetails: [...saved.oOrderDetails, gift as OrderDetail] };
    // Posted without recompute, which would drop the code and the message.
    const refused = await client.post(router.HTTP_ORDER_COMPUTEPROMOTION, { order: wish });
    expect(refused).toMatchObject({ code: 999, message: '您没有添加赠品的权限' });
    // Only this address passes a typed freight on to pricing; the others ignore the field, even
    // for the manager, as the 0 further down shows.
    const withFreight = (order: Order) =>
      recompute({ ...order, fReight: 30 }, router.HTTP_ORDER_GETORDERDEFINEFORMULAVALUE);
    expect(await withFreight(saved)).toMatchObject({ fReight: 0 });

    await client.login('manager');
    const priced = await recompute(wish);
    expect(priced).toMatchObject({ fReight: 0 });
    const { data: order } = await submit(await withFreight(priced), router.HTTP_ORDER_MODIFY);
    // 656 for the goods and 30 for the freight.
    expect(order).toMatchObject({ fReight: 30, fPayMoney: 686 });
    expect(kinds(order).at(-1)).toEqual(['GIFT', sample.oneSpec.id, 6]);

    await client.login('dealer');
    const more = order.oOrderDetails.map((line, index) => (index === 0 ? { ...line, iQuantity: 21 } : line));
    // The dealer sends no freight and clears the gifts, yet what the manager set stays: 21 × 32.8
    // = 688.8, plus 30 makes 718.8, and the added gift is still the last line.
    const changed = await recompute({ ...order, fReight: 0, oOrderDetails: more, bClearGiveaway: true });
    expect(changed).toMatchObject({ fReight: 30, fPayMoney: 718.8 });
    expect(kinds(changed).at(-1)).toEqual(['GIFT', sample.oneSpec.id, 6]);
  });

  it('a manager orders for a customer; nobody sees the orders of others', async () => {
    await client.login('manager');
    const insteadAgent = { agentId: 2002, agentRelationId: 20020 };
    // Changes the sender of the existing client, so the draft and its submission both count for
    // customer 2002 though the manager is logged in.
    Object.assign(client.sender, { isAgentOrder: true, iAgentId: 2002, insteadAgent });
    const { data: order } = await submit(await draft(item(sample.plain, 20)));
    expect(order).toMatchObject({ iAgentId: 2002, isAgentSubmit: false, agentName: '宁波海曙鼎泰来酒业经营部' });
    // A second client with its own login, so that the session of the manager stays untouched. To
    // this dealer the order looks as if it didn't exist.
    const other = testClient(server.url);
    await other.login('dealer');
    const read = { cOrderNo: order.cOrderNo };
    expect(await other.get(router.HTTP_ORDER_GETORDERDETAIL, read)).toMatchObject({ code: 999, message: '单据不存在' });
    expect(await other.post(router.HTTP_ORDER_SUBMIT, { neworder: order })).toMatchObject({ code: 999 });
  });

  it('a manager finds what was placed on a phone, but not what was only changed there', async () => {
    const { data: placed } = await submit(await draft(item(sample.plain, 20)));
    const read = { cOrderNo: 'XSDD-2001-0005' };
    const { data: older } = await client.get<Order>(router.HTTP_ORDER_GETORDERDETAIL, read);
    // Submitting an older order again keeps its number, and it must not turn into one that was
    // placed here.
    expect(await submit(older)).toMatchObject({ data: read });
    await client.login('manager');
    const querySchema = { conditions: [equals('source', 1)] };
    const found = await client.post(router.HTTP_ORDER_GETALLORDERSFORCORP, { querySchema });
    // toMatchObject wants arrays of equal length, so this also proves that the older order is not
    // found.
    expect(found).toMatchObject({ data: { orders: [{ cOrderNo: placed.cOrderNo }] } });
  });

  it('a copy is a new order of the same goods', async () => {
    const read = { cOrderNo: 'XSDD-2001-0001', source: 'copyOrder' };
    const { data: copy } = await client.get<Order>(router.HTTP_ORDER_GETORDERDETAIL, read);
    expect(copy).toMatchObject({ oOrderMemos: [], oRebates: [] });
    // With the old number or status, submitting the copy would concern the old order instead of
    // making a new one.
    for (const field of ['cOrderNo', 'cStatusCode', 'id']) expect(copy).not.toHaveProperty(field);
    expect(copy.oOrderDetails.every(({ id }) => id === undefined)).toBe(true);
    const small = await recompute({ ...copy, oOrderDetails: copy.oOrderDetails.slice(0, 1) });
    expect(await submit(small)).toMatchObject({ data: { cOrderNo: 'XSDD-2001-0006' } });
  });

  it('two suppliers deliver one order', async () => {
    await client.login('chain');
    const { shared, sharedElsewhere } = sample;
    // Set before the draft is made, because its freight is worked out when it is generated.
    server.world.tenant.unitOptions[12] = { OPENFREIGHT: true };
    const order = await draft(item(shared, 400), item(sharedElsewhere, 4));
    // Only supplier 12 charges freight, and its 15 is the freight of the whole order.
    expect(order).toMatchObject({
      bBizs: true,
      fReight: 15,
      oOrderBizGroups: [{ bizId: 11 }, { bizId: 12, freight: 15 }],
    });
    // With two suppliers, the order itself names neither; they are found in its groups.
    expect(order).not.toHaveProperty('bizId');
    expect(await submit(order)).toMatchObject({ code: 200, data: { fPayMoney: order.fPayMoney } });
    // Each supplier has a stock of his own.
    expect(await submit(await draft(item(shared, 100), item(sharedElsewhere, 400)))).toMatchObject({ code: 200 });
  });
});
