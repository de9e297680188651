import type { CustomerInList } from './customerInList';
import { FloatCalc, type Numeric, sum } from './decimal';
import type { Order, OrderRebate, RebateReturnProduct, RebateWay } from './order';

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

interface GrantedUnit {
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
  product: {
    imgUrl?: string;
    salePrice?: Numeric;
    unit?: GrantedUnit;
    productAuxUnit?: { conversionRate?: number; unit: GrantedUnit } | null;
  };
  /** "UNIT": its quantities count in the main unit. */
  unitType: string;
  /** Both in that unit. */
  usedQuantity: Numeric;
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
 * Less than nothing when they are too much already.
 */
export const rebateRoom = (
  used: OrderRebate[],
  { fMaxRebateMoney = 0, fMaxRebateRuleMoney = 0 }: Pick<Order, 'fMaxRebateMoney' | 'fMaxRebateRuleMoney'>,
) => ({
  inAll: Number(FloatCalc.sub(fMaxRebateRuleMoney, rebateMoney(used))),
  onLines: Number(FloatCalc.sub(fMaxRebateMoney, rebateMoney(used, 'TOPRODUCT'))),
});

/** How much of a granted product is taken in these SKUs or lines, in the unit in which it was granted. */
export const takenOf = (
  { cUnitType }: Pick<RebateReturnProduct, 'cUnitType'>,
  taken: { iQuantity?: Numeric; iAuxUnitQuantity?: Numeric | null }[],
): number => sum(taken.map((one) => (cUnitType === 'UNIT' ? one.iQuantity : one.iAuxUnitQuantity) ?? 0));
