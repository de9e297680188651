/*
 * Works out what an order costs. Each line becomes an Account: its worth at list price, and the
 * amount that each kind of discount takes off. The steps have a fixed sequence, because each works
 * on what the earlier ones left: packages and promotions, special reductions, coupon, points,
 * rebates, and freight at the end. Gifts and rebate goods are accounts with their whole worth
 * taken off. At the end toDetail turns the accounts back into lines, and the totals are summed
 * from the same accounts, so lines and order agree.
 */
import { FloatCalc } from '../../records/decimal';
import type { Order, OrderDetail, OrderDetailGroup, OrderProductApportion, UsableRebate } from '../../records/order';
import { refuse } from '../endpoints';
import { type Goods, type OrderOffer, orderOffers, promotedPrice, sumOf } from '../goods/discounts';
import { findArticle } from '../goods/offers';
import { countPackages, findPackage, type Package, packagePrice } from '../goods/packages';
import { presales } from '../goods/promotionSeed';
import type { Customer } from '../people/company';
import { couponSaving, type HeldCoupon, inScope } from './couponRules';
import { chosenGifts, giftGroups } from './gifts';
import { apportion, moneyIn } from './money';
import { completeLine, mergeLines, offerOf } from './orderLines';
import { allowedRebates, rebateLimits } from './rebateRules';

/** What decides on an order's money besides the order itself. */
export interface Terms {
  customer: Customer;
  /** The order as it was saved last. */
  saved?: Order;
  /** What the user may set himself. */
  mayEditPrices: boolean;
  /**
   * Without it, gifts added by hand pass only if the saved order has them already.
   */
  mayAddGifts: boolean;
  /** What the customer has left, this order's own share included. */
  rebates: UsableRebate[];
  /**
   * A coupon that the order names but that isn't in this list is ignored.
   */
  coupons: HeldCoupon[];
  /**
   * An upper bound: an order that asks for more points gets at most these.
   */
  points: number;
  /**
   * Takes and gives amounts before the shop's rate; priceOrder converts both ways.
   */
  freight(bizId: number, amount: number): number;
}

/** How many points are worth one yuan. */
export const POINTS_PER_YUAN = 100;

/** Prices include the tax. */
const taxPercent = ({ cInvoiceType }: Order) => (cInvoiceType === 'NONE' ? 0 : 13);

/**
 * Gives off its keys, and leftOf and the totals run over it. A new kind also needs its starting 0
 * in open.
 */
const discounts = ['promotion', 'special', 'coupon', 'points', 'rebate'] as const;

/** A line, what it is worth at list price, and what is taken off that. */
interface Account {
  line: OrderDetail;
  /**
   * Price times quantity; it stays fixed while the discounts change.
   */
  worth: number;
  /**
   * Amounts for the whole line, not for one piece.
   */
  off: Record<(typeof discounts)[number], number>;
}

/**
 * A worth of 100 with 10 of promotion and 5 of coupon leaves 85. Each step uses FloatCalc, so that
 * binary remainders don't add up.
 */
const leftOf = ({ worth, off }: Account): number =>
  discounts.reduce((left, discount) => Number(FloatCalc.sub(left, off[discount])), worth);

/**
 * Takes the price from the line, so the line must have been completed by open first. Article and
 * SKU must exist.
 */
const goodsOf = ({ line }: Account): Goods => {
  const article = findArticle(line.bizProductId)!;
  const sku = article.lsProductSkus.find(({ id }) => id === line.iSKUId)!;
  return { article, sku, quantity: Number(line.iQuantity), price: Number(line.fSalePrice) };
};

/**
 * Reads the entry that toDetail writes, so a reduction once granted is found again at the next
 * pricing. Without an entry it is 0.
 */
const specialOf = ({ oOrderProductApportions = [] }: OrderDetail): number =>
  Number(oOrderProductApportions.find(({ cApportionType }) => cApportionType === 'PARTICULARLY')?.fApportionMoney ?? 0);

