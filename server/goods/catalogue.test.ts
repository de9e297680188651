/*
 * Tests the catalogue from outside: each test gets a server started for it, logs in through a
 * client and sends real requests to it. The answers are compared with the seeded samples, so most
 * expected numbers follow from the seed. Within a test the order of calls counts, since viewing a
 * product, liking it or naming a trade relation changes what later requests return.
 */
import { afterEach, beforeEach, describe, expect, it } from 'vitest';
import { format, router } from '../../app/router';
import type { Product, ProductClass, ProductSpeciSkuInfo } from '../../records/product';
import { type RunningServer, startServer } from '../startServer';
import { testClient } from '../testClient';
import { classes } from './articles';
import { sample } from './catalogueSeed';
import { classOfThirteen } from './samples';

let server: RunningServer;
let client: ReturnType<typeof testClient>;

beforeEach(async () => {
  server = await startServer();
  client = testClient(server.url);
});
afterEach(() => server.close());

interface Page {
  totalCount: number;
  data: Product[];
}

async function list(
  params: Record<string, unknown> = {},
  path: string = router.HTTP_PRODUCT_GETMUPPRODUCTS,
): Promise<Page> {
  // The client's reply has its own `data`, which is the page; the products are in the `data` of
  // that page.
  return (await client.get<Page>(path, params)).data;
}

/**
 * The request for SKU details wants the product's `id` under the name `productId`.
 */
const keysOf = ({ id, bizProductId }: Product) => ({ productId: id, bizProductId });

describe('the product lists', () => {
  beforeEach(() => client.login('dealer'));

  it('filter, sort and page', async () => {
    const { id } = classes.get(classOfThirteen)!;
    // No page size is sent, so this relies on the server's default of 12: 13 products fill one
    // page and leave one for the next.
    const pages = [await list({ classid: id }), await list({ classid: id, pageIndex: 2 })];
    expect(pages.map(({ totalCount, data }) => [totalCount, data.length])).toEqual([
      [13, 12],
      [13, 1],
    ]);
    // Counts alone would miss a product that appears on both pages while another is left out; 13
    // different ids rule that out.
    expect(new Set(pages.flatMap(({ data }) => data.map((one) => one.id)))).toHaveProperty('size', 13);

    const milk = await list({ keyword: '牛奶 250ml', order: 'salePrice', orderDirection: 'ASC', haveInventory: true });
    const prices = milk.data.map(({ iMinPrice }) => Number(iMinPrice));
    // A `productTip` of 0 marks a product whose SKUs are all sold out, so it must be absent here.
    expect(milk.data.every(({ cName, productTip }) => /牛奶.*250ml/.test(cName) && productTip === undefined)).toBe(
      true,
    );
    // `sort` works in place, so it gets a copy; otherwise the list would be compared with itself.
    expect(prices).toEqual([...prices].sort((one, other) => one - other));
  });

  it('find the products that have one item of each chosen specification', async () => {
    const [flavours, sizes] = sample.threeSpecs.lsSpecs!.map(({ lsSpecItem }) => lsSpecItem.map(({ id }) => id));
    // A bar parts the groups and commas the items of one group. If the flavours were 101 and 102
    // and the second size 106, this would send "101,102|106".
    const both = await list({ specItemIds: `${flavours}|${sizes![1]}` });
    expect(both.data.map(({ id }) => id)).toEqual([sample.threeSpecs.id]);
    // Items of the same group and name share an id across products, so flavours alone find many
    // more.
    expect((await list({ specItemIds: `${flavours}` })).totalCount).toBeGreaterThan(12);
  });

  it('follow what the customer looks at and likes', async () => {
    const { plain, offShelf } = sample;
    // Asking for the details is what puts the product into the history read below.
    await client.get(router.HTTP_PRODUCT_GETPRODUCT, { id: plain.id, bizProductId: plain.bizProductId });
    await client.post(router.HTTP_PRODUCT_ADDPRODUCTFAVORITE, [plain.bizProductId]);
    const [seen] = (await list({}, router.HTTP_PRODUCT_GETHISTORYPAGE)).data;
    expect(seen).toMatchObject({ id: plain.id, bFavorited: true });

    const favourites = await list({}, router.HTTP_PRODUCT_GETPRODUCTFAVORITEPAGE);
    // This product was not added here: it is a seeded favourite, which stays listed but is marked
    // as not valid.
    expect(favourites.data.find(({ id }) => id === offShelf.id)).toMatchObject({ isValid: false });
    await client.post(router.HTTP_PRODUCT_DELFAVORITE, [plain.bizProductId]);
    expect(await list({}, router.HTTP_PRODUCT_GETPRODUCTFAVORITEPAGE)).toHaveProperty(
      'totalCount',
      favourites.totalCount - 1,
    );

    // The history belongs to the user: another login on the same server starts with none.
    await client.login('hidden');
    expect(await list({}, router.HTTP_PRODUCT_GETHISTORYPAGE)).toHaveProperty('totalCount', 0);
  });

  it('sell cheaper in a presale', async () => {
    const params = keysOf(sample.presale);
    const usual = await client.get<ProductSpeciSkuInfo>(router.HTTP_PRODUCT_GETPRODUCTSPECISKUINFO, params);
    const presaleId = usual.data.lsPresales![0]!.id;
    const early = await client.get<ProductSpeciSkuInfo>(router.HTTP_PRODUCT_GETPRODUCTSPECISKUINFO, {
      ...params,
      presaleId,
    });
    // The presale takes 12 percent off: 138 * 0.88 = 121.44.
    expect([usual, early].map(({ data }) => data.lsProductSkus![0]!.fSalePrice)).toEqual([138, 121.44]);
  });
});

