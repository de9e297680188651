/*
 * Serves the form with which a customer sends goods back: a draft, the goods to choose from, a
 * recalculation and the saving. An order's draft, the recalculation and a save with a source all
 * run through recompute, which looks each line up again among the customer's delivered goods,
 * prices it and groups the amounts by delivery. Saving adds its checks on top and puts the result
 * into world.returns, the same list from which returnedOf reads what has gone back, so a kept
 * return lowers what later ones may take. A change goes one of two ways: a manager assigns
 * warehouses, a buyer passes through the whole check again.
 */
import { router } from '../../app/router';
import { FloatCalc, type Numeric, sum } from '../../records/decimal';
import type { Delivery, DeliveryDetail } from '../../records/delivery';
import { tierPrice } from '../../records/product';
import type {
  ReturnableLine,
  ReturnableSku,
  SaleReturn,
  SaleReturnDetail,
  SaleReturnPrice,
} from '../../records/saleReturn';
import { checkRight } from '../asker';
import { daysAgo, now } from '../dates';
import { type Call, type Endpoint, get, post, refuse } from '../endpoints';
import { offerTo, priceIn } from '../goods/offers';
import { nextId } from '../ids';
import type { Customer } from '../people/company';
import { customerOf } from '../people/customers';
import { keepFiles } from '../tenant/files';
import { newOrder } from './orderHeader';
import { findOrder } from './orderStore';
import { returnedOf } from './returnedQuantities';
import { findReturn, inAuxUnit, pricesOf, returnedLine, type StoredReturn } from './returns';
import { isManaging } from './terms';

export const seed = () => ({});

/**
 * The part of a call that working out a return needs, so these functions depend on neither query
 * nor body.
 */
type Asked = Pick<Call, 'world' | 'asker'>;
type Sent = Call<{ saleReturn: SaleReturn }>;

interface Received {
  delivery: Delivery;
  line: DeliveryDetail;
}

/** What a customer has received, line by line. */
const receivedBy = ({ world }: Asked, { agentId }: Customer): Received[] =>
  world.deliveries
    .filter(({ iAgentId, cStatusCode }) => iAgentId === agentId && cStatusCode === 'DELIVERED')
    .flatMap((delivery) => delivery.oDeliveryDetails.map((line) => ({ delivery, line })));

/**
 * Without limitdays the window is 180 days, counted from the creation of the delivery and not from
 * its arrival. A missing bizId leaves the goods of all suppliers in.
 */
function receivedLately(call: Call): Received[] {
  const { limitdays = 180, bizId } = call.query;
  const since = daysAgo(Number(limitdays));
  return receivedBy(call, customerOf(call, undefined)).filter(
    ({ delivery }) => delivery.dCreated >= since && (!bizId || delivery.bizId === Number(bizId)),
  );
}

/**
 * Gives back a plain number with two decimals, so that checked can compare two amounts with !==.
 */
const money = (amount: Numeric): number => Number(Number(amount).toFixed(2));

/** The part of a delivery's rebates that belongs to these goods of it. */
function rebatesIn(delivery: Delivery | undefined, fTotalMoney: Numeric): Partial<SaleReturnPrice> {
  // Shares a rebate out by value: of a rebate of 30 on a delivery worth 300, goods worth 100 get
  // 30 × 100 / 300 = 10. A missing rebate counts as 0, and so does every share when there is no
  // delivery.
  const part = (rebate: Numeric = 0) =>
    delivery ? money(FloatCalc.divide(FloatCalc.mult(rebate, fTotalMoney), delivery.fTotalMoney)) : 0;
  const toOrder = part(delivery?.fRebateToOrderMoney);
  const toCash = part(delivery?.fRebateToCashMoney);
  // Only the rebate to the order lowers what is paid: goods worth 100 with shares of 10 to order
  // and 5 to cash give an fPayMoney of 90.
  return {
    fRebateToOrderMoney: toOrder,
    fRebateToCashMoney: toCash,
    oldfRebateToOrderMoney: toOrder,
    oldfRebateToCashMoney: toCash,
    fPayMoney: money(FloatCalc.sub(fTotalMoney, toOrder)),
  };
}

