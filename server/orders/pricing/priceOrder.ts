import { FloatCalc, type Numeric, sum } from '../../../records/decimal';
import type { Order, OrderBizGroup, OrderDetail, OrderDetailGroup } from '../../../records/order';
import { rebateMoney, type UsableRebate } from '../../../records/rebate';
import { refuse } from '../../endpoints';
import { presales } from '../../goods/promotionSeed';
import type { Customer } from '../../people/company';
import { type Account, apportion, Bill, leftOf } from './bill';
import { couponSaving, type HeldCoupon, isInScope } from './couponSaving';
import { chosenGifts, giftPromotions } from './gifts';
import { kindOf, mergeLines, offerOf } from './lines';
import { pricePackages, pricePromotions, priceWholeOrder } from './promotions';
import { allowedRebates, checkRebateGoods, rebateLimits } from './rebateRules';

/** What decides on an order's money besides the order itself. */
export interface Terms {
  customer: Customer;
  /** The order as it was saved last. */
  saved?: Order;
  /** What the user may set himself. */
  mayEditPrices: boolean;
  mayAddGifts: boolean;
  /** What the customer has left, the share of this order included. */
  rebates: UsableRebate[];
  coupons: HeldCoupon[];
  points: number;
  /** What has been agreed for the delivery, if anything, in place of what it usually costs. */
  agreedFreight?: Numeric;
  /** In yuan, for goods of this amount. */
  freight(bizId: number, amount: number): number;
}

const POINTS_PER_YUAN = 100;
const TAX_PERCENT = 13;

/**
 * Prices an order: drafts, every change, and what is submitted. The amounts always add up: those of a line to its
 * worth, those of all lines and the freight to the order's.
 */
export function priceOrder(order: Order, terms: Terms): Order {
  const { customer } = terms;
  const lines = mergeLines(order);
  const shops = lines.map((line) => offerOf(customer, line).shop);
  const [shop = customer.relations[0]!] = shops;
  if (shops.some(({ currency }) => currency.id !== shop.currency.id)) throw refuse('不同币种的商品不能一起下单');
  const isOfSeveral = shops.some(({ bizId }) => bizId !== shop.bizId);
  const presale = presales.find(({ id }) => id === order.presaleId);
  const bill = new Bill(customer, shop, presale);
  const { rate } = bill;
  const before = order.oOrderDetailGroups ?? [];

  const sold = lines
    .filter((line) => kindOf(line) === 'SALE')
    .map((line) => bill.add({ ...line, cOrderProductType: 'SALE' }));
  const packages = pricePackages(bill, sold, before);
  const promoted = presale ? [] : sold.filter(({ line }) => !line.iComPreGroupId);
  const purchase = { goods: promoted.map(({ goods }) => goods), rate };
  pricePromotions(bill, promoted, purchase);
  const { group, giftOffer } = priceWholeOrder(bill, promoted, purchase, order);

  // When the purchase has changed, gifts are found anew; else what was chosen stays.
  const gifts = lines.filter((line) => kindOf(line) === 'GIFT');
  const promotions = giftPromotions(purchase, giftOffer, order.bClearGiveaway ? [] : before);
  const groups = [group, ...packages, ...promotions].map((one, index) => ({ ...one, index }));
  for (const one of groups) addGifts(bill, one, gifts);
  groups.push(...addGiftsByHand(bill, groups.length, gifts, terms));

  const coupon = presale ? undefined : useCoupon(bill, sold, order, terms);
  const iPoints = presale ? 0 : usePoints(bill, sold, order, terms);
  for (const account of sold) account.off.special = specialOf(account, terms);

  const limits = rebateLimits(sum(sold.map(leftOf)), rate, (amount) => bill.money(amount));
  const isForRebates = limits.isCanUsedRebate && !presale && !isOfSeveral;
  const oRebates = isForRebates ? allowedRebates(order.oRebates ?? [], terms.rebates, limits) : [];
  bill.takeOff(sold, 'rebate', rebateMoney(oRebates, 'TOPRODUCT'));
  const rebateGoods = lines
    .filter((line) => isForRebates && kindOf(line) === 'REBATE')
    .map((line) => bill.addFree({ ...line, cOrderProductType: 'REBATE', iGroupIndex: 0 }, 'rebate'));
  checkRebateGoods(
    rebateGoods.map(({ line }) => line),
    terms.rebates,
  );

  const oOrderBizGroups = freightOf(bill, terms);
  const fReight = sum(oOrderBizGroups.map(({ freight }) => freight));
  const onWholeOrder = rebateMoney(oRebates, 'TOORDER');
  const goodsMoney = Number(FloatCalc.sub(sum(bill.accounts.map(leftOf)), onWholeOrder));
  const fPayMoney = FloatCalc.add(goodsMoney, fReight);
  const taxPercent = order.cInvoiceType === 'NONE' ? 0 : TAX_PERCENT;
  return {
    ...order,
    bBizs: isOfSeveral,
    bizId: isOfSeveral ? undefined : shop.bizId,
    salesOrgId: shop.saleOrgId,
    agentRelationId: customer.relations.find(({ saleOrgId }) => saleOrgId === shop.saleOrgId)?.id,
    oOrderBizGroups,
    oOrderDetails: bill.details(),
    oOrderDetailGroups: groups,
    oRebates,
    orderCoupons: coupon ? [coupon] : [],
    iPoints,
    ...limits,
    fTotalMoney: sum(bill.accounts.map(({ worth }) => worth)),
    fPromotionMoney: bill.total('promotion'),
    fParticularlyMoney: bill.total('special'),
    fCouponsMoney: bill.total('coupon'),
    fPointsMoney: bill.total('points'),
    fRebateMoney: FloatCalc.add(bill.total('rebate'), onWholeOrder),
    fRebateCashMoney: rebateMoney(oRebates, 'TOCASH'),
    fReight,
    fPayMoney,
    fTaxMoney: bill.money(FloatCalc.divide(FloatCalc.mult(fPayMoney, taxPercent), 100 + taxPercent)),
  };
}

