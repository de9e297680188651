import type { ComGroup, ComGroupProduct, ComGroupSku } from '../../records/comGroup';
import { FloatCalc, sum } from '../../records/decimal';
import { roundMoney } from '../../records/money';
import type { SkuLineItem } from '../../records/product';
import {
  numberIn,
  openedPair,
  type QuantityPair,
  type QuantityRules,
  quantityRules,
  startPair,
  type UnitSettings,
  wholeUnitsIn,
} from '../../records/quantityPair';
import { countedIn } from '../../records/unit';
import { texts } from '../../services/ui/texts';
import type { EditedPackage } from '../checkout/subScreens';

const t = texts('pages', 'packageChoice');

export interface PackageSku {
  record: ComGroupSku;
  rules: QuantityRules;
  quantity: QuantityPair;
  /** Without it the SKU is only on offer. */
  isChosen: boolean;
}

/** A product of a package; its share may be split over its SKUs. */
export interface PackageProduct {
  record: ComGroupProduct;
  skus: PackageSku[];
}

/** Why a package can't be ordered as it is. */
export interface PackageProblem {
  /** Absent when the whole package is meant. */
  product?: string;
  text: string;
}

/** The package says how much there must be of a SKU, not the SKU itself. A part of a box is counted by the piece. */
function packageRules(product: ComGroupProduct, sku: ComGroupSku, settings: UnitSettings): QuantityRules {
  const { oProduct, isAuxUnitOrder, consumerSpending: share } = product;
  const rules = quantityRules({ oUnit: oProduct.oUnit, isAuxUnitOrder }, sku, settings);
  const isInParts = rules.entry === 'aux' && !!share && !wholeUnitsIn(rules, share);
  return { ...rules, entry: isInParts ? 'main' : rules.entry, minimum: 0, limit: undefined };
}

const chosenOf = ({ skus }: PackageProduct): PackageSku[] => skus.filter(({ isChosen }) => isChosen);

/** How much of a product is chosen, in its main unit. */
export const chosenQuantity = (product: PackageProduct): number =>
  sum(chosenOf(product).map(({ quantity }) => numberIn(quantity.main)));

/** Begins as it was ordered, in both units: a roll of 33.3 m is one roll, also where whole metres are counted. */
function restore(sku: PackageSku): void {
  const { record, rules } = sku;
  const { iQuantity = 0, iAuxUnitQuantity } = record;
  sku.isChosen = Number(iQuantity) > 0;
  sku.quantity = sku.isChosen ? openedPair(rules, iQuantity, iAuxUnitQuantity) : startPair(rules);
}

const quantitiesOf = ({ main, aux }: QuantityPair) => ({
  iQuantity: numberIn(main),
  iAuxUnitQuantity: numberIn(aux) || undefined,
});

export const lineTotal = ({ record, quantity }: PackageSku): number =>
  Number(roundMoney(FloatCalc.mult(record.fSalePrice ?? 0, numberIn(quantity.main))));

/** A combination package as the dealer puts it together. */
export class PackageChoice {
  /** How many packages. */
  count = 0;
  readonly products: PackageProduct[];

  constructor(
    readonly record: ComGroup,
    settings: UnitSettings,
  ) {
    this.products = record.lsProes.map((product) => ({
      record: product,
      skus: product.oProduct.lsProductSkus.map((sku) => {
        const rules = packageRules(product, sku, settings);
        return { record: sku, rules, quantity: startPair(rules), isChosen: false };
      }),
    }));
    this.setCount(record.iGroupQuantity || this.minimum);
  }

  get minimum(): number {
    return this.record.iMinOrderQuantity || 1;
  }

  /** It stands in the cart or in an order already. */
  get isOrdered(): boolean {
    return !!this.record.iGroupQuantity;
  }

  /** All of its chosen SKUs, in the order in which they are shown. */
  get chosen(): PackageSku[] {
    return this.products.flatMap(chosenOf);
  }

  /** How much of a product all the packages hold. */
  required({ record }: PackageProduct): number {
    return FloatCalc.mult(record.consumerSpending ?? 0, this.count);
  }

  /** What has been ordered begins as it was ordered; else the first SKU of each product takes its whole share. */
  setCount(count: number): void {
    this.count = count;
    for (const product of this.products) {
      if (!this.isOrdered) this.fill(product);
      else for (const sku of product.skus) restore(sku);
    }
  }

  private fill(product: PackageProduct): void {
    const [first] = product.skus;
    if (!first) return;
    first.quantity = openedPair(first.rules, this.required(product));
    first.isChosen = true;
  }

  /** Chooses the first SKU of every product that has none yet. */
  complete(): void {
    for (const product of this.products) if (chosenOf(product).length === 0) this.fill(product);
  }

  remove(sku: PackageSku): void {
    sku.isChosen = false;
    sku.quantity = startPair(sku.rules);
  }

  total(): number {
    return sum(this.chosen.map(lineTotal));
  }

  /** How much less that is than outside the package. */
  saved(): number {
    const before = ({ record, quantity }: PackageSku) =>
      FloatCalc.mult(record.fOriginalSalePrice ?? record.fSalePrice ?? 0, numberIn(quantity.main));
    return Number(roundMoney(FloatCalc.sub(sum(this.chosen.map(before)), this.total())));
  }

  problems(): PackageProblem[] {
    if (this.count < this.minimum) return [{ text: t('低于最小起订套数') }];
    return this.products.flatMap((product) => {
      const { cName, oUnit } = product.record.oProduct;
      const quantity = chosenQuantity(product);
      if (quantity === 0) return [{ product: cName, text: t('未选择商品') }];
      const missing = Number(FloatCalc.sub(this.required(product), quantity));
      if (missing === 0) return [];
      if (missing > 0) return [{ product: cName, text: t('还需选择{0}', missing) }];
      return [{ product: cName, text: t('超出{0}', countedIn(oUnit, -missing)) }];
    });
  }

  /** What is to be ordered, as the requests name it. */
  lines(): SkuLineItem[] {
    return this.parts().flatMap(({ record: { iProductId, bizProductId, oProduct }, skus }) => {
      // Goods on offer are named in other fields than ordered ones.
      const saleOrgId = this.isOrdered ? oProduct.saleOrgId : oProduct.orgId;
      return skus.map(({ record, quantity }) => ({
        iComPreGroupId: this.record.id,
        iGroupQuantity: this.count,
        iSKUId: record.id,
        ...quantitiesOf(quantity),
        bizId: oProduct.bizId,
        bizProductId: this.isOrdered ? bizProductId : oProduct.bizProductId,
        iProductId,
        saleOrgId,
        salesOrgId: saleOrgId,
      }));
    });
  }

  /** The package with nothing but its chosen SKUs. */
  trimmed(): EditedPackage {
    const { record, count } = this;
    const lsProes = this.parts().map(({ record: product, skus }) => {
      const lsProductSkus = skus.map((sku) => ({
        ...sku.record,
        ...quantitiesOf(sku.quantity),
        // The order goes on by the same rate.
        oProductAuxUnit: sku.rules.auxUnit ?? sku.record.oProductAuxUnit,
        iComPreGroupId: record.id,
      }));
      return { ...product, oProduct: { ...product.oProduct, lsProductSkus } };
    });
    return { ...record, iGroupQuantity: count, lsProes };
  }

  /** The products of which there is something, with only those SKUs. */
  private parts(): PackageProduct[] {
    return this.products
      .map(({ record, skus }) => ({
        record,
        skus: skus.filter(({ isChosen, quantity }) => isChosen && numberIn(quantity.main) > 0),
      }))
      .filter(({ skus }) => skus.length > 0);
  }
}
