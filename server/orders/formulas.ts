import type { Order } from '../../records/order';

const CARTONS_PER_PALLET = 40;

/** Works out the fields that follow from others, and says which are void once a quantity has changed. */
export function withFormulas(order: Order): Order {
  const pallets = Number(order.oOrderDefine?.define4);
  const define12 = pallets ? String(pallets * CARTONS_PER_PALLET) : '';
  return {
    ...order,
    oOrderDefine: order.oOrderDefine && { ...order.oOrderDefine, define12 },
    __outFields: { clear: { header: ['oOrderDefine.define4'], body: ['oOrderDetailDefine.define22'] } },
  };
}
