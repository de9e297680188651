import { cache } from '../../app/cache';
import { device } from '../../app/device';
import { mapping } from '../../app/routeMapping';
import { session } from '../../app/session';
import { open } from '../../app/views';
import type { DefinedMenu } from '../../records/session';
import { texts, toast } from '../ui';

const t = texts('services', 'openMenu');

/** Opens what an entry of the tenant's menus leads to: another site, or our page for a route of the web site. */
export function openMenu(menu: DefinedMenu): void {
  if (menu.isOutUrl) {
    if (menu.url) void device.openLink(menu);
    else toast(t('无可跳转地址，请补充'), 'tips');
    return;
  }
  const route = mapping(menu.url ?? '');
  if (!route) toast(t('暂不支持该类型菜单'), 'tips');
  else if (session.isTourist && route.touristShow === false) toast(t('游客模式暂时不能查看该单据信息'), 'tips');
  else {
    if (route.dropCache) cache.del(route.dropCache);
    void open(route.page);
  }
}
