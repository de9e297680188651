/*
 * Works out stock on request from the inventory counts of the SKUs and the quantities that orders
 * hold. levelsOf makes one row per SKU, or one per SKU and warehouse with the help of
 * perWarehouse. The list endpoint filters and pages these rows, while the endpoint for one product
 * adds them up by warehouse. Both check the right to see stock before they compute anything.
 */
import { router } from '../../app/router';
import { sum } from '../../records/decimal';
import { checkRight } from '../asker';
import { select } from '../conditions';
import { type Call, type Endpoint, get, refuse } from '../endpoints';
import { orderedOf } from '../orders/countingOrders';
import type { World } from '../world';
import { type Offer, offersOf } from './offers';
import { filterFor } from './productLists';

/** What is in stock follows from the catalogue and the orders. */
export const seed = () => ({});

interface Level {
  warehouse?: World['masterData']['warehouses'][number];
  onHand: number;
  ordered: number;
}

/** Parts what is there among the warehouses. Orders take the goods from the first that still has some. */
function perWarehouse(warehouses: Level['warehouse'][], { onHand, ordered }: Level): Level[] {
  let left = ordered;
  return warehouses.map((warehouse, index) => {
    // The share is a percentage and the result is rounded down, so the parts can add up to less
    // than the whole: 5 pieces at 50 and 50 give 2 and 2.
    const count = Math.floor((onHand * warehouse!.share) / 100);
    // The last warehouse takes all that is left, even beyond its own count, so that no ordered
    // piece gets lost. Counts of 6 and 4 with 12 ordered give 6 and 6.
    const taken = index === warehouses.length - 1 ? left : Math.min(left, count);
    left -= taken;
    return { warehouse, onHand: count, ordered: taken };
  });
}

/** What is in stock of a product, SKU by SKU. */
function levelsOf(world: World, { article, shop }: Offer, inWarehouses: boolean) {
  const ordered = orderedOf(world, article.bizProductId);
  // A shop without a warehouse yields no rows at all when its stock is asked for by warehouse.
  const warehouses = world.masterData.warehouses.filter(({ saleOrgId }) => saleOrgId === shop.saleOrgId);
  const { cCode, cName, oUnit } = article;
  return article.lsProductSkus.flatMap((sku) => {
    const total: Level = { onHand: sku.lInventoryCount ?? 0, ordered: ordered.get(sku.id) ?? 0 };
    return (inWarehouses ? perWarehouse(warehouses, total) : [total]).map((level) => ({
      oProduct: { cCode, cName, oUnit },
      oProductSku: article.hasSpecs
        ? { cErpCode: `ERP-${sku.cCode}`, cSpecDescription: sku.cSpecDescription }
        : undefined,
      oStock: level.warehouse && { cName: level.warehouse.name },
      iStockId: level.warehouse?.id,
      stockOrgName: shop.orgName ?? shop.bizName,
      iInventory: level.onHand,
      iUsedInventory: level.ordered,
      iNotUsedInventory: Math.max(0, level.onHand - level.ordered),
    }));
  });
}

/** Whether a number lies between two others, each of which may be missing. */
const isWithin = (number: number, from?: string, to?: string): boolean =>
  (!from || number >= Number(from)) && (!to || number <= Number(to));

export const endpoints: Endpoint[] = [
  get(router.HTTP_PRODUCT_GETINVENTORIES, ({ query, ...asked }: Call) => {
    const { world, asker } = asked;
    checkRight(asker, 'manager', 'inventoryShow');
    const { keyword, classid, iStockId, startNum, endNum, startNotUsedNum, endNotUsedNum } = query;
    // Total rows have no iStockId, so a request that asks for totals and names a warehouse as well
    // finds nothing.
    const inWarehouses = !!world.tenant.options.OPENSTOCK && query.searchTotalStock !== 'true';
    const found = offersOf({ ...asked, query: {} })
      .filter(filterFor({ keyword, classid }))
      .flatMap((offer) => levelsOf(world, offer, inWarehouses))
      .filter(
        (level) =>
          (!iStockId || level.iStockId === Number(iStockId)) &&
          (query.exsits !== 'true' || level.iInventory > 0 || level.iUsedInventory > 0) &&
          isWithin(level.iInventory, startNum, endNum) &&
          isWithin(level.iNotUsedInventory, startNotUsedNum, endNotUsedNum),
      );
    // Paging comes after the filters, which work on rows and not on products, so one product can
    // spread over two pages.
    const pager = { pageIndex: Number(query.pageIndex), pageSize: Number(query.pageSize) };
    const { content, totalElements } = select(found, { pager });
    return { data: content, totalCount: totalElements };
  }),

  // All SKUs of a product together, warehouse by warehouse.
  get(router.HTTP_PRODUCT_GETPRODUCTINVENTORYS, ({ query, ...asked }: Call) => {
    checkRight(asked.asker, 'manager', 'inventoryShow');
    const offer = offersOf({ ...asked, query: {} }).find(({ article }) => article.id === Number(query.productid));
    if (!offer) throw refuse('商品不存在');
    // The split by warehouse is made here whatever OPENSTOCK says.
    const levels = levelsOf(asked.world, offer, true);
    // A Set keeps the order of first appearance, so the warehouses come in the order of the first
    // SKU's rows. Each id stems from a row, so own below is never empty.
    return [...new Set(levels.map(({ iStockId }) => iStockId))].map((iStockId) => {
      const own = levels.filter((level) => level.iStockId === iStockId);
      return {
        iStockId,
        oStock: own[0]!.oStock,
        iInventory: sum(own.map(({ iInventory }) => iInventory)),
        iUsedInventory: sum(own.map(({ iUsedInventory }) => iUsedInventory)),
        iNotUsedInventory: sum(own.map(({ iNotUsedInventory }) => iNotUsedInventory)),
      };
    });
  }),
];