/** A line as it stands now: with what can still be given back of its source, and at which price. */
function lineNow(
  call: Asked,
  customer: Customer,
  line: SaleReturnDetail,
  returnNo: string | undefined,
): SaleReturnDetail {
  // The search covers delivered goods of this customer alone, so the id of somebody else's line,
  // or of one still on its way, ends in the refusal below.
  const source = receivedBy(call, customer).find((one) => one.line.id === line.iDeliveryDetailId);
  if (!source) throw refuse(`${line.cProductName}没有可退的发货记录`);
  // Passing the return's own number keeps its stored quantity out of the count; otherwise a return
  // that is being changed would use up its own allowance. For a new one the number is undefined
  // and all kept returns count, except opposed ones.
  const already = returnedOf(call.world, source.line.id, returnNo);
  const left = FloatCalc.sub(source.line.iSendQuantity, already);
  const price = source.line.fTransactionPrice;
  // The order of the spreads matters. What the form sent lies over the copy of the delivery's
  // line, so its quantity and price win, and the fields named after both overrule them with what
  // the delivery says.
  return {
    ...returnedLine(source.delivery, source.line, line.fReturnQuantity),
    ...line,
    oSKU: source.line.oSKU,
    iAuxUnitQuantity: inAuxUnit(source.line, line.fReturnQuantity),
    fSendQuantity: source.line.iSendQuantity,
    fAlreadyQuantity: already,
    oldfTransactionPrice: price,
    oldfSalePayMoney: money(FloatCalc.mult(price, left)),
    fSalePayMoney: FloatCalc.mult(line.fTransactionPrice, line.fReturnQuantity),
  };
}

/** What a return is worked out to names its quantities in the main unit only. */
const inMainUnits = (saleReturn: SaleReturn): SaleReturn => ({
  ...saleReturn,
  oSaleReturnDetails: saleReturn.oSaleReturnDetails.map(({ iAuxUnitQuantity, ...line }) => line),
});

/** A return as it is worked out: without names and files, which don't matter for that. */
const onlyGoods = ({ merchant, bizName, salesOrg, salesOrgName, oAttachments, ...saleReturn }: SaleReturn) =>
  inMainUnits(saleReturn);

/** The return with its lines as they stand now, and what comes back for them of each delivery. */
function recompute(call: Asked, customer: Customer, saleReturn: SaleReturn): SaleReturn {
  // Lines come first, since the blocks add up their fSalePayMoney and the totals in turn add up
  // the blocks.
  const lines = saleReturn.oSaleReturnDetails.map((line) => lineNow(call, customer, line, saleReturn.cSaleReturnNo));
  // pricesOf sets the rebates to 0 and fPayMoney to the full worth. rebatesIn has to be spread
  // after it, or these defaults would wipe out the shares.
  const oSaleReturnPrices = pricesOf(lines).map((block) => ({
    ...block,
    ...rebatesIn(
      call.world.deliveries.find(({ cDeliveryNo }) => cDeliveryNo === block.cVoucherNo),
      block.fTotalMoney,
    ),
  }));
  // The totals are spread last, so those that came with the form are replaced.
  return { ...saleReturn, oSaleReturnDetails: lines, oSaleReturnPrices, ...totalsOf(oSaleReturnPrices) };
}

/**
 * Adds up the rounded blocks rather than the lines, so the totals of a return agree with the
 * amounts listed for its deliveries.
 */
const totalsOf = (blocks: SaleReturnPrice[]) => ({
  fTotalMoney: sum(blocks.map(({ fTotalMoney }) => fTotalMoney)),
  fPayMoney: sum(blocks.map(({ fPayMoney }) => fPayMoney)),
  fRebateToOrderMoney: sum(blocks.map(({ fRebateToOrderMoney }) => fRebateToOrderMoney)),
  fRebateToCashMoney: sum(blocks.map(({ fRebateToCashMoney }) => fRebateToCashMoney)),
});

/** To whom goods go back. */
function takerOf(customer: Customer, bizId: unknown, salesOrgId: unknown) {
  // Number(bizId) is NaN for a missing id, which lets every relation of the customer through.
  const shops = customer.relations.filter((one) => !Number(bizId) || one.bizId === Number(bizId));
  // A sales organisation that doesn't match isn't refused: the first relation left takes its
  // place. Only a customer without a relation for this bizId ends in the refusal.
  const shop = shops.find(({ saleOrgId }) => saleOrgId === Number(salesOrgId)) ?? shops[0];
  if (!shop) throw refuse('商家不存在');
  const salesOrgName = shop.orgName ?? shop.bizName;
  return {
    bizId: shop.bizId,
    merchant: { name: shop.bizName, bizType: 1 },
    salesOrgId: shop.saleOrgId,
    salesOrgName,
    salesOrg: { name: salesOrgName },
  };
}

