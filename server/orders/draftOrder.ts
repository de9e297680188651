import { router } from '../../app/router';
import type { Order } from '../../records/order';
import type { SkuLineItem } from '../../records/product';
import { type Call, type Endpoint, get, post, refuse } from '../endpoints';
import { presales } from '../goods/promotionSeed';
import { defaultAddress } from '../people/addresses';
import { buyer, checkLines, readItem } from './cart';
import { newOrder } from './orderHeader';
import { price } from './terms';

interface Draft {
  userId: number | string;
  /** The cart lines that it settles: they stay in the cart until it is submitted. */
  cartIds: number[];
  /** Its user is writing it: he hasn't gone back to his cart. */
  isOpen: boolean;
  order: Order;
}

/** The orders being written, one for each user. They have no number yet. */
export const seed = () => ({ drafts: [] as Draft[] });

type ItemsCall = Call<{ items: SkuLineItem[] }>;

/** Makes an order of the lines that the request names. Refuses what can't be ordered. */
function toOrder(call: ItemsCall): Order {
  const { items } = call.body;
  const customer = buyer(call);
  if (!items?.length) throw refuse('请选择商品');
  const lines = items.map((item) => readItem(call, item));
  checkLines(call, lines);

  const presaleId = Number(items[0]!.presaleId) || undefined;
  if (presaleId && !presales.some(({ id }) => id === presaleId)) throw refuse('预售活动不存在');
  const details = lines.map(({ agentId, iGroupQuantity, ...line }) => line);
  const { world } = call;
  const order = newOrder(customer, details, defaultAddress(world, customer), world.ways[customer.agentId]);
  return price(call, customer, { ...order, presaleId });
}

function keepDraft(call: ItemsCall, cartIds: number[] = []): void {
  const { userId } = call.asker.account.user;
  const { draftOrder } = call.world;
  const others = draftOrder.drafts.filter((draft) => draft.userId !== userId);
  draftOrder.drafts = [...others, { userId, cartIds, isOpen: true, order: toOrder(call) }];
}

export const endpoints: Endpoint[] = [
  post(router.HTTP_ORDER_GENERATEORDER, (call: ItemsCall) => keepDraft(call)),

  post(router.HTTP_ORDER_GENERATEORDERBYSHOPPINGCART, (call: ItemsCall) => {
    const { agentId } = buyer(call);
    const own = call.world.cart.lines.filter((line) => line.agentId === agentId);
    const cartIds = call.body.items.map(({ id }) => Number(id));
    if (!cartIds.every((id) => own.some((line) => line.id === id))) throw refuse('购物车已发生变化，请刷新后重试');
    keepDraft(call, cartIds);
  }),

  get(router.HTTP_ORDER_GETNEWORDER, ({ world, asker }) => {
    const draft = world.draftOrder.drafts.find(({ userId }) => userId === asker.account.user.userId);
    if (!draft) throw refuse('没有待提交的订单');
    draft.isOpen = true;
    const { order } = draft;
    return { ...order, oOrderDetails: order.oOrderDetails.map(({ iAuxUnitQuantity, ...line }) => line) };
  }),
];
