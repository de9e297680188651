import { getGUID } from '../../app/utils';
import { qzFormatDate } from '../../records/date';
import { FloatCalc, sum } from '../../records/decimal';
import type { Order, OrderDetail } from '../../records/order';
import { isInGoods, type OrderRebate, type RebateGoodsLine, rebateMoney } from '../../records/rebate';
import { tidy } from '../../records/tidy';
import { unitSettings } from '../../services/goods/unitSettings';
import { pick } from './headParts';
import { withBothQuantities } from './lines/lineQuantities';

/** What the user decides. A reply brings prices: it never takes back what the user has written meanwhile. */
const OWN = [
  ...['iReceiveId', 'cReceiver', 'cReceiveMobile', 'cReceiveAddress', 'cReceiveZipCode', 'receiveCountryCode'],
  ...['cReceiveContacter', 'cReceiveContacterPhone', 'cReceiveContacterCountryCode', 'countryCode'],
  ...['dOrderDate', 'dHopeReceiveDate', 'iCorpContactId', 'cCorpContactUserName'],
  ...['cInvoiceType', 'oDefaultInvoiceType', 'invoiceTitleType', 'cInvoiceTitle', 'cTaxNum', 'cBank', 'cBankName'],
  ...['cSubBankName', 'cBankAccount', 'cBankCode', 'cInvoiceContent', 'cInvoiceAddress', 'cInvoiceTelephone'],
  ...['invoiceId', 'oPayWayCode', 'oSettlementWay', 'oShippingChoice', 'cRemark', 'oOrderMemos', 'oAttachments'],
] as (keyof Order)[];

const OWN_OF_LINES = ['cMemo', 'cRebateNo', 'iConversionRate'] as (keyof OrderDetail)[];

const isRebateLine = ({ cOrderProductType }: OrderDetail) => cOrderProductType === 'REBATE';

/** Every line has a key, its quantities and a SKU, of which nothing is known when it has been deleted since. */
const completeLine = (line: OrderDetail): OrderDetail =>
  withBothQuantities(
    {
      ...line,
      idKey: line.idKey || getGUID(),
      iQuantity: line.iQuantity ?? 0,
      oSKU: { ...line.oSKU, oProduct: line.oSKU?.oProduct ?? {} },
    },
    unitSettings(),
  );

/**
 * Takes over a reply. Rebates are those in money then: rebate goods stand among the lines. A tenant's field that is null
 * has been emptied: it gets no default any more.
 */
function complete(order: Order): Order {
  return {
    ...order,
    oAgent: order.oAgent ?? { id: order.iAgentId, cName: order.agentName ?? '' },
    oOrderDetails: order.oOrderDetails.map(completeLine),
    oOrderBizGroups: order.oOrderBizGroups?.length ? order.oOrderBizGroups : [{ bizId: order.bizId! }],
    oRebates: order.oRebates?.filter((rebate) => !isInGoods(rebate)),
  };
}

/** The day on which goods are wanted or sent, unless it has passed. */
function dayToCome<Day>(day: Day): Day | undefined {
  const today = qzFormatDate(new Date(), 'yyyy-MM-dd');
  return (qzFormatDate(day as string, 'yyyy-MM-dd') ?? today) < today ? undefined : day;
}

/** A copy is an order of its own, and so are its lines, which get new keys when it is opened, and its files. */
export const asCopy = (order: Order): Order => ({
  ...order,
  dHopeReceiveDate: dayToCome(order.dHopeReceiveDate),
  dSendDate: dayToCome(order.dSendDate),
  oAttachments: order.oAttachments?.map(({ id, ...file }) => file),
  oOrderDetails: order.oOrderDetails.map(({ oOrderDetailDefine: own, ...line }) => ({
    ...line,
    idKey: '',
    dSendDate: dayToCome(line.dSendDate),
    oOrderDetailDefine: own && { ...own, dSendDate: dayToCome(own.dSendDate) },
  })),
});

