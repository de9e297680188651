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

/** An address may have been forwarded: whom the phone knows is its user. */
const openId = (): string => store.get('OpenID') || entryParam('OpenID');

/** The supplier's official account and the user's id there, as far as they are known. */
export const officialAccount = () => ({ weId: known('wid'), openId: openId() });

/** Tells an outside page who looks at it inside WeChat. */
export function wechatParams(): string {
  const wid = entryParam('wid');
  if (!wid) return 'env=weixin';
  return String(new URLSearchParams({ wid, oid: openId(), cLinkToken: known('cLinkToken') }));
}

function forget(): void {
  for (const key of ['OpenID', 'wid', 'cLinkToken']) store.remove(key);
}

/** Whoever gets this address from the user must not pass for him: WeChat names him anew. */
function leaveOutUser(): void {
  const pieces = location.search.slice(1).split('&');
  const query = pieces.filter((piece) => !/^(OpenID=|mode=wechat$)/i.test(piece)).join('&');
  history.replaceState(history.state, '', `${location.pathname}?${query}${location.hash}`);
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
  if (!store.get('OpenID')) {
    for (const name of ['OpenID', 'cLinkToken']) {
      if (entryParam(name)) store.setCookie(name, entryParam(name), DAYS);
    }
  }
  if (store.get('OpenID')) {
    if (entryParam('OpenID')) leaveOutUser();
    return true;
  }
  if (entryParam('OpenID') || entryParam('mode') === 'wechat') return true;
  location.replace(`${location.pathname}${location.search}&mode=wechat${location.hash}`);
  return false;
}
