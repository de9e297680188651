/*
 * Serves the shop's product pages: lists, details, prices, classes, brands and filters, and each
 * customer's favourites, viewing history and purchases. Most lists take offers from onShelf or
 * offersOf, narrow them and pass them through list to pageOf and toRow. The customers' own lists
 * live in world.catalogue as bare pairs of ids, which marked turns back into offers on reading.
 * addFavourite and notePurchases change that state for callers elsewhere, while looking at a
 * product through the detail endpoint changes the history. New entries go to the front, and the
 * reading side relies on that order.
 */
import { router } from '../../app/router';
import type { Numeric } from '../../records/decimal';
import type { Order } from '../../records/order';
import { type Brand, type KeptClass, type ProductClass, tierPrice } from '../../records/product';
import { daysAgo, now } from '../dates';
import { type Call, type Endpoint, get, post, refuse } from '../endpoints';
import type { Customer } from '../people/company';
import type { World } from '../world';
import { soldIn } from './allArticles';
import { type Article, brands, classes } from './articles';
import { sample } from './catalogueSeed';
import { classTree } from './classes';
import { type Asked, findOffer, type Offer, offersOf, onShelf, toProduct } from './offers';
import { pageOf, parametersOf, toRow } from './productLists';
import { presales, promotionsOf } from './promotionSeed';

/** A product on one of a customer's own lists. */
interface Mark {
  /**
   * Whose mark it is. One array holds the marks of all customers, so whoever reads or deletes must
   * compare this too.
   */
  agentId: number;
  bizProductId: number;
}

/**
 * Keeps nothing but the two ids, so a list shows the product as it is offered when the list is
 * read, not as it was when it was marked.
 */
const mark = (agentId: number, { bizProductId }: Article): Mark => ({ agentId, bizProductId });

/**
 * The seeded marks all belong to this agentId; any other customer starts with empty lists.
 */
const grocer = 2001;

/** The customers' own lists, the latest first. */
export const seed = () => ({
  favourites: [sample.tiers, sample.offShelf, sample.twoSpecs].map((article) => mark(grocer, article)),
  history: [] as Mark[],
  /** What they ordered, and when. */
  purchases: [
    ...[sample.twoSpecs, sample.cartonsOnly, sample.withGift, sample.bottlesOrCartons, sample.byWeight].map(
      (article, index) => ({ ...mark(grocer, article), date: daysAgo(3 + index * 4) }),
    ),
    { ...mark(grocer, sample.minimum), date: daysAgo(75) },
  ],
});

/**
 * Takes its arguments one by one so that isSame(added) can go straight into some(). Both ids have
 * to match, since another customer may have marked the same product.
 */
const isSame = (one: Mark) => (other: Mark) => one.agentId === other.agentId && one.bizProductId === other.bizProductId;

/**
 * For what makes no sense without a customer: it refuses instead of returning undefined. Reading a
 * list doesn't come through here; without a customer it is just empty.
 */
function customerOf({ asker }: Asked): Customer {
  if (!asker.customer) throw refuse('请先登录');
  return asker.customer;
}

/**
 * A product that is already a favourite keeps its place; a new one goes to the front.
 */
export function addFavourite(asked: Asked, bizProductId: number): void {
  const { favourites } = asked.world.catalogue;
  const added = { agentId: customerOf(asked).agentId, bizProductId };
  if (!favourites.some(isSame(added))) favourites.unshift(added);
}

export function notePurchases({ catalogue }: World, { iAgentId, oOrderDetails }: Order): void {
  // Only lines of type SALE count as bought, so whatever else an order lists never shows up among
  // the purchases.
  const goods = oOrderDetails.filter(({ cOrderProductType }) => cOrderProductType === 'SALE');
  const bought = goods.map(({ bizProductId = 0 }) => ({ agentId: iAgentId, bizProductId, date: now() }));
  // Repeated purchases stay in as separate marks, because each date matters to the range filter in
  // purchases; marked drops the repeats when it reads.
  catalogue.purchases = [...bought, ...catalogue.purchases];
}

/** The products of a customer's own list, in its order. */
function marked(call: Call, marks: Mark[]): Offer[] {
  // Looked up by id, so that the marks decide the order and not the offers. A mark without an
  // offer is left out further down, where flatMap drops the empty array.
  const offers = new Map(offersOf(call).map((offer) => [offer.article.bizProductId, offer]));
  const own = marks.filter(({ agentId }) => agentId === call.asker.customer?.agentId);
  // A Set keeps the first place of each id. As the latest marks come first, purchases of 5, 7 and
  // 5 again give 5, 7.
  return [...new Set(own.map(({ bizProductId }) => bizProductId))].flatMap((id) => offers.get(id) ?? []);
}

