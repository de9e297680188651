import type { DeviceInfo } from '../records/nativeShell';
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

/** Takes over the shell's description of the phone: at once what it knows, later all of it. */
export async function getDeviceInfo(): Promise<void> {
  const device = shell()?.device;
  if (!device) return;
  const take = (info: DeviceInfo) => {
    session.deviceInfo = info;
    if (info.uuid) session.deviceCode = info.uuid;
  };
  take(device);
  try {
    take(await device.details());
  } catch (failure) {
    console.warn('The phone does not describe itself', failure);
  }
}
