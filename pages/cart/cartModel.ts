import type { CartGroup, CartLine, ShoppingCart } from '../../records/cart';
import { FloatCalc, type Numeric, sum, toDecimal } from '../../records/decimal';
import { type Product, type SkuLineItem, splitAttr } from '../../records/product';
import { formatMoney, type ProductAuxUnit, type Unit, unitConvert, unitPreciseCalc } from '../../records/unit';
import { createThunks, type DecoratedLine, type Environment } from '../../services/business/decorators';
import { showProductTips } from '../../services/business/lists';

/** What the cart needs to know of the tenant and the login. */
export interface CartSettings extends Environment {
  hidePrice: boolean;
  /** Each SKU has a conversion rate of its own. */
  skuRates: boolean;
}

interface Ticks {
  /** To be ordered. */
  checked: boolean;
  /** To be deleted or moved: the tick of edit mode. */
  echecked: boolean;
}

/** One line of the cart, as it is shown and changed. */
export interface CartSku extends Ticks {
  key: string;
  /** As it was loaded. */
  record: CartLine & DecoratedLine;
  specItems: { cName: string; cSpecItemName: string }[];
  unit?: Unit;
  auxUnit?: ProductAuxUnit;
  showAuxUnit: boolean;
  /** The quantity is entered in the auxiliary unit. */
  auxOrder: boolean;
  /** Of the two quantities the entered one is the text as typed. */
  quantity: Numeric;
  auxUnitQuantity?: Numeric;
  total: string;
}

/** A product of one supplier, with its lines. */
export interface CartProduct {
  key: string;
  record: Product;
  bizId: number;
  bizName: string;
  bizProductId: number;
  promotions: { id: number; name?: string }[];
  skus: CartSku[];
}

/** A combination package: ticked and counted as a whole. */
export interface CartPackage extends Ticks {
  key: string;
  /** As it was loaded. */
  record: CartGroup;
  invalid: boolean;
  hasSpecItems: boolean;
  /** The text as typed. */
  groupQuantity: Numeric;
  products: CartProduct[];
}

/** What has a tick. */
export type CartEntry = CartPackage | CartProduct | CartSku;

/** What has a quantity of its own. */
export type CountedEntry = CartPackage | CartSku;

/** A text that is still being typed may be no number yet. */
const toNumber = (typed: Numeric | null | undefined): number => toDecimal(typed ?? 0)?.toNumber() ?? 0;

const toAuxUnit = ({ showAuxUnit, unit, auxUnit }: CartSku, quantity: Numeric): Numeric | undefined =>
  showAuxUnit ? unitConvert(1, toNumber(quantity), unit, auxUnit) : undefined;

const skusOf = ({ products }: CartPackage): CartSku[] => products.flatMap((product) => product.skus);

/** The quantity as it stands in the field. */
export function typedQuantity(entry: CountedEntry): string {
  if ('products' in entry) return String(entry.groupQuantity);
  return String((entry.auxOrder ? entry.auxUnitQuantity : entry.quantity) ?? '');
}

/** The quantity as the server sent it, in the unit of the field. */
export function loadedQuantity(entry: CountedEntry): Numeric {
  if ('products' in entry) return entry.record.iGroupQuantity;
  const { iQuantity } = entry.record;
  return entry.auxOrder ? (toAuxUnit(entry, iQuantity) ?? '') : iQuantity;
}

/** What all lines of a product hold together. */
export const productTotal = ({ skus }: CartProduct) => ({
  quantity: sum(skus.map((sku) => sku.quantity)),
  auxUnitQuantity: sum(skus.map((sku) => sku.auxUnitQuantity)),
});

function toSku(record: CartLine & DecoratedLine, skuRates: boolean): CartSku {
  const { oSKU } = record;
  const { unit, auxUnit } = oSKU.__unit ?? {};
  const iConversionRate = (skuRates && oSKU.iConversionRate) || auxUnit?.iConversionRate;
  return {
    key: `line ${record.id}`,
    record,
    specItems: splitAttr(oSKU.cSpecDescription),
    unit: unit ?? undefined,
    auxUnit: auxUnit && iConversionRate ? { ...auxUnit, iConversionRate } : undefined,
    showAuxUnit: oSKU.__showAuxUnit ?? false,
    auxOrder: oSKU.__auxOrder ?? false,
    quantity: record.iQuantity,
    auxUnitQuantity: record.iAuxUnitQuantity ?? undefined,
    total: String(record.__total),
    checked: true,
    echecked: false,
  };
}