const favourites = (call: Call) => marked(call, call.world.catalogue.favourites);

function purchases(call: Call): Offer[] {
  const { startDate = '', endDate } = call.query;
  // Dates are compared as text, which works because they start with the day. The end is compared
  // with the first ten characters only, so a purchase at 14:00 on the end day still counts; a
  // missing start is the empty text, which every date passes.
  const isWanted = ({ date }: { date: string }) => date >= startDate && (!endDate || date.slice(0, 10) <= endDate);
  return marked(call, call.world.catalogue.purchases.filter(isWanted));
}

/**
 * The goods are picked anew at each request, so a list follows every change in the world. With
 * withSkus set, toRow is asked for rows with their SKUs.
 */
const list = (path: string, goods: (call: Call) => Offer[], withSkus = false): Endpoint =>
  get(path, (call) => pageOf(call.query, goods(call), toRow(call, withSkus)));

/** The classes on the shelf in which there is something to buy. */
function classesWith(ids: Set<number>, all: KeptClass[]): ProductClass[] {
  // A class that is switched off or missing from the ids takes its whole branch with it, so the
  // ids must name the classes above a product as well as its own.
  return all
    .filter(({ id, iStatus }) => iStatus === 1 && ids.has(id))
    .map(({ id, cName, iDepth, iParentId, cImgUrl, lsChildClass = [] }) => ({
      id,
      cName,
      iDepth,
      iParentId,
      cImgUrl,
      lsChildClass: classesWith(ids, lsChildClass),
    }));
}

/**
 * Without classIds all goods on the shelf count, but an empty array matches none and gives no
 * brands. Being in one of several classes is enough.
 */
function brandsIn(asked: Asked, classIds?: number[]): Brand[] {
  const goods = onShelf(asked).filter(
    ({ article }) => !classIds || classIds.some((id) => article.classIds.includes(id)),
  );
  const ids = new Set(goods.map(({ article }) => article.brandId));
  // Filtering the full list of brands gives each one once and in that list's order, however the
  // goods are sorted.
  return brands.filter(({ id }) => ids.has(id));
}

/** By which specifications and parameters the products of a class can be told apart. */
function classFilters(call: Call, classId: string | undefined) {
  const goods = onShelf(call).filter(({ article }) => !classId || article.classIds.includes(Number(classId)));
  // Specifications of the same name are merged across products, their items by id: one product
  // with items 1 and 2 and another with 2 and 3 give a single specification with 1, 2 and 3.
  const specs = new Map<string, Map<number, string>>();
  const params = new Map<string, Set<string>>();
  for (const { article } of goods) {
    for (const { cName, lsSpecItem } of article.lsSpecs ?? []) {
      const items = specs.get(cName) ?? new Map();
      for (const { id, cSpecItemName } of lsSpecItem) items.set(id, cSpecItemName);
      specs.set(cName, items);
    }
    for (const { cName, cParamValue } of parametersOf(article)) {
      // add() returns the Set itself, so a new Set and a known one are stored in the same way.
      params.set(cName, (params.get(cName) ?? new Set()).add(cParamValue));
    }
  }
  return {
    specs: [...specs].map(([cName, items]) => ({
      cName,
      lsSpecItem: [...items].map(([id, cSpecItemName]) => ({ id, cSpecItemName })),
    })),
    params: [...params].map(([cName, values]) => ({ cName, lsParamValues: [...values] })),
  };
}

/** The words and pictures of the detail page. */
export const description = ({ cName, id, oProductSub }: Article) =>
  oProductSub ?? {
    titleMemo: '整箱下单更划算，当日 16 点前订货次日送达',
    description: `<p>${cName}，产地直采，批次可查。</p>
<p><img src="/pictures/product-${id}-2.svg!PL" alt="" /></p>
<p>收货时请当面清点，如有破损请在 24 小时内联系客服。</p>`,
  };

