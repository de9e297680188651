import { toast } from '../../services/ui';
import { entryParam } from '../entry';
import { isWeiXin } from '../host';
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

/** An empty address would fit every stylesheet. */
const removeStyle = (address: string) => address && removeLinkNode(address, 'css');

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
      removeStyle(theme.url);
    }
    left -= PERIOD;
  }, PERIOD);
}

function applyTheme(theme: Theme, stored: string | null): void {
  session.iCorpId = theme.iCorpId;
  if (isWeiXin() && theme.cCorpName) document.title = theme.cCorpName;
  if (theme.isAvailable && theme.url === stored) return;
  if (!theme.isAvailable) removeStyle(theme.url);
  watchEnd(theme);
  if (theme.isAvailable && theme.url) {
    store.set('currentThemeUrl', theme.url);
    addStyle('dynamic-style', theme.url);
  }
}

function applyDefault(stored: string | null): void {
  if (stored) {
    removeStyle(stored);
    store.remove('currentThemeUrl');
    clearInterval(expiry);
  }
  document.getElementById('default-theme')?.remove();
  const chosen = store.get('defaultTheme');
  if (chosen && chosen !== 'default') addStyle('default-theme', `./theme/default/${encodeURIComponent(chosen)}.css`);
}

/** Gives the client its tenant's colours, or those that the user has chosen. */
export async function changeTheme(): Promise<void> {
  for (const step of onThemeChange) step();
  const stored = store.get('currentThemeUrl');
  if (stored && !document.querySelector(`link[href="${CSS.escape(stored)}"]`)) addStyle('dynamic-style', stored);
  const reply = await rest.getJSON<Theme[]>({
    url: router.HTTP_COMMON_GETTHEMES,
    params: { alias: themeAlias() },
    error: ({ message }) => toast(message, 'error'),
  });
  if (!reply) return;
  const theme = reply.code === 200 ? reply.data?.[0] : undefined;
  if (theme) applyTheme(theme, stored);
  else applyDefault(stored);
}
