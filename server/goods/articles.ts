import type { NewProduct } from '../../records/newProduct';
import type { Brand, ProductClass, ProductSku, ProductSpeciSkuInfo, SpecGroup, SpecItem } from '../../records/product';
import type { Unit } from '../../records/unit';
import { assortments, brandNames } from './assortment';

/** A product as one supplier sells it, with what the lists look for. It never changes, so all worlds share it. */
export interface Article extends ProductSpeciSkuInfo {
  /** From the first level to the last; before them those of other classes in which it stands, too. */
  classIds: number[];
  brandId: number;
  sales: number;
  lsProductSkus: ArticleSku[];
  /** What its picture shows. */
  shape: string;
  /** Only its supplier sees it: the product as it was written. */
  internal?: Partial<NewProduct>;
}

export interface ArticleSku extends ProductSku {
  bizSkuId: number;
  fSalePrice: number;
  cBarCode: string;
  /** 0: taken off the shelf. */
  iStatus?: number;
}

/** The auxiliary unit of a SKU, which may hold another number of pieces than that of the others. */
export const auxUnitOf = ({
  oProductAuxUnit,
  iConversionRate,
}: Pick<ProductSku, 'oProductAuxUnit' | 'iConversionRate'>) =>
  oProductAuxUnit && { ...oProductAuxUnit, iConversionRate: iConversionRate ?? oProductAuxUnit.iConversionRate };

/** The id of a name, counted in the order in which the names first appear. */
function ids(first: number) {
  const known = new Map<string, number>();
  return (name: string): number => {
    if (!known.has(name)) known.set(name, first + known.size);
    return known.get(name)!;
  };
}

const unitId = ids(1);
const specGroupId = ids(1);
const specItemId = ids(101);

/** What is weighed has no precision of its own. */
export const unit = (cName: string): Unit => ({
  id: unitId(cName),
  cName,
  ...(cName !== '公斤' && { unitPrecision: cName === '箱' ? 2 : 0 }),
  unitRoundType: 0,
});

export const brands: Brand[] = Object.values(brandNames)
  .flatMap((names) => names.split(' '))
  .map((entry, index) => ({
    id: index + 1,
    name: entry.slice(1),
    code: `PP${String(index + 1).padStart(3, '0')}`,
    initialLetter: entry[0]!,
    logoImgUrl: `/pictures/brand-${index + 1}.svg`,
  }));

const brandIds = new Map(brands.map(({ name, id }) => [name, id]));

/** The classes by their path, such as "酒水饮料/白酒". */
export const classes = new Map<string, ProductClass>();

function classAt(path: string[]): ProductClass {
  const key = path.join('/');
  const known = classes.get(key);
  if (known) return known;
  const parent = path.length > 1 ? classAt(path.slice(0, -1)) : undefined;
  const id = classes.size + 1;
  const made: ProductClass = {
    id,
    cName: path.at(-1)!,
    iDepth: path.length,
    iParentId: parent?.id ?? 0,
    cImgUrl: `/pictures/class-${id}.svg`,
    lsChildClass: [],
  };
  classes.set(key, made);
  parent?.lsChildClass?.push(made);
  return made;
}
for (const { classes: path } of assortments) classAt(path);

const classIdsOf = (path: string): number[] =>
  path.split('/').map((_, depth, names) => classAt(names.slice(0, depth + 1)).id);

/** The id of a product as one unit sells it. */
export const bizProductIdOf = (bizId: number, id: number): number => bizId * 100_000 + id;

/** An article code of 13 digits, the last of which checks the others. */
function barCode(number: number): string {
  const digits = `690${String(number).padStart(9, '0')}`;
  const sum = [...digits].reduce((total, digit, index) => total + Number(digit) * (index % 2 ? 3 : 1), 0);
  return digits + ((10 - (sum % 10)) % 10);
}

/** How a product differs from the next. */
export interface Draft {
  id: number;
  name: string;
  /** Its class, such as "酒水饮料/白酒/酱香型". */
  classPath: string;
  brand: string;
  /** What its picture shows. */
  shape: string;
  unit: string;
  perCarton?: number;
  price: number;
  /** Lowest and highest quantity (0: open), and the percentage of the price that they cost. */
  tiers?: [from: number, to: number, percent: number][];
  /** The names of the items by group: every combination becomes a SKU. */
  specs?: Record<string, string[]>;
  /** Combinations that aren't made, in words: "颜色:红;尺码:L". */
  missing?: string[];
  stock?: number;
  sales?: number;
  product?: Partial<Article>;
  /** What all its SKUs have in common. */
  sku?: Partial<ArticleSku>;
  /** What tells single SKUs apart, in their order. */
  skus?: Partial<ArticleSku>[];
}

const cents = (amount: number) => Math.round(amount * 100) / 100;

const stockText = (count: number, unitName = ''): string => {
  if (count <= 0) return '无货';
  return count < 50 ? `仅剩${count}${unitName}` : '有货';
};

/** How a SKU tells what is in stock of it. */
export const stockOf = (lInventoryCount: number, unitName?: string) => ({
  lInventoryCount,
  cInventoryDisplay: stockText(lInventoryCount, unitName),
  productTip: lInventoryCount > 0 ? undefined : 0,
});

