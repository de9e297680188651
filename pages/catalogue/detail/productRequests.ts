import { rest } from '../../../app/rest';
import { router } from '../../../app/router';
import type { ComGroup, ComGroupProduct } from '../../../records/comGroup';
import type { Product } from '../../../records/product';
import { showError } from '../../../services/ui';

/** The product of a detail page; nothing when there is none or it could not be loaded. */
export async function fetchProduct(id: string, bizProductId: string): Promise<Product | undefined> {
  const reply = await rest.getJSON<{ product?: Product } | null>({
    url: router.HTTP_PRODUCT_GETPRODUCT,
    params: { id, bizProductId },
    error: showError,
    isAwaited: true,
  });
  return reply?.data?.product;
}

/** What the first package with this product holds: the product itself, then the others. */
export async function fetchPackage({ id, bizId, saleOrgId }: Product): Promise<ComGroupProduct[]> {
  const reply = await rest.getJSON<ComGroup[] | null>({
    url: router.HTTP_SHOPPINGCART_GETCOMPREGROUPS,
    params: { iProductId: id, bizId, saleOrgId },
  });
  const [first] = reply?.data ?? [];
  const products = (first?.lsProes ?? []).filter(({ oProduct }) => oProduct);
  const own = products.find(({ oProduct }) => oProduct.id === id);
  return own ? [own, ...products.filter((one) => one !== own)] : [];
}

/** Marks a product as a favourite or takes the mark away. Answers whether the server has taken it. */
export async function setFavourite({ bizProductId }: Product, on: boolean): Promise<boolean> {
  const url = on ? router.HTTP_PRODUCT_ADDPRODUCTFAVORITE : router.HTTP_PRODUCT_DELFAVORITE;
  return !!(await rest.postData({ url, params: [bizProductId], error: showError }));
}
