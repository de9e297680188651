/*
 * Answers from the world's list of merchants, found by a customer's agent id or by the merchant's
 * own id: whether there is one, its id and its warehouses.
 */
import { router } from '../../app/router';
import { type Call, type Endpoint, get, post, refuse } from '../endpoints';

/** Customers who keep a stock of their own. */
export const seed = () => [
  {
    id: 2901,
    agentId: 2001,
    warehouses: [
      { id: 651, code: 'BW01', name: '柯桥总店后仓' },
      { id: 652, code: 'BW02', name: '轻纺城北区门店（二楼冷库）' },
    ],
  },
];

/**
 * An id that comes as text is made a number first. Text that isn't one becomes NaN, which equals
 * nothing, so no merchant is found.
 */
const merchantOf = ({ world }: Pick<Call, 'world'>, agentId: unknown) =>
  world.merchants.find((merchant) => merchant.agentId === Number(agentId));

export const endpoints: Endpoint[] = [
  get(router.HTTP_ORGINAZATION_CHECKMERCHANTTYPE, (call, agentId) => !!merchantOf(call, agentId)),

  get(router.HTTP_ORGINAZATION_GETMERCHANTBYAGENTID, (call, agentId) => {
    const merchant = merchantOf(call, agentId);
    if (!merchant) throw refuse('商家不存在');
    return { id: merchant.id };
  }),

  post<{ bizId: number }>(
    router.HTTP_SIGNIN_STOCKLIST,
    ({ world, body }) => world.merchants.find(({ id }) => id === Number(body.bizId))?.warehouses,
  ),
];
