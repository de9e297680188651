/*
 * Holds what the handling of returns builds on: the kept form of a return, the copying of a
 * delivery's line, the amounts by delivery, sample data and the lookup by number. The samples are
 * made the way the form makes its returns, with lines from returnedLine and then blocks from
 * pricesOf. The endpoints here only read; the list narrows the returns to the asker's customers
 * before it filters, and a single return goes through findReturn.
 */
import { router } from '../../app/router';
import { FloatCalc, type Numeric, sum } from '../../records/decimal';
import type { Delivery, DeliveryDetail } from '../../records/delivery';
import { roundMoney } from '../../records/money';
import type {
  SaleReturn,
  SaleReturnDetail,
  SaleReturnPrice,
  SaleReturnRow,
  SaleReturnStatus,
} from '../../records/saleReturn';
import { unitConvert, unknownUnit } from '../../records/unit';
import { type ListRequest, select } from '../conditions';
import { daysAgo } from '../dates';
import { type Call, type Endpoint, get, post, refuse } from '../endpoints';
import { auxUnitOf } from '../goods/articles';
import { type Customer, seed as seedCompany } from '../people/company';
import { customersOf, listedCustomers } from '../people/customers';
import { keptFiles } from '../tenant/files';
import { pathTo } from '../tenant/masterData';
import type { World } from '../world';
import { carriers, seedDeliveries } from './deliveries';
import { returnedOf } from './returnedQuantities';

/** A return as it is kept: what was sent back before follows from the others. */
export interface StoredReturn extends SaleReturn {
  /**
   * A draft of the form has no id, number or status yet. Once a return is kept, lookups and status
   * checks rely on them.
   */
  id: number;
  cSaleReturnNo: string;
  cSaleReturnStatus: SaleReturnStatus;
  /**
   * The customer's agentId, by which findReturn and the list decide whether the asker may see the
   * return.
   */
  agent: number;
}

/** The same quantity in the auxiliary unit, where goods have one. */
export const inAuxUnit = ({ oSKU }: Pick<DeliveryDetail, 'oSKU'>, quantity: Numeric): number | undefined =>
  Number(unitConvert(1, quantity, oSKU.oProduct.oUnit ?? unknownUnit, auxUnitOf(oSKU))) || undefined;

/** A part of a delivery's line that is sent back. */
export const returnedLine = (
  { cOrderNo, cDeliveryNo, bizId, salesOrgId }: Delivery,
  line: DeliveryDetail,
  fReturnQuantity: Numeric,
): SaleReturnDetail => ({
  idkey: `${cDeliveryNo}-${line.id}`,
  cOrderNo,
  cDeliveryNo,
  iDeliveryDetailId: line.id,
  cOrderProductType: line.cOrderProductType,
  iGroupId: line.iGroupId,
  iProductId: line.iProductId,
  iSKUId: line.iSKUId,
  bizProductId: line.bizProductId,
  bizId,
  salesOrgId,
  oSKU: line.oSKU,
  cProductCode: line.cProductCode,
  cProductName: line.cProductName,
  cProductImgUrl: line.cProductImgUrl,
  cSpecDescription: line.cSpecDescription,
  cProductUnitName: line.cProductUnitName,
  cProductAuxUnitName: line.oSKU.oProductAuxUnit?.oUnit.cName,
  iConversionRate: auxUnitOf(line.oSKU)?.iConversionRate,
  iAuxUnitQuantity: inAuxUnit(line, fReturnQuantity),
  fSalePrice: line.fTransactionPrice,
  fTransactionPrice: line.fTransactionPrice,
  oldfTransactionPrice: line.fTransactionPrice,
  fSalePayMoney: Number(FloatCalc.mult(line.fTransactionPrice, fReturnQuantity).toFixed(2)),
  fReturnQuantity,
  fSendQuantity: line.iSendQuantity,
  iStockId: line.iStockId,
  oStock: line.oStock,
});

