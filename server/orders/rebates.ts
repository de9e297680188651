import { router } from '../../app/router';
import { FloatCalc, type Numeric } from '../../records/decimal';
import type { Order, OrderRebate, RebateReturnProduct, UsableRebate, UsableRebateMoney } from '../../records/order';
import { daysAgo, now } from '../dates';
import { type Call, type Endpoint, get, post } from '../endpoints';
import type { Article } from '../goods/articles';
import { sample } from '../goods/catalogueSeed';
import { sumOf } from '../goods/discounts';
import { customerOf } from '../people/customers';
import type { World } from '../world';

import { countingOrders } from './countingOrders';
import { allowedRebates } from './rebateRules';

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
  money(wineShop, 8101, 'TOCASH', '返现', 500),
];

/** The customer's rebates with what other orders than this one have left of them. */
export function rebatesOf(world: World, agentId: number, orderNo?: string): UsableRebate[] {
  const orders = countingOrders(world, agentId, orderNo);
  const used = orders.flatMap(({ oRebates = [] }) => oRebates);
  const lines = orders.flatMap(({ oOrderDetails }) => oOrderDetails);
  const without = (granted: Numeric, taken: number) => Number(FloatCalc.sub(granted, taken));
  return world.rebates
    .filter(({ agent, dValidEndDate }) => agent === agentId && !(dValidEndDate && dValidEndDate < now()))
    .map((rebate) => ({
      ...rebate,
      ...(rebate.fSurplusMoney && {
        fSurplusMoney: without(
          rebate.fSurplusMoney,
          sumOf(
            used.filter(({ cRebateNo }) => cRebateNo === rebate.cRebateNo),
            ({ fOrderRebateMoney }) => Number(fOrderRebateMoney),
          ),
        ),
      }),
      lsRebateReturnProducts: rebate.lsRebateReturnProducts?.map((product) => {
        const taken = sumOf(
          lines.filter(({ iRebateReturnProductId }) => iRebateReturnProductId === product.id),
          (line) => Number(product.cUnitType === 'UNIT' ? line.iQuantity : line.iAuxUnitQuantity),
        );
        return { ...product, iUsedQuantity: taken, iSurplusQuantity: without(product.iQuantity, taken) };
      }),
    }))
    .filter(({ fSurplusMoney, lsRebateReturnProducts = [] }) =>
      fSurplusMoney === undefined
        ? lsRebateReturnProducts.some(({ iSurplusQuantity }) => Number(iSurplusQuantity) > 0)
        : Number(fSurplusMoney) > 0,
    );
}

interface AutoUse {
  maxRebateMoney: Numeric;
  maxRebateRuleMoney: Numeric;
  rebateIds: number[];
  usedRebates: OrderRebate[];
  orderNo?: string | null;
}

const isCash = ({ cUseWayCode }: Pick<OrderRebate, 'cUseWayCode'>) => cUseWayCode === 'TOCASH';

export const endpoints: Endpoint[] = [
  get(router.HTTP_REBATE_GETUSABLEPRICE, (call): UsableRebateMoney => {
    const { fRebateMoney = 0, fRebateCashMoney = 0, maxRebateRuleMoney = 0, cOrderNo, iAgentId } = call.query;
    const held = rebatesOf(call.world, customerOf(call, iAgentId).agentId, cOrderNo);
    const heldMoney = (cash: boolean) =>
      sumOf(
        held.filter((one) => isCash(one) === cash),
        ({ fSurplusMoney = 0 }) => Number(fSurplusMoney),
      );
    const used = FloatCalc.add(fRebateMoney, fRebateCashMoney);
    const free = Math.max(0, Number(FloatCalc.sub(maxRebateRuleMoney, used)));
    const most = Math.min(heldMoney(false), Number(maxRebateRuleMoney));
    const mostCash = Math.min(heldMoney(true), Number(maxRebateRuleMoney));
    return {
      totalRebateMoney: used,
      orderMaxRebateMoney: most,
      orderCashMaxRebateMoney: mostCash,
      surplusMaxRebateMoney: Math.min(free, Math.max(0, Number(FloatCalc.sub(most, fRebateMoney)))),
      surplusCashMaxRebateMoney: Math.min(free, Math.max(0, Number(FloatCalc.sub(mostCash, fRebateCashMoney)))),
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
      isCanUsedRebate: true,
      fMaxRebateMoney: Number(maxRebateMoney),
      fMaxRebateRuleMoney: Number(maxRebateRuleMoney),
    };
    return allowedRebates([...usedRebates, ...others], held, limits).map(({ id, fOrderRebateMoney }) => ({
      rebateId: id,
      orderRebateMoney: fOrderRebateMoney,
    }));
  }),
];