function blankReturn(customer: Customer, bizId: unknown, salesOrgId: unknown): SaleReturn {
  // A new order without goods is made just for its receiver, so a return starts with the same
  // contact and address as an order would.
  const { cReceiver, cReceiveMobile, cReceiveAddress, cReceiveZipCode } = newOrder(customer, []);
  return {
    agent: customer.agentId,
    oAgent: { id: customer.agentId, cName: customer.name },
    ...takerOf(customer, bizId, salesOrgId),
    cReceiver,
    cReceiveMobile,
    cReceiveAddress,
    cReceiveZipCode,
    countryCode: '86',
    oAttachments: [],
    oSaleReturnPrices: [],
    oSaleReturnDetails: [],
    ...totalsOf([]),
  };
}

/** A new return of all that can still be given back of an order. */
function returnOfOrder(call: Asked, customer: Customer, orderNo: string): SaleReturn {
  const { cOrderNo, bizId, salesOrgId } = findOrder(call, orderNo);
  // Each line starts with what is left of it: 40 sent and 10 given back propose 30, while 3 sent
  // and 3 given back leave 0 and drop out. If nothing is left at all, the result is a draft
  // without lines, not a refusal.
  const lines = receivedBy(call, customer)
    .filter(({ delivery }) => delivery.cOrderNo === cOrderNo)
    .map(({ delivery, line }) =>
      returnedLine(delivery, line, Number(FloatCalc.sub(line.iSendQuantity, returnedOf(call.world, line.id)))),
    )
    .filter(({ fReturnQuantity }) => Number(fReturnQuantity) > 0);
  const blank = blankReturn(customer, bizId, salesOrgId);
  // Running the fresh lines through recompute gives the draft the same blocks, rebates and totals
  // that a later recalculation of the unchanged form would give.
  return recompute(call, customer, {
    ...blank,
    cOrderNo,
    cSaleReturnSourceType: 'DELIVERYEND',
    // The form that writes it names the lines.
    oSaleReturnDetails: lines.map((line) => ({ ...line, idkey: '' })),
  });
}

/**
 * Borrows returnedLine for its copy of the product's fields and takes out by destructuring those
 * that describe a return, such as the key and the quantity to send back.
 */
const toReturnable = ({ world }: Asked, { delivery, line }: Received): ReturnableLine => {
  const { idkey, fReturnQuantity, fSendQuantity, cDeliveryNo, iDeliveryDetailId, ...rest } = returnedLine(
    delivery,
    line,
    line.iSendQuantity,
  );
  // No return is left out of the count here, so one that still waits for approval already reduces
  // what can be chosen.
  return {
    ...rest,
    id: line.id,
    cDeliveryNo: delivery.cDeliveryNo,
    iSendQuantity: line.iSendQuantity,
    fSaleReturnQuantity: returnedOf(world, line.id),
    oSKU: { ...line.oSKU, bizId: delivery.bizId, bizProductId: line.bizProductId },
  };
};

/**
 * Adds up deliveries by SKU: 10 sent with 2 back and 5 sent with none back become one entry of 15
 * and 2. A Map keeps a key where it was first inserted, so the goods stay in order of first
 * appearance, while name and code come from the last line.
 */
function bySku(lines: ReturnableLine[]): ReturnableSku[] {
  const skus = new Map<number, ReturnableSku>();
  for (const { iSKUId, cProductName, cProductCode, cSpecDescription, iSendQuantity, fSaleReturnQuantity } of lines) {
    const before = skus.get(iSKUId);
    skus.set(iSKUId, {
      iSKUId,
      cProductName,
      cProductCode,
      cSpecDescription,
      iSendQuantity: FloatCalc.add(before?.iSendQuantity ?? 0, iSendQuantity),
      fSaleReturnQuantity: FloatCalc.add(before?.fSaleReturnQuantity ?? 0, fSaleReturnQuantity ?? 0),
    });
  }
  return [...skus.values()];
}

/** Goods without a source are worth what the customer would pay for them. */
function pricedBySku(customer: Customer, line: SaleReturnDetail): SaleReturnDetail {
  const { article, shop, percent } = offerTo(customer, line.bizProductId, line.salesOrgId);
  const sku = article.lsProductSkus.find(({ id }) => id === line.iSKUId);
  if (!sku) throw refuse('商品规格不存在');
  // The tier follows the quantity that goes back. The result replaces the price that was sent,
  // which is why checked compares no prices for these lines.
  const fTransactionPrice = priceIn(shop, tierPrice(sku, line.fReturnQuantity ?? 0), percent);
  return { ...line, fTransactionPrice, fSalePayMoney: money(FloatCalc.mult(fTransactionPrice, line.fReturnQuantity)) };
}

