import { shell } from '../../app/host';
import { settings } from '../../app/settings';
import type { ShareService, ShellFailure } from '../../records/nativeShell';
import { texts, toast } from '../ui';

const t = texts('services', 'share');

/** The apps that the phone can share with, by their id. */
export const shareServices: Record<string, ShareService | undefined> = {};

export async function updateShareServices(): Promise<void> {
  const native = shell();
  if (!native) return;
  try {
    const services = await native.share.services();
    for (const id of Object.keys(shareServices)) delete shareServices[id];
    for (const service of services) shareServices[service.id] = service;
  } catch (failure) {
    toast(t('获取分享服务列表失败：{0}', (failure as ShellFailure).message), 'tips');
  }
}

/** Saves a picture to the phone's album. Answers with its path, from which it can be shared. */
export async function downloadImage(address: string): Promise<string | undefined> {
  const native = shell();
  if (!native) return undefined;
  const { href, pathname } = new URL(address, `${settings.serviceUrl}/`);
  const name = pathname.slice(pathname.lastIndexOf('/') + 1);
  const { status, path } = await native.files.download(href, name).catch(() => ({ status: 0, path: '' }));
  if (status !== 200) {
    native.ui.toast(t('图片保存失败:{0}', status));
    return undefined;
  }
  try {
    await native.album.save(path);
  } catch (failure) {
    console.warn('The album did not take the picture', failure);
    return undefined;
  }
  setTimeout(() => native.ui.toast(t('图片已保存至相册')), 1000);
  return path;
}

/** Sends a text or pictures of this phone to a chat. Answers whether that was done. */
export async function share(message: { content?: string; pictures?: string[] }): Promise<boolean> {
  const native = shell();
  if (!native) return false;
  const service = shareServices.weixin;
  if (!service) {
    native.ui.toast(t('当前环境不支持微信分享操作'));
    return false;
  }
  try {
    if (!service.authenticated) await service.authorize();
  } catch (failure) {
    native.ui.toast(t('认证授权失败：{0}', JSON.stringify(failure)));
    return false;
  }
  try {
    await service.send({ scene: 'WXSceneSession', ...message });
  } catch (failure) {
    native.ui.toast(t('分享到"{0}"失败: {1}', service.description, JSON.stringify(failure)));
    return false;
  }
  native.ui.toast(t('分享到"{0}"成功！', service.description));
  return true;
}