/** What goods are worth, for each delivery that they came with. */
export function pricesOf(lines: SaleReturnDetail[]): SaleReturnPrice[] {
  // The Set drops repeats and keeps the order of first appearance, so two lines of one delivery
  // share a block. Lines without a delivery number share one as well, under undefined.
  const sources = [...new Set(lines.map(({ cDeliveryNo }) => cDeliveryNo))];
  return sources.map((cVoucherNo) => {
    const own = lines.filter(({ cDeliveryNo }) => cDeliveryNo === cVoucherNo);
    // Rounds after adding, so fractions of single lines aren't lost one by one.
    const fTotalMoney = Number(roundMoney(sum(own.map(({ fSalePayMoney }) => fSalePayMoney))));
    // Starts without rebates and with the full worth to be paid; recompute lays the delivery's
    // shares over these values.
    return { cVoucherNo, fTotalMoney, fPayMoney: fTotalMoney, fRebateToOrderMoney: 0, fRebateToCashMoney: 0 };
  });
}

/** Returns in every state. */
export function seedReturns(): StoredReturn[] {
  // Runs the other two seeds itself to read their data; the returns then refer to customer and
  // deliveries by id and number.
  const [grocer] = seedCompany().customers as [Customer];
  const [first, second] = seedDeliveries() as [Delivery, Delivery];
  const { bizId, bizName, saleOrgId, orgName } = grocer.relations[0]!;
  const returns: StoredReturn[] = [];

  // Each part names a delivery, the position of a line in it and a quantity. rest is spread last,
  // so it can add fields or overrule any of those set here.
  function giveBack(
    days: number,
    cSaleReturnStatus: SaleReturnStatus,
    cReasonMark: string,
    parts: [delivery: Delivery, line: number, quantity: number][],
    rest: Partial<StoredReturn> = {},
  ): void {
    // Ids follow the order of the calls below, beginning with 1. Moving a call renumbers the
    // returns, and the tests name them by number.
    const id = returns.length + 1;
    const cSaleReturnNo = `THD-${grocer.agentId}-${String(id).padStart(4, '0')}`;
    const lines = parts.map(([delivery, index, quantity]) =>
      returnedLine(delivery, delivery.oDeliveryDetails[index]!, quantity),
    );
    const oSaleReturnPrices = pricesOf(lines).map((price) => ({ ...price, cSaleReturnNo }));
    const fTotalMoney = sum(oSaleReturnPrices.map((price) => price.fTotalMoney));
    returns.push({
      id,
      cSaleReturnNo,
      cSaleReturnStatus,
      cSaleReturnSourceType: 'DELIVERYEND',
      dCreatedDate: daysAgo(days, '16:20:00'),
      agent: grocer.agentId,
      oAgent: { id: grocer.agentId, cName: grocer.name },
      bizId,
      bizName,
      merchant: { name: bizName, bizType: 1 },
      salesOrgId: saleOrgId,
      salesOrgName: orgName ?? bizName,
      salesOrg: { name: orgName ?? bizName },
      cReceiver: grocer.contact,
      cReceiveMobile: grocer.mobile,
      cReceiveAddress: first.cReceiveAddress,
      countryCode: '86',
      cReasonMark,
      fTotalMoney,
      fPayMoney: fTotalMoney,
      fRebateToOrderMoney: 0,
      fRebateToCashMoney: 0,
      oAttachments: [],
      oSaleReturnPrices,
      oSaleReturnDetails: lines.map((line, index) => ({ ...line, id: id * 1000 + index, cSaleReturnNo })),
      ...rest,
    });
  }

  // Shared by the finished return and the one on its way, the two samples that have been sent off.
  const byMail = { iLogisticWayId: 802, oCorpLogistics: carriers[1], cLogisticsBillNo: 'ZD7730019981' };
  giveBack(18, 'ENDSALERETURN', '两瓶漏液', [[first, 0, 2]], byMail);
  giveBack(14, 'OPPOSESALERETURN', '卖得慢，想退掉一部分', [[first, 0, 24]], { cOpposeMemo: '非质量问题不予退货' });
  giveBack(5, 'SALERETURNING', '包装袋漏气', [[first, 1, 3]], byMail);
  giveBack(3, 'CONFIRMSALERETURNORDER', '礼盒压坏，乌龙茶标签脱落', [
    [second, 0, 1],
    [first, 0, 6],
  ]);
  giveBack(1, 'SUBMITSALERETURN', '收到时有一袋已过期', [[first, 1, 1]]);
  return returns;
}

export const seed = seedReturns;

/**
 * The Record type makes the compiler ask for a name as soon as a status is added.
 */
