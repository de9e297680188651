import { outsideAddress } from '../../app/device';
import { shell } from '../../app/host';
import { isOwnPage } from '../../app/pageLoader';
import { rest } from '../../app/rest';
import { format, router } from '../../app/router';
import { open } from '../../app/views';
import type { DefinedMenu } from '../../records/session';
import { busy } from '../ui';
import { withQuery } from './frameMessages';
import { frames } from './frames';
import { openNewView } from './views';

export type Link = Pick<DefinedMenu, 'url' | 'openType'> & Partial<DefinedMenu>;

/** Opens what a menu of the tenant, or a scanned code, leads to. Outside pages are told who comes. */
export async function openLink({ url, openType, name }: Link): Promise<void> {
  if (!url) return;
  if (isOwnPage(url)) {
    await open(url);
    return;
  }
  const reply = await busy(rest.getJSON<string>({ url: format(router.HTTP_AGENT_INITTHIRDURL, 1), isAwaited: true }));
  if (reply?.code !== 200) return;
  const address = withQuery(url, reply.data ?? '');
  const safe = outsideAddress(address);
  if (safe && openType === 0) location.href = safe;
  else if (openType === 3 && shell()) openNewView({ url: address, name });
  else frames({ url: address, name, data: {} });
}