/** The SKUs that carry a scanned code, with what tells them apart. */
const skusWithCode = (call: Call, goods: Offer[], code: string) =>
  goods
    .filter(({ article }) => article.lsProductSkus.some(({ cBarCode }) => cBarCode === code))
    .flatMap((offer) => {
      const { lsProductSkus, cCode, cName } = toProduct(call, offer);
      // The inner cName is the specification's and hides the product's, which is used again below
      // for oProduct.
      const items = (offer.article.lsSpecs ?? []).flatMap(({ cName, lsSpecItem }) =>
        lsSpecItem.map((item) => ({ ...item, oSpec: { cName } })),
      );
      // The codes are read from the article's own SKUs and carried over by id to the SKUs that
      // toProduct made.
      const found = offer.article.lsProductSkus.filter(({ cBarCode }) => cBarCode === code).map(({ id }) => id);
      return lsProductSkus
        .filter(({ id }) => found.includes(id))
        .map((sku) => ({
          ...sku,
          oProduct: { cCode, cName },
          lsSkuSpecItems: sku.lsSkuSpecItems?.map(({ id }) => items.find((item) => item.id === id)),
        }));
    });

const hotNames = ['茶饮料', '精酿啤酒', '大米', '花生油', '坚果', '牛奶', '时令水果', '抽纸'];
/**
 * Worked out once at loading, by name, from the initial classes. Renaming a class in the world
 * later doesn't change which ids are hot.
 */
const hotClasses = [...classes.values()].filter(({ cName }) => hotNames.includes(cName)).map(({ id }) => id);

/**
 * The ids come from the goods on the shelf, the tree from the world's current classes, so edited
 * names and order show at once.
 */
const upClasses = (call: Call): ProductClass[] =>
  classesWith(new Set(onShelf(call).flatMap(({ article }) => article.classIds)), classTree(call.world));

/**
 * Flattens the tree depth first, each class right before those below it.
 */
const withAllBelow = (all: ProductClass[]): ProductClass[] =>
  all.flatMap((one) => [one, ...withAllBelow(one.lsChildClass ?? [])]);

