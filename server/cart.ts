import { router } from '../app/router';
import { type Endpoint, get } from './endpoints';

export const seed = () => ({ lines: [] as { agentId: number }[] });

export const endpoints: Endpoint[] = [
  get(
    router.HTTP_SHOPPINGCART_COUNT,
    ({ world, asker }) => world.cart.lines.filter(({ agentId }) => agentId === asker.customer?.agentId).length,
  ),
];