/** Takes over an order that the server has kept. What was remarked on it has been said: the user begins a new remark. */
export function openOrder(order: Order): Order {
  const [, countryCode, phone] = /^([^ ]+) (.*)$/.exec(order.cReceiveContacterPhone ?? '') ?? [];
  return {
    ...complete(order),
    bClearGiveaway: false,
    cRemark: '',
    oOrderMemos: order.oOrderMemos ?? [],
    oAttachments: order.oAttachments ?? [],
    ...(countryCode && { cReceiveContacterCountryCode: countryCode, cReceiveContacterPhone: phone }),
  };
}

/** Takes over what a page outside has made of the order. Its lines stay when it names none. */
export function takeAnswer(order: Order, answer: Partial<Order>): void {
  const oOrderDetails = answer.oOrderDetails ?? order.oOrderDetails;
  const taken = complete(tidy({ ...order, ...answer, oOrderDetails }));
  // What the page has emptied is gone.
  for (const field of Object.keys(answer)) delete order[field as keyof Order];
  Object.assign(order, taken);
}

/** Takes over the prices that the server has found for an order, and with them its gifts. */
export function takePrices(priced: Order, order: Order): Order {
  const before = new Map(order.oOrderDetails.map((line) => [line.idKey, pick(line, OWN_OF_LINES)]));
  const oOrderDetails = priced.oOrderDetails.map((line) => ({ ...line, ...before.get(line.idKey) }));
  return { ...complete({ ...priced, oOrderDetails }), ...pick(order, OWN), bClearGiveaway: false };
}

/** What the rebates in use take off an order. */
export function rebateSums({ oRebates = [], oOrderDetails }: Order): Pick<Order, 'fRebateMoney' | 'fRebateCashMoney'> {
  const goods = oOrderDetails.filter(isRebateLine).map(({ fSaleCost }) => fSaleCost);
  const fRebateCashMoney = rebateMoney(oRebates, 'TOCASH');
  const discounts = FloatCalc.sub(rebateMoney(oRebates), fRebateCashMoney);
  return { fRebateMoney: sum([discounts, ...goods]), fRebateCashMoney };
}

/** The rebates in use, with an entry for each line of rebate goods. */
export const rebatesInUse = ({ oRebates = [], oOrderDetails }: Order): OrderRebate[] => [
  ...oRebates,
  ...oOrderDetails.filter(isRebateLine).map(({ iRebateReturnProductId, iSKUId, iQuantity, iAuxUnitQuantity }) => ({
    iRebateReturnProductId,
    iSKUId,
    iQuantity,
    iAuxUnitQuantity,
    cOrderProductType: 'REBATE' as const,
    cUseWayCode: 'NUMBERPRODUCT' as const,
  })),
];

/** The rebates in use as they were chosen: one in goods with all its lines. */
export function chosenRebates({ oRebates = [], oOrderDetails }: Order): OrderRebate[] {
  const lines = oOrderDetails.filter(isRebateLine) as RebateGoodsLine[];
  const numbers = [...new Set(lines.map(({ cRebateNo }) => cRebateNo))];
  const detailOf = (number: string) => lines.filter(({ cRebateNo }) => cRebateNo === number);
  return [
    ...oRebates,
    ...numbers.map((cRebateNo) => ({
      cRebateNo,
      cUseWayCode: 'NUMBERPRODUCT' as const,
      detail: detailOf(cRebateNo),
    })),
  ];
}

/** What the user has chosen to make an order cheaper: special prices, rebate goods and a coupon, money and points. */
export const chosenReductions = ({ oRebates = [], oOrderDetails, iPoints = 0, orderCoupons = [] }: Order) => ({
  counts: [
    oOrderDetails.filter(({ fParticularlyMoney }) => Number(fParticularlyMoney)).length,
    sum(oOrderDetails.filter(isRebateLine).map(({ iQuantity }) => iQuantity)),
    orderCoupons.length,
  ],
  amounts: [rebateMoney(oRebates), Number(iPoints)],
});