/** Puts the lines of the same product of the same supplier together, and the products of a supplier. */
function toProducts(skus: CartSku[], supplierName: (line: CartLine) => string): CartProduct[] {
  const suppliers = new Map<number, Map<number, CartProduct>>();
  for (const sku of skus) {
    const { bizId, bizProductId, oSKU, __promotionFlags: promotions = [] } = sku.record;
    const { id } = oSKU.oProduct;
    const products = suppliers.get(bizId) ?? new Map<number, CartProduct>();
    suppliers.set(bizId, products);
    const known = products.get(id);
    if (known) known.skus.push(sku);
    else {
      const bizName = supplierName(sku.record);
      const key = `product ${bizId} ${id}`;
      products.set(id, { key, record: oSKU.oProduct, bizId, bizName, bizProductId, promotions, skus: [sku] });
    }
  }
  return [...suppliers.values()].flatMap((products) => [...products.values()]);
}

function toPackage(record: CartGroup, skuRates: boolean): CartPackage {
  const skus = record.lsCarts.map((line) => toSku(line, skuRates));
  return {
    key: `package ${record.iCombinationGroupId}`,
    record,
    invalid: !record.bVlid,
    hasSpecItems: skus.some((sku) => sku.specItems.length > 0),
    groupQuantity: record.iGroupQuantity,
    products: toProducts(skus, () => ''),
    checked: record.bVlid,
    echecked: false,
  };
}

/** How the requests name a line, and how much of it. */
const lineItem = ({ record, quantity }: CartSku): SkuLineItem => ({
  iSKUId: record.iSKUId,
  iQuantity: toNumber(quantity),
  bizId: record.bizId,
  bizProductId: record.bizProductId,
  saleOrgId: record.saleOrgId,
});

const auxItem = ({ auxUnitQuantity }: CartSku): Partial<SkuLineItem> =>
  toNumber(auxUnitQuantity) === 0 ? {} : { iAuxUnitQuantity: toNumber(auxUnitQuantity) };

const packageItem = (sku: CartSku, { record, groupQuantity }: CartPackage): SkuLineItem => ({
  ...lineItem(sku),
  ...auxItem(sku),
  salesOrgId: sku.record.saleOrgId,
  iComPreGroupId: record.iCombinationGroupId,
  iGroupQuantity: toNumber(groupQuantity),
});

const orderItem = (sku: CartSku): SkuLineItem => ({
  ...lineItem(sku),
  ...auxItem(sku),
  id: sku.record.id,
  iProductId: sku.record.oSKU.oProduct.id,
  bizSkuId: sku.record.bizSkuId,
  salesOrgId: sku.record.saleOrgId,
});

/** The request that saves a line's quantity. */
export const quantityItems = (sku: CartSku): SkuLineItem[] => [
  { ...lineItem(sku), ...(sku.auxOrder && { iAuxUnitQuantity: toNumber(sku.auxUnitQuantity) }) },
];

/** The request that saves the number of packages. */
export const packageItems = (group: CartPackage): SkuLineItem[] => skusOf(group).map((sku) => packageItem(sku, group));

/** Why a line can't be ordered, if so. */
function unavailable({ record, specItems }: CartSku): string[] {
  const { iStatus, productTip } = record.oSKU;
  const reason = showProductTips(iStatus === 0 ? 1 : productTip);
  const specs = specItems.map(({ cName, cSpecItemName }) => `${cName}: ${cSpecItemName}`).join(',');
  return reason ? [specs, `[${reason}]`].filter(Boolean) : [];
}

