import type { CartGroup, CartLine, CartProductRecord, ShoppingCart } from '../../records/cart';
import { FloatCalc, type Numeric, sum } from '../../records/decimal';
import { roundMoney } from '../../records/money';
import { type SkuLineItem, splitAttr } from '../../records/product';
import {
  fittingAux,
  fromMain,
  numberIn,
  openedPair,
  type QuantityPair,
  type QuantityRules,
  quantityRules,
  type UnitSettings,
} from '../../records/quantityPair';
import { type Currency, countedIn, type Unit, wholeUnit } from '../../records/unit';
import { showProductTips } from '../../services/goods/productTips';

/** What the cart needs to know of the tenant and the login. */
export interface CartSettings extends UnitSettings {
  currency?: Currency;
}

interface Ticks {
  /** To be ordered. */
  checked: boolean;
  /** To be deleted or moved: the tick of edit mode. */
  echecked: boolean;
}

/** What has a quantity of its own. */
interface Counted extends Ticks {
  key: string;
  rules: QuantityRules;
  /** As typed. */
  quantity: QuantityPair;
}

/** One line of the cart, as it is shown and changed. */
export interface CartSku extends Counted {
  /** As it was loaded. */
  record: CartLine;
  total: string;
}

/** A product of one supplier, with its lines. */
export interface CartProduct {
  key: string;
  record: CartProductRecord;
  bizId: number;
  bizName: string;
  bizProductId: number;
  skus: CartSku[];
}

/** A combination package: ticked and counted as a whole. */
export interface CartPackage extends Counted {
  /** As it was loaded. */
  record: CartGroup;
  invalid: boolean;
  products: CartProduct[];
}

/** What has a tick. */
export type CartEntry = CartPackage | CartProduct | CartSku;

export type CountedEntry = CartPackage | CartSku;

const skusOf = ({ products }: CartPackage): CartSku[] => products.flatMap((product) => product.skus);

export const hasSpecs = ({ record }: CartSku): boolean => !!record.oSKU.cSpecDescription;

/** Whether a package has SKUs to choose from: then its editor sets the count. */
export const hasChoice = (group: CartPackage): boolean => skusOf(group).some(hasSpecs);

function quantityOf({ iQuantity, iAuxUnitQuantity }: CartLine, rules: QuantityRules): QuantityPair {
  const aux = fittingAux(rules, iQuantity, iAuxUnitQuantity);
  return openedPair(rules, iQuantity, aux && countedIn(rules.auxUnit?.oUnit, aux));
}

/** The quantity as the server sent it. */
export const loadedQuantity = ({ rules, record }: CountedEntry): QuantityPair =>
  'iGroupQuantity' in record ? fromMain(rules, record.iGroupQuantity) : quantityOf(record, rules);

/** What all lines of a product hold together. */
export const productTotal = ({ skus }: CartProduct) => ({
  quantity: sum(skus.map(({ quantity }) => quantity.main)),
  auxUnitQuantity: sum(skus.map(({ quantity }) => quantity.aux)),
});

/** Of goods that have been deleted from the catalogue nothing is known but that they can't be ordered. */
function completeLine(line: CartLine): CartLine {
  const { iSKUId, iProductId, bizId, bizProductId, saleOrgId, oSKU } = line;
  const gone = { id: iProductId, bizId, bizProductId, cName: showProductTips(1), iStatus: 0 };
  return {
    ...line,
    saleOrgId: saleOrgId ?? undefined,
    oSKU: { ...oSKU, id: oSKU?.id ?? iSKUId, oProduct: oSKU?.oProduct ?? gone },
  };
}

const lineTotal = ({ fSalePrice }: CartLine, quantity: Numeric, { currency }: CartSettings): string =>
  roundMoney(FloatCalc.mult(fSalePrice ?? 0, numberIn(quantity)), currency);

const toSku = (record: CartLine, rules: QuantityRules, quantity: QuantityPair, settings: CartSettings): CartSku => ({
  key: `line ${record.id}`,
  record,
  rules,
  quantity,
  total: lineTotal(record, record.iQuantity, settings),
  checked: true,
  echecked: false,
});

function toOwnSku(record: CartLine, settings: CartSettings): CartSku {
  const rules = quantityRules(record.oSKU.oProduct, record.oSKU, settings);
  return toSku(record, rules, quantityOf(record, rules), settings);
}

