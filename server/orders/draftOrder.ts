import { randomUUID } from 'node:crypto';
import dayjs from 'dayjs';
import { router } from '../../app/router';
import type { CartLine } from '../../records/cart';
import { FloatCalc } from '../../records/decimal';
import type { SkuLineItem } from '../../records/product';
import { formatMoney } from '../../records/unit';
import { type Call, type Endpoint, get, post, refuse } from '../endpoints';
import { findPackage } from '../goods/packages';
import { presales } from '../goods/promotionSeed';
import { buyer, checkLines, packageIdsOf, readItem, toCartLine } from './cart';

interface Draft {
  userId: number | string;
  /** The cart lines that it settles: they stay in the cart until it is submitted. */
  cartIds: number[];
  order: ReturnType<typeof toOrder>;
}

/** The orders being written, one for each user. They have no number yet. */
export const seed = () => ({ drafts: [] as Draft[] });

type ItemsCall = Call<{ items: SkuLineItem[] }>;

function toDetail({ oSKU, ...line }: CartLine, packageIds: number[], iComPreGroupId?: number) {
  const { oProduct, oProductAuxUnit } = oSKU;
  return {
    idKey: randomUUID(),
    cOrderProductType: 'SALE',
    iProductId: line.iProductId,
    iSKUId: line.iSKUId,
    cProductName: oProduct.cName,
    cProductCode: oProduct.cCode,
    cSkuCode: oSKU.cCode,
    cProductImgUrl: oProduct.imgUrl,
    cSpecDescription: oSKU.cSpecDescription,
    cProductUnitName: oProduct.oUnit?.cName,
    cProductAuxUnitName: oProductAuxUnit?.oUnit.cName,
    iQuantity: line.iQuantity,
    iAuxUnitQuantity: line.iAuxUnitQuantity,
    iConversionRate: oProductAuxUnit?.iConversionRate,
    iMinOrderQuantity: oSKU.iMinOrderQuantity,
    fSalePrice: Number(oSKU.fSalePrice),
    fTransactionPrice: Number(line.fSalePrice),
    fSalePayMoney: FloatCalc.mult(line.fSalePrice ?? 0, line.iQuantity),
    lsPromotionFlags: line.lsPromotionFlags,
    iComPreGroupId,
    iGroupIndex: iComPreGroupId ? packageIds.indexOf(iComPreGroupId) + 1 : 0,
    bizId: line.bizId,
    bizProductId: line.bizProductId,
    bizSkuId: line.bizSkuId,
    saleOrgId: line.saleOrgId,
    salesOrgId: line.saleOrgId,
    oSKU,
  };
}

/** Makes an order of the lines that the request names. Refuses what can't be ordered. */
function toOrder(call: ItemsCall) {
  const { items } = call.body;
  const customer = buyer(call);
  if (!items?.length) throw refuse('请选择商品');
  const lines = items.map((item) => readItem(call, item));
  checkLines(call, lines);

  const presaleId = Number(items[0]!.presaleId) || undefined;
  const presale = presales.find(({ id }) => id === presaleId);
  if (presaleId && !presale) throw refuse('预售活动不存在');

  const packageIds = packageIdsOf(lines);
  const cartLines = lines.map((line) => toCartLine(call, line, presale));
  const oOrderDetails = cartLines.map((line, index) => toDetail(line, packageIds, lines[index]!.iComPreGroupId));
  const orgIds = oOrderDetails.map(({ saleOrgId }) => saleOrgId);
  const relations = customer.relations.filter(({ saleOrgId }) => orgIds.includes(saleOrgId));
  const bizs = new Map(relations.map(({ bizId, bizName }) => [bizId, { bizId, bizName, freight: 0 }]));
  const sum = oOrderDetails.reduce((total, { fSalePayMoney }) => FloatCalc.add(total, fSalePayMoney), 0);
  const total = Number(formatMoney(sum, relations[0]?.currency));
  return {
    iAgentId: customer.agentId,
    agentName: customer.name,
    oAgent: { id: customer.agentId, cName: customer.name, bizId: relations[0]?.bizId },
    bBizs: bizs.size > 1,
    bizId: bizs.size > 1 ? undefined : relations[0]?.bizId,
    salesOrgId: relations[0]?.saleOrgId,
    presaleId,
    dOrderDate: dayjs().format('YYYY-MM-DD HH:mm:ss'),
    fTotalMoney: total,
    fPayMoney: total,
    oOrderBizGroups: [...bizs.values()],
    oOrderDetails,
    oOrderDetailGroups: [
      { index: 0 },
      ...packageIds.map((id, index) => {
        const { cName, iPromotionType, iMinOrderQuantity, bizId } = findPackage(id);
        const iGroupQuantity = lines.find(({ iComPreGroupId }) => iComPreGroupId === id)?.iGroupQuantity;
        return {
          index: index + 1,
          iComPromotionGroupId: id,
          cApportionName: cName,
          iPreType: iPromotionType,
          iMinOrderQuantity,
          iGroupQuantity,
          bizId,
        };
      }),
    ],
  };
}

function keepDraft(call: ItemsCall, cartIds: number[] = []): void {
  const { userId } = call.asker.account.user;
  const { draftOrder } = call.world;
  const others = draftOrder.drafts.filter((draft) => draft.userId !== userId);
  draftOrder.drafts = [...others, { userId, cartIds, order: toOrder(call) }];
}

export const endpoints: Endpoint[] = [
  post(router.HTTP_ORDER_GENERATEORDER, (call: ItemsCall) => keepDraft(call)),

  post(router.HTTP_ORDER_GENERATEORDERBYSHOPPINGCART, (call: ItemsCall) => {
    const { agentId } = buyer(call);
    const own = call.world.cart.lines.filter((line) => line.agentId === agentId);
    const cartIds = call.body.items.map(({ id }) => Number(id));
    if (!cartIds.every((id) => own.some((line) => line.id === id))) throw refuse('购物车已发生变化，请刷新后重试');
    keepDraft(call, cartIds);
  }),

  get(router.HTTP_ORDER_GETNEWORDER, ({ world, asker }) => {
    const draft = world.draftOrder.drafts.find(({ userId }) => userId === asker.account.user.userId);
    if (!draft) throw refuse('没有待提交的订单');
    return draft.order;
  }),
];
