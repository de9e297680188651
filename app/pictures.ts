import { settings } from './settings';

/** The address of a picture that the server names; relative ones lie on the host of the server's type. */
export function pictureAddress(address: string | undefined): string | undefined {
  if (!address || /^https?:/.test(address)) return address || undefined;
  const host = settings.staticHosts[settings.runtime.serverType];
  return host ? `${host}/${address}` : undefined;
}
