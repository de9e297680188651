import type { CustomerInList } from './customerInList';
import { FloatCalc, type Numeric, sum } from './decimal';
import type { OrderSku, ProductSku } from './product';
import { countedIn, type ProductAuxUnit, type Unit } from './unit';

/** "TOPRODUCT", "TOORDER", "TOCASH": a deduction in cash, "NUMBERPRODUCT": goods. */
export type RebateWay = 'TOPRODUCT' | 'TOORDER' | 'TOCASH' | 'NUMBERPRODUCT';

/** A SKU in which rebate goods can be taken. */
export interface RebateSku extends Partial<ProductSku> {
  id: number;
  orgId?: number;
  /** How much of it the order takes. */
  iQuantity?: Numeric;
  iAuxUnitQuantity?: Numeric | null;
}

/** A product that a rebate grants. */
export interface RebateReturnProduct {
  id: number;
  cRebateNo: string;
  iProductId: number;
  /** "UNIT": its quantities count in the main unit, "AUXUNIT": in the auxiliary one. */
  cUnitType: 'UNIT' | 'AUXUNIT' | (string & {});
  cProductName: string;
  cProductCode?: string;
  /** Granted, still free, and used so far. */
  iQuantity: Numeric;
  iSurplusQuantity: Numeric;
  iUsedQuantity: Numeric;
  oProduct: { imgUrl?: string; oUnit?: Unit; oProductAuxUnit?: ProductAuxUnit | null };
  lsSkusList: RebateSku[];
}

/** A rebate that the customer may use on an order. */
export interface UsableRebate {
  id: number;
  cRebateNo: string;
  cUseWayCode: RebateWay;
  cTitle?: string;
  /** Its amount, and what is left of it. */
  fRebateMoney?: Numeric;
  fSurplusMoney?: Numeric;
  dValidStartDate?: string;
  /** Absent: without limit. */
  dValidEndDate?: string;
  /** Of a rebate in goods. */
  lsRebateReturnProducts?: RebateReturnProduct[];
  /** The customer's id. */
  agent: number;
}

/** One SKU taken of a rebate in goods, as it becomes a line of the order. */
export interface RebateGoodsLine {
  cOrderProductType: 'REBATE';
  iRebateReturnProductId: number;
  cUnitType?: string;
  iProductId: number;
  cRebateNo: string;
  iSKUId: number;
  bizSkuId?: number | null;
  bizId?: number;
  bizProductId?: number;
  orgId?: number;
  saleOrgId?: number;
  salesOrgId?: number;
  iQuantity: Numeric;
  iAuxUnitQuantity?: Numeric | null;
  cProductImgUrl?: string;
  /** These show what it is until the order has been priced. */
  cProductName: string;
  cProductCode?: string;
  cProductUnitName?: string;
  cSpecDescription?: string;
  fSalePrice?: Numeric;
  oSKU: OrderSku;
}

/** A rebate in use on an order: money with its `fOrderRebateMoney`, or goods with their `detail`. */
export interface OrderRebate extends Partial<Omit<UsableRebate, 'cUseWayCode'>> {
  cUseWayCode: RebateWay;
  /** How much of it the order uses. */
  fOrderRebateMoney?: Numeric;
  detail?: RebateGoodsLine[];
  /** These stand for a line of rebate goods that the order has already. */
  iRebateReturnProductId?: number;
  iSKUId?: number;
  iQuantity?: Numeric;
  iAuxUnitQuantity?: Numeric | null;
  cOrderProductType?: 'REBATE';
}

/** How much the rebates may take off an order. */
export interface UsableRebateMoney {
  totalRebateMoney: Numeric;
  orderMaxRebateMoney: Numeric;
  orderCashMaxRebateMoney: Numeric;
  surplusMaxRebateMoney: Numeric;
  surplusCashMaxRebateMoney: Numeric;
  displayAvailableRebateTips: boolean;
}

/** A rebate as lists have it. */
export interface RebateRow extends CustomerInList {
  id: number;
  cRebateNo: string;
  /** Not audited, audited. */
  cRebateStatus: 'NOTCONFIRM' | 'ENDCONFIRM';
  cUseWayCode: RebateWay;
  bizName?: string;
  salesOrgName?: string;
  fRebateMoney?: Numeric;
  fSurplusMoney?: Numeric;
  /** Of a rebate in goods: all of it, and what is left. */
  totalQuantity?: Numeric;
  iSurplusQuantity?: Numeric;
  cTitle?: string;
  cUseWayName?: string;
  dValidStartDate?: string;
  /** Absent: without limit. */
  dValidEndDate?: string;
  dCreateDate: string;
}

export interface GrantedUnit {
  name: string;
  unitPrecision?: number;
  unitRoundType?: number;
}