export const statusNames: Record<SaleReturnStatus, string> = {
  SUBMITSALERETURN: '待审核',
  CONFIRMSALERETURNORDER: '待退货',
  SALERETURNING: '退货中',
  ENDSALERETURN: '已完成',
  OPPOSESALERETURN: '已驳回',
};

/** The return that is asked for, if the asker may see it. */
export function findReturn(call: Pick<Call, 'world' | 'asker'>, returnNo: unknown): StoredReturn {
  const found = call.world.returns.find(({ cSaleReturnNo }) => cSaleReturnNo === returnNo);
  // An unknown number and a return of somebody else's customer get the same refusal, so the reply
  // doesn't tell them apart.
  if (!found || !customersOf(call).some(({ agentId }) => agentId === found.agent)) throw refuse('单据不存在');
  return found;
}

/**
 * Works the earlier quantity out anew at each reading, as other returns may have come or been
 * opposed since. Its own number is left out: the line of 6 in the fourth sample shows the 2 of the
 * first, not 8.
 */
const toReturn = (world: World, stored: StoredReturn): SaleReturn => ({
  ...stored,
  oAttachments: keptFiles(world, stored.oAttachments),
  oSaleReturnDetails: stored.oSaleReturnDetails.map((line) => ({
    ...line,
    fAlreadyQuantity: returnedOf(world, line.iDeliveryDetailId, stored.cSaleReturnNo),
  })),
});

/**
 * Rows go without lines and price blocks and carry the customer's name as a flat field.
 */
const toRow = ({ oSaleReturnDetails, oSaleReturnPrices, ...stored }: StoredReturn): SaleReturnRow => ({
  ...stored,
  agent_cName: stored.oAgent?.cName,
});

/**
 * The two replies differ in shape: these go out as a list of cCode and cName pairs, the source
 * types as one object inside a list.
 */
const refundStates = { NOTREFUND: '未退款', ENDREFUND: '已退款' };
const sourceTypes = { DELIVERYEND: '已发货退货', NONE: '无来源退货' };

export const endpoints: Endpoint[] = [
  post<ListRequest>(router.HTTP_SALERETURN_LISTSCHEMA, (call) => {
    const customers = new Map(listedCustomers(call).map((customer) => [customer.agentId, customer]));
    // filter makes a new array, so reverse leaves world.returns in its own order while the latest
    // additions come first here.
    const own = call.world.returns.filter(({ agent }) => customers.has(agent)).reverse();
    const { content } = select(own, call.body, {
      orgId: 'salesOrgId',
      agentId: 'agent',
      saleReturnNo: 'cSaleReturnNo',
      // A return can hold lines of several orders, so all their numbers are joined into one text.
      orderNo: ({ oSaleReturnDetails }) => oSaleReturnDetails.map(({ cOrderNo }) => cOrderNo).join(),
      saleReturnStatus: 'cSaleReturnStatus',
      saleReturnSourceType: 'cSaleReturnSourceType',
      createdDate: 'dCreatedDate',
      // Others that sell on the same platform.
      isOtherFranchiser: ({ bizId }) => bizId !== call.asker.account.user.bizId,
      // No refund state is stored. A finished return counts as refunded, and every other one,
      // opposed ones included, as not.
      refundStatus: ({ cSaleReturnStatus }) => (cSaleReturnStatus === 'ENDSALERETURN' ? 'ENDREFUND' : 'NOTREFUND'),
      // The assertion holds because own keeps only returns whose agent is in this map; the same
      // goes for the area.
      agentCategoryId: ({ agent }) => pathTo('categories', customers.get(agent)!.category),
      agentAreaId: ({ agent }) => pathTo('areas', customers.get(agent)!.area),
    });
    return { content: content.map(toRow) };
  }),

  get(router.HTTP_SALERETURN_GETREFUNDSTATUS, () =>
    Object.entries(refundStates).map(([cCode, cName]) => ({ cCode, cName })),
  ),
  get(router.HTTP_SALERETURN_GETSOURCETYPES, () => [sourceTypes]),

  get(router.HTTP_SALERETURN_GETSALERETURNBYSALERETURNNO, (call) =>
    toReturn(call.world, findReturn(call, call.query.cSaleReturnNo)),
  ),
];
