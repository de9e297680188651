import type { Order } from '../records/order';
import { unmasked } from './reply';
import { rest } from './rest';

/** Never runs: the compiler checks it. What a user is shown can be drawn like the record itself, but no request takes it. */
export async function sendWhatIsShown(url: string, draw: (order: Order) => void): Promise<void> {
  const reply = (await rest.getJSON<Order>({ url }))!;
  const order = reply.data;
  const [line] = order.oOrderDetails;
  draw(order);
  void rest.postData({ url, params: { order: unmasked(reply) } });
  // @ts-expect-error
  void rest.postData({ url, params: { order } });
  // @ts-expect-error
  void rest.postData({ url, params: { order: { ...order, cRemark: '' } } });
  // @ts-expect-error
  void rest.postData({ url, params: { order: structuredClone(order) } });
  // @ts-expect-error
  void rest.postData({ url, params: order });
  // @ts-expect-error
  void rest.postData({ url, params: { ...line } });
}
