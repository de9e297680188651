import { outsideAddress } from '../../app/device';
import { shell } from '../../app/host';
import { isOwnPage } from '../../app/pageLoader';
import { rest } from '../../app/rest';
import { format, router } from '../../app/router';
import { session } from '../../app/session';
import { open } from '../../app/views';
import type { DefinedMenu } from '../../records/session';
import { busy } from '../ui';
import { withQuery } from './frameMessages';
import { frames } from './frames';
import { openedView, openNewView } from './views';

export type Link = Pick<DefinedMenu, 'url' | 'openType'> & Partial<DefinedMenu>;

/** An outside address that says who comes; nothing when the server didn't tell. */
async function introduced(url: string, bizId?: number): Promise<string | undefined> {
  const query = format(router.HTTP_AGENT_INITTHIRDURL, 1);
  const reply = await busy(rest.getJSON<string>({ url: query, params: { bizId }, isAwaited: true }));
  return reply?.code === 200 ? withQuery(url, reply.data ?? '') : undefined;
}

/** Opens one of the tenant's applications: a page of ours, or another site in a window of its own. */
export async function openApplication({ url, title }: DefinedMenu): Promise<void> {
  if (!url || openedView()) return;
  const address = await introduced(url, session.context?.relations?.[0]?.bizId);
  if (!address) return;
  if (isOwnPage(address)) await open(address);
  else openNewView({ url: address, title });
}

/** Opens what a menu of the tenant, or a scanned code, leads to. Outside pages are told who comes. */
export async function openLink({ url, openType, name }: Link): Promise<void> {
  if (!url) return;
  if (isOwnPage(url)) {
    await open(url);
    return;
  }
  const address = await introduced(url);
  if (!address) return;
  const safe = outsideAddress(address);
  if (safe && openType === 0) location.href = safe;
  else if (openType === 3 && shell()) openNewView({ url: address, name });
  else frames({ url: address, name, data: {} });
}
