/*
 * Keeps the cart lines of all customers in one list and answers the requests about them. Wanted
 * goods pass through readItem, which finds the offer and checks that the asker may buy. Edits run
 * in change on a copy of the cart, which is written back only after checkLines has accepted it;
 * removing lines needs no such check. Lines of a package are judged, counted and shown together. A
 * line that went into a draft stays in the cart: giveBack unties it from the draft, and
 * settleLines takes it out once it is ordered.
 */
import { router } from '../../app/router';
import type { CartGroup, CartLine } from '../../records/cart';
import { FloatCalc, type Numeric } from '../../records/decimal';
import type { OrderDetail } from '../../records/order';
import { type SkuLineItem, tierPrice } from '../../records/product';
import { checkPrecise, decimalsOf, unitConvert, unknownUnit } from '../../records/unit';
import { type Endpoint, get, post, refuse } from '../endpoints';
import { type Article, type ArticleSku, auxUnitOf } from '../goods/articles';
import { addFavourite } from '../goods/catalogue';
import { sample } from '../goods/catalogueSeed';
import { type Asked, findOffer, toProduct } from '../goods/offers';
import { checkPackage, countPackages, findPackage, type Package, packagePrice, packages } from '../goods/packages';
import { TOURIST } from '../people/accounts';
import type { Customer } from '../people/company';
import { shopsOf } from '../people/relations';
import type { World } from '../world';

/** A line of somebody's cart. Those of a package name it, and how many packages they make. */
export interface StoredLine {
  id: number;
  agentId: number;
  bizProductId: number;
  saleOrgId: number;
  iSKUId: number;
  /**
   * Counted in the product's main unit; iAuxUnitQuantity gives the same amount in the auxiliary
   * unit, where there is one.
   */
  iQuantity: number;
  iAuxUnitQuantity?: number;
  iComPreGroupId?: number;
  /**
   * The number of packages that all lines of this package make up together. toGroup reads it from
   * the first line alone, so they have to agree.
   */
  iGroupQuantity?: number;
}

interface Carts {
  lines: StoredLine[];
  /**
   * The highest id given so far. It only grows, because a draft may still name a line in its
   * cartIds after the line has gone, and a reused id would point to other goods.
   */
  lastId: number;
}

type NewLine = Omit<StoredLine, 'id'>;

/** What of a line decides whether it can be ordered. */
export type Wanted = Pick<NewLine, 'bizProductId' | 'iSKUId' | 'iQuantity' | 'iComPreGroupId' | 'iGroupQuantity'>;

/**
 * Quantities don't count. The package does: the same SKU bought singly and as part of a package
 * makes two lines, or else the package could no longer be told apart.
 */
const isSame = (one: NewLine, other: NewLine): boolean =>
  one.agentId === other.agentId &&
  one.iSKUId === other.iSKUId &&
  one.bizProductId === other.bizProductId &&
  one.saleOrgId === other.saleOrgId &&
  one.iComPreGroupId === other.iComPreGroupId;

/** The packages to which some of the lines belong. */
const packageIdsOf = (lines: Wanted[]): number[] => [
  ...new Set(lines.flatMap(({ iComPreGroupId }) => iComPreGroupId ?? [])),
];

const isOfPackage = (id: number) => (line: Wanted) => line.iComPreGroupId === id;

/**
 * Stays undefined if neither has a value, so that a line without cartons or a package doesn't end
 * up with 0.
 */
const sum = (one?: number, other?: number) => (one || other ? FloatCalc.add(one ?? 0, other ?? 0) : undefined);

