import { router } from '../../app/router';
import type { ComGroup, ComGroupProduct, ComGroupSku } from '../../records/comGroup';
import { FloatCalc, type Numeric, sum } from '../../records/decimal';
import type { SkuLineItem } from '../../records/product';
import { type Endpoint, get, post, refuse } from '../endpoints';
import type { Article } from './articles';
import { sample, soldElsewhere } from './catalogueSeed';
import { type Asked, findOffer, type Offer, priceIn, toProduct } from './offers';

/** A combination package as its supplier has set it up. */
export interface Package {
  id: number;
  cName: string;
  bizId: number;
  /** 1 discount, 2 cut, 3 gift, 4 fixed price. */
  iPromotionType: number;
  iMinOrderQuantity: number;
  /** What its SKUs cost of their usual price. */
  percent: number;
  /** What it holds, and how much of it. */
  parts: [article: Article, quantity: number][];
  /** It can't be ordered any more. */
  isOver?: boolean;
}

export const packages = {
  /** Without specifications: its count can be changed in the cart. */
  breakfast: {
    id: 501,
    cName: '元气早餐组合',
    bizId: 11,
    iPromotionType: 1,
    iMinOrderQuantity: 2,
    percent: 88,
    parts: [
      [sample.withGift, 24],
      [sample.fixedPrice, 2],
    ],
  },
  /** The juice may be split over its flavours and sizes. */
  party: {
    id: 502,
    cName: '聚会畅饮套餐',
    bizId: 11,
    iPromotionType: 4,
    iMinOrderQuantity: 1,
    percent: 80,
    parts: [
      [sample.twoSpecs, 12],
      [sample.discounted, 6],
      [sample.plain, 2],
    ],
  },
  over: {
    id: 503,
    cName: '新春囤货套餐',
    bizId: 11,
    iPromotionType: 2,
    iMinOrderQuantity: 1,
    percent: 85,
    parts: [
      [sample.plain, 5],
      [sample.manyPromotions, 2],
    ],
    isOver: true,
  },
  kitchen: {
    id: 504,
    cName: '厨房必备组合',
    bizId: 12,
    iPromotionType: 3,
    iMinOrderQuantity: 1,
    percent: 92,
    parts: [
      [sample.sharedElsewhere, 2],
      [soldElsewhere(sample.tiers), 1],
    ],
  },
  /** Ordered in cartons, by the piece and in flavours. */
  office: {
    id: 505,
    cName: '办公室下午茶补给超值大套餐',
    bizId: 11,
    iPromotionType: 2,
    iMinOrderQuantity: 3,
    percent: 90,
    parts: [
      [sample.cartonsOnly, 12],
      [sample.oneSpec, 10],
      [sample.plain, 1],
    ],
  },
} satisfies Record<string, Package>;

type SkuLine = { bizProductId?: number; iQuantity: Numeric; iGroupQuantity?: number };

export const findPackage = (id: unknown): Package => {
  const found = Object.values<Package>(packages).find((one) => one.id === Number(id));
  if (!found) throw refuse('组合套餐不存在');
  return found;
};

const quantityIn = (lines: SkuLine[], { bizProductId }: Article): number =>
  sum(lines.filter((line) => line.bizProductId === bizProductId).map(({ iQuantity }) => iQuantity));

/** How many packages the lines make up; 0 when they don't. */
export function countPackages({ parts, isOver }: Package, lines: SkuLine[]): number {
  const counts = parts.map(([article, quantity]) => FloatCalc.divide(quantityIn(lines, article), quantity));
  const [count = 0] = counts;
  return !isOver && Number.isInteger(count) && counts.every((one) => one === count) ? count : 0;
}

/** Refuses lines that don't make up whole packages. */
export function checkPackage({ cName, iMinOrderQuantity, parts, isOver }: Package, lines: SkuLine[]): void {
  const count = lines[0]?.iGroupQuantity ?? 0;
  if (isOver) throw refuse(`${cName}已失效`);
  if (count < iMinOrderQuantity) throw refuse(`${cName}最少订${iMinOrderQuantity}套`);
  for (const [article, quantity] of parts) {
    if (quantityIn(lines, article) !== FloatCalc.mult(quantity, count)) {
      throw refuse(`${cName}中${article.cName}的数量不符合要求`);
    }
  }
}

