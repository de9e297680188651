import { router } from '../../../app/router';
import { qzFormatDate } from '../../../records/date';
import { joinChoices, type ProductFilter } from '../filter/productFilter';

/** The products that a list can show, as openers name them; any other name means all products. */
export type ProductKind =
  | 'allProduct'
  | 'advProduct'
  | 'favoriteProduct'
  | 'promotionProducts'
  | 'historyProduct'
  | 'searchProduct'
  | 'recentBuyProduct'
  | 'haveInventory';

export interface Sort {
  order: 'sales' | 'salePrice';
  orderDirection: 'ASC' | 'DESC';
}

export interface ListState {
  kind?: string;
  keyword: string;
  filter: ProductFilter;
  sort?: Sort;
}

export const PAGE_SIZE = 12;

const endpoints: Partial<Record<string, string>> = {
  advProduct: router.HTTP_PRODUCT_GETRECOMMENDEDPRODUCTS,
  favoriteProduct: router.HTTP_PRODUCT_GETPRODUCTFAVORITEPAGE,
  promotionProducts: router.HTTP_PRODUCT_GETPROMOTIONPRODUCTS,
  historyProduct: router.HTTP_PRODUCT_GETHISTORYPAGE,
  recentBuyProduct: router.HTTP_PRODUCT_GETRECENTBUYPRODUCT,
} satisfies Partial<Record<ProductKind, string>>;

/** Where the products come from. With quick add, the rows must bring their SKUs. */
export const endpointOf = (kind: string | undefined, quickAdd: boolean): string =>
  endpoints[kind ?? ''] ?? (quickAdd ? router.HTTP_PRODUCT_GETQIUCKALLPRODUCTS : router.HTTP_PRODUCT_GETMUPPRODUCTS);

/** The last 30 days. */
function recently(today: Date) {
  const start = new Date(today.getFullYear(), today.getMonth(), today.getDate() - 30);
  return { startDate: qzFormatDate(start, 'yyyy-MM-dd'), endDate: qzFormatDate(today, 'yyyy-MM-dd') };
}

/** The query of a list request, but for the page. */
export function listParameters({ kind, keyword, filter, sort }: ListState, today = new Date()) {
  const { id, ofBrand } = filter.category ?? {};
  return {
    pageSize: PAGE_SIZE,
    keyword,
    classid: ofBrand ? undefined : id,
    cid: ofBrand ? id : undefined,
    brandId: filter.brands.map((brand) => brand.id).join(','),
    needPrice: true,
    ...sort,
    specItemIds: joinChoices(filter.specItems),
    paramValues: joinChoices(filter.paramValues),
    haveInventory: kind === 'haveInventory' || undefined,
    ...(kind === 'recentBuyProduct' ? recently(today) : {}),
  };
}

/** Every tap turns the direction round, whichever of the two it was: the first sorts downwards. */
export const nextSort = (sort: Sort | undefined, order: Sort['order']): Sort => ({
  order,
  orderDirection: sort?.orderDirection === 'DESC' ? 'ASC' : 'DESC',
});
