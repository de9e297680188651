/*
 * Builds deliveries out of orders, works out what they come to, and lists them. A map from order
 * line id to quantity is what newDelivery starts from: toLines turns it into lines, sumsLeft finds
 * what the order's other deliveries have left of rebates and freight, and amountsOf prices the
 * result. newDelivery stores nothing, so a caller must add its result to the list before asking
 * for the next one, or both get the same id. What depends on other deliveries or on payments is
 * worked out by toDelivery at each reading and isn't kept in the store.
 */
import { router } from '../../app/router';
import { FloatCalc, type Numeric, sum } from '../../records/decimal';
import type { Delivery, DeliveryDetail, DeliveryRow, DeliveryStatus } from '../../records/delivery';
import type { Order, OrderDetail } from '../../records/order';
import { type RebateField, rebateMoney } from '../../records/rebate';
import { unitConvert, unknownUnit } from '../../records/unit';
import { type ListRequest, select } from '../conditions';
import { daysAgo, now } from '../dates';
import { type Call, type Endpoint, get, post } from '../endpoints';
import { auxUnitOf } from '../goods/articles';
import { moneyOf } from '../payments/ledger';
import { findDocument, listedCustomers } from '../people/customers';
import { keptFiles } from '../tenant/files';
import { pathTo } from '../tenant/masterData';
import type { World } from '../world';
import { seedOrders } from './orderSeed';
import { findOrder, sellerOf } from './orderStore';
import { sentOf } from './sentQuantities';

/**
 * The seeded deliveries name the first two by their position as well as by id, so a new carrier
 * belongs at the end.
 */
export const carriers = [
  { id: 801, cFullName: '越海冷链物流有限公司' },
  { id: 802, cFullName: '浙东快运' },
  { id: 803, cFullName: '同城闪送' },
];

/**
 * The names are shown to users too, for instance in the refusal that deliveryFor throws.
 */
const statuses: Record<DeliveryStatus, string> = {
  NOTDELIVER: '未发货',
  DELIVERING: '已发货',
  DELIVERED: '已收货',
};

/** Notes how far a delivery has come. */
export function reachDelivery(delivery: Delivery, cCode: DeliveryStatus, dCreated = now()): void {
  // The code is kept twice, here for checks and searches and below with its name and date, so a
  // status should change through this function alone.
  delivery.cStatusCode = cCode;
  delivery.oDeliveryStatuse = { cCode, cName: statuses[cCode], dCreated };
  // A later step to DELIVERED leaves the send date as it is, so a delivery has to pass through
  // DELIVERING to get one.
  if (cCode === 'DELIVERING') delivery.dSendDate = dCreated;
}

/** How much of an order's line is sent, by the line's id. */
type Quantities = Map<number | undefined, Numeric>;

/**
 * Turns an order's line into a delivery's. The money is price times quantity, rounded to two
 * decimals: 48 at 5.20 come to 249.6.
 */
function toLine(line: OrderDetail, id: number, iSendQuantity: Numeric): DeliveryDetail {
  const { oSKU, fTransactionPrice = 0, iAuxUnitQuantity } = line;
  // An order line without an auxiliary quantity, or with 0, gets no auxiliary unit, and the
  // converted quantity below then stays undefined.
  const auxUnit = iAuxUnitQuantity ? auxUnitOf(oSKU) : undefined;
  // Spread last into the SKU's product, so that id, name and code there agree with those of the
  // order line, whatever the product itself says.
  const goods = { bizProductId: line.bizProductId, cName: line.cProductName, cCode: line.cProductCode };
  return {
    id,
    idKey: line.idKey,
    iOrderDetailId: line.id,
    cOrderProductType: line.cOrderProductType,
    iGroupId: line.iGroupId,
    iProductId: line.iProductId,
    bizProductId: line.bizProductId,
    iSKUId: line.iSKUId,
    oSKU: { ...oSKU, oProduct: { ...oSKU.oProduct, ...goods } },
    cProductName: line.cProductName,
    cProductCode: line.cProductCode,
    cProductImgUrl: line.cProductImgUrl,
    cSpecDescription: line.cSpecDescription,
    cProductUnitName: line.cProductUnitName,
    cProductAuxUnitName: line.cProductAuxUnitName,
    iQuantity: line.iQuantity,
    afterQuantity: 0,
    iSendQuantity,
    iAuxUnitQuantity:
      auxUnit && Number(unitConvert(1, Number(iSendQuantity), oSKU.oProduct.oUnit ?? unknownUnit, auxUnit)),
    fTransactionPrice,
    fSalePayMoney: Number(FloatCalc.mult(fTransactionPrice, iSendQuantity).toFixed(2)),
    cRemark: line.cMemo ?? undefined,
    iStockId: line.iStockId,
    oStock: line.oStock,
    oDeliveryDetailDefine: line.oOrderDetailDefine,
  };
}