/** A product that a rebate grants, as the rebate's own page has it. */
export interface GrantedGoods {
  id: number;
  /** Tells it apart while the rebate is changed. */
  idkey?: string;
  productName: string;
  productCode?: string;
  product?: {
    imgUrl?: string;
    salePrice?: Numeric;
    unit?: GrantedUnit;
    productAuxUnit?: { conversionRate?: number; unit: GrantedUnit } | null;
  } | null;
  /** "UNIT": its quantities count in the main unit. */
  unitType: string;
  usedQuantity: Numeric;
  /** In that unit. */
  surplusQuantity: Numeric;
  /** How much is granted, in either unit. */
  quantity?: Numeric;
  auxQuantity?: Numeric;
  lsSkusList?: { code?: string; salePrice?: Numeric; specDescription?: string }[];
}

/** A SKU for which a rebate may be used, or for which it may not. */
export interface RebateProduct {
  productName: string;
  productId?: number;
  skuId?: number;
  specDescription?: string;
  bizId?: number;
  bizProductId?: number;
  saleOrgId?: number | null;
  salesOrgId?: number | null;
}

/** What an order has used of a rebate: money, or goods with their quantity. */
export interface RebateUse {
  orderNo: string;
  createDate: string;
  orderRebateMoney?: Numeric;
  quantity?: Numeric;
  recordStatusName: string;
  /** A style that the server chooses. */
  cStatusCss?: string;
}

/** What a delivery or a return takes of a rebate: the one off the whole document, the other as if it were paid. */
export type RebateField = 'fRebateToOrderMoney' | 'fRebateToCashMoney';

/** A rebate with all that is known of it. */
export interface Rebate {
  rebateNo: string;
  createDate: string;
  rebateStatus: RebateRow['cRebateStatus'];
  rebateStatusName: string;
  useWayCode: RebateWay;
  useWayName: string;
  rebateMoney?: Numeric;
  surplusMoney?: Numeric;
  usedMoney?: Numeric;
  /** Something has been taken of a rebate in goods. */
  hasUsed?: boolean;
  rebateCode?: string;
  agent?: { id: number; name: string };
  bizId?: number;
  salesOrgId?: number;
  salesOrgName?: string;
  settlementOrgId?: number;
  settlementOrgName?: string;
  submiterUser?: { fullName: string };
  confirmUser?: { fullName: string };
  confirmDate?: string;
  /** "QICHU": an opening balance. */
  voucherType?: 'NORMAL' | 'QICHU';
  voucherTypeName?: string;
  rebateSourceId?: number;
  rebateSourceName?: string;
  rebateProducts?: RebateProduct[];
  /** It may be used for these products only, not for all others. */
  isWiteList?: boolean;
  validStartDate?: string;
  validEndDate?: string;
  memo?: string;
  rebateReturnProducts?: GrantedGoods[];
  rebateRecords?: RebateUse[];
}

/** Whether a rebate is granted in goods, not in money. */
export const isInGoods = ({ cUseWayCode }: { cUseWayCode: RebateWay }): boolean => cUseWayCode === 'NUMBERPRODUCT';

/** What rebates come to in money, all or those of one way. */
export const rebateMoney = (rebates: OrderRebate[], way?: RebateWay): number =>
  sum(rebates.filter(({ cUseWayCode }) => !way || cUseWayCode === way).map((rebate) => rebate.fOrderRebateMoney));

/**
 * How much more money an order may use beside these rebates: in all, and of those that are spread over its lines.
 * Less than nothing when they are too much already. A ceiling that the order doesn't name is none.
 */
export function rebateRoom(
  used: OrderRebate[],
  { fMaxRebateMoney, fMaxRebateRuleMoney }: { fMaxRebateMoney?: Numeric; fMaxRebateRuleMoney?: Numeric },
) {
  const room = (most: Numeric | undefined, way?: RebateWay) =>
    most === undefined ? Number.POSITIVE_INFINITY : Number(FloatCalc.sub(most, rebateMoney(used, way)));
  return { inAll: room(fMaxRebateRuleMoney), onLines: room(fMaxRebateMoney, 'TOPRODUCT') };
}

/** How much of a granted product is taken in these SKUs or lines, in the unit in which it was granted. */
export const takenOf = (
  { cUnitType }: Pick<RebateReturnProduct, 'cUnitType'>,
  taken: { iQuantity?: Numeric; iAuxUnitQuantity?: Numeric | null }[],
): number => sum(taken.map((one) => (cUnitType === 'UNIT' ? one.iQuantity : one.iAuxUnitQuantity) ?? 0));

/**
 * How much of a granted product has been taken, in the unit in which it was granted. `usedQuantity` may count cartons
 * in what they hold.
 */
export function usedOf({ unitType, product, auxQuantity, surplusQuantity, usedQuantity = 0 }: GrantedGoods): number {
  if (unitType !== 'AUXUNIT') return Number(usedQuantity);
  if (auxQuantity && surplusQuantity !== undefined) return Number(FloatCalc.sub(auxQuantity, surplusQuantity));
  const { unit, conversionRate } = product?.productAuxUnit ?? {};
  return Number(countedIn(unit, FloatCalc.divide(usedQuantity, conversionRate || 1)));
}
