import { isApp, shell } from './host';
import { session } from './session';
import { store } from './store';
import { getGUID } from './utils';

/** The id that every request carries. One browser keeps one id. */
export function getUDID(): string | undefined {
  if (session.deviceCode) return session.deviceCode;
  if (isApp()) {
    session.deviceCode = shell()?.push.clientId() || shell()?.device.uuid;
    return session.deviceCode;
  }
  const known = store.get('qzudid');
  session.deviceCode = known || getGUID().replaceAll('-', '');
  if (!known) store.set('qzudid', session.deviceCode);
  return session.deviceCode;
}
