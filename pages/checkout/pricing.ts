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

/** Which request prices which changes, in the order in which one builds on the other. */
const STEPS: [url: string, causes: Change[]][] = [
  [router.HTTP_ORDER_COMPUTEPROMOTION, ['lines', 'promotions']],
  [router.HTTP_ORDER_DEALORDERTAX, ['invoice']],
  [router.HTTP_ORDER_ROLLBACKORDERREBATE, ['prices']],
  [router.HTTP_ORDER_CALCORDERRATE, ['rebates']],
  [router.HTTP_ORDER_CALCORDERCOUPONS, ['coupon']],
  [router.HTTP_ORDER_CALCPOINTSAPPORTION, ['points']],
  [router.HTTP_ORDER_GETORDERDEFINEFORMULAVALUE, ['prices', 'formulas']],
];

/** What these leave empty of a tenant's fields, they say nothing of. */
const SAYING_LITTLE: string[] = [
  router.HTTP_ORDER_CALCORDERCOUPONS,
  router.HTTP_ORDER_CALCPOINTSAPPORTION,
  router.HTTP_ORDER_GETORDERDEFINEFORMULAVALUE,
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
  for (const [url, causes] of STEPS) {
    // A price comes with the usual freight. Only the formulas are worked out with the one that has been set.
    const isFreightLost = freight !== undefined && Number(priced.fReight ?? 0) !== Number(freight);
    if (!causes.some((cause) => changes.has(cause) || (cause === 'formulas' && isFreightLost))) continue;
    const sent = { ...priced, ...(priced.oRebates && rebateSums(priced)), ...(isFreightLost && { fReight: freight }) };
    // Elsewhere rebates in goods count by their lines alone.
    if (url === router.HTTP_ORDER_CALCORDERRATE) sent.oRebates = oRebates;
    const reply = await rest.postData<Order>({ url, params: { order: sent }, error: showError, signal });
    if (!reply) return undefined;
    // With a coupon it counts whatever the code.
    const counts = reply.code === 200 || url === router.HTTP_ORDER_CALCORDERCOUPONS;
    if (!counts || !reply.data?.oOrderDetails) {
      toast(reply.message || t('金额计算失败，请稍后再试'), 'error');
      return undefined;
    }
    const saysLittle = SAYING_LITTLE.includes(url);
    const worked = url === router.HTTP_ORDER_GETORDERDEFINEFORMULAVALUE ? definitions : undefined;
    priced = takePrices(saysLittle ? withDefinesOf(priced, reply.data, worked) : reply.data, priced);
  }
  return priced;
}
