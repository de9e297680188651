import type { Numeric } from '../../records/decimal';
import type { Order } from '../../records/order';
import type { Call } from '../endpoints';
import { pointsOf } from '../payments/points';
import type { Customer } from '../people/company';
import type { World } from '../world';
import { couponsOf } from './coupons';
import { agentOf } from './credit';
import { withFormulas } from './formulas';
import { priceOrder, type Terms } from './pricing/priceOrder';
import { rebatesOf } from './rebates';

type Asking = Pick<Call, 'world' | 'asker'>;

/** A manager who works on an order himself, not on behalf of its customer. */
export const isManaging = ({ asker }: Pick<Call, 'asker'>): boolean => !asker.account.user.isAgent && !asker.onBehalf;

/** Up to this amount, in yuan, an order pays for its delivery. */
const FREE_FROM = 500;
const FREIGHT = 15;

const freightOf = (world: World) => (bizId: number, amount: number) =>
  world.tenant.unitOptions[bizId]?.OPENFREIGHT && amount < FREE_FROM ? FREIGHT : 0;

/** Only the supplier's people set a freight. It stays while the customer changes what he has submitted. */
function termsFor(call: Asking, customer: Customer, order: Order, freight?: Numeric): Terms {
  const { world } = call;
  const { agentId } = customer;
  const { options, unitOptions } = world.tenant;
  const saved = world.orders.find(({ cOrderNo, iAgentId }) => iAgentId === agentId && cOrderNo === order.cOrderNo);
  const submitted = saved?.cStatusCode === 'SUBMITORDER' ? saved : undefined;
  const isManager = isManaging(call);
  return {
    customer,
    saved,
    mayEditPrices: isManager
      ? !order.oOrderBizGroups.some(({ bizId }) => unitOptions[bizId]?.FORBIDCORPMODIFYORDERPRICE)
      : !!options.ORDERAGENTMODIFYPRICE,
    mayAddGifts: isManager,
    agreedFreight: call.asker.account.user.isAgent ? submitted?.fReight : freight,
    rebates: rebatesOf(world, agentId, saved?.cOrderNo, order.oOrderDetails),
    coupons: couponsOf(world, agentId, saved?.cOrderNo),
    points: pointsOf(world, agentId, saved?.cOrderNo),
    freight: freightOf(world),
  };
}

/** The order as it is worth now, for the one who asks. With a `freight`, that is what he wants it to be. */
export function price(call: Asking, customer: Customer, order: Order, freight?: Numeric): Order {
  const priced = priceOrder(order, termsFor(call, customer, order, freight));
  return {
    ...withFormulas(priced),
    isShowHopeReceiveDate: !!call.world.tenant.options.SHOWHOPERERECEIVEDATE,
    iAgentId: customer.agentId,
    agentName: customer.name,
    oAgent: agentOf(call.world, customer, priced),
  };
}
