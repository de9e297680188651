import { router } from '../../app/router';
import { FloatCalc } from '../../records/decimal';
import type { Order, RebateReturnProduct } from '../../records/order';
import type { GrantedGoods, Rebate, RebateUse } from '../../records/rebate';
import { takenOf } from '../../records/rebate';
import { checkRight } from '../asker';
import { now } from '../dates';
import { type Call, type Endpoint, get, post, refuse } from '../endpoints';
import { countingOrders } from '../orders/countingOrders';
import { type Grant, grantsOf, wayNames } from '../orders/rebates';
import { findDocument } from '../people/customers';
import type { World } from '../world';
import { payeeOf } from './payees';

export const seed = () => ({});

type Asked = Pick<Call, 'world' | 'asker'>;

/** A rebate, with what orders have left of it. */
function findGrant(call: Asked, isAsked: (grant: Grant) => boolean): Grant {
  const grants = call.world.rebates.map((grant) => ({ grant, iAgentId: grant.agent }));
  const { agent, id } = findDocument(call, grants, ({ grant }) => isAsked(grant)).grant;
  return grantsOf(call.world, agent).find((grant) => grant.id === id)!;
}

const toUse = ({ cOrderNo = '', dOrderCreateDate = '' }: Order): RebateUse => ({
  orderNo: cOrderNo,
  createDate: dOrderCreateDate,
  recordStatusName: '已使用',
});

const toGoods = (product: RebateReturnProduct): GrantedGoods => {
  const { oUnit, oProductAuxUnit, imgUrl } = product.oProduct;
  return {
    id: product.id,
    productName: product.cProductName,
    productCode: product.cProductCode,
    product: {
      imgUrl,
      salePrice: product.lsSkusList[0]?.fSalePrice,
      unit: oUnit && { name: oUnit.cName },
      productAuxUnit: oProductAuxUnit && { unit: { name: oProductAuxUnit.oUnit.cName } },
    },
    unitType: product.cUnitType,
    usedQuantity: product.iUsedQuantity,
    surplusQuantity: product.iSurplusQuantity,
    lsSkusList: product.lsSkusList.map(({ cCode, fSalePrice, cSpecDescription }) => ({
      code: cCode,
      salePrice: fSalePrice,
      specDescription: cSpecDescription,
    })),
  };
};

function toRebate(world: World, grant: Grant): Rebate {
  const { agent, cRebateNo, cUseWayCode, fRebateMoney, fSurplusMoney, lsRebateReturnProducts, isAudited } = grant;
  const { name, relations } = world.company.customers.find(({ agentId }) => agentId === agent)!;
  const { bizId, saleOrgId } = relations[0]!;
  const { salesOrgName, settlementOrgName } = payeeOf(world, { bizId, salesOrgId: saleOrgId });
  const manager = { fullName: '顾明哲' };
  const uses = countingOrders(world, agent).flatMap((order) =>
    (order.oRebates ?? [])
      .filter((rebate) => rebate.cRebateNo === cRebateNo && rebate.fOrderRebateMoney)
      .map(({ fOrderRebateMoney }) => ({ ...toUse(order), orderRebateMoney: fOrderRebateMoney })),
  );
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
    agent: { name },
    salesOrgName,
    settlementOrgName,
    submiterUser: manager,
    confirmUser: isAudited ? manager : undefined,
    confirmDate: grant.confirmDate,
    voucherTypeName: cUseWayCode === 'TOCASH' ? '销售订单' : undefined,
    rebateSourceName: '销售激励',
    validStartDate: grant.dValidStartDate,
    validEndDate: grant.dValidEndDate,
    memo: grant.memo,
    rebateReturnProducts: lsRebateReturnProducts?.map(toGoods),
    rebateRecords: uses,
  };
}

/** Finds a rebate for a manager who wants to change its state. */
function findFor(call: Call, right: string, number: string, isAudited: boolean): Grant {
  checkRight(call.asker, 'manager', right);
  const { id } = findGrant(call, ({ cRebateNo }) => cRebateNo === number);
  const stored = call.world.rebates.find((grant) => grant.id === id)!;
  if (stored.isAudited !== isAudited) throw refuse('返利单状态已变化，请刷新后重试');
  return stored;
}

export const endpoints: Endpoint[] = [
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
    if (Number(usedMoney) > 0 || hasUsed) throw refuse('返利单已使用，不能弃审');
    Object.assign(grant, { isAudited: false, confirmDate: undefined });
  }),
  post(router.HTTP_REBATE_DEL, (call, number) => {
    const { rebates } = call.world;
    rebates.splice(rebates.indexOf(findFor(call, 'returnSaleDel', number, false)), 1);
  }),

  // Which orders have taken a granted product, and how much of it.
  get(router.HTTP_REBATE_GETREBATERPRECORDLIST, (call, id): RebateUse[] => {
    const isAsked = (product: RebateReturnProduct) => product.id === Number(id);
    const { agent, lsRebateReturnProducts } = findGrant(call, (grant) => !!grant.lsRebateReturnProducts?.some(isAsked));
    const product = lsRebateReturnProducts!.find(isAsked)!;
    return countingOrders(call.world, agent)
      .map((order) => {
        const lines = order.oOrderDetails.filter((line) => line.iRebateReturnProductId === product.id);
        return { ...toUse(order), quantity: takenOf(product, lines) };
      })
      .filter(({ quantity }) => quantity > 0);
  }),
];