export const endpoints: Endpoint[] = [
  list(router.HTTP_PRODUCT_GETMUPPRODUCTS, onShelf),
  list(router.HTTP_PRODUCT_GETQIUCKALLPRODUCTS, onShelf, true),
  list(router.HTTP_PRODUCT_GETPOPPRODUCTS, offersOf),
  // Who asks for any status also gets what is off the shelf.
  post<Call['query']>(router.HTTP_PRODUCT_GETPRODUCTSWITHSKU, (call) => {
    // The filters arrive in the body here, so it takes the place of the query before the goods are
    // picked.
    const asked = { ...call, query: call.body };
    const goods = Number(call.body.status) === -1 ? offersOf(asked) : onShelf(asked);
    return pageOf(call.body, goods, toRow(call, true));
  }),
  // What sells best, apart from the samples with which every list begins.
  list(router.HTTP_PRODUCT_GETRECOMMENDEDPRODUCTS, (call) =>
    onShelf(call).filter(({ article: { id, sales } }) => id > 100 && sales > 8800),
  ),
  list(router.HTTP_PRODUCT_GETPROMOTIONPRODUCTS, (call) =>
    onShelf(call).filter(({ article }) => promotionsOf(article).length > 0),
  ),
  list(router.HTTP_PRODUCT_GETHISTORYPAGE, (call) => marked(call, call.world.catalogue.history)),
  list(router.HTTP_PRODUCT_GETRECENTBUYPRODUCT, purchases),
  list(router.HTTP_PRODUCT_GETQIUCKRECENTBUYPRODUCTS, purchases, true),
  list(router.HTTP_PRODUCT_GETPRODUCTFAVORITEPAGE, favourites),
  list(router.HTTP_PRODUCT_GETQIUCKFAVORITES, favourites, true),

  // A dealer sees in "我的" how long his lists are.
  get(router.HTTP_AGENT_GETUSERSTATISTICS, (call) => ({
    favoriteCount: favourites(call).length,
    recentbuycount: purchases({ ...call, query: { startDate: daysAgo(30).slice(0, 10) } }).length,
    exploreCount: marked(call, call.world.catalogue.history).length,
  })),

  get(router.HTTP_PRODUCT_GETPRODUCT, (call) => {
    const { world, asker, query } = call;
    const offer = findOffer(call, query.bizProductId);
    // Only customers who look for themselves leave a trace; someone acting on their behalf doesn't
    // alter their history.
    if (asker.customer && !asker.onBehalf) {
      const seen = mark(asker.customer.agentId, offer.article);
      // The old mark is removed before the new one goes in front: after 1, 2, 3, another look at 2
      // gives 2, 1, 3.
      world.catalogue.history = [seen, ...world.catalogue.history.filter((one) => !isSame(seen)(one))];
    }
    const lsProductParameters = parametersOf(offer.article);
    return { product: { ...toProduct(call, offer), lsProductParameters, oProductSub: description(offer.article) } };
  }),

  get(router.HTTP_PRODUCT_GETPRODUCTSPECISKUINFO, (call) => {
    const { bizProductId, presaleId } = call.query;
    const presale = presales.find(({ id }) => id === Number(presaleId));
    // An unknown presale is refused, since going on without it would answer as if none had been
    // asked for. Without a presaleId, presale is undefined and the ordinary product is returned.
    if (presaleId && !presale) throw refuse('预售活动不存在');
    return toProduct(call, findOffer(call, bizProductId), presale);
  }),

  get(router.HTTP_PRODUCT_GETDISCOUNTPRICE, (call) => {
    const { bizProductId, saleOrgId, skuId, count = 0 } = call.query;
    const { lsProductSkus } = toProduct(call, findOffer(call, bizProductId, saleOrgId));
    const sku = lsProductSkus.find(({ id }) => id === Number(skuId));
    if (!sku) throw refuse('商品规格不存在');
    // The step is chosen on the SKU as toProduct returns it, not on the article's raw one; a
    // missing count is taken as 0.
    return tierPrice(sku, count);
  }),

  // Which products the customer of a trade relation can't buy there.
  post<Numeric[]>(router.HTTP_PRODUCT_ORDERVALID, ({ world, body }, relationId) => {
    // The request names only the relation, not its customer, so the relations of all customers are
    // searched.
    const relations = world.company.customers.flatMap((customer) => customer.relations);
    const relation = relations.find(({ id }) => id === Number(relationId));
    const sold = new Set(soldIn(world, relation?.bizId ?? 0).map(({ id }) => id));
    // The ids are compared with the articles' id, not with the bizProductId that marks use.
    return { noAuthIds: body.map(Number).filter((id) => !sold.has(id)) };
  }),

  post<number[]>(router.HTTP_PRODUCT_ADDPRODUCTFAVORITE, (call) => {
    // Each id goes to the front in turn, so the last one sent ends up first: 4, 9 puts 9 before 4.
    for (const id of call.body) addFavourite(call, Number(id));
  }),

  post<number[]>(router.HTTP_PRODUCT_DELFAVORITE, (call) => {
    const { agentId } = customerOf(call);
    const { catalogue } = call.world;
    // Ids that aren't among the favourites are ignored, and other customers' marks of the same
    // product stay.
    const isGone = (one: Mark) => one.agentId === agentId && call.body.map(Number).includes(one.bizProductId);
    catalogue.favourites = catalogue.favourites.filter((one) => !isGone(one));
  }),

  get(router.HTTP_PRODUCT_GETUPCLASSES, upClasses),

  get(router.HTTP_PRODUCT_GETHOTPRODUCTCLASS, (call) => ({
    count: onShelf(call).length,
    class: withAllBelow(upClasses(call)).filter(({ id }) => hotClasses.includes(id)),
  })),

  get(router.HTTP_PRODUCT_GETCLASSFILTERS, (call) => classFilters(call, call.query.id)),

  get(router.HTTP_PRODUCT_PRODUCTCLASSBRAND, (call) => brandsIn(call, [Number(call.query.classId)])),
  post<number[]>(router.HTTP_PRODUCT_PRODUCTCLASSBRAND, (call) => brandsIn(call, call.body.map(Number))),

  get(router.HTTP_PRODUCT_GETBRANDLIST, (call) => {
    const all = brandsIn(call);
    // The Set gives each initial once; within a letter the brands keep the order of brandsIn.
    const letters = [...new Set(all.map(({ initialLetter }) => initialLetter))].sort();
    return letters.map((initialLetter) => ({
      initialLetter,
      brandList: all.filter((brand) => brand.initialLetter === initialLetter),
    }));
  }),

  // Nothing is ordered yet, whatever its name says: it finds out which SKUs carry a code.
  post<{ params: string[] }>(router.HTTP_ORDER_GENERATEORDERBYBARCODES, (call) => {
    const goods = onShelf(call);
    // A code that no SKU carries still gets its key, with an empty array, so the caller can tell
    // which scans found nothing.
    return Object.fromEntries(call.body.params.map((code) => [code, skusWithCode(call, goods, code)]));
  }),
];