/** What is named of an order, as the lines of the delivery with this id. */
export const toLines = ({ oOrderDetails }: Order, quantities: Quantities, id: number): DeliveryDetail[] =>
  oOrderDetails
    .filter((line) => Number(quantities.get(line.id)) > 0)
    .map((line, index) => toLine(line, id * 1000 + index, quantities.get(line.id)!));

/** What is left of an order's rebates and of its freight once these deliveries have taken their part. */
export function sumsLeft({ cOrderNo, oRebates = [], fReight = 0 }: Order, deliveries: Delivery[]) {
  // Callers may pass deliveries of any order, as only those of this one count.
  const own = deliveries.filter((delivery) => delivery.cOrderNo === cOrderNo);
  // Floored at 0, so deliveries that took more than there was leave nothing rather than a negative
  // sum. Of a rebate of 60, a delivery that took 40 leaves 20.
  const left = (all: Numeric, field: RebateField | 'fReight') =>
    Math.max(0, Number(FloatCalc.sub(all, sum(own.map((delivery) => delivery[field])))));
  return {
    fRebateToOrderMoney: left(rebateMoney(oRebates, 'TOORDER'), 'fRebateToOrderMoney'),
    fRebateToCashMoney: left(rebateMoney(oRebates, 'TOCASH'), 'fRebateToCashMoney'),
    fReight: left(fReight, 'fReight'),
  };
}

/** What a delivery comes to. Its rebates are cut to what its goods are worth. */
export function amountsOf(lines: DeliveryDetail[], sums: ReturnType<typeof sumsLeft>) {
  // The order of these steps matters. The first rebate is cut to the goods alone, then the freight
  // is added, and the cash rebate is cut to that result, so it may cover freight as well. With
  // goods for 100, an order rebate of 30, freight of 10 and a cash rebate of 90, the real money is
  // 80, the cash rebate is cut to 80 and 0 is left to pay.
  const fTotalMoney = sum(lines.map(({ fSalePayMoney }) => fSalePayMoney));
  const fRebateToOrderMoney = Math.min(sums.fRebateToOrderMoney, fTotalMoney);
  const fRealMoney = FloatCalc.add(FloatCalc.sub(fTotalMoney, fRebateToOrderMoney), sums.fReight);
  const fRebateToCashMoney = Math.min(sums.fRebateToCashMoney, fRealMoney);
  const fPayMoney = Number(FloatCalc.sub(fRealMoney, fRebateToCashMoney));
  return { fTotalMoney, fRebateToOrderMoney, fRebateToCashMoney, fReight: sums.fReight, fRealMoney, fPayMoney };
}

