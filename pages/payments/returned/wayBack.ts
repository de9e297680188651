import { outsideAddress } from '../../../app/device';
import { store } from '../../../app/store';

const KEY = 'locationHref';

/** The client is left for a provider's page, which leads back to one of ours: from there it goes on here. */
export const rememberPlace = (): void => store.set(KEY, location.href);

/** Returns to where the client was left, once. */
export function returnToPlace(): void {
  const address = outsideAddress(store.get(KEY) ?? '');
  if (!store.get(KEY) || !address) return;
  store.remove(KEY);
  location.href = address;
}
