/*
 * Shows the stock of one product by warehouse, the product being the pid in the page's query.
 * Adding and tapping a row both open the setting page with the rows held here, and a swipe can
 * take a row off.
 */
import { publish } from '../../app/pageLoader';
import { router } from '../../app/router';
import { open } from '../../app/views';
import { fetchWhole, RecordListScreen } from '../../services/screens/RecordListScreen';
import { confirm, html, icon, PagedList, repeat, swipeRow, texts } from '../../services/ui';
import type { StockLevel } from './stockLevels';

const t = texts('corpPages', 'warehouseList');

/** How much of a product lies in each warehouse. */
export class WarehouseListController extends RecordListScreen<StockLevel> {
  /**
   * The pid is read when the rows are fetched, not while this object is being built.
   */
  protected readonly list = new PagedList<StockLevel>(
    () => fetchWhole(router.HTTP_PRODUCT_GETPRODUCTINVENTORYS, { productid: this.page.query.pid }),
    () => this.update(),
  );

  protected words() {
    return { title: t('仓库列表'), icon: icon('warehouse'), none: t('还没有库存') };
  }

  protected add() {
    // Without an id the setting page starts with the first warehouse of the list.
    this.set();
  }

  private set(id?: number) {
    void open('corpPages/warehouseSetting.html', { warehouseList: this.list.rows ?? [], id });
  }

  /** Takes it off this screen only. */
  private async hide(level: StockLevel) {
    if (!(await confirm(t('确认删除?')))) return;
    // Rows are compared as objects, so only the one that was swiped goes. The total is then
    // brought in line: of 5 rows, 4 are left and counted.
    this.list.rows = this.list.rows?.filter((one) => one !== level);
    this.list.total = this.list.rows?.length ?? 0;
    this.update();
  }

  protected rows(levels: StockLevel[]) {
    const row = ({ iStockId, oStock, iInventory = 0, iUsedInventory = 0, iNotUsedInventory = 0 }: StockLevel) => html`
      <button class="cell" @click=${() => this.set(iStockId)}>
        <span class="cell-text">
          ${oStock?.cName ?? t('全部')}
          <span class="cell-note pick-note">
            ${t('现存量：')}${iInventory} ${t('订单占用量：')}${iUsedInventory} ${t('可用库存量：')}${iNotUsedInventory}
          </span>
        </span>
        ${icon('chevron-right')}
      </button>`;
    // The row object itself serves as key, because iStockId may be absent.
    return html`
      <section class="card">
        ${repeat(
          levels,
          (level) => level,
          (level) => swipeRow(row(level), { text: t('删除'), tapped: () => this.hide(level) }),
        )}
      </section>`;
  }
}
publish({ warehouseListController: WarehouseListController });
