/*
 * Takes rebates from draft to audit and back, and reports what orders have used of them. The
 * records in world.rebates hold what was granted, while usage is derived from the orders that
 * count, so reading goes through findGrant and toRebate, and writing goes to the stored record
 * that findFor returns. The isAudited flag decides what is possible: a draft can be rewritten,
 * confirmed or deleted, and an audited rebate can be changed, or reopened while nothing of it is
 * used.
 */
import { router } from '../../app/router';
import { FloatCalc } from '../../records/decimal';
import type { Order } from '../../records/order';
import {
  type GrantedGoods,
  type Rebate,
  type RebateReturnProduct,
  type RebateUse,
  takenOf,
  usedOf,
} from '../../records/rebate';
import type { Unit } from '../../records/unit';
import { checkRight } from '../asker';
import { now } from '../dates';
import { type Call, type Endpoint, get, post, refuse } from '../endpoints';
import { nextId } from '../ids';
import { countingOrders } from '../orders/countingOrders';
import { type Grant, grantsOf, sellerOf, wayNames } from '../orders/rebates';
import { customerOf, findDocument } from '../people/customers';
import type { World } from '../world';
import { payeeOf } from './payees';

export const seed = () => ({});

type Asked = Pick<Call, 'world' | 'asker'>;

/** A rebate, with what orders have left of it. */
function findGrant(call: Asked, isAsked: (grant: Grant) => boolean): Grant {
  // findDocument gets each grant wrapped with its owner under the name iAgentId, as grants
  // themselves call it agent.
  const grants = call.world.rebates.map((grant) => ({ grant, iAgentId: grant.agent }));
  const { agent, id } = findDocument(call, grants, ({ grant }) => isAsked(grant)).grant;
  // The search yields only the owner and id; the result is the entry from grantsOf, which knows
  // what is left. Code that wants to write fetches the stored record by id instead.
  return grantsOf(call.world, agent).find((grant) => grant.id === id)!;
}

/**
 * The part common to both kinds of use; callers add either the money or the quantity taken.
 */
const toUse = ({ cOrderNo = '', dOrderCreateDate = '' }: Order): RebateUse => ({
  orderNo: cOrderNo,
  createDate: dOrderCreateDate,
  recordStatusName: '已使用',
});

const toUnit = ({ cName, unitPrecision, unitRoundType }: Unit) => ({ name: cName, unitPrecision, unitRoundType });

const toGoods = (product: RebateReturnProduct): GrantedGoods => {
  const { oUnit, oProductAuxUnit, imgUrl } = product.oProduct;
  const { cUnitType, iQuantity } = product;
  // Without an auxiliary unit the rate is 1, so both quantities are equal. With 12 to a carton, an
  // AUXUNIT line of 3 gives quantity 36 and auxQuantity 3, while a line of 24 in the base unit
  // gives 24 and 2.
  const rate = oProductAuxUnit?.iConversionRate ?? 1;
  const isInAux = cUnitType === 'AUXUNIT';
  return {
    id: product.id,
    productName: product.cProductName,
    productCode: product.cProductCode,
    product: {
      imgUrl,
      salePrice: product.lsSkusList[0]?.fSalePrice,
      unit: oUnit && toUnit(oUnit),
      productAuxUnit: oProductAuxUnit && {
        conversionRate: oProductAuxUnit.iConversionRate,
        unit: toUnit(oProductAuxUnit.oUnit),
      },
    },
    unitType: cUnitType,
    quantity: isInAux ? FloatCalc.mult(iQuantity, rate) : iQuantity,
    auxQuantity: isInAux ? iQuantity : FloatCalc.divide(iQuantity, rate),
    // Cartons are counted here in what they hold.
    usedQuantity: isInAux ? FloatCalc.mult(product.iUsedQuantity, rate) : product.iUsedQuantity,
    surplusQuantity: product.iSurplusQuantity,
    lsSkusList: product.lsSkusList.map(({ cCode, fSalePrice, cSpecDescription }) => ({
      code: cCode,
      salePrice: fSalePrice,
      specDescription: cSpecDescription,
    })),
  };
};