/** Adds a line; equal lines become one. */
function store(carts: Carts, line: NewLine): StoredLine {
  const same = carts.lines.find((one) => isSame(one, line));
  if (!same) {
    carts.lastId += 1;
    carts.lines.push({ id: carts.lastId, ...line });
    // Returns the stored object and not a copy, because change recognises the touched lines by
    // identity.
    return carts.lines.at(-1)!;
  }
  // Goods sold by weight have fractions, and a plain + would turn 0.1 and 0.2 into
  // 0.30000000000000004.
  same.iQuantity = FloatCalc.add(same.iQuantity, line.iQuantity);
  same.iAuxUnitQuantity = sum(same.iAuxUnitQuantity, line.iAuxUnitQuantity);
  same.iGroupQuantity = sum(same.iGroupQuantity, line.iGroupQuantity);
  return same;
}

/**
 * Number and || turn both 0 and NaN into undefined, which stands for no auxiliary quantity.
 */
const inCartons = (article: Article, sku: ArticleSku, quantity: Numeric): number | undefined =>
  Number(unitConvert(1, quantity, article.oUnit ?? unknownUnit, auxUnitOf(sku))) || undefined;

/** Fills a customer's cart: `putInCart(world.cart, 2001, sample.oneSpec, 12)`. */
export function putInCart(
  carts: Carts,
  agentId: number,
  article: Article,
  iQuantity: number,
  sku: ArticleSku = article.lsProductSkus[0]!,
  rest: Partial<NewLine> = {},
): void {
  const { bizProductId, saleOrgId = 0 } = article;
  const iAuxUnitQuantity = inCartons(article, sku, iQuantity);
  // Nothing is checked on this path, which is how the seed can put in goods that are off the shelf
  // and that readItem would refuse.
  store(carts, { agentId, bizProductId, saleOrgId, iSKUId: sku.id, iQuantity, iAuxUnitQuantity, ...rest });
}

/** `putPackageInCart(world.cart, 2001, packages.breakfast, 2)` */
export function putPackageInCart(carts: Carts, agentId: number, { id, parts }: Package, count: number): void {
  for (const [article, quantity] of parts) {
    // The undefined lets the default apply, so each part comes in with its first SKU. A part of 12
    // in two packages makes a line of 24.
    putInCart(carts, agentId, article, quantity * count, undefined, { iComPreGroupId: id, iGroupQuantity: count });
  }
}

export function seed(): Carts {
  const carts: Carts = { lines: [], lastId: 0 };
  const chain = 2003;
  putPackageInCart(carts, chain, packages.breakfast, 2);
  putPackageInCart(carts, chain, packages.over, 1);
  putInCart(carts, chain, sample.shared, 8);
  putInCart(carts, chain, sample.sharedElsewhere, 12);
  putInCart(carts, chain, sample.twoSpecs, 24);
  // Another SKU than in the line before, so this becomes a line of its own and doesn't raise the
  // 24.
  putInCart(carts, chain, sample.twoSpecs, 12, sample.twoSpecs.lsProductSkus[3]);
  putInCart(carts, chain, sample.discounted, 48);
  putInCart(carts, chain, sample.byWeight, 2.5);
  putInCart(carts, chain, sample.soldOut, 2);
  putInCart(carts, chain, sample.offShelf, 1);
  return carts;
}

/** The customer for whom the asker may order. */
export function buyer({ asker }: Asked): Customer {
  const { account, customer } = asker;
  // Stands before the check of rights, so that a visitor is told to log in and not that he lacks a
  // right.
  if (account.user.userType === TOURIST) throw refuse('请登录后再订购');
  if (!customer || !account.rights.includes('agentBuyProduct')) throw refuse('您没有订购商品的权限');
  return customer;
}

/** Refuses what isn't a quantity in the product's unit. */
function checkNumber({ oUnit }: Article, quantity: Numeric): void {
  const decimals = decimalsOf(oUnit);
  // Written as a negation to catch NaN as well: 'a few' becomes NaN, which is neither above 0 nor
  // below.
  if (!(Number(quantity) > 0)) throw refuse('订购数量必须大于0');
  if (checkPrecise(quantity, decimals, 0)) return;
  throw refuse(decimals ? `订购数量最多${decimals}位小数` : '订购数量必须是整数');
}

