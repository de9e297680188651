import { outsideAddress } from '../../../app/device';
import { store } from '../../../app/store';

const KEY = 'locationHref';

/** The client is left for a provider's page, which leads back to one of ours: from there it goes on here. */
export const rememberPlace = (): void => store.set(KEY, location.href);

/** Nobody is on his way back any more. */
export const forgetPlace = (): void => store.remove(KEY);

/** Returns to where the client was left, once. Answers false when it wasn't. */
export function returnToPlace(): boolean {
  const address = outsideAddress(store.get(KEY) ?? '');
  if (!store.get(KEY) || !address) return false;
  forgetPlace();
  location.href = address;
  return true;
}

/** What the page to which a provider leads back says to the client around it. */
export const PAID = { data: '支付成功！' };