/** Checks what was sent against what has been delivered, and works out the amounts again. */
function checked(call: Sent, customer: Customer): Pick<SaleReturn, 'oSaleReturnDetails' | 'oSaleReturnPrices'> {
  const { saleReturn } = call.body;
  const { oSaleReturnDetails: lines, oSaleReturnPrices: blocks } = saleReturn;
  // Looks at the sum, so lines with a quantity of 0 pass as long as another line has one.
  if (!sum(lines.map(({ fReturnQuantity }) => fReturnQuantity))) throw refuse('请选择退货商品');
  // Has to branch off before recompute, which would refuse every line that has no delivery behind
  // it. The tenant must have switched such returns on.
  if (saleReturn.cSaleReturnSourceType === 'NONE') {
    if (!call.world.tenant.options.SHOWSALERETURNNONESOURCE) throw refuse('不支持无来源退货');
    // Nothing of it was ever sent.
    const oSaleReturnDetails = lines.map((line) => ({
      ...pricedBySku(customer, line),
      fSendQuantity: 0,
      fAlreadyQuantity: 0,
    }));
    return { oSaleReturnDetails, oSaleReturnPrices: pricesOf(oSaleReturnDetails) };
  }
  // Within this function the name hides the imported now().
  const now = recompute(call, customer, saleReturn);
  for (const line of now.oSaleReturnDetails) {
    // Both quantities were set by lineNow, so the assertions hold. With 40 sent and none given
    // back, 40 passes and 41 is refused.
    const left = Number(FloatCalc.sub(line.fSendQuantity!, line.fAlreadyQuantity!));
    if (Number(line.fReturnQuantity) > left)
      throw refuse(`${line.cProductName}最多还能退${left}${line.cProductUnitName}`);
    if (Number(line.fTransactionPrice) > Number(line.oldfTransactionPrice)) throw refuse('退货价格不能超过成交价');
  }
  const oSaleReturnPrices = now.oSaleReturnPrices.map((block) => {
    // Blocks are matched by delivery. Where the form sent none for a delivery, the one just worked
    // out stands in.
    const {
      fRebateToOrderMoney = 0,
      fRebateToCashMoney = 0,
      fPayMoney,
    } = blocks.find(({ cVoucherNo }) => cVoucherNo === block.cVoucherNo) ?? block;
    // Starts from the recomputed total: with 100 and a rebate to order of 10, the form must have
    // sent exactly 90. A quantity changed without a recalculation is noticed here, because the
    // block still carries the old amount.
    const due = money(FloatCalc.sub(block.fTotalMoney, fRebateToOrderMoney));
    if (due < 0 || Number(fPayMoney) !== due) throw refuse('退货金额有误，请重新填写');
    return { ...block, fRebateToOrderMoney, fRebateToCashMoney, fPayMoney: due };
  });
  return { oSaleReturnDetails: now.oSaleReturnDetails, oSaleReturnPrices };
}

/** Keeps a return, new or changed, until the supplier says what becomes of it. */
function keep(call: Sent, saved?: StoredReturn): void {
  const { returns } = call.world;
  const { saleReturn } = call.body;
  const customer = customerOf(call, undefined);
  if (!saleReturn.cReasonMark?.trim()) throw refuse('请输入退货理由');
  // Runs before the list is touched, so a refusal leaves world.returns as it was.
  const { oSaleReturnDetails, oSaleReturnPrices } = checked(call, customer);
  const id = saved?.id ?? nextId(returns);
  const taker = takerOf(customer, saleReturn.bizId, saleReturn.salesOrgId);
  // A changed return keeps its number. A new one for customer 2001 with id 6 becomes
  // THD-2001-0006; longer ids aren't cut.
  const cSaleReturnNo = saved?.cSaleReturnNo ?? `THD-${customer.agentId}-${String(id).padStart(4, '0')}`;
  // The form's return is spread first, so that the fields below overrule it: status, customer,
  // supplier and totals are set here whatever was sent.
  const kept: StoredReturn = {
    ...saleReturn,
    ...totalsOf(oSaleReturnPrices),
    id,
    cSaleReturnNo,
    cSaleReturnStatus: 'SUBMITSALERETURN',
    cSaleReturnSourceType: saleReturn.cSaleReturnSourceType ?? 'DELIVERYEND',
    dCreatedDate: saved?.dCreatedDate ?? now(),
    agent: customer.agentId,
    oAgent: { id: customer.agentId, cName: customer.name },
    ...taker,
    bizName: taker.merchant.name,
    oAttachments: keepFiles(call.world, 'saleReturn', saleReturn.oAttachments),
    oSaleReturnDetails: oSaleReturnDetails.map((line, index) => ({ ...line, id: id * 1000 + index, cSaleReturnNo })),
    oSaleReturnPrices: oSaleReturnPrices.map((block) => ({ ...block, cSaleReturnNo })),
  };
  // Replacing in place keeps the return's position in the list. saved must be the very object from
  // that list, as findReturn gives it: for a copy indexOf gives -1, and splice would overwrite the
  // last return.
  if (saved) returns.splice(returns.indexOf(saved), 1, kept);
  else returns.push(kept);
}