/** Refuses less than the minimum and more than the limit. */
function checkRange(article: Article, sku: ArticleSku, quantity: number): void {
  const { cName, oUnit, iProductLimitQuantity = Infinity } = article;
  const minimum = sku.iMinOrderQuantity ?? 0;
  // A zero means different things in the two places. On the SKU, '0.00' becomes Infinity and sets
  // no limit; on the product it stays 0 and means that the limit is used up. With 24 on one and
  // nothing on the other, the limit is 24.
  const limit = Math.min(Number(sku.iSkuLimitQuantity) || Infinity, Number(iProductLimitQuantity));
  // Comes before the minimum, else somebody would be told to order more of what he can't have at
  // all.
  if (limit === 0) throw refuse('已超过最大限购数量！');
  if (quantity < minimum) throw refuse(`${cName}的起订量为${minimum}${oUnit?.cName}`);
  if (quantity > limit) throw refuse(`${cName}限购，最多可订${limit}${oUnit?.cName}`);
}

const skuOf = ({ lsProductSkus }: Article, id: Numeric | null): ArticleSku => {
  // A missing id picks the first SKU, so a product without specs can be ordered without naming
  // one.
  const sku = lsProductSkus.find((one) => !id || one.id === Number(id));
  if (!sku) throw refuse('商品规格不存在');
  return sku;
};

/** Reads a line that somebody wants to order. Whether it is enough or too much is yet to be checked. */
export function readItem(asked: Asked, item: SkuLineItem): NewLine {
  const { agentId } = buyer(asked);
  // The request may name the sales organisation in either of two spellings.
  const { article, shop } = findOffer(asked, item.bizProductId, item.saleOrgId ?? item.salesOrgId);
  const sku = skuOf(article, item.iSKUId);
  if (article.iStatus === 0) throw refuse(`${article.cName}已下架`);
  // Only the number itself is checked here. The range has to wait, because the line may merge with
  // one in the cart: 5 more can be fine where the minimum is 6.
  checkNumber(article, item.iQuantity);
  // The ids are those of the article, shop and SKU that were found, and the quantities become
  // numbers even if they came as strings. Without an auxiliary quantity in the request, it is
  // worked out from the main one.
  return {
    agentId,
    bizProductId: article.bizProductId,
    saleOrgId: shop.saleOrgId,
    iSKUId: sku.id,
    iQuantity: Number(item.iQuantity),
    iAuxUnitQuantity: Number(item.iAuxUnitQuantity) || inCartons(article, sku, item.iQuantity),
    ...(item.iComPreGroupId && {
      iComPreGroupId: Number(item.iComPreGroupId),
      iGroupQuantity: Number(item.iGroupQuantity),
    }),
  };
}

/** Refuses lines that can't be ordered as they are. A package is judged by all its lines. */
export function checkLines(asked: Asked, lines: Wanted[]): void {
  for (const { bizProductId, iSKUId, iQuantity, iComPreGroupId } of lines) {
    const { article } = findOffer(asked, bizProductId);
    checkNumber(article, iQuantity);
    // A line of a package may stay below the product's own minimum; checkPackage decides on it
    // below.
    if (!iComPreGroupId) checkRange(article, skuOf(article, iSKUId), iQuantity);
  }
  // The caller must pass the whole package: the lines that are left out can't be counted.
  for (const id of packageIdsOf(lines)) checkPackage(findPackage(id), lines.filter(isOfPackage(id)));
}

/** Changes the cart, unless a line that it touches can't be ordered so. */
function change(asked: Asked, edit: (carts: Carts) => StoredLine[]): true {
  const { cart } = asked.world;
  // A refusal anywhere before the assignment below leaves the cart as it was. Nothing here awaits,
  // so no other request can change the cart between copying and writing back.
  const next = structuredClone(cart);
  // edit must return objects that are in the copy, since touched.includes below compares by
  // identity. Copies of them would slip past the check.
  const touched = edit(next);
  const { agentId } = buyer(asked);
  const packages = packageIdsOf(touched);
  // Picks up the untouched lines of a package too, so that a change to one part is judged with the
  // others.
  const belongs = (line: StoredLine) => line.agentId === agentId && packages.some((id) => isOfPackage(id)(line));
  checkLines(
    asked,
    next.lines.filter((line) => touched.includes(line) || belongs(line)),
  );
  // The cart object itself stays and only takes over the new fields, so whoever holds it sees the
  // change.
  Object.assign(cart, next);
  return true;
}