/** What a SKU costs within the package. */
export const packagePrice = ({ percent }: Package, { article, shop }: Offer, skuId: number): number =>
  priceIn(shop, article.lsProductSkus.find(({ id }) => id === skuId)?.fSalePrice, percent);

/** The package with the quantities that the given lines hold of its SKUs. */
function toComGroup(asked: Asked, one: Package, lines: SkuLineItem[] = []): ComGroup {
  const lsProes = one.parts.map(([article, consumerSpending]): ComGroupProduct => {
    const offer = findOffer(asked, article.bizProductId);
    const { lsProductSkus, ...product } = toProduct(asked, offer);
    // The package has prices of its own.
    const skus = lsProductSkus.map(({ lsPriceJustifyItems: _tiers, ...sku }): ComGroupSku => {
      const line = lines.find(({ iSKUId }) => Number(iSKUId) === sku.id);
      return {
        ...sku,
        fOriginalSalePrice: Number(sku.fSalePrice),
        fSalePrice: packagePrice(one, offer, sku.id),
        ...(line && { iQuantity: Number(line.iQuantity) }),
      };
    });
    return {
      iProductId: product.id,
      bizProductId: product.bizProductId,
      consumerSpending,
      isAuxUnitOrder: product.isAuxUnitOrder,
      oProduct: {
        ...product,
        // On offer this is the organisation that keeps the product; `orgId` is the one that sells it.
        saleOrgId: lines.length > 0 ? product.saleOrgId : article.saleOrgId,
        lsProductSkus: skus,
      },
      oSku: skus[0],
    };
  });
  const money = (field: 'fSalePrice' | 'fOriginalSalePrice') =>
    lsProes.reduce(
      (sum, { oSku, consumerSpending }) => FloatCalc.add(sum, FloatCalc.mult(oSku?.[field] ?? 0, consumerSpending)),
      0,
    );
  const { id, cName, iPromotionType, iMinOrderQuantity } = one;
  return {
    id,
    cName,
    iPromotionType,
    iMinOrderQuantity,
    iOriginalMoney: money('fOriginalSalePrice'),
    iPromotionMoney: money('fSalePrice'),
    ...(lines[0] && { iGroupQuantity: Number(lines[0].iGroupQuantity) }),
    lsProes,
  };
}

export const seed = () => ({});

export const endpoints: Endpoint[] = [
  get(router.HTTP_SHOPPINGCART_GETCOMPREGROUPS, (call) =>
    Object.values<Package>(packages)
      .filter(({ isOver, bizId }) => !isOver && bizId === Number(call.query.bizId))
      .filter(({ parts }) => parts.some(([{ id }]) => id === Number(call.query.iProductId)))
      .map((one) => toComGroup(call, one)),
  ),

  get(router.HTTP_SHOPPINGCART_GETCOMGROUPDETAIL, (call) => toComGroup(call, findPackage(call.query.iComGroupID))),

  get(router.HTTP_SHOPPINGCART_GETCARTCOMGROUPINFO, (call) => {
    const { world, asker, query } = call;
    const lines = world.cart.lines.filter(
      ({ agentId, iComPreGroupId }) =>
        agentId === asker.customer?.agentId && iComPreGroupId === Number(query.iComGroupID),
    );
    if (lines.length === 0) throw refuse('购物车中没有该套餐');
    return toComGroup(call, findPackage(query.iComGroupID), lines);
  }),

  post<{ orderdetails: SkuLineItem[] }>(router.HTTP_SHOPPINGCART_GETORDERDETAILCOMGROUPINFO, (call) => {
    const { orderdetails } = call.body;
    return toComGroup(call, findPackage(orderdetails[0]?.iComPreGroupId), orderdetails);
  }),
];