/** A manager says into which warehouses the goods go. All else is the customer's. */
function storeIn({ world, body }: Sent, saved: StoredReturn): void {
  // Lines are matched by the id they got when the return was kept, its id × 1000 plus the
  // position, so the first line of return 5 is 5000.
  const written = new Map(body.saleReturn.oSaleReturnDetails.map((line) => [line.id, line]));
  for (const line of saved.oSaleReturnDetails) {
    // A missing line, an empty choice and 0 all become undefined, which clears the warehouse
    // fields of the saved line below.
    const iStockId = Number(written.get(line.id)?.iStockId) || undefined;
    const stock = world.masterData.warehouses.find(({ id }) => id === iStockId);
    if (iStockId && !stock) throw refuse('仓库不存在');
    const named = stock && { cName: stock.name };
    Object.assign(line, { iStockId, stockOrgId: stock?.saleOrgId, oStock: named, stockVo: named });
  }
}

export const endpoints: Endpoint[] = [
  get(router.HTTP_SALERETURN_GETNEWSALERETURN, (call) => {
    checkRight(call.asker, 'buyer', 'agentOrderReturns');
    const customer = customerOf(call, undefined);
    const { cOrderNo, bizId, salesOrgId } = call.query;
    // For an order, supplier and sales organisation come from the order itself; those in the query
    // count only for a blank return.
    return cOrderNo ? inMainUnits(returnOfOrder(call, customer, cOrderNo)) : blankReturn(customer, bizId, salesOrgId);
  }),

  get(router.HTTP_SALERETURN_GETSALERETURNPRODUCTLIST, (call) => {
    const { pageIndex = 1, pageSize = 10, cProductCodeOrName = '' } = call.query;
    // The line break between name and code keeps a search text from matching across the two.
    // Grouping comes before paging, so count and pages refer to SKUs and not to deliveries.
    const found = bySku(receivedLately(call).map((received) => toReturnable(call, received))).filter(
      ({ cProductName, cProductCode }) => `${cProductName}\n${cProductCode}`.includes(cProductCodeOrName.trim()),
    );
    // Pages start at 1: page 2 with a size of 10 takes the entries at 10 to 19. A page past the
    // end gives an empty list.
    const start = (Number(pageIndex) - 1) * Number(pageSize);
    return { count: found.length, list: found.slice(start, start + Number(pageSize)) };
  }),

  get(router.HTTP_SALERETURN_GETDELIVERYBYPRODUCT, (call) => ({
    deliverys: receivedLately(call)
      .filter(({ line }) => line.iSKUId === Number(call.query.iSkuId))
      .map((received) => toReturnable(call, received))
      .filter(({ iSendQuantity, fSaleReturnQuantity }) => Number(iSendQuantity) > Number(fSaleReturnQuantity)),
  })),

  post(router.HTTP_SALERETURN_LOADDETAILS, (call: Sent) =>
    onlyGoods(recompute(call, customerOf(call, undefined), call.body.saleReturn)),
  ),

  post(router.HTTP_SALERETURN_SAVE, (call: Sent) => {
    checkRight(call.asker, 'buyer', 'agentOrderReturns');
    keep(call);
  }),

  post(router.HTTP_SALERETURN_MODIFY, (call: Sent) => {
    const saved = findReturn(call, call.body.saleReturn.cSaleReturnNo);
    // The same question decides who needs the right here and which branch runs below, so the two
    // must stay in step.
    checkRight(call.asker, isManaging(call) ? 'manager' : 'buyer', 'agentOrderReturnEdit');
    // keep sets the status to SUBMITSALERETURN, so without this stop a change would put an
    // approved or finished return back to waiting.
    if (saved.cSaleReturnStatus !== 'SUBMITSALERETURN') throw refuse('退货单已处理，不能再修改');
    if (isManaging(call)) storeIn(call, saved);
    else keep(call, saved);
  }),
];
