import { isAndroid, shell } from '../../app/host';
import { rest } from '../../app/rest';
import { format, router } from '../../app/router';
import { eraseLogin } from '../../app/session';
import { texts } from '../ui';

const t = texts('services', 'version');

/** The shell of developers and POS terminals, which no download replaces. */
const UNVERSIONED = '0.0.1';

let asking = false;

/** Asks whether the app itself is out of date. It goes no further with one that is. */
export async function checkVersion(): Promise<void> {
  const native = shell();
  const version = native?.runtime.version;
  if (!native || !version || version === UNVERSIONED || location.href.includes('comKey=') || asking) return;
  asking = true;
  try {
    const reply = await rest.getJSON<{ needUpdate?: boolean; updateUrl?: string } | null>({
      url: format(router.HTTP_COMMON_GETVERSION, native.device.os, version),
      netError: (failure) => console.warn(failure),
    });
    const { needUpdate, updateUrl } = reply?.data ?? {};
    if (needUpdate !== true) return;
    const download = await native.ui.confirm(`${t('发现新版本,请更新!')}\n${t('(当前版本:{0})', version)}`, {
      title: t('有新版本了'),
      buttons: [t('下载最新版'), ...(isAndroid() ? [t('退出')] : [])],
    });
    if (download === 0) {
      eraseLogin();
      if (updateUrl) native.runtime.openURL(updateUrl);
    }
    native.runtime.quit();
  } finally {
    asking = false;
  }
}
