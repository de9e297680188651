import { option } from '../../app/options';
import { rest } from '../../app/rest';
import { format, router } from '../../app/router';
import { isStaff, pricesHidden } from '../../app/session';
import { settings } from '../../app/settings';
import type { OrderCoupons } from '../../records/coupon';
import type { Order } from '../../records/order';
import type { UsableRebateMoney } from '../../records/rebate';
import { type Asking, hasPoints } from '../../services/business/points';
import { showError } from '../../services/ui';
import { isFixed } from './conditions';

/** Whether the order is one on which rebates are used at all. */
export const takesRebates = (order: Order): boolean =>
  !pricesHidden() && !order.presaleId && !order.bBizs && !isFixed(order) && settings.runtime.env !== 'q9x';

export const takesCoupons = ({ presaleId }: Order): boolean =>
  !presaleId && !!option('OPENCOUPONS') && !!option('AGENTSYNCWMB');

/** What the customer has to use on the order: rebates, coupons and points. Absent: none, or not known yet. */
export class Allowances {
  rebates?: UsableRebateMoney;
  coupons?: OrderCoupons;
  points?: number;
  /** The answer got lost: the customer may have some. */
  arePointsUnknown = false;

  private askedFor?: Order;
  private answered = Promise.resolve();

  constructor(private readonly update: () => void) {}

  /**
   * Asks for what depends on the order's goods and amount: each pricing makes another record of them. Settles once that
   * is known.
   */
  refresh(order: Order): Promise<void> {
    if (order !== this.askedFor) {
      this.askedFor = order;
      this.answered = this.load(order);
    }
    return this.answered;
  }

  private async load(order: Order) {
    const [rebates, coupons] = await Promise.all([usableRebates(order), usableCoupons(order)]);
    if (order !== this.askedFor) return;
    this.rebates = rebates;
    // The one in use can be taken back also while the list can't be read.
    this.coupons = coupons ?? this.coupons;
    this.update();
    if (this.arePointsUnknown) void this.loadPoints(order, { error: () => {} });
  }

  /** How much of his rebates the customer may use. Asks again when that isn't known. */
  async rebatesFor(order: Order): Promise<UsableRebateMoney | undefined> {
    this.rebates ??= await usableRebates(order, true);
    return this.rebates;
  }

  /** The customer's coupons. Asks again when they aren't known. */
  async couponsFor(order: Order): Promise<OrderCoupons | undefined> {
    this.coupons ??= await usableCoupons(order, true);
    this.update();
    return this.coupons;
  }

  async loadPoints(order: Order, asking: Asking = {}): Promise<void> {
    if (order.presaleId) return;
    const isOffered = await hasPoints(order.iAgentId, asking);
    if (isOffered === false) return;
    const reply =
      isOffered &&
      (await rest.getJSON<{ maxPoints?: number } | null>({
        url: format(router.HTTP_ORDER_GETUSEABLEPOINTS, order.iAgentId),
        params: { orderno: order.cOrderNo ?? '' },
        error: showError,
        ...asking,
      }));
    this.arePointsUnknown = !reply;
    if (reply) this.points = reply.data?.maxPoints ?? 0;
    this.update();
  }
}

async function usableRebates(order: Order, isAwaited = false): Promise<UsableRebateMoney | undefined> {
  if (!takesRebates(order) || !order.isCanUsedRebate) return undefined;
  const { fPayMoney, fMaxRebateMoney, bizId, fRebateMoney, fRebateCashMoney, cOrderNo, iAgentId } = order;
  const reply = await rest.getJSON<UsableRebateMoney>({
    url: router.HTTP_REBATE_GETUSABLEPRICE,
    params: {
      ...{ fPayMoney, fMaxRebateMoney, bizId, fRebateMoney, fRebateCashMoney, cOrderNo },
      maxRebateRuleMoney: order.fMaxRebateRuleMoney,
      reight: order.fReight,
      ...(isStaff() && { iAgentId }),
    },
    isAwaited,
    error: isAwaited ? showError : () => {},
  });
  return reply?.data;
}

async function usableCoupons(order: Order, isAwaited = false): Promise<OrderCoupons | undefined> {
  if (!takesCoupons(order)) return undefined;
  const url = router.HTTP_ORDER_GETORDEVALIDCOUPONS;
  const reply = await rest.postData<Partial<OrderCoupons> | null>({
    url,
    params: { order },
    quiet: !isAwaited,
    error: showError,
  });
  return reply && { usable: reply.data?.usable ?? [], disable: reply.data?.disable ?? [] };
}