/** The same package may come in again with other SKUs: its lines count all of them. */
function countAnew({ lines }: Carts, touched: StoredLine[]): void {
  // store adds up iGroupQuantity only on lines that merge. If two packages are there and a third
  // comes with another flavour, the merged lines say 3, the old flavour still 2 and the new one 1.
  // Here all get 3. This is why it has to run after the last line is stored.
  for (const id of packageIdsOf(touched)) {
    const own = lines.filter((line) => line.agentId === touched[0]!.agentId && isOfPackage(id)(line));
    const count = countPackages(findPackage(id), own);
    // A count of 0 leaves the lines with the number they had.
    if (count > 0) for (const line of own) line.iGroupQuantity = count;
  }
}

/** The asker's lines in the trade relation of the request, else in all of his. */
function linesOf(asked: Asked): StoredLine[] {
  const { world, asker } = asked;
  const orgs = shopsOf(asked).map(({ saleOrgId }) => saleOrgId);
  // An asker without a customer matches no line, so his count is 0 and his cart empty, without a
  // refusal.
  return world.cart.lines.filter(
    ({ agentId, saleOrgId }) => agentId === asker.customer?.agentId && orgs.includes(saleOrgId),
  );
}

/** A line as the cart and the orders show it. */
function toCartLine(asked: Asked, { id, ...line }: NewLine & { id?: number }): CartLine {
  // A stored line holds neither name, price nor status. They are looked up at each showing, so a
  // change in the catalogue reaches lines that are already in the cart.
  const offer = findOffer(asked, line.bizProductId, line.saleOrgId);
  const product = toProduct(asked, offer);
  const { id: iProductId, cName, cCode, imgUrl, iStatus, oUnit, isAuxUnitOrder } = product;
  const sku = product.lsProductSkus.find((one) => one.id === line.iSKUId)!;
  // Decides on the price below: the package sets it for its own lines, while others follow the
  // tier for the quantity of this one line.
  const group = line.iComPreGroupId && findPackage(line.iComPreGroupId);
  return {
    id: id ?? 0,
    iSKUId: sku.id,
    iProductId,
    fSalePrice: group ? packagePrice(group, offer, sku.id) : tierPrice(sku, line.iQuantity),
    iQuantity: line.iQuantity,
    iAuxUnitQuantity: line.iAuxUnitQuantity,
    bizId: product.bizId,
    bizName: product.bizName,
    bizProductId: line.bizProductId,
    bizSkuId: sku.bizSkuId,
    saleOrgId: line.saleOrgId,
    lsPromotionFlags: product.lsPromotionFlags,
    oSKU: { iStatus, ...sku, oProduct: { id: iProductId, cName, cCode, imgUrl, iStatus, oUnit, isAuxUnitOrder } },
  };
}

/**
 * Needs at least one line, which holds because the ids are taken from the lines themselves. A
 * package that is over is still shown, but marked as not valid.
 */
function toGroup(asked: Asked, id: number, lines: StoredLine[]): CartGroup {
  const { cName, iPromotionType, iMinOrderQuantity, isOver } = findPackage(id);
  return {
    iCombinationGroupId: id,
    cPreName: cName,
    iGroupQuantity: lines[0]!.iGroupQuantity ?? 1,
    iPromotionType,
    bVlid: !isOver,
    oGroup: { iMinOrderQuantity },
    lsCarts: lines.map((line) => toCartLine(asked, line)),
  };
}

