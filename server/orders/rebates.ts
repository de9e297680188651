/*
 * Works out which rebates a customer holds and how much of each is left, and serves the endpoints
 * that list them, cap their use in an order and fill them up automatically. The grants in
 * world.rebates are read here but not changed: what is left is computed anew on each call from the
 * customer's counting orders. Everything goes through grantsOf; rebatesOf then keeps the usable
 * grants for ordering, while the list shows the spent and expired ones as well. An order being
 * edited has to pass its number, or its own use would be taken off twice.
 */
import { router } from '../../app/router';
import { FloatCalc, type Numeric, sum } from '../../records/decimal';
import type { Order, OrderDetail } from '../../records/order';
import {
  type OrderRebate,
  type Rebate,
  type RebateReturnProduct,
  type RebateRow,
  type RebateWay,
  rebateMoney,
  takenOf,
  type UsableRebate,
  type UsableRebateMoney,
} from '../../records/rebate';
import { type ListRequest, select } from '../conditions';
import { daysAgo, now } from '../dates';
import { type Call, type Endpoint, get, post } from '../endpoints';
import type { Article } from '../goods/articles';
import { sample } from '../goods/catalogueSeed';
import type { Customer, Relation } from '../people/company';
import { customerOf, listedCustomers } from '../people/customers';
import type { World } from '../world';
import { countingOrders } from './countingOrders';
import { kindOf } from './pricing/lines';
import { allowedRebates } from './pricing/rebateRules';

/** A rebate with what a manager has written on it. */
export interface Grant
  extends UsableRebate,
    Pick<
      Rebate,
      | 'rebateCode'
      | 'salesOrgId'
      | 'settlementOrgId'
      | 'voucherType'
      | 'rebateSourceId'
      | 'rebateProducts'
      | 'isWiteList'
    > {
  isAudited: boolean;
  createDate: string;
  confirmDate?: string;
  memo?: string;
}

/**
 * Worked out once when the module loads, and spread last by both builders. A seed entry that
 * differs therefore has to override these fields on the finished grant.
 */
const audited = { isAudited: true, createDate: daysAgo(61), confirmDate: daysAgo(60) };
const dates = { dValidStartDate: daysAgo(60, '00:00:00'), dValidEndDate: daysAgo(-120, '23:59:59') };

/**
 * The surplus starts out as the full amount; grantsOf replaces it in the copies it returns, so the
 * stored value is not a balance to rely on.
 */
function money(
  agent: number,
  id: number,
  cUseWayCode: OrderRebate['cUseWayCode'],
  cTitle: string,
  amount: number,
): Grant {
  // For agent 2001 and id 8001 this gives FL-2001-8001. Orders point to a rebate in money by this
  // number, so it has to be unique.
  const cRebateNo = `FL-${agent}-${id}`;
  return {
    id,
    agent,
    cRebateNo,
    cUseWayCode,
    cTitle,
    fRebateMoney: amount,
    fSurplusMoney: amount,
    rebateSourceId: 471,
    ...dates,
    ...audited,
  };
}

function goods(agent: number, id: number, cTitle: string, products: [Article, number, 'UNIT' | 'AUXUNIT'][]): Grant {
  const cRebateNo = `FL-${agent}-${id}`;
  // Product ids derive from the rebate's id: 8004 gives 80040 and 80041. Order lines name these
  // ids, so they must not collide; an eleventh product of 8004 would get 80050, the first id of
  // 8005.
  const toProduct = ([article, iQuantity, cUnitType]: (typeof products)[0], index: number): RebateReturnProduct => ({
    id: id * 10 + index,
    cRebateNo,
    iProductId: article.id,
    cUnitType,
    cProductName: article.cName,
    cProductCode: article.cCode,
    iQuantity,
    iSurplusQuantity: iQuantity,
    iUsedQuantity: 0,
    oProduct: {
      imgUrl: article.imgUrl,
      oUnit: article.oUnit,
      oProductAuxUnit: article.lsProductSkus[0]!.oProductAuxUnit,
    },
    lsSkusList: article.lsProductSkus.map((sku) => ({ ...sku, orgId: sku.saleOrgId })),
  });
  const lsRebateReturnProducts = products.map(toProduct);
  return { id, agent, cRebateNo, cUseWayCode: 'NUMBERPRODUCT', cTitle, lsRebateReturnProducts, ...dates, ...audited };
}