it('goods and prices are those of the trade relation that the request names', async () => {
  await client.login('chain');
  const rice = async (relationId?: number) => {
    // Set on each call, so that leaving out the argument also clears the relation of the call
    // before.
    client.sender.relationId = relationId;
    const { data } = await list({ keyword: sample.shared.cName });
    const tree = await client.get<ProductClass[]>(router.HTTP_PRODUCT_GETUPCLASSES);
    return [data.map(({ bizName, fSalePrice }) => `${bizName} ${fSalePrice}`), tree.data.length];
  };
  // Relation ids are the customer's id times 10 plus a position, so 20030 is the first of customer
  // 2003 and 20031 the second. The second number counts the classes at the top of the tree; the
  // table in assortment.ts has eight.
  expect(await rice(20030)).toEqual([['沅禾酒水食品 59.9'], 8]);
  expect(await rice(20031)).toEqual([['临浦粮油调味 58.1'], 1]);
  expect(await rice(20032)).toEqual([['临浦粮油调味 127820'], 1]);
  // Without a relation both units answer, each with its own price.
  expect(await rice()).toEqual([['沅禾酒水食品 59.9', '临浦粮油调味 58.1'], 8]);
});

it('everything that a product or a banner points to is there', async () => {
  await client.login('dealer');
  const banners = await client.get<{ id: number; imageUrl: string }[]>(router.HTTP_AGENT_GETCORPADIMAGES);
  const [first] = banners.data;
  // Follows the chain a banner opens: its id gives the ids of promotions, and these give the
  // products.
  const ids = await client.get<number[]>(format(router.HTTP_PRODUCT_CAROUSELIMAGEPROMOTION, first!.id));
  const promotions = await client.post<{ products: Product[] }[]>(router.HTTP_PRODUCT_LOADALLPROMOTIONS, ids.data);
  expect(promotions.data.map(({ products }) => products.length > 0)).toEqual([true, true, true]);

  const { lsAlbums = [] } = sample.plain;
  const brands = format(router.HTTP_PRODUCT_PRODUCTCLASSBRAND, 'false');
  const [brand] = (await client.get<{ logoImgUrl: string }[]>(brands, { classId: 1 })).data;
  const pictures = [first!.imageUrl, brand!.logoImgUrl, ...lsAlbums.map(({ imgUrl }) => imgUrl)];
  for (const address of pictures) {
    // Product pictures end in "!PM", which is swapped for another suffix here; addresses without
    // it, such as brand logos, stay as they are.
    const response = await fetch(server.url + address.replace('!PM', '!PL'));
    expect(response.headers.get('content-type')).toContain('image/svg+xml');
  }
});
