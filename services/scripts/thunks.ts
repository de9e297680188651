import { FloatCalc, type Numeric } from '../../records/decimal';
import { roundMoney } from '../../records/money';
import type { Currency, ProductAuxUnit, Unit } from '../../records/unit';
import { promotionName } from '../goods/promotions/promotionName';

/** What the decorators need to know of the tenant and the login. */
export interface Environment {
  /** The tenant's products are sold in auxiliary units. */
  openAuxUnit: boolean;
  /** Shown where a product has no price. */
  priceText: string;
  currency?: Currency;
}

export interface DecoratorOptions {
  /** This screen shows auxiliary units. */
  openAuxUnit?: boolean;
  hidePrice?: boolean;
}

export interface PriceFields {
  fSalePrice?: Numeric | null;
  iQuantity?: Numeric | null;
  __hidePrice?: boolean;
  __renderSalePrice?: Numeric;
  /** A number on a package's SKU, a rounded text on a cart line. */
  __total?: Numeric;
  __renderTotal?: string;
}

export interface UnitFields {
  oProductAuxUnit?: ProductAuxUnit | null;
  __showAuxUnit?: boolean;
  /** Quantities are entered in the auxiliary unit. */
  __auxOrder?: boolean;
  __unit?: { unit?: Unit | null; auxUnit?: ProductAuxUnit | null };
}

/** A product of a combination package. */
export interface PackageProduct {
  isAuxUnitOrder?: string | null;
  oProduct: { oUnit?: Unit | null; lsProductSkus?: (UnitFields & PriceFields)[] | null };
}

export interface DecoratedLine extends PriceFields {
  oSKU: UnitFields & {
    oProduct: { oUnit?: Unit | null; isAuxUnitOrder?: string | null; oProductAuxUnit?: ProductAuxUnit | null };
  };
  lsPromotionFlags?: number[] | null;
  __promotionFlags?: { id: number; name?: string }[];
}

type List<Row> = Row[] | null | undefined;
type Decorator<Row> = (list: List<Row>, options?: DecoratorOptions) => List<Row>;

const forEachRow =
  <Row>(decorate: (row: Row, options: DecoratorOptions) => void): Decorator<Row> =>
  (list, options = {}) => {
    for (const row of list ?? []) decorate(row, options);
    return list;
  };

const forEachSku = (
  decorate: (sku: UnitFields & PriceFields, options: DecoratorOptions, product: PackageProduct) => void,
): Decorator<PackageProduct> =>
  forEachRow((product, options) => {
    for (const sku of product.oProduct.lsProductSkus ?? []) decorate(sku, options, product);
  });

/** Applies the decorators from the last to the first. */
const compose =
  <Row>(...decorators: Decorator<Row>[]) =>
  (list: List<Row>, options?: DecoratorOptions): void => {
    for (const decorate of [...decorators].reverse()) decorate(list, options);
  };

/**
 * Tenant scripts decorate lists of products and cart lines with these before they draw them. Our own screens draw
 * `goodsLine` and `quantityField` instead.
 */
export function createScriptThunks(environment: () => Environment) {
  function setAuxOrder(sku: UnitFields, isAuxUnitOrder: string | null | undefined, options: DecoratorOptions): void {
    sku.__showAuxUnit = Boolean(options.openAuxUnit && sku.oProductAuxUnit);
    sku.__auxOrder = sku.__showAuxUnit && environment().openAuxUnit && isAuxUnitOrder === 'AUXUNIT';
  }

  function setPrice(record: PriceFields, { hidePrice = false }: DecoratorOptions): void {
    record.__hidePrice = hidePrice;
    record.__renderSalePrice = hidePrice ? '***' : record.fSalePrice || environment().priceText;
  }

  const total = ({ fSalePrice, iQuantity }: PriceFields) => FloatCalc.mult(fSalePrice ?? 0, iQuantity ?? 0);

  return {
    compose,

    product: {
      auxOrder: forEachSku((sku, options, product) => setAuxOrder(sku, product.isAuxUnitOrder, options)),

      unit: forEachSku((sku, _options, product) => {
        sku.__unit = { unit: product.oProduct.oUnit, auxUnit: sku.oProductAuxUnit };
      }),

      hidePrice: forEachSku(setPrice),

      total: forEachSku((sku, options) => {
        sku.__total = total(sku);
        sku.__renderTotal = options.hidePrice ? '***' : roundMoney(sku.__total, environment().currency);
      }),
    },

    sku: {
      auxOrder: forEachRow<DecoratedLine>(({ oSKU }, options) =>
        setAuxOrder(oSKU, oSKU.oProduct.isAuxUnitOrder, options),
      ),

      unit: forEachRow<DecoratedLine>(({ oSKU }) => {
        oSKU.__unit = { unit: oSKU.oProduct.oUnit, auxUnit: oSKU.oProductAuxUnit ?? oSKU.oProduct.oProductAuxUnit };
      }),

      hidePrice: forEachRow<DecoratedLine>(setPrice),

      total: forEachRow<DecoratedLine>((line, options) => {
        line.__total = roundMoney(total(line), environment().currency);
        line.__renderTotal = options.hidePrice ? '***' : line.__total;
      }),

      promotionFlags: forEachRow<DecoratedLine>((line) => {
        if (!line.lsPromotionFlags?.length) return;
        line.__promotionFlags = line.lsPromotionFlags.map((id) => ({ id, name: promotionName(id) }));
      }),
    },
  };
}