/** A new delivery of what is named of an order. It waits to be audited. */
export function newDelivery(others: Delivery[], order: Order, quantities: Quantities, dCreated = now()): Delivery {
  // The 0 makes the first id 1 when there are no deliveries yet.
  const id = Math.max(0, ...others.map((one) => one.id)) + 1;
  // Numbers run for each customer by himself, since his id is part of the delivery number.
  const numbers = others.filter(({ iAgentId }) => iAgentId === order.iAgentId).map(({ cDeliveryNo }) => cDeliveryNo);
  // The last four characters are the running number: after FHDD-2001-0003 comes 4, which is padded
  // to 0004 below.
  const number = Math.max(0, ...numbers.map((taken) => Number(taken.slice(-4)))) + 1;
  const lines = toLines(order, quantities, id);
  const { iAgentId, oAgent, bizId, oOrderBizGroups, salesOrgId, salesOrgName, settlementOrgId, settlementOrgName } =
    order;
  // The amounts take all the rebate that the goods can bear and all the freight that is left. An
  // order sent in parts thus spends these on its first deliveries, and later ones get the
  // remainder.
  return {
    id,
    cDeliveryNo: `FHDD-${iAgentId}-${String(number).padStart(4, '0')}`,
    cOrderNo: order.cOrderNo!,
    cStatusCode: 'NOTDELIVER',
    oDeliveryStatuse: { cCode: 'NOTDELIVER', cName: statuses.NOTDELIVER, dCreated },
    dCreated,
    dSystemDate: order.dOrderDate,
    iAgentId,
    oAgent: { id: oAgent.id, cName: oAgent.cName },
    bizId,
    bizName: oOrderBizGroups.find((group) => group.bizId === bizId)?.bizName,
    salesOrgId,
    salesOrgName,
    settlementOrgId,
    settlementOrgName,
    stockOrgId: order.stockOrgId,
    stockOrgName: order.stockOrgIdName,
    cReceiver: order.cReceiver,
    cReceiveMobile: order.cReceiveMobile,
    cReceiveAddress: order.cReceiveAddress,
    cReceiveZipCode: order.cReceiveZipCode,
    cReceiveContacter: order.cReceiveContacter,
    cReceiveContacterPhone: order.cReceiveContacterPhone,
    oDeliveryDefine: order.oOrderDefine,
    oAttachments: [],
    ...amountsOf(lines, sumsLeft(order, others)),
    cSettVoucherType: 'ORDER',
    oDeliveryDetails: lines,
  };
}

/** Deliveries in every state. */
export function seedDeliveries(): Delivery[] {
  const orders = seedOrders();
  // Grows with each send and is handed to newDelivery as the others, so that numbers run on and a
  // second delivery of an order sees what the first has taken.
  const deliveries: Delivery[] = [];

  function send(
    cOrderNo: string,
    days: number,
    status: DeliveryStatus,
    quantities: number[],
    rest: Partial<Delivery> = {},
  ): void {
    const order = orders.find((one) => one.cOrderNo === cOrderNo)!;
    // Quantities go by the position of the order's lines. A line with 0 or without an entry is
    // left out: [0, 1] sends one of the second line and nothing else.
    const wanted = new Map(order.oOrderDetails.map(({ id }, index) => [id, quantities[index] ?? 0]));
    const delivery = newDelivery(deliveries, order, wanted, daysAgo(days));
    // A delivery that has arrived goes through DELIVERING first, which gives it its send date. It
    // arrives on the day after.
    if (status !== 'NOTDELIVER') reachDelivery(delivery, 'DELIVERING', daysAgo(days, '14:10:00'));
    if (status === 'DELIVERED') reachDelivery(delivery, 'DELIVERED', daysAgo(days - 1, '10:45:00'));
    // What is passed as rest wins over what newDelivery has set, as with the voucher type of
    // paidAlone.
    deliveries.push(Object.assign(delivery, rest));
  }

  const byTruck = {
    iLogisticWayId: 801,
    oCorpLogistics: carriers[0],
    cLogisticsBillNo: 'YH20260087311',
    cLogisticsUserName: '裘建军',
    cLogisticsUserPhone: '13967500182',
    cLogisticsCarNum: '浙D·7K386',
  };
  const byMail = { iLogisticWayId: 802, oCorpLogistics: carriers[1], cLogisticsBillNo: 'ZD7730016524' };
  // Without "as const" the type would widen to string and no longer fit a Delivery.
  const paidAlone = { cSettVoucherType: 'SHIPPING' } as const;

  const invoiced = { invoiceMoney: 872, invoiceSerialNo: 'FP20260087' };
  // The order of these calls fixes the delivery numbers, 0001 to 0004, and the tests name the last
  // two by them.
  send('XSDD-2001-0001', 22, 'DELIVERED', [48, 0, 20], { ...byTruck, ...paidAlone, ...invoiced });
  send('XSDD-2001-0001', 21, 'DELIVERED', [0, 1], { ...byMail, oShippingMemo: { cRemark: '礼盒单独装箱，轻放' } });
  send('XSDD-2001-0002', 7, 'DELIVERING', [120, 12], byTruck);
  send('XSDD-2001-0003', 2, 'NOTDELIVER', [48]);
  deliveries[0]!.oDeliveryDetails[0]!.cRemark = '已换成本月批次';
  return deliveries;
}

export const seed = seedDeliveries;

