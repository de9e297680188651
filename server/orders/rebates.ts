import { router } from '../../app/router';
import { FloatCalc, type Numeric, sum } from '../../records/decimal';
import type { Order, OrderRebate, RebateReturnProduct, UsableRebate, UsableRebateMoney } from '../../records/order';
import { type RebateRow, rebateMoney, takenOf } from '../../records/rebate';
import { type ListRequest, select } from '../conditions';
import { daysAgo, now } from '../dates';
import { type Call, type Endpoint, get, post } from '../endpoints';
import type { Article } from '../goods/articles';
import { sample } from '../goods/catalogueSeed';
import type { Customer } from '../people/company';
import { customerOf, listedCustomers } from '../people/customers';
import type { World } from '../world';
import { countingOrders } from './countingOrders';
import { allowedRebates } from './pricing/rebateRules';

const dates = { dValidStartDate: daysAgo(60, '00:00:00'), dValidEndDate: daysAgo(-120, '23:59:59') };

function money(agent: number, id: number, cUseWayCode: OrderRebate['cUseWayCode'], cTitle: string, amount: number) {
  const cRebateNo = `FL-${agent}-${id}`;
  return { id, agent, cRebateNo, cUseWayCode, cTitle, fRebateMoney: amount, fSurplusMoney: amount, ...dates };
}

function goods(
  agent: number,
  id: number,
  cTitle: string,
  products: [Article, number, 'UNIT' | 'AUXUNIT'][],
): UsableRebate {
  const cRebateNo = `FL-${agent}-${id}`;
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
  return { id, agent, cRebateNo, cUseWayCode: 'NUMBERPRODUCT', cTitle, lsRebateReturnProducts, ...dates };
}

const grocer = 2001;
const wineShop = 2002;

/** What customers were granted. What is left of it follows from their orders. */
export const seed = (): UsableRebate[] => [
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
  money(wineShop, 8101, 'TOCASH', '返现', 500),
];

/** The customer's rebates that hold, with what other orders than this one have left of them. */
export function rebatesOf(world: World, agentId: number, orderNo?: string): UsableRebate[] {
  const orders = countingOrders(world, agentId, orderNo);
  const used = orders.flatMap(({ oRebates = [] }) => oRebates);
  const lines = orders.flatMap(({ oOrderDetails }) => oOrderDetails);

  function withRest(rebate: UsableRebate): UsableRebate {
    const { cRebateNo, fRebateMoney, lsRebateReturnProducts } = rebate;
    if (fRebateMoney !== undefined) {
      const money = rebateMoney(used.filter((one) => one.cRebateNo === cRebateNo));
      return { ...rebate, fSurplusMoney: Number(FloatCalc.sub(fRebateMoney, money)) };
    }
    return {
      ...rebate,
      lsRebateReturnProducts: lsRebateReturnProducts?.map((product) => {
        const taken = lines.filter(({ iRebateReturnProductId }) => iRebateReturnProductId === product.id);
        const iUsedQuantity = takenOf(product, taken);
        return { ...product, iUsedQuantity, iSurplusQuantity: Number(FloatCalc.sub(product.iQuantity, iUsedQuantity)) };
      }),
    };
  }

  return world.rebates
    .filter(({ agent, dValidEndDate }) => agent === agentId && !(dValidEndDate && dValidEndDate < now()))
    .map(withRest)
    .filter(
      ({ fSurplusMoney, lsRebateReturnProducts = [] }) =>
        Number(fSurplusMoney) > 0 ||
        lsRebateReturnProducts.some(({ iSurplusQuantity }) => Number(iSurplusQuantity) > 0),
    );
}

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
  const usable = new Map(rebatesOf(world, agentId).map((rebate) => [rebate.id, rebate]));
  const { bizId, bizName, saleOrgId, orgName } = relations[0]!;
  return world.rebates
    .filter(({ agent }) => agent === agentId)
    .map(({ id, cRebateNo, cUseWayCode, fRebateMoney, dValidStartDate = '' }) => ({
      id,
      cRebateNo,
      cRebateStatus: 'ENDCONFIRM',
      cUseWayCode,
      agent_cName: name,
      bizId,
      bizName,
      salesOrgId: saleOrgId,
      salesOrgName: orgName ?? bizName,
      fRebateMoney,
      iSurplusQuantity: sum(
        (usable.get(id)?.lsRebateReturnProducts ?? []).map(({ iSurplusQuantity }) => iSurplusQuantity),
      ),
      dCreateDate: dValidStartDate,
      beabled: usable.has(id) ? 'usable' : 'disable',
    }));
}

export const endpoints: Endpoint[] = [
  post<ListRequest>(router.HTTP_REBATE_LISTSCHEMA, (call) =>
    select(
      listedCustomers(call).flatMap((customer) => rowsOf(call.world, customer)),
      call.body,
    ),
  ),

  get(router.HTTP_REBATE_GETUSABLEPRICE, (call): UsableRebateMoney => {
    const { fRebateMoney = 0, fRebateCashMoney = 0, maxRebateRuleMoney = 0, cOrderNo, iAgentId } = call.query;
    const held = rebatesOf(call.world, customerOf(call, iAgentId).agentId, cOrderNo);
    const most = (isCash: boolean) => {
      const own = held.filter(({ cUseWayCode }) => (cUseWayCode === 'TOCASH') === isCash);
      return Math.min(sum(own.map(({ fSurplusMoney }) => fSurplusMoney)), Number(maxRebateRuleMoney));
    };
    const used = FloatCalc.add(fRebateMoney, fRebateCashMoney);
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
      const held = rebatesOf(call.world, customerOf(call, order.iAgentId).agentId, order.cOrderNo);
      const start = (Number(pageIndex) - 1) * Number(pageSize);
      return { data: held.slice(start, start + Number(pageSize)) };
    },
  ),

  // Fills up what the user has begun.
  post(router.HTTP_REBATE_REBATEAUTOUSED, (call: Call<{ rebateAutoUsedVo: AutoUse }>) => {
    const { rebateIds, usedRebates, orderNo, maxRebateMoney, maxRebateRuleMoney } = call.body.rebateAutoUsedVo;
    const agentId = call.world.rebates.find(({ id }) => rebateIds.includes(id))?.agent;
    if (!agentId) return [];
    const held = rebatesOf(call.world, customerOf(call, agentId).agentId, orderNo ?? undefined);
    const others = held
      .filter(({ id }) => rebateIds.includes(id) && !usedRebates.some((one) => one.id === id))
      .map((rebate) => ({ ...rebate, fOrderRebateMoney: rebate.fSurplusMoney }));
    const limits = {
      fMaxRebateMoney: Number(maxRebateMoney),
      fMaxRebateRuleMoney: Number(maxRebateRuleMoney),
    };
    return allowedRebates([...usedRebates, ...others], held, limits).map(({ id, fOrderRebateMoney }) => ({
      rebateId: id,
      orderRebateMoney: fOrderRebateMoney,
    }));
  }),
];
