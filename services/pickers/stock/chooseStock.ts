import { ask } from '../../../app/views';

/** A document's line as far as it names its warehouse. */
export interface StockLine {
  stockId?: number;
  stockName?: string;
}

interface Wanted {
  iSkuId: number;
  iAgentId?: number | null;
}

/**
 * Lets the user choose the warehouse of a line, among those that have its SKU. The line itself takes the choice. Tenant
 * scripts open this page; no screen of ours does.
 */
export async function chooseStock<Line extends StockLine>(line: Line, { iSkuId, iAgentId }: Wanted) {
  const result = await ask<{ stock: Line }>('pages/selectStock.html', { orderInfo: line, iSkuId, iAgentId });
  return result?.stock;
}
