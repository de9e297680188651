import type { Order } from '../../records/order';

const CARTONS_PER_PALLET = 40;

/** An order whose fields have been worked out: of all others nothing is said. */
export function onlyFormulas(order: Order): Order {
  const worked = (values?: Record<string, unknown> | null) =>
    values &&
    Object.fromEntries(Object.entries(values).map(([name, value]) => [name, name === 'define12' ? value : null]));
  return {
    ...order,
    oOrderDefine: worked(order.oOrderDefine),
    oOrderDetails: order.oOrderDetails.map((line) => ({
      ...line,
      oOrderDetailDefine: worked(line.oOrderDetailDefine),
    })),
  };
}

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
