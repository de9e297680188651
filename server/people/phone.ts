import { randomUUID } from 'node:crypto';
import { router } from '../../app/router';
import { type Endpoint, get, open, refuse } from '../endpoints';
import { storeFile } from '../tenant/files';

export const seed = () => ({
  /** The newest version of the app for phones, and where it is downloaded. */
  newest: { version: '2.6.0', updateUrl: '/' },
  /** Pictures that WeChat keeps for the supplier to fetch, by their id there. */
  wechatMedia: new Map<string, File>(),
});

const isOlder = (version: string, than: string) => version.localeCompare(than, 'en', { numeric: true }) < 0;

export const endpoints: Endpoint[] = [
  open.get(router.HTTP_COMMON_GETVERSION, ({ world }, _os, version) => {
    const { newest } = world.phone;
    return { needUpdate: isOlder(version, newest.version), updateUrl: newest.updateUrl };
  }),

  // WeChat's own server answers this one.
  open.post<{ file: File }>('temp/wechatMedia', ({ world, body }) => {
    const mediaId = randomUUID();
    world.phone.wechatMedia.set(mediaId, body.file);
    return mediaId;
  }),

  get(router.HTTP_PAYMENT_UPLOADATTACHEMENTINWEIXIN, (call) => {
    const file = call.world.phone.wechatMedia.get(call.query.mediaId ?? '');
    if (!file) throw refuse('图片已过期，请重新选择');
    return storeFile({ ...call, body: { file, folderName: 'weixin' } });
  }),
];
