/*
 * Tests the cart and the making of drafts over HTTP, against a server started for each test and a
 * client logged in as dealer. Some tests put lines straight into server.world and look at what the
 * endpoints answer; others send requests and look into server.world for what was kept. Requests go
 * through the shared client, except where a visitor needs one of his own.
 */
import { afterEach, beforeEach, expect, it } from 'vitest';
import { router } from '../../app/router';
import type { ShoppingCart } from '../../records/cart';
import type { SkuLineItem } from '../../records/product';
import type { Article } from '../goods/articles';
import { sample } from '../goods/catalogueSeed';
import { packages } from '../goods/packages';
import { type RunningServer, startServer } from '../startServer';
import { testClient } from '../testClient';
import { putInCart, putPackageInCart } from './cart';

/**
 * The agentId of the customer for whom dealer orders: lines stored under it show up in his cart.
 */
const grocer = 2001;
let server: RunningServer;
let client: ReturnType<typeof testClient>;

// The tests change the cart, the drafts and even the rights of accounts, so none may inherit the
// server of another.
beforeEach(async () => {
  server = await startServer();
  client = testClient(server.url);
  await client.login('dealer');
});
afterEach(() => server.close());

/**
 * Takes the first SKU, unless rest names another: it is spread last and wins.
 */
const item = (article: Article, iQuantity: number | string, rest: Partial<SkuLineItem> = {}): SkuLineItem => ({
  iSKUId: article.lsProductSkus[0]!.id,
  iQuantity,
  bizId: article.bizId,
  bizProductId: article.bizProductId,
  saleOrgId: article.saleOrgId,
  ...rest,
});

const add = (...items: SkuLineItem[]) => client.post(router.HTTP_SHOPPINGCART_ADD, { items });
const cart = async () => (await client.get<ShoppingCart>(router.HTTP_SHOPPINGCART_GETCARTSWITHGROUPINFO)).data;
/**
 * Reading the cart has an effect of its own: the endpoint sets isOpen of the draft to false. The
 * test of settling depends on when this is called.
 */
const quantities = async () => (await cart()).carts!.map(({ iSKUId, iQuantity }) => [iSKUId, iQuantity]);

it('equal lines become one, at the price of their whole quantity', async () => {
  const { tiers } = sample;
  // Six alone don't reach the tier from 10, but the merged 12 do: 95% of 129 is 122.55. The
  // strings also show that quantities are added as numbers and not joined to '66'.
  await add(item(tiers, '6'));
  await add(item(tiers, '6'), item(sample.plain, 1));
  const { carts } = await cart();
  expect(carts).toMatchObject([
    { iQuantity: 12, fSalePrice: 122.55, oSKU: { oProduct: { cName: tiers.cName } } },
    { iQuantity: 1 },
  ]);
});

it.each([
  ['nothing', item(sample.plain, 0), '订购数量必须大于0'],
  ['less than nothing', item(sample.plain, -2), '订购数量必须大于0'],
  ['no number', item(sample.plain, 'a few'), '订购数量必须大于0'],
  ['half a bag', item(sample.plain, '1.5'), '订购数量必须是整数'],
  ['too many decimals', item(sample.byWeight, '1.125'), '订购数量最多2位小数'],
  ['below the minimum', item(sample.minimum, 5), '的起订量为6盒'],
  ['over the limit', item(sample.limited, 25), '最多可订24罐'],
  ['limit used up', item(sample.limitUsedUp, 1), '已超过最大限购数量！'],
  ['off the shelf', item(sample.offShelf, 1), '已下架'],
])('refuses a line: %s', async (_, line, message) => {
  const refusal = { code: 999, message: expect.stringContaining(message) };
  // A good line goes along with the bad one, and neither may get into the cart: the request counts
  // as a whole.
  expect(await add(item(sample.plain, 1), line)).toMatchObject(refusal);
  expect(await client.post(router.HTTP_ORDER_GENERATEORDER, { items: [line] })).toMatchObject(refusal);
  // The seed fills the cart of customer 2003, so only the lines of this one are looked at.
  expect(server.world.cart.lines.filter(({ agentId }) => agentId === grocer)).toEqual([]);
});

it('changes one line only, and merges it with its new twin', async () => {
  const { twoSpecs } = sample;
  const [small, large] = twoSpecs.lsProductSkus;
  putInCart(server.world.cart, grocer, twoSpecs, 12, small);
  putInCart(server.world.cart, grocer, twoSpecs, 2, large);
  // No id is sent, so the line is found by its SKU, which item sets to the first. The other line
  // must keep its 2.
  await client.post(router.HTTP_SHOPPINGCART_UPDATE, { items: [item(twoSpecs, 24)] });
  expect(await quantities()).toEqual([
    [small!.id, 24],
    [large!.id, 2],
  ]);
  const [line] = (await cart()).carts!;
  // The first line turns into 6 of the other SKU, of which 2 are there already, so one line of 8
  // remains.
  const newcart = item(twoSpecs, 6, { iSKUId: large!.id });
  await client.post(router.HTTP_SHOPPINGCART_UPDATESKU, { cart: { id: line!.id }, newcart });
  expect(await quantities()).toEqual([[large!.id, 8]]);
});

