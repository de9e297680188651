import { option } from '../../../app/options';
import { rest } from '../../../app/rest';
import { router } from '../../../app/router';
import type { Product, ProductSku, ProductSpeciSkuInfo } from '../../../records/product';
import { texts, toast } from '../../ui';

const t = texts('services', 'skuInfo');

/** A product whose SKU is to be chosen, in a presale or not. What else is known of it shows while the rest loads. */
export type ProductToOrder = Partial<Product> &
  Pick<Product, 'id' | 'bizProductId'> & {
    currentPreSaleId?: number | null;
  };

export type SkuInfo = ProductSpeciSkuInfo & { lsProductSkus: ProductSku[] };

/** Loads what is needed to choose a SKU. Where the tenant checks stock, sold out SKUs aren't offered. */
export async function fetchSkuInfo(product: ProductToOrder): Promise<SkuInfo | undefined> {
  const { id, bizProductId, currentPreSaleId } = product;
  const reply = await rest.getJSON<ProductSpeciSkuInfo | null>({
    url: router.HTTP_PRODUCT_GETPRODUCTSPECISKUINFO,
    params: { productId: id, bizProductId, withpriceitem: true, presaleId: currentPreSaleId || undefined },
    isAwaited: true,
  });
  if (!reply?.data) {
    if (reply) toast(t('暂无规格参数！'), 'tips');
    return undefined;
  }
  const info = reply.data;
  const saleOrgId = product.saleOrgId ?? info.saleOrgId;
  const skus = (info.lsProductSkus ?? []).map((sku) => ({ saleOrgId, ...sku }));
  return {
    ...info,
    // Orders name the product as the opener knows it.
    bizProductId,
    presaleId: currentPreSaleId || undefined,
    lsSpecs: info.lsSpecs?.filter(({ lsSpecItem }) => lsSpecItem),
    lsProductSkus: option('ORDERINVENTORYCHECK') === true ? skus.filter((sku) => sku.productTip !== 0) : skus,
  };
}
