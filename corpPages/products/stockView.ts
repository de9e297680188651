/*
 * Describes the stock list: which filters it offers, how a page of it is fetched and how an
 * inventory record becomes a foldable row. The filter that the user fills in goes through
 * stockParams into the request, and the records that come back go through stockRow. The OPENSTOCK
 * option decides both whether the warehouse filters are offered and what stockParams is told, so
 * the two must keep reading the same option.
 */
import { option } from '../../app/options';
import { fetchPage } from '../../app/query';
import { router } from '../../app/router';
import { session } from '../../app/session';
import type { Numeric } from '../../records/decimal';
import { fetchOptions, productClassRow } from '../../services/filters/choices';
import type { FilterRow } from '../../services/filters/filterForm';
import { specText } from '../../services/goods/goodsLine';
import { html, texts } from '../../services/ui';
import { type FoldedRow, foldedRows } from './foldedRow';
import type { GoodsView } from './GoodsList';
import { stockParams } from './queries';

const t = texts('corpPages', 'stockView');

/** How much of a SKU there is, in one warehouse or in all. */
interface Inventory {
  oProduct: { cCode: string; cName: string; oUnit?: { cName: string } };
  oProductSku?: { cErpCode?: string; cSpecDescription?: string };
  oStock?: { cName: string };
  stockOrgName?: string;
  iInventory?: Numeric | null;
  iUsedInventory?: Numeric | null;
  iNotUsedInventory?: Numeric | null;
}

function stockRow({ oProduct, oProductSku, oStock, stockOrgName, ...counts }: Inventory): FoldedRow {
  // A missing or null number counts as 0, and the unit follows it directly: 12 with the unit "box"
  // gives "12box", null gives "0box", and null without a unit gives "0".
  const count = (number?: Numeric | null) => `${number ?? 0}${oProduct.oUnit?.cName ?? ''}`;
  const free = count(counts.iNotUsedInventory);
  return {
    code: oProduct.cCode,
    name: oProduct.cName,
    notes: [
      specText(oProductSku?.cSpecDescription),
      oStock?.cName && t('仓库:{0}', oStock.cName),
      oProductSku?.cErpCode && t('ERP编码:{0}', oProductSku.cErpCode),
      session.context?.isShowOrgs && stockOrgName ? t('库存组织:{0}', stockOrgName) : undefined,
    ],
    glance: html`${t('可用库存量')} <b>${free}</b>`,
    details: [
      [t('现存量'), count(counts.iInventory)],
      [t('订单占用量'), count(counts.iUsedInventory)],
      [t('可用库存量'), free],
    ],
  };
}

/**
 * The rows are built on each call, so the options are read then and not at load time. inWarehouses
 * is a const defined further down, so this may be called only once the module has loaded. The
 * spellings isCehckAllStock and exsits are also keys of the values in stockList and must change
 * together with them.
 */
const stockFilter = (): FilterRow[] => [
  { kind: 'text', field: 'productCode', label: t('商品名称'), placeholder: t('名称/编码') },
  { kind: 'amounts', fields: ['startInventory', 'endInventory'], label: t('现存量'), movesAlong: true },
  { kind: 'amounts', fields: ['startiNotUsedInventory', 'endiNotUsedInventory'], label: t('可用量'), movesAlong: true },
  ...inWarehouses({ kind: 'switch', field: 'isCehckAllStock', label: t('查询总仓') }),
  { kind: 'switch', field: 'exsits', label: t('是否有业务') },
  ...inWarehouses({
    kind: 'chips',
    field: 'stockType',
    label: t('仓库列表'),
    options: fetchOptions(router.HTTP_AGENT_GETSTOCKS),
  }),
  productClassRow(),
];

/** For tenants who keep several warehouses. */
const inWarehouses = (row: FilterRow): FilterRow[] => (option('OPENSTOCK') ? [row] : []);

export const stockList = (): GoodsView<Inventory> => ({
  name: t('商品库存量'),
  right: 'inventoryShow',
  filter: stockFilter,
  values: { exsits: { value: 'true' }, isCehckAllStock: { value: 'false' } },
  fetchPage: ({ page, pageSize }, filter) =>
    fetchPage({
      url: router.HTTP_PRODUCT_GETINVENTORIES,
      params: stockParams(filter, !!option('OPENSTOCK')),
      page,
      pageSize,
    }),
  rows: (rows) => foldedRows(rows, stockRow),
});