it('a package keeps whole, is priced as one and leaves as one', async () => {
  const { party } = packages;
  putPackageInCart(server.world.cart, grocer, party, 1);
  const [group] = (await cart()).cartgroups!;
  expect(group).toMatchObject({ cPreName: party.cName, iGroupQuantity: 1, bVlid: true });
  expect(group!.lsCarts[0]).toMatchObject({ iQuantity: 12, fSalePrice: 5.44 });

  // count is the number of packages that the lines claim, factor the number that their quantities
  // make up.
  const lines = (count: number, factor: number) =>
    party.parts.map(([article, quantity]) =>
      item(article, quantity * factor, { iComPreGroupId: party.id, iGroupQuantity: count }),
    );
  const update = (carts: SkuLineItem[]) => client.post(router.HTTP_SHOPPINGCART_UPDATECOMGROUPCARTS, { carts });
  // Claims two packages with the goods of one and is refused. Twice the goods, 24, 12 and 4, fit
  // the claim.
  expect(await update(lines(2, 1))).toMatchObject({ code: 999 });
  expect(await update(lines(2, 2))).toMatchObject({ code: 200 });
  const changed = (await cart()).cartgroups![0]!;
  expect([changed.iGroupQuantity, ...changed.lsCarts.map(({ iQuantity }) => iQuantity)]).toEqual([2, 24, 12, 4]);

  // It comes in again with another flavour.
  const [juice, ...others] = lines(1, 1);
  const flavour = party.parts[0]![0].lsProductSkus[2]!.id;
  expect(await add({ ...juice!, iSKUId: flavour }, ...others)).toMatchObject({ code: 200 });
  const more = (await cart()).cartgroups![0]!;
  // The first part now has two lines, 24 and 12, the latter new and therefore last. The other
  // parts have merged to 12 + 6 = 18 and 4 + 2 = 6, which makes three packages.
  expect([more.iGroupQuantity, ...more.lsCarts.map(({ iQuantity }) => iQuantity)]).toEqual([3, 24, 18, 6, 12]);

  await client.post(router.HTTP_SHOPPINGCART_DEL, { cartIds: more.lsCarts.map(({ id }) => id) });
  expect(await cart()).toEqual({ carts: [], cartgroups: [], bizGroups: [] });
});

it('settling makes a draft and leaves the cart as it is', async () => {
  putInCart(server.world.cart, grocer, sample.bottlesOrCartons, 24);
  const [line] = (await cart()).carts!;
  const items = [item(sample.bottlesOrCartons, 24, { id: line!.id })];
  expect(await client.post(router.HTTP_ORDER_GENERATEORDERBYSHOPPINGCART, { items })).toMatchObject({ code: 200 });
  expect(await client.get(router.HTTP_ORDER_GETNEWORDER)).toMatchObject({
    data: { fPayMoney: 403.2, oOrderDetails: [{ iQuantity: 24, iConversionRate: 12 }] },
  });
  // Asks for the count because, unlike cart(), it leaves the draft open, which the next step
  // needs.
  expect(await client.get(router.HTTP_SHOPPINGCART_COUNT)).toMatchObject({ data: 1 });

  // What is taken off the order is still there. Who has gone back to his cart adds to it.
  await add(...items);
  // The first add only unties the line from the draft, so 24 stays 24. This read then closes the
  // draft, and the second add is stored on top: 24 + 24 = 48.
  expect(await quantities()).toEqual([[line!.iSKUId, 24]]);
  await add(...items);
  expect(await quantities()).toEqual([[line!.iSKUId, 48]]);

  await client.post(router.HTTP_ORDER_GENERATEORDER, { items: [item(sample.plain, 3)] });
  // Arrays must match in length too, so the new draft has replaced the earlier one. It has no
  // cartIds, since its line didn't come from the cart: 3 × 32.8 = 98.4.
  expect(server.world.draftOrder.drafts).toMatchObject([{ cartIds: [], order: { fPayMoney: 98.4 } }]);
});

it('only those who may order trade', async () => {
  // The list lacks agentBuyProduct, which is what buyer asks for.
  server.world.accounts.find(({ user }) => user.cUserName === 'hidden')!.rights = ['agentIndex', 'agentProductMenu'];
  await client.login('hidden');
  expect(await add(item(sample.plain, 1))).toMatchObject({ message: '您没有订购商品的权限' });

  const visitor = testClient(server.url);
  const { data } = await visitor.post<{ token: string }>(router.HTTP_AGENT_TOURISTLOGIN, { data: 'yuanhe' });
  visitor.sender.token = data.token;
  // A visitor may look at the products, so the refusal below is about ordering and not about a bad
  // token.
  expect(await visitor.get(router.HTTP_PRODUCT_GETMUPPRODUCTS)).toMatchObject({ code: 200 });
  expect(await visitor.post(router.HTTP_ORDER_GENERATEORDER, { items: [item(sample.plain, 1)] })).toMatchObject({
    message: '请登录后再订购',
  });
});