/** How much a size says it holds. */
function amountIn(size: string): number | undefined {
  const [, amount, measure = ''] = /([\d.]+)(ml|L|g|kg|卷装)$/.exec(size) ?? [];
  return amount ? Number(amount) * (['L', 'kg'].includes(measure) ? 1000 : 1) : undefined;
}

/** What one of the sizes costs in terms of the first: the larger ones are a little cheaper by weight. */
export function worth(sizes: string[], index: number): number {
  const [first, own] = [sizes[0]!, sizes[index]!].map(amountIn);
  return first && own ? (own / first) ** 0.9 : 1 + index * 0.3;
}

/** Every combination of one item from each group. */
const combine = (groups: SpecGroup[]): SpecItem[][] =>
  groups.reduce<SpecItem[][]>(
    (shorter, { lsSpecItem }) => shorter.flatMap((items) => lsSpecItem.map((item) => [...items, item])),
    [[]],
  );

/** The product that a draft describes, as the given unit sells it. */
export function article(draft: Draft, bizId: number): Article {
  const { id, stock = 600 } = draft;
  const bizProductId = bizProductIdOf(bizId, id);
  const saleOrgId = bizId * 10;
  const picture = `/pictures/product-${id}`;
  const lsSpecs = Object.entries(draft.specs ?? {}).map(([cName, items]) => ({
    id: specGroupId(cName),
    cName,
    lsSpecItem: items.map((item) => ({ id: specItemId(`${cName}:${item}`), cSpecItemName: item })),
  }));

  // Each item of the first group has its own look.
  const looks = (lsSpecs[0]?.lsSpecItem ?? []).map(({ id }, index) => ({
    speciItemId: id,
    imgUrl: `${picture}-${index + 4}.svg!PM`,
  }));

  const sizes = draft.specs?.规格 ?? [];
  const inWords = (items: SpecItem[]) =>
    items.map((item, group) => `${lsSpecs[group]!.cName}:${item.cSpecItemName}`).join(';');
  const combinations = combine(lsSpecs).filter((items) => !draft.missing?.includes(inWords(items)));

  const lsProductSkus = combinations.map((items, index): ArticleSku => {
    const skuId = id * 100 + index + 1;
    const chosen = items.map(({ cSpecItemName }) => cSpecItemName);
    const sizeIndex = sizes.findIndex((size) => chosen.includes(size));
    const price = sizeIndex > 0 ? Math.round(draft.price * worth(sizes, sizeIndex) * 10) / 10 : draft.price;
    const count = draft.skus?.[index]?.lInventoryCount ?? stock;
    return {
      id: skuId,
      bizSkuId: bizProductId * 100 + index + 1,
      iProductId: id,
      bizId,
      bizProductId,
      saleOrgId,
      speciIds: items.map((item) => item.id).join(';'),
      lsSkuSpecItems: items.map((item) => ({ id: item.id })),
      cSpecDescription: inWords(items),
      cCode: `${id}-${index + 1}`,
      cBarCode: barCode(skuId),
      imgUrl: looks.find(({ speciItemId }) => speciItemId === items[0]?.id)?.imgUrl ?? `${picture}.svg!PM`,
      fSalePrice: price,
      lsPriceJustifyItems: draft.tiers?.map(([iLowerlimit, iHigherlimit, percent]) => ({
        iLowerlimit,
        iHigherlimit,
        iPrice: cents((price * percent) / 100),
      })),
      ...stockOf(count, draft.unit),
      oProductAuxUnit: draft.perCarton ? { iConversionRate: draft.perCarton, oUnit: unit('箱') } : undefined,
      ...draft.sku,
      ...draft.skus?.[index],
    };
  });

  const prices = lsProductSkus.map(({ fSalePrice }) => fSalePrice);
  const isSoldOut = lsProductSkus.every(({ productTip }) => productTip === 0);
  return {
    id,
    bizProductId,
    bizId,
    saleOrgId,
    orgId: saleOrgId,
    cName: draft.name,
    cCode: `SP${String(id).padStart(5, '0')}`,
    cBarCode: lsProductSkus[0]!.cBarCode,
    imgUrl: `${picture}.svg!PM`,
    lsAlbums: ['', '-2', '-3'].map((view) => ({ imgUrl: `${picture}${view}.svg!PM` })),
    fSalePrice: prices[0],
    originalPrice: prices[0],
    iMinPrice: Math.min(...prices),
    iMaxPrice: Math.max(...prices),
    iStatus: 1,
    productTip: isSoldOut ? 0 : undefined,
    cInventoryDisplay: isSoldOut ? '无货' : '有货',
    hasSpecs: lsSpecs.length > 0,
    oUnit: unit(draft.unit),
    isAuxUnitOrder: 'BOTH',
    lsSpecs,
    lsSpecAlbums: looks,
    lsProductSkus,
    classIds: draft.product?.classIds ?? classIdsOf(draft.classPath),
    brandId: brandIds.get(draft.brand)!,
    sales: draft.sales ?? 0,
    shape: draft.shape,
    ...draft.product,
  };
}
