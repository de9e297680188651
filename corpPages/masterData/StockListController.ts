/*
 * Lists the warehouses, opens one at a tap and lets it be deleted. The list object fetches the
 * rows, has the screen redrawn through update and holds the rules for deletion, while rows lays
 * out one warehouse and leaves the card around them to that same object.
 */
import { publish } from '../../app/pageLoader';
import { router } from '../../app/router';
import { open } from '../../app/views';
import type { Warehouse } from '../../records/warehouse';
import { DeletableList } from '../../services/screens/DeletableList';
import { fetchWhole, RecordListScreen } from '../../services/screens/RecordListScreen';
import { html, icon, texts, when } from '../../services/ui';

const t = texts('corpPages', 'stockList');

/** The supplier's warehouses. */
export class StockListController extends RecordListScreen<Warehouse> {
  protected readonly list = new DeletableList<Warehouse>(
    () => fetchWhole(router.HTTP_AGENT_GETSTOCKS),
    () => this.update(),
    {
      idOf: ({ id }) => id,
      question: () => t('确定要删除此仓库信息？'),
      urlOf: () => router.HTTP_AGENT_DELSTOCK,
      paramsOf: ({ id }) => ({ id }),
      // Number makes 1, "1" and true alike, and each of them blocks the deletion. A missing bUsed
      // becomes NaN and does not.
      obstacle: ({ bUsed }) => (Number(bUsed) === 1 ? t('该仓库已被使用，不能删除') : undefined),
    },
  );

  protected words() {
    return { title: t('仓库列表'), icon: icon('warehouse'), none: t('还没有仓库') };
  }

  /**
   * No id goes along, unlike from a row, where the id tells the page which warehouse to fetch.
   */
  protected add() {
    void open('corpPages/stockManage.html');
  }

  protected rows(warehouses: Warehouse[]) {
    const row = ({ id, cName, cCode, cERPCode }: Warehouse) => html`
      <button class="cell" @click=${() => open(`corpPages/stockManage.html?id=${id}`)}>
        <span class="cell-text">
          ${cName}
          <span class="cell-note pick-note">
            ${t('仓库编码：')}${cCode} ${when(cERPCode, () => html`${t('ERP编码：')}${cERPCode}`)}
          </span>
        </span>
        ${icon('chevron-right')}
      </button>`;
    return this.list.card(warehouses, row, true);
  }
}
publish({ StockListController });
