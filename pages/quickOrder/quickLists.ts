/*
 * Fetches the rows for each tab of the quick order page and turns different records into the one
 * row type that the page lists. The stock tabs differ only in their address and share
 * fetchProducts. Presales are fetched first, and the chosen one is then handed to
 * fetchPresaleProducts.
 */
import { option } from '../../app/options';
import { fetchPage } from '../../app/query';
import { toPage } from '../../app/reply';
import { rest } from '../../app/rest';
import { format, router } from '../../app/router';
import type { Product } from '../../records/product';
import {
  fromPresale,
  type PresaleProduct,
  type QuickProduct,
  toQuickProduct,
} from '../../services/goods/quick/quickProducts';
import { unitSettings } from '../../services/goods/unitSettings';
import { type ListPage, texts } from '../../services/ui';

const t = texts('pages', 'quickLists');

/**
 * For presales it goes both into the address and into toPage, which must agree on it.
 */
const PAGE_SIZE = 10;

export type QuickTab = 'recentBuy' | 'all' | 'favorites' | 'advance';

export const quickTabs = (): { value: QuickTab; text: string }[] => [
  { value: 'recentBuy', text: t('最近订购') },
  { value: 'all', text: t('全部商品') },
  { value: 'favorites', text: t('收藏商品') },
  ...(option('OPENPRESALE') ? [{ value: 'advance' as const, text: t('预售商品') }] : []),
];

/**
 * The type demands an address for every tab but the presales, whose address is built from an id.
 */
const addresses: Record<Exclude<QuickTab, 'advance'>, string> = {
  recentBuy: router.HTTP_PRODUCT_GETQIUCKRECENTBUYPRODUCTS,
  all: router.HTTP_PRODUCT_GETQIUCKALLPRODUCTS,
  favorites: router.HTTP_PRODUCT_GETQIUCKFAVORITES,
};

export interface Presale {
  id: number;
  bizId: number;
  name: string;
}

/** The presales in which the dealer can buy now; nothing when they did not come. */
export async function fetchPresales(): Promise<Presale[] | undefined> {
  const reply = await rest.getJSON<Presale[] | null>({ url: router.HTTP_PRODUCT_PRESALELIST, isAwaited: true });
  // A reply with null data becomes an empty list, while a missing reply passes through as it is;
  // the caller takes only the latter for a failure.
  return reply && (reply.data ?? []);
}

/**
 * A page that didn't load stays undefined instead of looking empty. The total can be kept because
 * each record gives exactly one row.
 */
const toRows = <Row>(
  loaded: ListPage<Row> | undefined,
  toRow: (row: Row) => QuickProduct,
): ListPage<QuickProduct> | undefined => loaded && { rows: loaded.rows.map(toRow), total: loaded.total };

export async function fetchProducts(
  tab: Exclude<QuickTab, 'advance'>,
  page: number,
  narrowed: { keyword: string; classid?: number },
): Promise<ListPage<QuickProduct> | undefined> {
  const { keyword, classid } = narrowed;
  const params = { keyword, fakeyword: keyword, classid, needPrice: true };
  const loaded = await fetchPage<Product>({ url: addresses[tab], params, page, pageSize: PAGE_SIZE });
  return toRows(loaded, (product) => toQuickProduct(product, unitSettings()));
}

export async function fetchPresaleProducts(
  { id }: Presale,
  page: number,
  keyword: string,
): Promise<ListPage<QuickProduct> | undefined> {
  // Id, page and page size travel in the address; only the keyword is in the params.
  const url = format(router.HTTP_PRODUCT_PRESALEPRODUCTLIST, id, page, PAGE_SIZE);
  // Page 1 is requested with quiet off, every later page with quiet on.
  const reply = await rest.postData({ url, params: { keyword }, quiet: page > 1, isRead: true });
  // fromPresale brings the record into the shape that toQuickProduct takes. The presale's id goes
  // along as a third argument, which rows from stock don't have.
  return toRows(reply && toPage<PresaleProduct>(reply.data, page, PAGE_SIZE), (product) =>
    toQuickProduct(fromPresale(product), unitSettings(), id),
  );
}
