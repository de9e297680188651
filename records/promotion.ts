import { FloatCalc, type Numeric } from './decimal';
import type { Product, ProductSku } from './product';

/** 1 discount, 2 cut, 3 gift, 4 fixed price. */
export type PromotionType = number;

/** What a step asks for besides its threshold. */
export interface ConditionStep {
  /** 1 product, 2 product class, 3 product group. */
  conditionType: number;
  conditionObjName?: string;
  conditionNum: number;
}

export interface Giveaway {
  oProduct?: Pick<Product, 'id' | 'bizProductId' | 'cName' | 'imgUrl' | 'oUnit'>;
  oSku?: Pick<ProductSku, 'cSpecDescription'>;
  /** The gift is the promoted product itself. */
  bOriginal?: boolean;
}

export interface GiveawayGroup {
  /** 2 the promoted product itself, 3 any product, else one of the listed gifts. */
  iGiveawayType: number;
  iGiveawayNum?: number;
  iGiveawayMoney?: number;
  lsGiveaways?: Giveaway[];
}

export interface PromotionStep {
  /** From which quantity or amount on it holds. */
  consumerSpending: number;
  conditionSteps?: ConditionStep[];
  lsGiveawayGroups?: GiveawayGroup[];
  /** It repeats without an upper limit. */
  isCapping?: boolean;
}

interface Rules {
  pType: PromotionType;
  pName: string;
  pStartDate: string;
  pEndDate: string;
  /** How thresholds count: 1 in pieces, 2 in money. */
  iCalculateRule: number;
  iGiveawayRule?: number;
}

export interface ProductPromotion {
  oProductPreferential: Rules;
  /** The only SKU it holds for. */
  oSku?: Pick<ProductSku, 'cSpecDescription'>;
  /** `discountNum` is a percentage: 85. */
  lsPreferentialSteps: (PromotionStep & { discountNum?: number; fireNum?: number; fixPrice?: number })[];
}

export interface OrderPromotion extends Rules {
  bCalcWithDisCount?: boolean;
  /** `discountNum` counts in tenths: 8.5. */
  pricePreferentialItem: (PromotionStep & { discountNum?: number; fireNum?: number })[];
}

export interface ClassPromotion extends Rules {
  lsClassProGroups: {
    lsProductClassProes: { oProductClass: { id: number; cName: string } }[];
    /** `iDisrate` is a fraction: 0.85. */
    lsProductClassSteps: (PromotionStep & { iDisrate?: number; iFireMoney?: number })[];
  }[];
}

export interface CombinationPromotion {
  id: number;
  pName: string;
  /** "COMBINATIONPRODUCT", or another kind, whose gifts stand in `lsPreGiveaways`. */
  cPromotionType: string;
  lsProductPreGroups: {
    lsGroupSteps: {
      lsPreProes: (Giveaway & { consumerSpending: number })[];
      lsGiveawayGroups?: GiveawayGroup[];
      lsPreGiveaways?: Giveaway[];
    }[];
  }[];
}

/** Every promotion that touches a product. */
export interface ProductPromotions {
  productpre?: ProductPromotion[];
  pricepre?: OrderPromotion[];
  productclasspre?: ClassPromotion[];
  productgrouppre?: CombinationPromotion[];
}

/** In Chinese a discount tells what is left of a price, in tenths; elsewhere what is taken off, in hundredths. */
export const percentOff = (tenthsLeft: Numeric): number => FloatCalc.mult(FloatCalc.sub(10, tenthsLeft), 10);