const voucherTypes = { NORMAL: '普通', QICHU: '期初' };

const sources = [
  { id: 471, name: '销售激励' },
  { id: 472, name: '陈列支持' },
  { id: 473, name: '年度返利' },
];

function toRebate(world: World, grant: Grant): Rebate {
  const { agent, cRebateNo, cUseWayCode, fRebateMoney, fSurplusMoney, lsRebateReturnProducts, isAudited } = grant;
  // Relies on each grant's agent being among the company's customers; a grant without one would
  // throw here.
  const { name, relations } = world.company.customers.find(({ agentId }) => agentId === agent)!;
  const { bizId, saleOrgId: salesOrgId } = sellerOf(grant, relations);
  const { settlementOrgId, voucherType = 'NORMAL', rebateSourceId } = grant;
  const { rebateCode = 'CASHDISCOUNTS', rebateProducts, isWiteList } = grant;
  const manager = { fullName: '顾明哲' };
  // Matches orders by rebate number, not id. Entries without money, or with 0, are left out, and
  // one order can give several rows.
  const uses = countingOrders(world, agent).flatMap((order) =>
    (order.oRebates ?? [])
      .filter((rebate) => rebate.cRebateNo === cRebateNo && rebate.fOrderRebateMoney)
      .map(({ fOrderRebateMoney }) => ({ ...toUse(order), orderRebateMoney: fOrderRebateMoney })),
  );
  // Used money is what was granted less what is left: 500 with 320 left gives 180. A grant without
  // fRebateMoney leaves usedMoney undefined, and hasUsed then tells from its product lines whether
  // anything was taken.
  return {
    rebateNo: cRebateNo,
    createDate: grant.createDate,
    rebateStatus: isAudited ? 'ENDCONFIRM' : 'NOTCONFIRM',
    rebateStatusName: isAudited ? '已审核' : '待审核',
    useWayCode: cUseWayCode,
    useWayName: wayNames[cUseWayCode],
    rebateMoney: fRebateMoney,
    surplusMoney: fSurplusMoney,
    usedMoney: fRebateMoney === undefined ? undefined : FloatCalc.sub(fRebateMoney, fSurplusMoney ?? 0),
    hasUsed: lsRebateReturnProducts?.some(({ iUsedQuantity }) => Number(iUsedQuantity) > 0),
    rebateCode,
    agent: { id: agent, name },
    ...payeeOf(world, { bizId, salesOrgId, settlementOrgId }),
    submiterUser: manager,
    confirmUser: isAudited ? manager : undefined,
    confirmDate: grant.confirmDate,
    voucherType,
    voucherTypeName: voucherTypes[voucherType],
    rebateSourceId,
    rebateSourceName: sources.find(({ id }) => id === rebateSourceId)?.name,
    rebateProducts,
    isWiteList,
    validStartDate: grant.dValidStartDate,
    validEndDate: grant.dValidEndDate,
    memo: grant.memo,
    rebateReturnProducts: lsRebateReturnProducts?.map(toGoods),
    rebateRecords: uses,
  };
}

/** Finds a rebate for a manager who wants to change its state. */
function findFor(call: Call<object>, right: string, number: string, isAudited: boolean): Grant {
  checkRight(call.asker, 'manager', right);
  const { id } = findGrant(call, ({ cRebateNo }) => cRebateNo === number);
  const stored = call.world.rebates.find((grant) => grant.id === id)!;
  // The caller names the state it expects, so an action chosen on an outdated page is refused.
  // When two managers confirm the same rebate, the second gets this message.
  if (stored.isAudited !== isAudited) throw refuse('返利单状态已变化，请刷新后重试');
  return stored;
}

/**
 * Without a rebateNo the body describes a new rebate. The flag may arrive as text, which save
 * turns into a boolean.
 */
