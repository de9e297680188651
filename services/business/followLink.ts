import { device } from '../../app/device';
import { open } from '../../app/views';
import { linkTarget } from './siteLinks';

/** Opens what a link of a banner or a notice leads to, if it leads anywhere. */
export function followLink(address: string | null | undefined): void {
  const target = linkTarget(address);
  if (!target) return;
  if ('page' in target) void open(target.page);
  else device.openWebView(target.outside);
}