const grocer = 2001;
const wineShop = 2002;

/** What customers were granted. What is left of it follows from their orders. */
export const seed = (): Grant[] => [
  money(grocer, 8001, 'TOPRODUCT', '三季度达量返利', 680),
  money(grocer, 8002, 'TOORDER', '新店开业支持', 200),
  money(grocer, 8003, 'TOCASH', '陈列费抵现', 350.5),
  goods(grocer, 8004, '饮料搭赠返货', [
    [sample.twoSpecs, 48, 'UNIT'],
    [sample.bottlesOrCartons, 2, 'AUXUNIT'],
  ]),
  { ...money(grocer, 8005, 'TOORDER', '年度忠诚客户奖励', 1288), dValidEndDate: undefined },
  ...Array.from({ length: 8 }, (_, index) =>
    money(grocer, 8010 + index, 'TOPRODUCT', `第${index + 1}周动销奖励`, 20 + index * 5),
  ),
  { ...money(grocer, 8006, 'TOORDER', '去年的年终返利', 960), dValidEndDate: daysAgo(20, '23:59:59') },
  {
    ...money(grocer, 8007, 'TOORDER', '四季度达量返利', 1200),
    ...{ isAudited: false, createDate: daysAgo(1), confirmDate: undefined, memo: '按四季度实际到货额计提' },
  },
  money(wineShop, 8101, 'TOCASH', '返现', 500),
];

/** All rebates of a customer, with what other orders than this one have left of them. */
export function grantsOf(world: World, agentId: number, orderNo?: string): Grant[] {
  // The order that is being edited is left out here, so that what it already uses counts as
  // available to it.
  const orders = countingOrders(world, agentId, orderNo);
  const used = orders.flatMap(({ oRebates = [] }) => oRebates);
  const lines = orders.flatMap(({ oOrderDetails }) => oOrderDetails);

  // Returns a copy and leaves the stored grant as it was granted.
  function withRest(rebate: Grant): Grant {
    const { cRebateNo, fRebateMoney, lsRebateReturnProducts } = rebate;
    // The presence of an amount, not its size, tells money from goods: a rebate of 0 still takes
    // this branch.
    if (fRebateMoney !== undefined) {
      const money = rebateMoney(used.filter((one) => one.cRebateNo === cRebateNo));
      // With 680 granted and 200 used by other orders, 480 is left. The decimal calculator avoids
      // the rounding errors of plain subtraction.
      return { ...rebate, fSurplusMoney: Number(FloatCalc.sub(fRebateMoney, money)) };
    }
    return {
      ...rebate,
      lsRebateReturnProducts: lsRebateReturnProducts?.map((product) => {
        // Returned goods are matched by the id of the product within the rebate and not by the
        // rebate's number, since one rebate can hold several products with separate remainders.
        const taken = lines.filter(({ iRebateReturnProductId }) => iRebateReturnProductId === product.id);
        const iUsedQuantity = takenOf(product, taken);
        // Of 48 pieces with 12 taken, 36 are left.
        return { ...product, iUsedQuantity, iSurplusQuantity: Number(FloatCalc.sub(product.iQuantity, iUsedQuantity)) };
      }),
    };
  }

  return world.rebates.filter(({ agent }) => agent === agentId).map(withRest);
}

/**
 * Expects a grant that has passed through grantsOf, since it judges by what is left. Dates are
 * compared as text, so they need the same format as now(). The end itself still counts as valid,
 * and a grant without an end does not expire. For goods without a surplus in money,
 * Number(undefined) is NaN, which fails the first comparison and leaves the decision to the
 * products: one with a remainder is enough.
 */
function isUsable(grant: Grant): boolean {
  const { isAudited, dValidStartDate = '', dValidEndDate, fSurplusMoney, lsRebateReturnProducts = [] } = grant;
  return (
    isAudited &&
    dValidStartDate <= now() &&
    !(dValidEndDate && dValidEndDate < now()) &&
    (Number(fSurplusMoney) > 0 || lsRebateReturnProducts.some(({ iSurplusQuantity }) => Number(iSurplusQuantity) > 0))
  );
}