interface WrittenRebate extends Omit<Rebate, 'rebateNo' | 'isWiteList'> {
  rebateNo?: string;
  agentId: number;
  isWiteList?: boolean | 'true' | 'false';
}

/** What a manager has written: a new rebate, or a change of one that waits for its audit. */
function save(call: Call<WrittenRebate>): string {
  const { world, asker, body } = call;
  const { rebateNo, useWayCode, rebateSourceId, rebateCode, voucherType, isWiteList, memo = '' } = body;
  const { salesOrgId, settlementOrgId, validStartDate, validEndDate, rebateProducts } = body;
  checkRight(asker, 'manager', rebateNo ? 'rebateEdit' : 'rebateMoney');
  // Passing false admits only drafts; an audited rebate has to go through change or be reopened
  // first.
  const saved = rebateNo ? findFor(call, 'rebateEdit', rebateNo, false) : undefined;
  const { agentId, relations } = customerOf(call, body.agentId);
  const amount = Number(body.rebateMoney);
  // The rebate number contains the agent id and is kept on an edit, so the owner has to stay the
  // same.
  if (saved && saved.agent !== agentId) throw refuse('客户不可变更');
  if (salesOrgId && !relations.some(({ saleOrgId }) => saleOrgId === salesOrgId)) {
    throw refuse('该客户与销售组织没有交易关系');
  }
  // The grant built below carries an amount and no product lines, and NUMBERPRODUCT is refused
  // even if wayNames lists it.
  if (useWayCode === 'NUMBERPRODUCT' || !(useWayCode in wayNames)) throw refuse('请选择应用方式');
  // Written as a negation so that NaN from a missing or malformed amount is refused too. Zero
  // passes.
  if (!(amount >= 0)) throw refuse('请输入正确的返利金额');
  if (rebateSourceId && !sources.some(({ id }) => id === rebateSourceId)) throw refuse('返利来源不存在');
  if (memo.length > 25) throw refuse('备注最多25个字');

  const id = saved?.id ?? nextId(world.rebates);
  // Built whole, not merged: on an edit, a field absent from the body is cleared or reset, while
  // id, number and creation date carry over. A new grant with id 7 for agent 2001 becomes
  // FL-2001-7. The last valid day runs to 23:59:59, and the text 'false' becomes false instead of
  // counting as truthy.
  const grant: Grant = {
    id,
    agent: agentId,
    cRebateNo: saved?.cRebateNo ?? `FL-${agentId}-${id}`,
    cUseWayCode: useWayCode,
    cTitle: memo || wayNames[useWayCode],
    fRebateMoney: amount,
    fSurplusMoney: amount,
    dValidStartDate: validStartDate ? `${validStartDate.slice(0, 10)} 00:00:00` : undefined,
    dValidEndDate: validEndDate ? `${validEndDate.slice(0, 10)} 23:59:59` : undefined,
    isAudited: false,
    createDate: saved?.createDate ?? now(),
    ...{ memo, rebateCode, salesOrgId, settlementOrgId, voucherType, rebateSourceId, rebateProducts },
    isWiteList: isWiteList === undefined ? undefined : String(isWiteList) === 'true',
  };
  // The search works by identity, because findFor returned the stored object itself. The draft
  // keeps its place in the list.
  if (saved) world.rebates[world.rebates.indexOf(saved)] = grant;
  else world.rebates.push(grant);
  return grant.cRebateNo;
}

