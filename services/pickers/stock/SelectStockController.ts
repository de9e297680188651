/*
 * Fetches the stock of one SKU, turns each warehouse into a row with its total and its available
 * quantity, and hands the chosen one back to the opener. The query supplies both the parameters of
 * the request and the order line, whose stockId decides which row is marked as chosen. PickScreen
 * supplies the rest of the screen.
 */
import { publish } from '../../../app/pageLoader';
import { rest } from '../../../app/rest';
import { router } from '../../../app/router';
import type { Numeric } from '../../../records/decimal';
import { texts, toast } from '../../ui';
import { PickScreen } from '../PickScreen';

const t = texts('services', 'selectStock');

/** What one warehouse has of a SKU. */
interface Stock {
  id: number;
  iStockId: number;
  oStock?: { cName?: string };
  iInventory?: Numeric;
  iNotUsedInventory?: Numeric;
}

/**
 * The warehouse from which an order line is delivered. The address names the SKU and the customer. Only tenant scripts
 * open it.
 */
export class SelectStockController extends PickScreen<Stock> {
  protected title() {
    return t('选择仓库');
  }

  protected override emptyText() {
    return t('啊哦，没有相关的仓库信息～');
  }

  protected async fetch() {
    const { iSkuId, iAgentId } = this.page.query;
    const reply = await rest.getJSON<Stock[] | null>({
      url: router.HTTP_ORDER_GETSKUINVENTORIES,
      params: { iSkuId, iAgentId },
      isAwaited: true,
    });
    // A reply without data counts as an empty list, while a missing reply is passed on as it is.
    return reply && (reply.data ?? []);
  }

  protected override find(stocks: Stock[], keyword: string) {
    // Numbers are searched as text, so "60" finds a quantity of 601. A missing value counts as
    // empty text.
    return stocks.filter(({ id, oStock, iInventory, iNotUsedInventory }) =>
      [oStock?.cName, id, iInventory, iNotUsedInventory].some((value) => String(value ?? '').includes(keyword)),
    );
  }

  protected override typed(text: string) {
    super.typed(text);
    if (!this.items) toast(t('暂无相关仓库信息'), 'tips');
  }

  protected row({ iStockId, oStock, iInventory, iNotUsedInventory }: Stock) {
    return {
      name: oStock?.cName ?? '',
      note: `${t('库存总量：')}${iInventory ?? 0} | ${t('可用量：')}${iNotUsedInventory ?? 0}`,
      chosen: String(iStockId) === String(this.page.query.orderInfo?.stockId),
    };
  }

  /** The opener's own line takes the choice. */
  protected result({ iStockId, oStock }: Stock) {
    // Without a line in the query, the answer is a new object that holds just the two stock
    // fields.
    const { orderInfo = {} } = this.page.query;
    return { stock: Object.assign(orderInfo, { stockId: iStockId, stockName: oStock?.cName }) };
  }
}
publish({ SelectStockController });
