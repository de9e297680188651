import { serverAddress } from './device';
import { settings } from './settings';

/** The address of a picture that the server names; relative ones lie on the host of the server's type. */
export function pictureAddress(address: string | undefined, hosts = settings.staticHosts): string | undefined {
  if (!address || /^https?:/.test(address)) return address || undefined;
  const host = hosts[settings.runtime.serverType];
  return host ? `${host}/${address}` : undefined;
}

/** Where the client's pages are files, a picture that isn't among them is one that the server named by a relative address. */
export function fetchMissingPictures(): void {
  const find = (event: Event) => {
    const { target } = event;
    if (!(target instanceof HTMLImageElement) || !target.src.startsWith('file:')) return;
    event.stopPropagation();
    target.src = serverAddress(target.getAttribute('src')!);
  };
  document.addEventListener('error', find, true);
}