const findLine = (carts: Carts, agentId: number, accepts: (line: StoredLine) => boolean): StoredLine => {
  // The agentId is part of the search, so the id of another customer's line counts as not found.
  const line = carts.lines.find((one) => one.agentId === agentId && accepts(one));
  if (!line) throw refuse('购物车中没有该商品');
  return line;
};

/** Takes lines out of the asker's cart, whatever the trade relation in use. */
function remove(asked: Asked, cartIds: Numeric[]): StoredLine[] {
  const ids = cartIds.map(Number);
  // Ids that aren't among the asker's own lines are passed over without a refusal, so the result
  // can be shorter than cartIds.
  const removed = linesOf({ ...asked, query: {} }).filter(({ id }) => ids.includes(id));
  asked.world.cart.lines = asked.world.cart.lines.filter((line) => !removed.includes(line));
  return removed;
}

/**
 * A draft belongs to a user, whereas cart lines belong to a customer.
 */
const draftOf = ({ world, asker }: Asked) =>
  world.draftOrder.drafts.find(({ userId }) => userId === asker.account.user.userId);

/** What is taken off the order being written comes back: its line never left the cart, and is only settled no more. */
function giveBack(asked: Asked, { lines }: Carts, { iSKUId, bizProductId }: NewLine): StoredLine | undefined {
  const draft = draftOf(asked);
  const settled = lines.find(
    (line) => draft?.cartIds.includes(line.id) && line.iSKUId === iSKUId && line.bizProductId === bizProductId,
  );
  // Gives undefined when the draft is closed or doesn't hold the goods, and the caller then stores
  // the line as new.
  if (!draft?.isOpen || !settled) return undefined;
  // The quantity of the line isn't touched: if 24 went into the draft and come back, the cart
  // still has 24, not 48.
  draft.cartIds = draft.cartIds.filter((id) => id !== settled.id);
  return settled;
}

/** Takes what has been ordered out of the cart. What was taken off the order stays, and so does what came in since. */
export function settleLines({ cart }: World, cartIds: number[], drafted: OrderDetail[], ordered: OrderDetail[]): void {
  // Matches a cart line with a SALE detail of the same SKU, product and package. Details of other
  // types are passed over, even for the same SKU. No package may be written as undefined or 0,
  // hence the ?? 0.
  const isFor = (line: StoredLine) => (one: OrderDetail) =>
    one.cOrderProductType === 'SALE' &&
    one.iSKUId === line.iSKUId &&
    one.bizProductId === line.bizProductId &&
    (one.iComPreGroupId ?? 0) === (line.iComPreGroupId ?? 0);
  cart.lines = cart.lines.flatMap((line) => {
    const settled = cartIds.includes(line.id) && drafted.find(isFor(line));
    if (!settled) return [line];
    const iQuantity = Number(FloatCalc.sub(line.iQuantity, settled.iQuantity));
    // More came in after the draft was made: with 48 in the cart and 24 drafted, 24 remain. The
    // auxiliary quantity belonged to the 48, so it is dropped. A package line is never split like
    // this.
    if (iQuantity > 0 && !line.iComPreGroupId) return [{ ...line, iQuantity, iAuxUnitQuantity: undefined }];
    // Nothing is left over, so the line goes if it was ordered and stays if it was taken off the
    // order.
    return ordered.some(isFor(line)) ? [] : [line];
  });
}