/** Adds what has been chosen of a group's gifts, if it has any. Those that the order had already stay the same lines. */
function addGifts(bill: Bill, group: OrderDetailGroup, before: OrderDetail[]): void {
  for (const { iProductId, iSkuId, bizProductId, saleOrgId, iQuantity = 0 } of chosenGifts(group)) {
    const line = before.find(({ iGroupId, iSKUId }) => iGroupId === group.id && iSKUId === iSkuId);
    const gift = { iProductId, iSKUId: iSkuId, bizProductId, saleOrgId, salesOrgId: saleOrgId, iQuantity };
    const place = { cOrderProductType: 'GIFT', iGroupId: group.id, iGroupIndex: group.index };
    bill.addFree({ ...line, ...gift, ...place } as OrderDetail, 'promotion');
  }
}

/** Adds the gifts that a manager has added, in a group of their own. */
function addGiftsByHand(bill: Bill, index: number, gifts: OrderDetail[], terms: Terms): OrderDetailGroup[] {
  const added = gifts.filter(({ bUserAddGiveaway }) => bUserAddGiveaway);
  if (!terms.mayAddGifts && !added.every((line) => savedLine(terms, line))) throw refuse('您没有添加赠品的权限');
  for (const line of added) bill.addFree({ ...line, iGroupIndex: index }, 'promotion');
  return added.length > 0 ? [{ index, bUserAddGiveawayGroup: true, cApportionName: '手工赠品' }] : [];
}

const savedLine = ({ saved }: Terms, { id }: OrderDetail): OrderDetail | undefined =>
  saved?.oOrderDetails.find((line) => line.id === id);

/** The special discount on a line. A user who may not give one keeps what was given before. */
function specialOf(account: Account, terms: Terms): number {
  const given = ({ oOrderProductApportions = [] }: OrderDetail) =>
    Number(oOrderProductApportions.find(({ cApportionType }) => cApportionType === 'PARTICULARLY')?.fApportionMoney) ||
    0;
  const { line } = account;
  const before = savedLine(terms, line);
  const most = terms.mayEditPrices ? leftOf(account) : Math.min(leftOf(account), before ? given(before) : 0);
  return Math.min(given(line), most);
}

function useCoupon(bill: Bill, sold: Account[], { orderCoupons = [] }: Order, { coupons }: Terms) {
  const [asked] = orderCoupons;
  const coupon = coupons.find(({ sn }) => sn === asked?.couponPk);
  if (!asked || !coupon) return undefined;
  const goods = sold.filter((account) => isInScope(coupon, account.goods.article));
  const saving = bill.money(couponSaving(coupon, goods.map(leftOf)));
  if (!saving) return undefined;
  bill.takeOff(goods, 'coupon', saving);
  return { ...asked, type: coupon.type, title: coupon.title };
}

/** Uses as many of the points as there are and as the goods cost. */
function usePoints(bill: Bill, sold: Account[], order: Order, { points }: Terms): number {
  const worth = FloatCalc.divide(bill.rate, POINTS_PER_YUAN);
  const most = Math.min(points, Math.floor(FloatCalc.divide(sum(sold.map(leftOf)), worth)));
  const used = Math.max(0, Math.min(Math.floor(Number(order.iPoints) || 0), most));
  bill.takeOff(sold, 'points', bill.money(FloatCalc.mult(used, worth)));
  return used;
}

/** What each supplier takes for his delivery. */
function freightOf(bill: Bill, { agreedFreight, freight }: Terms): OrderBizGroup[] {
  const bizs = new Map(bill.accounts.map(({ goods }) => [goods.shop.bizId, goods.shop.bizName]));
  const amounts = [...bizs.keys()].map((id) => sum(bill.accounts.filter(({ line }) => line.bizId === id).map(leftOf)));
  const shares =
    agreedFreight === undefined
      ? undefined
      : apportion(Math.max(0, Number(agreedFreight) || 0), amounts, bill.currency);
  return [...bizs].map(([bizId, bizName], place) => {
    const usual = FloatCalc.mult(freight(bizId, FloatCalc.divide(amounts[place]!, bill.rate)), bill.rate);
    return { bizId, bizName, freight: shares?.[place] ?? bill.money(usual) };
  });
}
