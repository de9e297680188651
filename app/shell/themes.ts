import { showError } from '../../services/ui';
import { serverAddress } from '../device';
import { entryParam } from '../entry';
import { isApp, isWeiXin } from '../host';
import { rest } from '../rest';
import { router } from '../router';
import { session } from '../session';
import { store } from '../store';
import { removeLinkNode } from '../utils';

interface Theme {
  url: string;
  isAvailable: boolean;
  endTime?: string;
  iCorpId?: number;
  cCorpName?: string;
}

const PERIOD = 300_000;

/** Further steps of every theme change; other modules add theirs. */
export const onThemeChange: (() => void)[] = [];

let expiry: ReturnType<typeof setInterval> | undefined;

function addStyle(id: string, href: string): void {
  const link = document.createElement('link');
  Object.assign(link, { id, rel: 'stylesheet', href });
  document.head.append(link);
}

/** The tenant's key: named in the address, or the first part of its host name. */
const themeAlias = (): string => entryParam('comKey') || location.host.split('.')[0]!;

/** A theme leaves at the first look after one that found its time over. */
function watchEnd(theme: Theme): void {
  let left = new Date((theme.endTime ?? '').replaceAll('-', '/')).getTime() - Date.now();
  if (!(left > 0)) return;
  clearInterval(expiry);
  expiry = setInterval(() => {
    if (left <= 0) {
      clearInterval(expiry);
      removeLinkNode(theme.url, 'css');
    }
    left -= PERIOD;
  }, PERIOD);
}

const themeHref = (address: string): string => (isApp() ? serverAddress(address) : address);

/** The server may have put the tenant's stylesheet into the page already. */
const themeLink = (address: string) => document.querySelector(`link[href="${CSS.escape(themeHref(address))}"]`);

function wearTheme(address: string): void {
  if (!themeLink(address)) addStyle('dynamic-style', themeHref(address));
}

function applyTheme(theme: Theme, stored: string | null): void {
  if (theme.url === stored) return;
  watchEnd(theme);
  store.set('currentThemeUrl', theme.url);
  // One that is there already lies under the former one.
  if (stored && themeLink(theme.url)) themeLink(stored)?.remove();
  wearTheme(theme.url);
}

/** The colours that the user has chosen for himself. */
export function applyOwnTheme(): void {
  const chosen = store.get('defaultTheme');
  const address = chosen && chosen !== 'default' ? `./theme/default/${encodeURIComponent(chosen)}.css` : undefined;
  const worn = document.getElementById('default-theme');
  if (worn?.getAttribute('href') === address) return;
  worn?.remove();
  if (address) addStyle('default-theme', address);
}

function dropTheme(stored: string): void {
  removeLinkNode(stored, 'css');
  store.remove('currentThemeUrl');
  clearInterval(expiry);
}

/** Gives the client its tenant's colours, or those that the user has chosen. */
export async function changeTheme(): Promise<void> {
  for (const step of onThemeChange) step();
  const stored = store.get('currentThemeUrl');
  if (stored) wearTheme(stored);
  else if (!document.getElementById('dynamic-style')) applyOwnTheme();
  const reply = await rest.getJSON<Theme[]>({
    url: router.HTTP_COMMON_GETTHEMES,
    params: { alias: themeAlias() },
    error: showError,
  });
  if (!reply) return;
  const theme = reply.code === 200 ? reply.data?.[0] : undefined;
  if (theme) {
    session.iCorpId = theme.iCorpId;
    if (isWeiXin() && theme.cCorpName) document.title = theme.cCorpName;
  }
  if (theme?.isAvailable && theme.url) {
    applyTheme(theme, stored);
    return;
  }
  if (stored) dropTheme(stored);
  applyOwnTheme();
}
