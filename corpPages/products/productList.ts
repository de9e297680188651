/*
 * Defines two views of products for GoodsList, one of the supplier's own list and one for the
 * channel. Both search with the same filter rows and go through fetchProducts to the same address;
 * what tells them apart is the right they need, the extra field in the request body and whether a
 * row names its organisation. A tap on a row opens the detail page with both ids of the product in
 * its address.
 */
import { fetchPage } from '../../app/query';
import { router } from '../../app/router';
import { session } from '../../app/session';
import { open } from '../../app/views';
import { productClassRow } from '../../services/filters/choices';
import { type FilterRow, type FilterValues, valueIn } from '../../services/filters/filterForm';
import { goodsLine } from '../../services/goods/goodsLine';
import { rowsOfProducts } from '../../services/goods/productCard';
import { masked, price } from '../../services/goods/productView';
import { html, texts, when } from '../../services/ui';
import type { GoodsView, Pager } from './GoodsList';

const t = texts('corpPages', 'productList');

/** A product as its supplier's staff list it. */
export interface ListedProduct {
  id: number;
  bizProductId: number;
  imgUrl?: string;
  cName: string;
  cCode: string;
  orgName?: string | null;
  fSalePrice?: number | null;
  lInventoryCount?: number | string | null;
}

const productFilter = (): FilterRow[] => [
  { kind: 'text', field: 'productKeyword', label: t('关键字'), placeholder: t('商品名称/编码') },
  {
    kind: 'chips',
    field: 'productStatus',
    label: t('状态'),
    options: [
      { value: '1', text: t('上架') },
      { value: '0', text: t('下架') },
    ],
  },
  productClassRow(),
];

/**
 * Sent when no status is chosen. The choice "下架" has the value '0', which is a non-empty string
 * and so passes the || in fetchProducts unchanged.
 */
const ANY_STATUS = '-1';

/** A page of the products that match; `more` is what else the list asks for. */
const fetchProducts = (pager: Pager, filter: FilterValues, more: object) =>
  fetchPage<ListedProduct>({
    url: router.HTTP_PRODUCT_GETMACORPPRODUCTS,
    body: {
      currentPage: pager.page,
      keyword: valueIn(filter, 'productKeyword'),
      status: valueIn(filter, 'productStatus') || ANY_STATUS,
      classid: valueIn(filter, 'orderProductCategory') || undefined,
      ...more,
    },
    ...pager,
  });

function productRow(listed: ListedProduct, organisation?: string | null) {
  // The stock is tested against null below, so a count of 0 still shows as "库存 0", while null or a
  // missing count leaves the text out.
  const { id, bizProductId, fSalePrice, lInventoryCount, ...product } = listed;
  const foot = html`
    ${when(organisation, () => html`<div class="product-codes">${t('组织:')}${organisation}</div>`)}
    <div class="product-foot">
      ${price(masked(fSalePrice ?? 0))}
      ${when(lInventoryCount != null, () => html`<span class="product-stock">${t('库存 {0}', lInventoryCount!)}</span>`)}
    </div>`;
  return html`
    <article class="product-row">
      ${goodsLine({
        name: product.cName,
        code: product.cCode,
        picture: product.imgUrl,
        open: () => open(`corpPages/productDetailManage.html?pid=${id}&bizid=${bizProductId}`),
        more: foot,
      })}
    </article>`;
}

export const productList = (): GoodsView<ListedProduct> => ({
  name: t('商品列表'),
  right: 'commodityList',
  filter: productFilter,
  fetchPage: (pager, filter) => fetchProducts(pager, filter, { needPrice: true }),
  rows: (products) =>
    rowsOfProducts(products, (product) => productRow(product, session.context?.isShowOrgs ? product.orgName : '')),
  // Without this GoodsList would compare rows by their whole JSON, and a product whose stock went
  // from 5 to 4 would count as a different row.
  keyOf: ({ bizProductId }) => bizProductId,
});

/**
 * The spread has to come first so that the entries after it replace the right, the request and the
 * rows. Name, filter and keyOf are taken over unchanged.
 */
export const channelProductList = (): GoodsView<ListedProduct> => ({
  ...productList(),
  right: 'merchantmanagement',
  fetchPage: (pager, filter) => fetchProducts(pager, filter, { bizSelfProduct: true }),
  rows: (products) => rowsOfProducts(products, (product) => productRow(product)),
});
