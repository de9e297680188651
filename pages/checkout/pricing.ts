import { rest } from '../../app/rest';
import { router } from '../../app/router';
import type { Numeric } from '../../records/decimal';
import type { OrderDefinitions } from '../../records/defines';
import type { Order } from '../../records/order';
import { showError, texts, toast } from '../../services/ui';
import type { Change } from './checkout';
import { withDefinesOf } from './defines/defineValues';
import { chosenRebates, rebateSums, takePrices } from './orderRecord';

const t = texts('pages', 'pricing');

/** A request that prices certain changes. */
interface Step {
  url: string;
  causes: Change[];
  /** It is told of rebates in goods, too. Elsewhere they count by their lines alone. */
  takesGoodsRebates?: true;
  /** Its answer counts whatever the code. */
  ignoresCode?: true;
  /** The tenant's fields that stay as they are where its answer leaves them empty. */
  keepsFields?: 'all' | 'allButFormulas';
}

/** In the order in which one builds on the other. */
const STEPS: Step[] = [
  { url: router.HTTP_ORDER_COMPUTEPROMOTION, causes: ['lines', 'promotions'] },
  { url: router.HTTP_ORDER_DEALORDERTAX, causes: ['invoice'] },
  { url: router.HTTP_ORDER_ROLLBACKORDERREBATE, causes: ['prices'] },
  { url: router.HTTP_ORDER_CALCORDERRATE, causes: ['rebates'], takesGoodsRebates: true },
  { url: router.HTTP_ORDER_CALCORDERCOUPONS, causes: ['coupon'], ignoresCode: true, keepsFields: 'all' },
  { url: router.HTTP_ORDER_CALCPOINTSAPPORTION, causes: ['points'], keepsFields: 'all' },
  { url: router.HTTP_ORDER_GETORDERDEFINEFORMULAVALUE, causes: ['prices', 'formulas'], keepsFields: 'allButFormulas' },
];

const SUMS = [
  ...(['fTotalMoney', 'fPromotionMoney', 'fParticularlyMoney', 'fRebateMoney', 'fRebateCashMoney'] as const),
  ...(['fCouponsMoney', 'iPoints', 'fPointsMoney', 'fReight', 'fPayMoney'] as const),
];

/** Has the server price an order. Answers nothing when it refused or didn't answer: the user has been told. */
export async function priceOrder(
  order: Order,
  changes: ReadonlySet<Change>,
  signal: AbortSignal,
  definitions: OrderDefinitions,
  freight?: Numeric,
): Promise<Order | undefined> {
  if (order.oOrderDetails.length === 0) return { ...order, ...Object.fromEntries(SUMS.map((sum) => [sum, 0])) };
  const oRebates = chosenRebates(order);
  let priced = order;
  for (const { url, causes, takesGoodsRebates, ignoresCode, keepsFields } of STEPS) {
    // A price comes with the usual freight. Only the formulas are worked out with the one that has been set.
    const isFreightLost = freight !== undefined && Number(priced.fReight ?? 0) !== Number(freight);
    if (!causes.some((cause) => changes.has(cause) || (cause === 'formulas' && isFreightLost))) continue;
    const sent = { ...priced, ...(priced.oRebates && rebateSums(priced)), ...(isFreightLost && { fReight: freight }) };
    if (takesGoodsRebates) sent.oRebates = oRebates;
    const reply = await rest.postData<Order>({ url, params: { order: sent }, error: showError, signal });
    if (!reply) return undefined;
    const counts = reply.code === 200 || ignoresCode;
    if (!counts || !reply.data?.oOrderDetails) {
      toast(reply.message || t('金额计算失败，请稍后再试'), 'error');
      return undefined;
    }
    const worked = keepsFields === 'allButFormulas' ? definitions : undefined;
    priced = takePrices(keepsFields ? withDefinesOf(priced, reply.data, worked) : reply.data, priced);
  }
  return priced;
}
