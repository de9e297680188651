/*
 * Asks the native shell for the position, or WeChat's script inside WeChat, and passes latitude
 * and longitude to `ok`. In any other host neither callback runs.
 */
import { isWeiXin, shell } from '../../app/host';
import type { Position, ShellFailure } from '../../records/nativeShell';
import { texts, toast } from '../ui';
import { isWxConfigured } from '../weixin/sdk';

const t = texts('services', 'location');

const reasons = (): Record<number, string | undefined> => ({
  1: t('未获得获取位置信息权限！'),
  2: t('位置信息不可用！'),
  3: t('获取位置信息超时！'),
  4: t('发生未知错误！'),
});

/** Where the phone is, as far as this host tells. */
export function getLocation(ok: (position: Position) => void, fail?: (failure: ShellFailure) => void): void {
  const native = shell();
  if (native) {
    native.location.position().then(ok, ({ code, message }: ShellFailure) => {
      console.warn(`No position: ${code} ${message}`);
      // A code outside 1 to 4 has no text: 7 arrives as `{ code: 7, message: '' }`.
      fail?.({ code, message: reasons()[code] ?? '' });
    });
  } else if (isWeiXin()) {
    if (!isWxConfigured()) toast(t('请完善微信公众号配置！'), 'tips');
    else {
      window.wx!.getLocation({ type: 'wgs84', success: ({ latitude, longitude }) => ok({ latitude, longitude }) });
    }
  }
}