/** The lines of a package aren't typed in: what the server says holds in both units. */
function toPackagedSku(record: CartLine, settings: CartSettings): CartSku {
  const { iQuantity, iAuxUnitQuantity, oSKU } = record;
  const oProductAuxUnit = oSKU.oProductAuxUnit ?? oSKU.oProduct.oProductAuxUnit;
  const rules = quantityRules(oSKU.oProduct, { oProductAuxUnit }, { openAuxUnit: true });
  const aux = iAuxUnitQuantity ? String(iAuxUnitQuantity) : undefined;
  return toSku(record, rules, { main: String(iQuantity ?? ''), aux }, settings);
}

/** Puts the lines of the same product of the same supplier together, and the products of a supplier. */
function toProducts(skus: CartSku[], supplierName: (line: CartLine) => string): CartProduct[] {
  const suppliers = new Map<number, Map<number, CartProduct>>();
  for (const sku of skus) {
    const { bizId, bizProductId, oSKU } = sku.record;
    const { oProduct: record } = oSKU;
    const products = suppliers.get(bizId) ?? new Map<number, CartProduct>();
    suppliers.set(bizId, products);
    const known = products.get(record.id);
    if (known) known.skus.push(sku);
    else {
      const key = `product ${bizId} ${record.id}`;
      products.set(record.id, { key, record, bizId, bizName: supplierName(sku.record), bizProductId, skus: [sku] });
    }
  }
  return [...suppliers.values()].flatMap((products) => [...products.values()]);
}

const toPackage = (record: CartGroup, settings: CartSettings): CartPackage => ({
  key: `package ${record.iCombinationGroupId}`,
  record,
  rules: { unit: wholeUnit, entry: 'main', minimum: record.oGroup?.iMinOrderQuantity || 0 },
  quantity: { main: String(record.iGroupQuantity ?? '') },
  invalid: !record.bVlid,
  products: toProducts(
    (record.lsCarts ?? []).map((line) => toPackagedSku(completeLine(line), settings)),
    () => '',
  ),
  checked: record.bVlid,
  echecked: false,
});

/** How the requests name a line, and how much of it. */
const lineItem = ({ record, quantity }: CartSku): SkuLineItem => ({
  iSKUId: record.iSKUId,
  iQuantity: numberIn(quantity.main),
  bizId: record.bizId,
  bizProductId: record.bizProductId,
  saleOrgId: record.saleOrgId,
});

const auxItem = ({ quantity }: CartSku): Partial<SkuLineItem> =>
  numberIn(quantity.aux) === 0 ? {} : { iAuxUnitQuantity: numberIn(quantity.aux) };

const packageItem = (sku: CartSku, { record, quantity }: CartPackage): SkuLineItem => ({
  ...lineItem(sku),
  ...auxItem(sku),
  salesOrgId: sku.record.saleOrgId,
  iComPreGroupId: record.iCombinationGroupId,
  iGroupQuantity: numberIn(quantity.main),
});

const orderItem = (sku: CartSku): SkuLineItem => ({
  ...lineItem(sku),
  ...auxItem(sku),
  id: sku.record.id,
  iProductId: sku.record.iProductId,
  bizSkuId: sku.record.bizSkuId,
  salesOrgId: sku.record.saleOrgId,
});

/** The request that saves a line's quantity. */
export const quantityItems = (sku: CartSku): SkuLineItem[] => [
  { ...lineItem(sku), ...(sku.rules.entry === 'aux' && { iAuxUnitQuantity: numberIn(sku.quantity.aux) }) },
];

/** The request that saves the number of packages. */
export const packageItems = (group: CartPackage): SkuLineItem[] => skusOf(group).map((sku) => packageItem(sku, group));

/** Why a line can't be ordered, if so. */
function unavailable({ record }: CartSku): string[] {
  const { iStatus, productTip, cSpecDescription } = record.oSKU;
  const reason = showProductTips(iStatus === 0 ? 1 : productTip);
  const specs = splitAttr(cSpecDescription)
    .map(({ cName, cSpecItemName }) => `${cName}: ${cSpecItemName}`)
    .join(',');
  return reason ? [specs, `[${reason}]`].filter(Boolean) : [];
}

