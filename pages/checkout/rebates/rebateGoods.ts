import { FloatCalc, type Numeric } from '../../../records/decimal';
import { roundMoney } from '../../../records/money';
import { fittingAux, fromAux, pairOf, type QuantityPair, type QuantityRules } from '../../../records/quantityPair';
import {
  type RebateGoodsLine,
  type RebateReturnProduct,
  type RebateSku,
  takenOf,
  type UsableRebate,
} from '../../../records/rebate';
import { unknownUnit } from '../../../records/unit';

const isInMain = ({ cUnitType }: RebateReturnProduct) => cUnitType === 'UNIT';

/** The SKUs of a product that share what was granted have its auxiliary unit in common; a single one has its own. */
function auxUnitOf({ lsSkusList, oProduct }: RebateReturnProduct, sku: RebateSku) {
  const own = lsSkusList.length > 1 ? undefined : sku.oProductAuxUnit;
  const auxUnit = own ?? oProduct.oProductAuxUnit;
  return auxUnit?.oUnit && auxUnit.iConversionRate ? auxUnit : undefined;
}

/** The unit of a granted product, in which it is counted and typed. */
export const unitName = (product: RebateReturnProduct): string =>
  (isInMain(product) ? product.oProduct.oUnit : product.oProduct.oProductAuxUnit?.oUnit)?.cName ?? '';

/** How much of a SKU can be taken beside the others of its product, in the unit in which it was granted. */
export function roomFor(product: RebateReturnProduct, sku: RebateSku): number {
  const others = product.lsSkusList.filter((one) => one !== sku);
  return Math.max(0, Number(FloatCalc.sub(product.iSurplusQuantity, takenOf(product, others))));
}

/** How a SKU is typed: in the unit in which its product was granted, as far as there is something left. */
export function rulesOf(product: RebateReturnProduct, sku: RebateSku): QuantityRules {
  const rules: QuantityRules = {
    unit: product.oProduct.oUnit ?? unknownUnit,
    auxUnit: auxUnitOf(product, sku),
    entry: isInMain(product) ? 'main' : 'aux',
    minimum: 0,
  };
  const room = roomFor(product, sku);
  return { ...rules, limit: isInMain(product) ? room : Number(fromAux(rules, room).main) };
}

export const quantityOf = ({ iQuantity, iAuxUnitQuantity }: RebateSku): QuantityPair => ({
  main: String(iQuantity ?? 0),
  aux: String(iAuxUnitQuantity ?? 0),
});

export function take(sku: RebateSku, { main, aux }: QuantityPair): void {
  sku.iQuantity = main;
  sku.iAuxUnitQuantity = aux;
}

/** What a SKU is worth as it was taken. */
export const worthOf = ({ iQuantity, fSalePrice }: RebateSku): number =>
  Number(roundMoney(FloatCalc.mult(iQuantity || 0, fSalePrice || 0)));

/** Every granted product of which something is taken, with those of its SKUs. */
export const takenGoods = ({ lsRebateReturnProducts = [] }: UsableRebate) =>
  lsRebateReturnProducts
    .map((product) => ({ product, skus: product.lsSkusList.filter(({ iQuantity }) => Number(iQuantity) > 0) }))
    .filter(({ skus }) => skus.length > 0);

function toLine(product: RebateReturnProduct, sku: RebateSku): RebateGoodsLine {
  const { cRebateNo, cUnitType, iProductId, cProductName, cProductCode, oProduct } = product;
  const { id, bizSkuId, bizId, bizProductId, orgId, saleOrgId, cSpecDescription, fSalePrice } = sku;
  const { imgUrl, oUnit } = oProduct;
  return {
    cOrderProductType: 'REBATE',
    iRebateReturnProductId: product.id,
    ...{ cRebateNo, cUnitType, iProductId, cProductName, cProductCode },
    ...{ iSKUId: id, bizSkuId, bizId, bizProductId, orgId, saleOrgId, salesOrgId: saleOrgId },
    ...{ cProductImgUrl: imgUrl, cProductUnitName: oUnit?.cName, cSpecDescription, fSalePrice },
    iQuantity: sku.iQuantity!,
    ...(Number(sku.iAuxUnitQuantity) && { iAuxUnitQuantity: sku.iAuxUnitQuantity }),
    oSKU: { id, oProductAuxUnit: auxUnitOf(product, sku), oProduct: { imgUrl, oUnit } },
  };
}

/** The lines that the order gets of a rebate in goods. */
export const goodsLines = (rebate: UsableRebate): RebateGoodsLine[] =>
  takenGoods(rebate).flatMap(({ product, skus }) => skus.map((sku) => toLine(product, sku)));

/** A line of rebate goods, as far as it tells what was taken. */
export interface TakenLine {
  iRebateReturnProductId?: number;
  iSKUId?: number;
  iQuantity?: Numeric;
  iAuxUnitQuantity?: Numeric | null;
  fSalePrice?: Numeric;
}

/** Takes of a rebate what stands in these lines, and nothing else. */
export function takeLines({ lsRebateReturnProducts = [] }: UsableRebate, lines: TakenLine[]): void {
  for (const product of lsRebateReturnProducts) {
    // Some have no SKUs any more, or are known by their name only: they only show.
    product.lsSkusList ??= [];
    product.oProduct ??= {};
    for (const sku of product.lsSkusList) {
      const line = lines.find((one) => one.iRebateReturnProductId === product.id && one.iSKUId === sku.id);
      const rules = rulesOf(product, sku);
      const { iQuantity = 0, iAuxUnitQuantity } = line ?? {};
      take(sku, line ? pairOf(rules, iQuantity, fittingAux(rules, iQuantity, iAuxUnitQuantity)) : { main: '0' });
      sku.fSalePrice = line?.fSalePrice ?? sku.fSalePrice;
    }
  }
}
