/*
 * Compares the goods wanted in an order with what their supplier has left and puts shortages into
 * words. Submitting an order runs the check directly and refuses for a shortage only when
 * `control` is true. The endpoint runs the same check and sends the setting along with the result,
 * so that its caller can choose between refusing, asking and passing.
 */
import { router } from '../../app/router';
import { FloatCalc, type Numeric, sum } from '../../records/decimal';
import { type Call, type Endpoint, post } from '../endpoints';
import { articleIn } from '../goods/allArticles';
import type { World } from '../world';
import { orderedOf } from './countingOrders';

export const seed = () => ({
  /** True refuses what isn't in stock, false asks, "none" lets it pass. */
  control: true as boolean | 'none',
});

export interface StockRow {
  bizId?: number;
  iProductId: number;
  iSKUId: number;
  iQuantity: Numeric;
}

/** Says of which goods there is less than wanted. Suppliers sell the same SKU, each from his own stock. */
export function stockProblem(world: World, rows: StockRow[], orderNo?: string): string | undefined {
  const wanted = new Map<string, StockRow[]>();
  for (const row of rows) {
    // Rows of the same supplier and SKU count together: with 5 left, rows of 3 and 4 would each
    // pass alone, but their 7 don't.
    const key = `${row.bizId} ${row.iSKUId}`;
    wanted.set(key, [...(wanted.get(key) ?? []), row]);
  }
  const problems = [...wanted.values()].flatMap((own) => {
    const { bizId, iProductId, iSKUId } = own[0]!;
    const article = articleIn(bizId, iProductId);
    const sku = article?.lsProductSkus.find(({ id }) => id === Number(iSKUId));
    if (!article || !sku) return [];
    const ordered = orderedOf(world, article.bizProductId, orderNo).get(sku.id) ?? 0;
    // More ordered than in stock leaves 0: 10 in stock with 12 ordered would otherwise show as -2.
    const left = Math.max(0, Number(FloatCalc.sub(sku.lInventoryCount ?? 0, ordered)));
    const isEnough = sum(own.map(({ iQuantity }) => iQuantity)) <= left;
    return isEnough ? [] : [`${article.cName}库存不足，仅剩${left}${article.oUnit?.cName ?? ''}`];
  });
  return problems.join('；') || undefined;
}

export const endpoints: Endpoint[] = [
  post(
    router.HTTP_ORDER_GETEXCEEDINVENTORYORDER,
    ({ world, body }: Call<{ productJson: StockRow[] }>, _action, orderNo) => {
      const message = stockProblem(world, body.productJson, orderNo);
      return { isControl: world.stock.control, isExceed: !!message, message };
    },
  ),
];