const isLess = (left: number[], before: number[]): boolean => left.some((one, index) => one < before[index]!);

/** Whether the server has taken back a part of what was chosen. Goods that are paid with it may need less money and points. */
function hasLost(chosen: ReturnType<typeof chosenReductions>, order: Order): boolean {
  const { counts, amounts } = chosenReductions(order);
  const isPaid = Number(order.fPayMoney ?? 0) <= sum([order.fReight, order.fRebateCashMoney]);
  return isLess(counts, chosen.counts) || (!isPaid && isLess(amounts, chosen.amounts));
}

const giftsOf = ({ oOrderDetails }: Order): number[] =>
  oOrderDetails.filter(({ cOrderProductType }) => cOrderProductType === 'GIFT').map(({ iSKUId }) => iSKUId);

/** Whether a gift is gone, however many there are of the others. */
const lacksGift = (order: Order, before: Order): boolean =>
  giftsOf(before).some((sku) => !giftsOf(order).includes(sku));

/** Whether goods have become dearer than they were in an order that was kept, or their promotion has ended since. */
function isDearer(order: Order, kept: Order, choosesPromotions: boolean): boolean {
  const lines = new Map(order.oOrderDetails.map((line) => [line.idKey, line]));
  return kept.oOrderDetails.some((before) => {
    const line = lines.get(before.idKey);
    if (!line) return false;
    const hasEnded = Number(before.fPromotionMoney ?? 0) > 0 && !Number(line.fPromotionMoney ?? 0);
    return Number(line.fSalePrice) > Number(before.fSalePrice) || (hasEnded && !choosesPromotions);
  });
}

/** An order as the user has seen it when he sends it. His last changes may still have to be priced. */
export interface SeenOrder {
  order: Order;
  /** Its reductions at that moment: what changes until it is priced is written into the order itself. */
  chosen: ReturnType<typeof chosenReductions>;
  /** He has just chosen other promotions or gifts, or another date: those before may go. */
  choosesPromotions: boolean;
  /** It was stored before, or is a copy of one that was, and still shows the prices with which it was opened. */
  showsOldPrices: boolean;
}

/**
 * Whether an order is worse, now that it is priced, than the user has seen it. Another quantity may have ended a reduction
 * or a gift, of which the screen has said nothing so far.
 */
export const isWorse = (order: Order, seen: SeenOrder): boolean =>
  hasLost(seen.chosen, order) ||
  (!seen.choosesPromotions && lacksGift(order, seen.order)) ||
  (seen.showsOldPrices && isDearer(order, seen.order, seen.choosesPromotions));

/** Uses these rebates from now on, and no others. */
export function useRebates(order: Order, chosen: OrderRebate[]): void {
  const goods = chosen.filter(isInGoods).flatMap((rebate): Partial<OrderDetail>[] => {
    const { cRebateNo, detail = [rebate as Partial<OrderDetail>] } = rebate;
    return detail.map((line) => ({ ...line, cRebateNo }));
  });
  const isSame = (one: Partial<OrderDetail>, other: Partial<OrderDetail>) =>
    one.iRebateReturnProductId === other.iRebateReturnProductId && one.iSKUId === other.iSKUId;
  const lines = order.oOrderDetails.filter((line) => !isRebateLine(line));
  const before = order.oOrderDetails.filter(isRebateLine);
  for (const { iQuantity = 0, iAuxUnitQuantity = 0, ...rest } of goods) {
    const line = before.find((one) => isSame(one, rest)) ?? { ...(rest as OrderDetail), idKey: getGUID() };
    lines.push({ ...line, cRebateNo: rest.cRebateNo, cOrderProductType: 'REBATE', iQuantity, iAuxUnitQuantity });
  }
  order.oOrderDetails = lines;
  order.oRebates = chosen.filter((rebate) => !isInGoods(rebate));
  Object.assign(order, rebateSums(order));
}