/** Makes the model of a cart as the server sends it, with every tick at its start. */
export function formatData(cart: ShoppingCart, settings: CartSettings): CartModel {
  const carts = cart.carts ?? [];
  const cartgroups = cart.cartgroups ?? [];
  const { compose, sku } = createThunks(() => settings);
  const decorate = compose(sku.auxOrder, sku.unit, sku.hidePrice, sku.total, sku.promotionFlags);
  decorate([...cartgroups.flatMap((group) => group.lsCarts), ...carts], settings);

  const names = new Map((cart.bizGroups ?? []).map(({ bizId, bizName }) => [bizId, bizName]));
  const supplierName = ({ bizId, bizName = '' }: CartLine) => (names.size > 1 && names.get(bizId)) || bizName;
  const skus = carts.map((record) => {
    const line = toSku(record, settings.skuRates);
    return { ...line, auxUnitQuantity: toAuxUnit(line, line.quantity) };
  });
  return new CartModel(
    cartgroups.map((group) => toPackage(group, settings.skuRates)),
    toProducts(skus, supplierName),
    settings,
  );
}

/** The cart on the screen. A change replaces what it touches, so that the rest need not be drawn again. */
export class CartModel {
  private tick: keyof Ticks = 'checked';

  constructor(
    public groups: CartPackage[],
    public products: CartProduct[],
    private readonly settings: CartSettings,
  ) {}

  get editing(): boolean {
    return this.tick === 'echecked';
  }

  /** Turns edit mode on or off; it starts with nothing ticked. */
  edit(on: boolean): void {
    this.tick = 'echecked';
    this.checkAll(false);
    this.tick = on ? 'echecked' : 'checked';
  }

  empty(): boolean {
    return this.groups.length === 0 && this.products.length === 0;
  }

  /** The first products, those of each supplier together. */
  suppliers(count: number): CartProduct[][] {
    const suppliers: CartProduct[][] = [];
    for (const product of this.products.slice(0, count)) {
      const last = suppliers.at(-1);
      if (last?.[0]?.bizId === product.bizId) last.push(product);
      else suppliers.push([product]);
    }
    return suppliers;
  }

  find(key: string): CountedEntry | undefined {
    return this.groups.find((group) => group.key === key) ?? this.skus().find((sku) => sku.key === key);
  }

  /** Enters what stands in a quantity field. Answers the entry as it is now. */
  enter(entry: CountedEntry, typed: Numeric): CountedEntry {
    return 'products' in entry ? this.updateGroup(entry, typed) : this.update(entry, typed);
  }

  /** A line's quantity is typed in the unit in which the product is ordered. */
  update(sku: CartSku, typed: Numeric): CartSku {
    const { auxOrder, unit, auxUnit } = sku;
    const quantity = auxOrder ? unitConvert(2, toNumber(typed), unit, auxUnit) : typed;
    const auxUnitQuantity = auxOrder ? typed : toAuxUnit(sku, quantity);
    const changed = { ...sku, quantity, auxUnitQuantity, total: this.lineTotal(sku, quantity) };
    this.changeSkus([sku], () => changed);
    return changed;
  }

  /** The lines of a package follow from what was loaded, so that no rounding adds up. */
  updateGroup(group: CartPackage, typed: Numeric): CartPackage {
    const count = toNumber(typed);
    const scale = (loaded: Numeric, unit?: Unit) => {
      const quantity = FloatCalc.divide(FloatCalc.mult(loaded, count), group.record.iGroupQuantity);
      return String(unitPreciseCalc(quantity, unit?.unitPrecision, unit?.unitRoundType));
    };
    const scaleSku = (sku: CartSku): CartSku => {
      const { iQuantity, iAuxUnitQuantity } = sku.record;
      const quantity = scale(iQuantity, sku.unit);
      const auxUnitQuantity = iAuxUnitQuantity ? scale(iAuxUnitQuantity, sku.auxUnit?.oUnit) : undefined;
      return { ...sku, quantity, auxUnitQuantity, total: this.lineTotal(sku, quantity) };
    };
    const products = group.products.map((product) => ({ ...product, skus: product.skus.map(scaleSku) }));
    const changed = { ...group, groupQuantity: typed, ...(count > 0 && { products }) };
    this.changeGroup(group, changed);
    return changed;
  }

  check(entry: CartEntry, on: boolean): void {
    if ('products' in entry) this.changeGroup(entry, { [this.tick]: on });
    else this.changeSkus('skus' in entry ? entry.skus : [entry], () => ({ [this.tick]: on }));
  }