/** Whether a rebate holds for any of these goods, gifts apart. One that names none holds for all. */
const holdsFor = ({ cUseWayCode, rebateProducts = [], isWiteList }: Grant, goods: OrderDetail[]): boolean =>
  cUseWayCode !== 'TOPRODUCT' ||
  rebateProducts.length === 0 ||
  goods.some(
    (line) => kindOf(line) === 'SALE' && rebateProducts.some(({ skuId }) => skuId === line.iSKUId) === isWiteList,
  );

/** Those that a customer may use, in an order of these goods. */
export const rebatesOf = (world: World, agentId: number, orderNo?: string, goods?: OrderDetail[]): UsableRebate[] =>
  grantsOf(world, agentId, orderNo).filter((grant) => isUsable(grant) && (!goods || holdsFor(grant, goods)));

export const wayNames: Record<RebateWay, string> = {
  TOPRODUCT: '分摊到商品',
  TOORDER: '整单折扣',
  TOCASH: '现金抵扣',
  NUMBERPRODUCT: '返货',
};

/** The shop that grants it. */
export const sellerOf = ({ salesOrgId }: Grant, relations: Relation[]): Relation =>
  relations.find(({ saleOrgId }) => saleOrgId === salesOrgId) ?? relations[0]!;

/**
 * What the user has already put into the order, the rebates to add to it, and the two limits,
 * which are turned into numbers before use.
 */
interface AutoUse {
  maxRebateMoney: Numeric;
  maxRebateRuleMoney: Numeric;
  rebateIds: number[];
  usedRebates: OrderRebate[];
  orderNo?: string | null;
}

/** Every rebate that the customer was granted, those that are used up or over included. */
function rowsOf(
  world: World,
  { agentId, name, relations }: Customer,
): (RebateRow & { bizId: number; salesOrgId: number; beabled: string })[] {
  // No order number is given, so all the customer's counting orders reduce what is left.
  return grantsOf(world, agentId).map((grant) => {
    // A grant whose organisation matches no relation is shown under the customer's first one, so a
    // customer needs at least one relation.
    const { bizId, bizName, saleOrgId, orgName } = sellerOf(grant, relations);
    const { id, cRebateNo, cUseWayCode, cTitle, fRebateMoney, fSurplusMoney, lsRebateReturnProducts = [] } = grant;
    const { isAudited, createDate, dValidStartDate, dValidEndDate } = grant;
    return {
      ...{ id, cRebateNo, cUseWayCode, cTitle, fRebateMoney, fSurplusMoney, dValidStartDate, dValidEndDate },
      cRebateStatus: isAudited ? 'ENDCONFIRM' : 'NOTCONFIRM',
      cUseWayName: wayNames[cUseWayCode],
      oAgent: { cName: name },
      agent_cName: name,
      bizId,
      bizName,
      salesOrgId: saleOrgId,
      salesOrgName: orgName ?? bizName,
      totalQuantity: sum(lsRebateReturnProducts.map(({ iQuantity }) => iQuantity)),
      iSurplusQuantity: sum(lsRebateReturnProducts.map(({ iSurplusQuantity }) => iSurplusQuantity)),
      dCreateDate: createDate,
      beabled: isUsable(grant) ? 'usable' : 'disable',
    };
  });
}

/**
 * The list drops unconfirmed rebates for agents before the conditions are applied, so no condition
 * can bring them back. It puts the newest first.
 */
