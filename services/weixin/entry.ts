import { entryParam } from '../../app/entry';
import { isWeiXin } from '../../app/host';
import { session } from '../../app/session';
import { store } from '../../app/store';

const DAYS = 7;

/** A link in a WeChat message leads to a document of one of the user's accounts. */
export interface WxTask {
  orderType: string;
  no: string;
  userId: string;
}

export const wxTask: WxTask[] = [];

const known = (name: string): string => entryParam(name) || store.get(name) || '';

/** The supplier's official account and the user's id there, as far as they are known. */
export const officialAccount = () => ({ weId: known('wid'), openId: known('OpenID') });

/** Tells an outside page who looks at it inside WeChat. */
export function wechatParams(): string {
  const wid = entryParam('wid');
  if (!wid) return 'env=weixin';
  return String(new URLSearchParams({ wid, oid: known('OpenID'), cLinkToken: known('cLinkToken') }));
}

function forget(): void {
  for (const key of ['OpenID', 'wid', 'cLinkToken']) store.remove(key);
}

/**
 * Takes over what an official account's link tells. Answers false when the page is left again,
 * for WeChat to name the user first.
 */
export function enterFromWeixin(): boolean {
  if (!isWeiXin()) return true;
  const wid = entryParam('wid');
  const last = store.get('wid');
  // An open id is good for one official account only.
  if (!wid || (last && last !== wid)) forget();
  if (!wid) return true;

  store.set('wid', wid);
  session.token = store.get('qztoken');
  const [orderType = '', no = '', userId = ''] = ['orderType', 'no', 'userId'].map(entryParam);
  if (orderType && no && userId) wxTask.push({ orderType, no, userId });
  if (store.get('OpenID')) return true;

  for (const name of ['OpenID', 'cLinkToken']) {
    if (entryParam(name)) store.setCookie(name, entryParam(name), DAYS);
  }
  if (entryParam('OpenID') || entryParam('mode') === 'wechat') return true;
  location.replace(`${location.pathname}${location.search}&mode=wechat${location.hash}`);
  return false;
}
