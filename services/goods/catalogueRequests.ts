import type { Params } from '../../app/request';
import { rest } from '../../app/rest';
import { format, router } from '../../app/router';
import { isStaff, session } from '../../app/session';
import type { Numeric } from '../../records/decimal';
import type { Brand, BrandGroup, Product, ProductClass } from '../../records/product';
import { showError, type TreeNode, toast, toTree } from '../ui';

/** The class tree; nothing when it could not be loaded. */
export async function fetchClasses(params?: Params): Promise<ProductClass[] | undefined> {
  const reply = await rest.getJSON<ProductClass[] | null>({
    url: router.HTTP_PRODUCT_GETUPCLASSES,
    params,
    error: showError,
    isAwaited: true,
  });
  return reply && (reply.data ?? []);
}

/** The classes as filters offer them. */
export async function fetchClassTree(): Promise<TreeNode<ProductClass>[] | undefined> {
  const classes = await fetchClasses({ pageIndex: 1, pageSize: 99999 });
  return classes && toTree(classes, 'lsChildClass');
}

/** The classes that sell best, and how many products there are; nothing of it when it could not be loaded. */
export async function fetchHot(): Promise<{ count?: number; classes: ProductClass[] }> {
  const reply = await rest.getJSON<{ count?: number; class?: ProductClass[] } | null>({
    url: router.HTTP_PRODUCT_GETHOTPRODUCTCLASS,
    params: { useCache: true },
  });
  return { count: reply?.data?.count, classes: reply?.data?.class ?? [] };
}

export const fetchHotClasses = async (): Promise<ProductClass[]> => (await fetchHot()).classes;

/** The brands of one class, or of several at once. */
export async function fetchClassBrands(classIds: (number | string)[]): Promise<Brand[]> {
  const path = (isBody: 'true' | 'false') => format(router.HTTP_PRODUCT_PRODUCTCLASSBRAND, isBody);
  const reply =
    classIds.length === 1
      ? await rest.getJSON<Brand[] | null>({ url: path('false'), params: { classId: classIds[0] }, error: showError })
      : await rest.postData<Brand[] | null>({ url: path('true'), params: classIds, error: showError });
  return reply?.data ?? [];
}

/** All brands by their first letter; nothing when they could not be loaded. */
export async function fetchBrandGroups(): Promise<BrandGroup[] | undefined> {
  const reply = await rest.getJSON<BrandGroup[] | null>({
    url: router.HTTP_PRODUCT_GETBRANDLIST,
    error: ({ message }) => toast(message, 'tips'),
    isAwaited: true,
  });
  return reply && (reply.data ?? []).filter(({ brandList }) => brandList);
}

/**
 * What one main unit of a SKU costs at a quantity; null when the server names no price for it, nothing when it could not
 * be asked. A manager names the customer, unless he orders for one.
 */
export async function fetchUnitPrice(
  { bizId, bizProductId, saleOrgId }: Partial<Pick<Product, 'bizId' | 'bizProductId' | 'saleOrgId'>>,
  skuId: number,
  count: Numeric,
  agentId?: number,
): Promise<Numeric | null | undefined> {
  const iAgentId = isStaff() ? (session.isAgentOrder ? session.iAgentId : agentId) : undefined;
  const reply = await rest.getJSON<Numeric | null>({
    url: router.HTTP_PRODUCT_GETDISCOUNTPRICE,
    params: { skuId, count, bizId, bizProductId, saleOrgId, iAgentId },
  });
  return reply && (reply.data ?? null);
}