export const endpoints: Endpoint[] = [
  post<ListRequest>(router.HTTP_REBATE_LISTSCHEMA, (call) =>
    select(
      // Customers hear of a rebate once it is certain.
      listedCustomers(call)
        .flatMap((customer) => rowsOf(call.world, customer))
        .filter(({ cRebateStatus }) => !call.asker.account.user.isAgent || cRebateStatus === 'ENDCONFIRM')
        .sort((one, other) => other.dCreateDate.localeCompare(one.dCreateDate)),
      call.body,
      { rebateStatus: 'cRebateStatus' },
    ),
  ),

  get(router.HTTP_REBATE_GETUSABLEPRICE, (call): UsableRebateMoney => {
    const { fRebateMoney = 0, fRebateCashMoney = 0, maxRebateRuleMoney = 0, cOrderNo, iAgentId } = call.query;
    // No goods are passed, so rebates tied to certain products count here whatever the order
    // contains.
    const held = rebatesOf(call.world, customerOf(call, iAgentId).agentId, cOrderNo);
    // Cash rebates form one pot and all other ways the second. Each is capped by the rule's limit:
    // 700 left under a limit of 500 gives 500.
    const most = (isCash: boolean) => {
      const own = held.filter(({ cUseWayCode }) => (cUseWayCode === 'TOCASH') === isCash);
      return Math.min(sum(own.map(({ fSurplusMoney }) => fSurplusMoney)), Number(maxRebateRuleMoney));
    };
    const used = FloatCalc.add(fRebateMoney, fRebateCashMoney);
    // Each pot loses only what was taken from it, but both share the rule's limit. With a limit of
    // 500, a pot of 450, 300 taken from it and 100 in cash, the pot would allow 150 and the rule
    // 100, so 100 remains. An overdrawn pot gives 0 and not a negative amount.
    const rest = (limit: number, taken: Numeric) =>
      Math.max(0, Math.min(Number(FloatCalc.sub(limit, taken)), Number(FloatCalc.sub(maxRebateRuleMoney, used))));
    return {
      totalRebateMoney: used,
      orderMaxRebateMoney: most(false),
      orderCashMaxRebateMoney: most(true),
      surplusMaxRebateMoney: rest(most(false), fRebateMoney),
      surplusCashMaxRebateMoney: rest(most(true), fRebateCashMoney),
      displayAvailableRebateTips: false,
    };
  }),

  post(
    router.HTTP_REBATE_GETUSABLEREBATESFORALL,
    (call: Call<{ order: Order }>, pageSize, pageIndex): { data: UsableRebate[] } => {
      const { order } = call.body;
      const { agentId } = customerOf(call, order.iAgentId);
      // The order's lines are passed here, so a rebate on products is offered only if it holds for
      // one of them.
      const held = rebatesOf(call.world, agentId, order.cOrderNo, order.oOrderDetails);
      // Pages count from 1: page 2 with 10 to a page starts at index 10.
      const start = (Number(pageIndex) - 1) * Number(pageSize);
      return { data: held.slice(start, start + Number(pageSize)) };
    },
  ),

  // Fills up what the user has begun.
  post(router.HTTP_REBATE_REBATEAUTOUSED, (call: Call<{ rebateAutoUsedVo: AutoUse }>) => {
    const { rebateIds, usedRebates, orderNo, maxRebateMoney, maxRebateRuleMoney } = call.body.rebateAutoUsedVo;
    // The request names no customer, so the first stored rebate among the ids decides whose
    // rebates are used. Ids that belong to somebody else drop out below, because held contains
    // only this customer's.
    const agentId = call.world.rebates.find(({ id }) => rebateIds.includes(id))?.agent;
    if (!agentId) return [];
    const held = rebatesOf(call.world, customerOf(call, agentId).agentId, orderNo ?? undefined);
    // Rebates already in the order are skipped, or they would enter twice. The others are put
    // forward with all that is left of them.
    const others = held
      .filter(({ id }) => rebateIds.includes(id) && !usedRebates.some((one) => one.id === id))
      .map((rebate) => ({ ...rebate, fOrderRebateMoney: rebate.fSurplusMoney }));
    const limits = {
      fMaxRebateMoney: Number(maxRebateMoney),
      fMaxRebateRuleMoney: Number(maxRebateRuleMoney),
    };
    // What the user chose stands ahead of the added rebates, and allowedRebates decides within the
    // limits what each may give.
    return allowedRebates([...usedRebates, ...others], held, limits).map(({ id, fOrderRebateMoney }) => ({
      rebateId: id,
      orderRebateMoney: fOrderRebateMoney,
    }));
  }),
];