export const endpoints: Endpoint[] = [
  get(router.HTTP_SHOPPINGCART_COUNT, (call) => linesOf(call).length),

  get(router.HTTP_SHOPPINGCART_GETCARTSWITHGROUPINFO, (call) => {
    const draft = draftOf(call);
    // Going back to the cart closes the draft for giveBack: the same goods added from now on are
    // meant as more of them.
    if (draft) draft.isOpen = false;
    const lines = linesOf(call);
    const shops = shopsOf(call).filter(({ saleOrgId }) => lines.some((line) => line.saleOrgId === saleOrgId));
    // Several shops can share a bizId; the Map keeps one entry for each.
    return {
      carts: lines.filter(({ iComPreGroupId }) => !iComPreGroupId).map((line) => toCartLine(call, line)),
      cartgroups: packageIdsOf(lines).map((id) => toGroup(call, id, lines.filter(isOfPackage(id)))),
      bizGroups: [...new Map(shops.map(({ bizId, bizName }) => [bizId, { bizId, bizName }])).values()],
    };
  }),

  post<{ items: SkuLineItem[] }>(router.HTTP_SHOPPINGCART_ADD, (call) =>
    change(call, (carts) => {
      const touched = call.body.items.map((item) => {
        const line = readItem(call, item);
        // A line that is given back counts as touched as well, so it goes through the same checks
        // as a new one.
        return giveBack(call, carts, line) ?? store(carts, line);
      });
      countAnew(carts, touched);
      return touched;
    }),
  ),

  post<{ items: SkuLineItem[] }>(router.HTTP_SHOPPINGCART_UPDATE, (call) =>
    change(call, (carts) =>
      call.body.items.map((item) => {
        const { iQuantity, iAuxUnitQuantity, ...wanted } = readItem(call, item);
        // A line is found by its id if one is sent, else by what isSame compares. iQuantity is put
        // back only to complete the type.
        const line = findLine(carts, wanted.agentId, (one) =>
          item.id ? one.id === Number(item.id) : isSame(one, { ...wanted, iQuantity }),
        );
        // Sets the quantity and doesn't add to it. Both fields are written together, so an old
        // auxiliary quantity can't outlive the main one it belonged to.
        return Object.assign(line, { iQuantity, iAuxUnitQuantity });
      }),
    ),
  ),

  post<{ cart: { id: number }; newcart: SkuLineItem }>(router.HTTP_SHOPPINGCART_UPDATESKU, (call) =>
    change(call, (carts) => {
      const wanted = readItem(call, call.body.newcart);
      const line = findLine(carts, wanted.agentId, ({ id }) => id === Number(call.body.cart.id));
      // The line itself has to be left out. If only its quantity changed, it would otherwise be
      // taken for its own twin and the two quantities added up.
      const others = carts.lines.filter((one) => one !== line);
      if (!others.some((one) => isSame(one, wanted))) return [Object.assign(line, wanted)];
      // The old line goes first, then its twin takes the quantity: 6 moved onto a line of 2 make
      // 8.
      carts.lines = others;
      return [store(carts, wanted)];
    }),
  ),

  post<{ carts: SkuLineItem[] }>(router.HTTP_SHOPPINGCART_UPDATECOMGROUPCARTS, (call) =>
    change(call, (carts) => {
      const wanted = call.body.carts.map((item) => readItem(call, item));
      const isOld = (line: StoredLine) =>
        wanted.some(
          ({ agentId, iComPreGroupId }) => line.agentId === agentId && line.iComPreGroupId === iComPreGroupId,
        );
      // Remembers where the package begins, so that it keeps its place in the cart. No old line
      // stands before it, so the index still holds once they are filtered out.
      const place = carts.lines.findIndex(isOld);
      if (place < 0) throw refuse('购物车中没有该套餐');
      carts.lines = carts.lines.filter((line) => !isOld(line));
      // The lines are replaced and not edited, since the parts may now have other SKUs. They get
      // new ids, and those read before are no longer valid.
      const lines = wanted.map((line) => ({ id: ++carts.lastId, ...line }));
      carts.lines.splice(place, 0, ...lines);
      return lines;
    }),
  ),

  post<{ cartIds: Numeric[] }>(router.HTTP_SHOPPINGCART_DEL, (call) => remove(call, call.body.cartIds).length),

  post<{ cartIds: Numeric[] }>(router.HTTP_SHOPPINGCART_MOVETOFAVORITE, (call) => {
    // remove returns only lines that were the asker's, so foreign ids in the request add no
    // favourites.
    for (const { bizProductId } of remove(call, call.body.cartIds)) addFavourite(call, bizProductId);
    return true;
  }),
];