/** Changes what an audited rebate grants. What has been used of it stays granted. */
function change(call: Call<Rebate>): void {
  const { world, asker, body } = call;
  // Either right will do. Without payRebateChange the other one is named, and findFor then checks
  // that it is held.
  const right = asker.account.rights.includes('payRebateChange') ? 'payRebateChange' : 'goodsRebateChange';
  const grant = findFor(call, right, body.rebateNo, true);
  // Usage comes from the derived view of the rebate, while the new values are written to the
  // stored grant.
  const { usedMoney = 0, rebateReturnProducts = [] } = toRebate(
    world,
    findGrant(call, ({ id }) => id === grant.id),
  );
  if (!body.memo) throw refuse('请输入变更备注');
  if (body.memo.length > 25) throw refuse('备注最多25个字');
  if (grant.fRebateMoney !== undefined) {
    // The used amount itself is still allowed: with 180 used, 180 passes and 179 is refused. NaN
    // is refused as well.
    if (!(Number(body.rebateMoney) >= Number(usedMoney))) throw refuse('返利金额不能小于已使用金额');
    grant.fRebateMoney = Number(body.rebateMoney);
  }
  const granted = rebateReturnProducts.map((line) => {
    // A line the body doesn't mention keeps its quantity.
    const changed = body.rebateReturnProducts?.find(({ id }) => id === line.id) ?? line;
    // Read in the unit in which the line is stored: for an AUXUNIT line, 4 cartons are saved as 4,
    // whatever quantity says in pieces.
    const quantity = Number(line.unitType === 'AUXUNIT' ? changed.auxQuantity : changed.quantity);
    if (!(quantity >= usedOf(line))) throw refuse('返货数量不能小于已使用数量');
    return quantity;
  });
  // Quantities are paired by position, so the derived lines must come in the same order as the
  // stored ones.
  for (const [index, product] of grant.lsRebateReturnProducts?.entries() ?? []) product.iQuantity = granted[index]!;
  grant.memo = body.memo;
}

export const endpoints: Endpoint[] = [
  get(router.HTTP_REBATE_GETREBATESOURCESTARTLIST, () => sources),
  post(router.HTTP_REBATE_CREATE, save),
  post(router.HTTP_REBATE_CHANGE, change),

  get(router.HTTP_REBATE_LOAD, (call, number) =>
    toRebate(
      call.world,
      findGrant(call, ({ cRebateNo }) => cRebateNo === number),
    ),
  ),

  post(router.HTTP_REBATE_CONFIRM, (call, number) => {
    Object.assign(findFor(call, 'rebateApprove', number, false), { isAudited: true, confirmDate: now() });
  }),
  post(router.HTTP_REBATE_BACK, (call, number) => {
    const grant = findFor(call, 'rebateAbandon', number, true);
    const { usedMoney, hasUsed } = toRebate(
      call.world,
      findGrant(call, ({ id }) => id === grant.id),
    );
    // For a grant of goods usedMoney is undefined, which becomes NaN and fails the comparison, so
    // hasUsed decides.
    if (Number(usedMoney) > 0 || hasUsed) throw refuse('返利单已使用，不能弃审');
    Object.assign(grant, { isAudited: false, confirmDate: undefined });
  }),
  post(router.HTTP_REBATE_DEL, (call, number) => {
    const { rebates } = call.world;
    // findFor throws for an unknown or audited rebate before splice runs, so indexOf doesn't yield
    // -1, which would remove the last entry.
    rebates.splice(rebates.indexOf(findFor(call, 'returnSaleDel', number, false)), 1);
  }),

  // Which orders have taken a granted product, and how much of it.
  get(router.HTTP_REBATE_GETREBATERPRECORDLIST, (call, id): RebateUse[] => {
    // The path gives the id as text, while products carry numbers.
    const isAsked = (product: RebateReturnProduct) => product.id === Number(id);
    const { agent, lsRebateReturnProducts } = findGrant(call, (grant) => !!grant.lsRebateReturnProducts?.some(isAsked));
    const product = lsRebateReturnProducts!.find(isAsked)!;
    // One row for each order, adding up its lines for this product through takenOf; orders that
    // took none of it are dropped.
    return countingOrders(call.world, agent)
      .map((order) => {
        const lines = order.oOrderDetails.filter((line) => line.iRebateReturnProductId === product.id);
        return { ...toUse(order), quantity: takenOf(product, lines) };
      })
      .filter(({ quantity }) => quantity > 0);
  }),
];