export const findDelivery = (call: Pick<Call, 'world' | 'asker'>, deliveryNo: unknown): Delivery =>
  findDocument(call, call.world.deliveries, ({ cDeliveryNo }) => cDeliveryNo === deliveryNo);

/** A delivery as it stands now, with what follows from the others and from its payments. */
const toDelivery = (world: World, delivery: Delivery): Delivery => ({
  ...delivery,
  salesOrgName: sellerOf(world, delivery),
  oAttachments: keptFiles(world, delivery.oAttachments),
  cPayStatusCode: moneyOf(world, delivery.cDeliveryNo).status,
  oDeliveryDetails: delivery.oDeliveryDetails.map((line) => ({
    ...line,
    afterQuantity: sentOf(world, delivery.cOrderNo, line.iOrderDetailId),
    oOrderDetail: { iQuantity: line.iQuantity },
  })),
});

/**
 * Leaves out the lines and replaces the status object by its name, so that a row stays flat.
 */
const toRow = ({ oDeliveryStatuse, oDeliveryDetails, ...delivery }: Delivery): DeliveryRow => ({
  ...delivery,
  cStatusName: oDeliveryStatuse.cName,
  iAgentId_cName: delivery.oAgent.cName,
});

/** The deliveries that are asked for, the latest first. Both sides name what they search for in a way of their own. */
function search(call: Call<ListRequest>): DeliveryRow[] {
  // Serves twice: it limits the list to the customers whom the asker may see, and it gives their
  // categories to the search.
  const customers = new Map(listedCustomers(call).map((customer) => [customer.agentId, customer]));
  // Deliveries are completed before the search, because the pay status that can be searched for
  // exists only after toDelivery. The reversal works on a new array and leaves the store in its
  // order.
  const own = call.world.deliveries
    .filter(({ iAgentId }) => customers.has(iAgentId))
    .map((delivery) => toDelivery(call.world, delivery))
    .reverse();
  // The lookup can't miss, as own holds only deliveries of the customers in the map.
  const category = ({ iAgentId }: Delivery) => pathTo('categories', customers.get(iAgentId)!.category);
  // Leads each name that a client may search by to a field of the delivery or to a function that
  // works out the value. Two names may lead to the same field, as both spellings of the bill
  // number do.
  const { content } = select(own, call.body, {
    cLogisticsBillNo: 'cLogisticsBillNo',
    'iAgentId.iAgentCategoryId': category,

    orgId: 'salesOrgId',
    orderNo: 'cOrderNo',
    deliveryNo: 'cDeliveryNo',
    statusCode: 'cStatusCode',
    payStatusCode: 'cPayStatusCode',
    createdDate: 'dCreated',
    agentId: 'iAgentId',
    agentCategoryId: category,
    logisticsBillNo: 'cLogisticsBillNo',
    logisticsFullName: ({ oCorpLogistics }) => oCorpLogistics?.cFullName,
    // Made a boolean, so that one can ask for deliveries with or without a carrier.
    existLogisticWay: ({ iLogisticWayId }) => !!iLogisticWayId,
  });
  return content.map(toRow);
}

export const endpoints: Endpoint[] = [
  post<ListRequest>(router.HTTP_DELIVERY_GETDELIVERYLISTSCHEMA, (call) => {
    const data = search(call);
    return { data, count: data.length };
  }),

  post<ListRequest>(router.HTTP_DELIVERY_LISTSCHEMA, (call) => ({ content: search(call) })),

  get(router.HTTP_DELIVERY_GETDELIVERYLISTBYORDER, (call) => {
    const { cOrderNo } = findOrder(call, call.query.cOrderNo);
    const { pageIndex = 1, pageSize = 999 } = call.query;
    const latest = call.world.deliveries.filter((delivery) => delivery.cOrderNo === cOrderNo).reverse();
    // Pages count from 1: page 3 with 10 a page starts at index 20. Query values may come as text,
    // hence the conversions.
    const start = (Number(pageIndex) - 1) * Number(pageSize);
    const data = latest.slice(start, start + Number(pageSize)).map((delivery) => {
      const { oDeliveryDetails, ...row } = toDelivery(call.world, delivery);
      return row;
    });
    return { data };
  }),

  get(router.HTTP_DELIVERY_LOAD, (call) => toDelivery(call.world, findDelivery(call, call.query.cDeliveryNo))),
];