  checkAll(on: boolean): void {
    this.groups = this.groups.map((group) => ({ ...group, [this.tick]: on }));
    this.changeSkus(this.skus(), () => ({ [this.tick]: on }));
  }

  /** Whether an entry is ticked; without one, whether everything is. */
  checkStatus(entry?: CartEntry): boolean {
    if (!entry) return [...this.groupsInUse(), ...this.products].every((one) => this.checkStatus(one));
    return 'skus' in entry ? entry.skus.every((sku) => sku[this.tick]) : entry[this.tick];
  }

  /** Takes over the ticks that the cart had before it was loaded again. */
  keepTicks(before: CartModel): void {
    const ticks = new Map<string, Ticks>(
      [...before.groups, ...before.skus()].map(({ key, checked, echecked }) => [key, { checked, echecked }]),
    );
    this.groups = this.groups.map((group) => ({ ...group, ...ticks.get(group.key) }));
    this.changeSkus(this.skus(), (sku) => ticks.get(sku.key));
  }

  /** What is to be ordered; the same in edit mode. */
  count(): { types: number; count: number; auxCount: number } {
    const lines = this.orderedLines();
    return {
      types: lines.length,
      count: sum(lines.map((sku) => sku.quantity)),
      auxCount: sum(lines.map((sku) => sku.auxUnitQuantity)),
    };
  }

  total(): string {
    const total = sum(this.orderedLines().map((sku) => sku.total));
    return this.settings.currency ? formatMoney(total, this.settings.currency) : String(total);
  }

  /** The ticked lines, as the requests name them. Packages can't be moved to the favourites. */
  params(kind: 'settlement'): SkuLineItem[];
  params(kind: 'delete' | 'move'): number[];
  params(kind: 'settlement' | 'delete' | 'move'): (SkuLineItem | number)[] {
    const groups = kind === 'move' ? [] : this.groupsInUse().filter((group) => group[this.tick]);
    const skus = this.skus().filter((sku) => sku[this.tick]);
    if (kind !== 'settlement') return [...groups.flatMap(skusOf), ...skus].map((sku) => sku.record.id);
    const packaged = groups.flatMap((group) =>
      skusOf(group).map((sku) => ({ ...orderItem(sku), ...packageItem(sku, group) })),
    );
    return [...packaged, ...skus.map(orderItem)];
  }

  /** Which of the ticked products can't be ordered, and why. Packages have a validity of their own. */
  status(): { result: boolean; content: { name: string; specs: string[] }[] } {
    const content = this.products.flatMap(({ record, skus }) => {
      const ticked = skus.filter((sku) => sku[this.tick]);
      if (ticked.length === 0) return [];
      if (record.iStatus === 0) return [{ name: record.cName, specs: [] }];
      const specs = ticked.flatMap(unavailable);
      return specs.length > 0 ? [{ name: record.cName, specs }] : [];
    });
    return { result: content.length === 0, content };
  }

  private skus(): CartSku[] {
    return this.products.flatMap((product) => product.skus);
  }

  /** Invalid packages can only be deleted. */
  private groupsInUse(): CartPackage[] {
    return this.groups.filter((group) => this.editing || !group.invalid);
  }

  private orderedLines(): CartSku[] {
    const groups = this.groupsInUse().filter((group) => group.checked);
    return [...groups.flatMap(skusOf), ...this.skus().filter((sku) => sku.checked)];
  }

  private lineTotal({ record }: CartSku, quantity: Numeric): string {
    return formatMoney(FloatCalc.mult(record.fSalePrice ?? 0, toNumber(quantity)), this.settings.currency);
  }

  private changeGroup(group: CartPackage, fields: Partial<CartPackage>): void {
    this.groups = this.groups.map((one) => (one.key === group.key ? { ...one, ...fields } : one));
  }

  private changeSkus(changed: CartSku[], fields: (sku: CartSku) => Partial<CartSku> | undefined): void {
    const keys = new Set(changed.map((sku) => sku.key));
    const isChanged = (sku: CartSku) => keys.has(sku.key);
    this.products = this.products.map((product) =>
      product.skus.some(isChanged)
        ? { ...product, skus: product.skus.map((sku) => (isChanged(sku) ? { ...sku, ...fields(sku) } : sku)) }
        : product,
    );
  }
}