/** Makes the model of a cart as the server sends it, with every tick at its start. */
export function formatData(cart: ShoppingCart, settings: CartSettings): CartModel {
  const carts = cart.carts ?? [];
  const cartgroups = cart.cartgroups ?? [];
  const names = new Map((cart.bizGroups ?? []).map(({ bizId, bizName }) => [bizId, bizName]));
  const supplierName = ({ bizId, bizName = '' }: CartLine) => (names.size > 1 && names.get(bizId)) || bizName;
  return new CartModel(
    cartgroups.map((group) => toPackage(group, settings)),
    toProducts(
      carts.map((line) => toOwnSku(completeLine(line), settings)),
      supplierName,
    ),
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
      if (last && last[0]!.bizId === product.bizId) last.push(product);
      else suppliers.push([product]);
    }
    return suppliers;
  }

  find(key: string): CountedEntry | undefined {
    return this.groups.find((group) => group.key === key) ?? this.skus().find((sku) => sku.key === key);
  }

  /** Enters a quantity. Answers the entry as it is now. */
  enter(entry: CountedEntry, quantity: QuantityPair): CountedEntry {
    if ('products' in entry) return this.enterPackages(entry, quantity);
    const changed = { ...entry, quantity, total: lineTotal(entry.record, quantity.main, this.settings) };
    this.changeSkus([entry], () => changed);
    return changed;
  }

  /** The lines of a package follow from what was loaded, so that no rounding adds up. */
  private enterPackages(group: CartPackage, quantity: QuantityPair): CartPackage {
    const count = numberIn(quantity.main);
    const scale = (loaded: Numeric, unit?: Unit) =>
      countedIn(unit, FloatCalc.divide(FloatCalc.mult(loaded, count), group.record.iGroupQuantity));
    const scaleSku = (sku: CartSku): CartSku => {
      const { record, rules } = sku;
      const main = scale(record.iQuantity, rules.unit);
      const aux = record.iAuxUnitQuantity ? scale(record.iAuxUnitQuantity, rules.auxUnit?.oUnit) : undefined;
      return { ...sku, quantity: { main, aux }, total: lineTotal(record, main, this.settings) };
    };
    const products = group.products.map((product) => ({ ...product, skus: product.skus.map(scaleSku) }));
    const changed = { ...group, quantity, ...(count > 0 && { products }) };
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

  /** Takes over the ticks that the cart had before it was loaded again. What is new in it keeps its own. */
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
      count: sum(lines.map(({ quantity }) => quantity.main)),
      auxCount: sum(lines.map(({ quantity }) => quantity.aux)),
    };
  }

  total(): string {
    const total = sum(this.orderedLines().map((sku) => sku.total));
    return this.settings.currency ? roundMoney(total, this.settings.currency) : String(total);
  }

  /** The ticked lines, as the requests name them. Packages can't be moved to the favourites. */
  params(kind: 'settlement'): SkuLineItem[];
  params(kind: 'delete' | 'move'): number[];
  params(kind: 'settlement' | 'delete' | 'move'): (SkuLineItem | number)[] {
    const groups = kind === 'move' ? [] : this.groupsInUse().filter((group) => group[this.tick]);
    const skus = this.skus().filter((sku) => sku[this.tick]);
    if (kind !== 'settlement') return [...groups.flatMap(skusOf), ...skus].map((sku) => sku.record.id);
    const packaged = groups.flatMap((group) =>
      skusOf(group).map((sku) => ({
        ...orderItem(sku),
        ...packageItem(sku, group),
        iProductId: sku.record.oSKU.oProduct.id,
      })),
    );
    return [...packaged, ...skus.map(orderItem)];
  }

  /** What is to be ordered, and how much of it, as a text that can be compared. */
  tickedGoods(): string {
    return this.orderedLines()
      .map(({ record: { iSKUId, bizProductId, saleOrgId }, quantity }) =>
        [iSKUId, bizProductId, saleOrgId, numberIn(quantity.main)].join(),
      )
      .sort()
      .join(';');
  }

  /** Which of the ticked products can't be ordered, and why. Packages have a validity of their own. */
  status(): { result: boolean; content: { key: string; name: string; specs: string[] }[] } {
    const content = this.products.flatMap(({ key, record, skus }) => {
      const ticked = skus.filter((sku) => sku[this.tick]);
      if (ticked.length === 0) return [];
      if (record.iStatus === 0) return [{ key, name: record.cName, specs: [] }];
      const specs = ticked.flatMap(unavailable);
      return specs.length > 0 ? [{ key, name: record.cName, specs }] : [];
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