/** The packages that the lines still make up. A package that isn't whole any more falls apart into ordinary lines. */
function wholePackages(order: Order, lines: OrderDetail[]): Map<Package, OrderDetail[]> {
  // A line names its package itself or through its group. Index 0 is the group of ordinary goods
  // and never leads to a package.
  const packageOf = ({ iComPreGroupId, iGroupIndex }: OrderDetail) =>
    iComPreGroupId ||
    order.oOrderDetailGroups?.find(({ index }) => iGroupIndex && index === iGroupIndex)?.iComPromotionGroupId;
  // Lines without a package add nothing, and the Set keeps one id however many lines share it.
  const ids = new Set(lines.flatMap((line) => packageOf(line) || []));
  const found = [...ids].map((id) => [findPackage(id), lines.filter((line) => packageOf(line) === id)] as const);
  // A count of 0 drops the package, and priceOrder then treats its lines as ordinary ones.
  return new Map(found.filter(([one, own]) => countPackages(one, own)));
}

/** Prices an order: the one place that does, for drafts, every change and what is submitted. */
export function priceOrder(order: Order, terms: Terms): Order {
  const { customer, saved } = terms;
  // Undefined for a new line, and for every line while nothing is saved; the checks of rights
  // below rest on this.
  const savedLine = ({ idKey }: OrderDetail) => saved?.oOrderDetails.find((line) => line.idKey === idKey);
  const lines = mergeLines(order);
  const shops = lines.map((line) => offerOf(customer, line).shop);
  const [shop] = shops;
  if (!shop) throw refuse('请添加要结算的商品');
  // The amounts are summed without conversion between lines, so one currency must hold for the
  // whole order.
  if (shops.some(({ currency }) => currency.id !== shop.currency.id)) throw refuse('不同币种的商品不能一起下单');
  // The first line's shop sets currency and rate for the whole order.
  const { currency, priceRate: rate = 1 } = shop;
  const money = moneyIn(currency);
  // With a presale no promotion, coupon, points or rebate is applied further down.
  const presale = presales.find(({ id }) => id === order.presaleId);

  const open = (line: OrderDetail): Account => {
    const complete = completeLine(line, offerOf(customer, line), presale);
    // Uses the completed price, not the one the request brought along.
    const worth = money(FloatCalc.mult(complete.fSalePrice!, complete.iQuantity));
    return { line: complete, worth, off: { promotion: 0, special: 0, coupon: 0, points: 0, rebate: 0 } };
  };
  const openFree = (line: OrderDetail, discount: 'promotion' | 'rebate'): Account => {
    const account = open(line);
    // With its whole worth taken off, the line costs nothing but still counts in the order's total
    // and in the total of this discount.
    account.off[discount] = account.worth;
    return account;
  };
  /** Takes an amount off some lines, each by its share in what is left of them. */
  const takeOff = (accounts: Account[], discount: (typeof discounts)[number], amount: number): void => {
    // Weighted by what is left, so a line that is already free bears no share. With 60 and 40
    // left, an amount of 10 splits into about 6 and 4.
    const parts = apportion(amount, accounts.map(leftOf), currency);
    // Added to what is there, because an offer for the whole purchase comes on top of a line's own
    // promotion.
    for (const [index, { off }] of accounts.entries()) off[discount] = FloatCalc.add(off[discount], parts[index]!);
  };

  const isRebate = (line: OrderDetail) => !!line.iRebateReturnProductId || line.cOrderProductType === 'REBATE';
  const isGift = (line: OrderDetail) => line.cOrderProductType === 'GIFT';
  // Gifts and rebate goods stay out, so they can't help to reach a package or a promotion.
  const soldLines = lines.filter((line) => !isRebate(line) && !isGift(line));
  const packages = wholePackages(order, soldLines);
  const packed = [...packages.values()].flat();
  // Keeps the sequence of soldLines, since the packages find their accounts by index. Lines of a
  // broken package lose its id here; with it they would be shut out from the other promotions.
  const sold = soldLines.map((line) =>
    open({
      ...line,
      cOrderProductType: 'SALE',
      ...(!packed.includes(line) && { iGroupIndex: 0, iComPreGroupId: undefined }),
    }),
  );

  // Packages have a price of their own, and no other promotion counts their goods.
  const groups: OrderDetailGroup[] = [{ index: 0 }];
  for (const [one, own] of packages) {
    // A group's index is its place in the list, so it must be read just before the group is
    // pushed.
    const index = groups.length;
    const accounts = own.map((line) => sold[soldLines.indexOf(line)]!);
    for (const { line, worth, off } of accounts) {
      const price = packagePrice(one, offerOf(customer, line), line.iSKUId);
      // The gap to the package price is booked as promotion: 5 pieces at 10 are worth 50, and a
      // package price of 8 gives 40, so 10 is taken off.
      off.promotion = Number(FloatCalc.sub(worth, money(FloatCalc.mult(price, line.iQuantity))));
      // The id written here is what keeps the line out of promoted below.
      Object.assign(line, { iGroupIndex: index, iComPreGroupId: one.id });
    }
    groups.push({
      index,
      iComPromotionGroupId: one.id,
      cApportionName: one.cName,
      iPreType: one.iPromotionType,
      iMinOrderQuantity: one.iMinOrderQuantity,
      iGroupQuantity: countPackages(one, own),
      bizId: one.bizId,
    });
  }

  const promoted = presale ? [] : sold.filter(({ line }) => !line.iComPreGroupId);
  // Runs parallel to promoted. Offers refer to these very objects, so the list must not be built a
  // second time.
  const goods = promoted.map(goodsOf);
  for (const [index, { line, worth, off }] of promoted.entries()) {
    // Gets all goods besides the one to be priced, so a promotion can look at the purchase as a
    // whole.
    const price = money(promotedPrice(goods[index]!, goods, rate));
    off.promotion = Number(FloatCalc.sub(worth, money(FloatCalc.mult(price, line.iQuantity))));
  }

  // Finds the accounts by the identity of their goods, not by comparing ids.
  const accountsOf = (offer: OrderOffer) => promoted.filter((_, index) => offer.goods.includes(goods[index]!));
  // Reckoned on what the lines' own promotions have left, so it must not be asked before those are
  // set.
  const savingOf = (offer: OrderOffer) => money(offer.saving(sumOf(accountsOf(offer), leftOf)));
  const offers = orderOffers(goods, rate);
  // Type 3 is chosen separately from the rest, so an order can have one offer of each sort.
  const moneyOffers = offers.filter(({ promotion }) => promotion.type !== 3);
  const giftOffers = offers.filter(({ promotion }) => promotion.type === 3);
  // The earlier choices stand in the group with index 0; an order without groups has made none.
  const before = order.oOrderDetailGroups?.find(({ index }) => index === 0) ?? { index: 0 };
  /** The offer that was chosen; 0 chose none, and who hasn't chosen gets the best. */
  const choose = (from: OrderOffer[], id: number | null | undefined) =>
    id === 0
      ? undefined
      : (from.find(({ promotion }) => promotion.id === id) ??
        [...from].sort((one, other) => savingOf(other) - savingOf(one))[0]);
  // A chosen id that is no longer on offer falls back to the best one left.
  const moneyOffer = choose(moneyOffers, before.iEntityMoneyPreId);
  const giftOffer = choose(giftOffers, before.iEntityGiveawayPreId);
  const toOffer = ({ promotion }: OrderOffer) => ({ id: promotion.id, pName: promotion.name });
  Object.assign(groups[0]!, {
    lsMoneyPromotions: moneyOffers.map(toOffer),
    lsGiveawayPromotions: giftOffers.map(toOffer),
    iEntityMoneyPreId: moneyOffer?.promotion.id ?? 0,
    iEntityGiveawayPreId: giftOffer?.promotion.id ?? 0,
  });
  // Only the lines that the offer covers bear its saving.
  if (moneyOffer) takeOff(accountsOf(moneyOffer), 'promotion', savingOf(moneyOffer));

  // Gifts are found anew when the purchase has changed; else what was chosen stays.
  const earlierGroups = order.bClearGiveaway ? [] : (order.oOrderDetailGroups ?? []);
  const earlierGifts = lines.filter((line) => isGift(line) && !line.bUserAddGiveaway);
  const gifts: Account[] = [];
  for (const group of giftGroups({ customer, goods, rate }, giftOffer, earlierGroups)) {
    group.index = groups.length;
    groups.push(group);
    for (const { iSkuId, iProductId, bizProductId, iQuantity = 0 } of chosenGifts(group)) {
      // A gift is known again by group and SKU, so that its line keeps its other fields.
      const earlier = earlierGifts.find(({ iGroupId, iSKUId }) => iGroupId === group.id && iSKUId === iSkuId);
      // What the group says stands after the spread and wins, so a changed quantity replaces the
      // earlier one.
      const line = { ...earlier, iProductId, iSKUId: iSkuId, bizProductId, iQuantity, cOrderProductType: 'GIFT' };
      gifts.push(openFree({ ...line, iGroupId: group.id, iGroupIndex: group.index } as OrderDetail, 'promotion'));
    }
  }
  const addedGifts = lines.filter((line) => isGift(line) && line.bUserAddGiveaway);
  if (addedGifts.length > 0) {
    // Without the right, every such gift must already be in the saved order; in an order that was
    // never saved none passes.
    if (!terms.mayAddGifts && !addedGifts.every(savedLine)) throw refuse('您没有添加赠品的权限');
    const index = groups.length;
    groups.push({ index, bUserAddGiveawayGroup: true, cApportionName: '手工赠品' });
    gifts.push(...addedGifts.map((line) => openFree({ ...line, iGroupIndex: index }, 'promotion')));
  }

  for (const account of sold) {
    const asked = specialOf(account.line);
    // Without the right, a reduction can shrink but not grow: with 20 saved, asking for 50 gives
    // 20 and asking for 5 gives 5.
    const granted = terms.mayEditPrices ? asked : Math.min(asked, specialOf(savedLine(account.line) ?? account.line));
    // A new line by a user without the right has no saved amount to go by and gets 0.
    const isGranted = terms.mayEditPrices || savedLine(account.line);
    // Never more than the line still costs, so it can't fall below zero.
    account.off.special = isGranted ? Math.min(money(granted), leftOf(account)) : 0;
  }

  // Only the first coupon of the order is looked at.
  const coupon = terms.coupons.find(({ sn }) => sn === order.orderCoupons?.[0]?.couponPk);
  // Taken after promotions and special reductions, so the coupon is measured by what is really
  // still to pay.
  const amounts = sold.map((account) => ({ article: goodsOf(account).article, amount: leftOf(account) }));
  const couponsMoney = coupon && !presale ? money(couponSaving(coupon, amounts)) : 0;
  // A coupon that saves nothing is also left out of the order that is returned.
  if (coupon && couponsMoney) {
    takeOff(
      sold.filter((_, index) => inScope(coupon)(amounts[index]!)),
      'coupon',
      couponsMoney,
    );
  }

  const perPoint = FloatCalc.divide(rate, POINTS_PER_YUAN);
  // Rounded down, so that points never exceed the rest: at a rate of 1 a point is worth 0.01, and
  // 25.5 left takes 2550 points.
  const affordable = Math.floor(FloatCalc.divide(sumOf(sold, leftOf), perPoint));
  // Text that is no number and negative values become 0. Asking for 3000 with 2800 held and 2550
  // affordable gives 2550.
  const iPoints = presale ? 0 : Math.max(0, Math.min(Math.floor(Number(order.iPoints) || 0), terms.points, affordable));
  takeOff(sold, 'points', money(FloatCalc.mult(iPoints, perPoint)));

  const bizs = new Map(shops.map((one) => [one.bizId, one]));
  // Must follow the points, because the limits depend on what is then left.
  const limits = rebateLimits(sumOf(sold, leftOf), rate, money);
  // With several suppliers in one order no rebate is used.
  const oRebates = presale || bizs.size > 1 ? [] : allowedRebates(order.oRebates ?? [], terms.rebates, limits);
  const rebateOf = (way: string) =>
    sumOf(
      oRebates.filter(({ cUseWayCode }) => cUseWayCode === way),
      ({ fOrderRebateMoney }) => Number(fOrderRebateMoney),
    );
  // Only this way lowers the lines. TOORDER is taken off the order's sum below, and TOCASH is just
  // reported and leaves the amount to pay unchanged.
  takeOff(sold, 'rebate', rebateOf('TOPRODUCT'));
  const rebateGoods = lines
    .filter(isRebate)
    .map((line) => openFree({ ...line, cOrderProductType: 'REBATE', iGroupIndex: 0 }, 'rebate'));

  const accounts = [...sold, ...gifts, ...rebateGoods];
  const total = (discount: (typeof discounts)[number]) => sumOf(accounts, ({ off }) => off[discount]);
  // The amount is divided by the rate for the freight rule and its result multiplied back. At a
  // rate of 2, goods for 200 are asked as 100, and a freight of 8 becomes 16.
  const oOrderBizGroups = [...bizs.values()].map(({ bizId, bizName }) => {
    const amount = sumOf(
      accounts.filter(({ line }) => line.bizId === bizId),
      leftOf,
    );
    return {
      bizId,
      bizName,
      freight: money(FloatCalc.mult(terms.freight(bizId, FloatCalc.divide(amount, rate)), rate)),
    };
  });
  const fReight = sumOf(oOrderBizGroups, ({ freight }) => freight);
  const toOrder = rebateOf('TOORDER');
  // Lines for 300 with 20 of rebate on the order and 10 of freight make 290 to pay.
  const fPayMoney = FloatCalc.add(FloatCalc.sub(sumOf(accounts, leftOf), toOrder), fReight);
  // The tax is contained in the price, hence the division by 100 plus the percentage: of 113 to
  // pay at 13 percent, 13 are tax.
  const percent = taxPercent(order);
  // The given order comes first and the results replace its fields, so money figures sent by a
  // client don't survive.
  return {
    ...order,
    bClearGiveaway: false,
    bBizs: bizs.size > 1,
    bizId: bizs.size > 1 ? undefined : shop.bizId,
    salesOrgId: shop.saleOrgId,
    oOrderBizGroups,
    oOrderDetails: accounts.map(toDetail),
    oOrderDetailGroups: groups,
    oRebates,
    orderCoupons:
      coupon && couponsMoney ? [{ ...order.orderCoupons![0]!, type: coupon.type, title: coupon.title }] : [],
    iPoints,
    ...limits,
    fTotalMoney: sumOf(accounts, ({ worth }) => worth),
    fPromotionMoney: total('promotion'),
    fParticularlyMoney: total('special'),
    fCouponsMoney: total('coupon'),
    fPointsMoney: total('points'),
    fRebateMoney: FloatCalc.add(total('rebate'), toOrder),
    fRebateCashMoney: rebateOf('TOCASH'),
    fReight,
    fPayMoney,
    fTaxMoney: money(FloatCalc.divide(FloatCalc.mult(fPayMoney, percent), 100 + percent)),
  };

  function toDetail(account: Account): OrderDetail {
    const { line, worth, off } = account;
    // An amount of 0 gives no entry, so the line lists only the reductions it really has.
    const share = (cApportionType: string, cApportionName: string, fApportionMoney: number): OrderProductApportion[] =>
      fApportionMoney
        ? [{ cApportionType, cApportionName, fApportionMoney, cOrderProductType: line.cOrderProductType }]
        : [];
    const amount = leftOf(account);
    return {
      ...line,
      fTransactionPrice: money(FloatCalc.divide(amount, line.iQuantity)),
      fSalePayMoney: amount,
      fSaleCost: line.cOrderProductType === 'REBATE' ? worth : undefined,
      fPromotionMoney: off.promotion,
      fParticularlyMoney: off.special,
      fPointsMoney: off.points,
      oOrderProductApportions: [
        ...share('PARTICULARLY', '特殊优惠', off.special),
        ...share('REBATE', '返利优惠', off.rebate),
        ...share('COUPON', '优惠券', off.coupon),
      ],
    };
  }
}
