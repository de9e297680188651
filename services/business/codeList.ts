import { cache } from '../../app/cache';
import { isQelApp, isWeiXin, shell } from '../../app/host';
import { session, tradeInUse } from '../../app/session';
import { codesFor, codesOf, type ScanCode } from '../../records/scanCode';
import { CODE_LIST, codesIn, codesInShell, keepInShell } from '../device/codeStorage';
import { toast } from '../ui';

const ownName = (): string | undefined => session.context?.userName ?? session.context?.cUserName;

/** Whose codes are shown and changed. A manager has a list for each customer. */
export function scanningUser(): string | undefined {
  const name = ownName();
  const customer = session.insteadAgent?.agentId;
  return name && customer ? `${name}/${customer}` : name;
}

/** An earlier version has kept a manager's codes by his name alone. Unless they were for another customer, they count. */
function withCustomer(code: ScanCode): ScanCode {
  const customer = code.trade?.split('/')[1];
  const isOwn = code.userName === ownName() && (!customer || customer === String(session.iAgentId));
  return isOwn ? { ...code, userName: scanningUser()! } : code;
}

/** The codes that were scanned on this device, by whomever. Inside WeChat they last until the client is loaded again. */
function codesAtHand(): ScanCode[] {
  if (isWeiXin()) return cache.get(CODE_LIST)?.list ?? [];
  const native = shell();
  return native ? codesInShell(native).map(withCustomer) : [];
}

const tellFailure = (failure: unknown) => toast(JSON.stringify(failure), 'error');

/** Nothing when the host could not say. */
async function readAll(): Promise<ScanCode[] | undefined> {
  if (isWeiXin() || shell() || !isQelApp()) return codesAtHand();
  try {
    return codesIn((await window.HvQelBridge!.getStorage({ key: CODE_LIST })).data?.data).map(withCustomer);
  } catch (failure) {
    tellFailure(failure);
    return undefined;
  }
}

async function keepAll(codes: ScanCode[]): Promise<void> {
  const native = shell();
  if (isWeiXin()) cache.set(CODE_LIST, { list: codes });
  else if (native) keepInShell(native, codes);
  else if (isQelApp()) {
    await window.HvQelBridge!.setStorage({ key: CODE_LIST, data: JSON.stringify(codes) }).catch(tellFailure);
  }
}

const ownCodes = (all: ScanCode[]): ScanCode[] => codesFor(tradeInUse(), codesOf(all, scanningUser()));

let changing: Promise<unknown> = Promise.resolve();

/** The user's own codes. */
export const readCodes = (): Promise<ScanCode[]> => changing.then(async () => ownCodes((await readAll()) ?? []));

/** Changes the user's own codes, one change after the other, and answers with them. Other users' codes stay. */
export function changeCodes(change: (own: ScanCode[]) => ScanCode[]): Promise<ScanCode[]> {
  const user = scanningUser();
  const changed = changing.then(async () => {
    const all = user ? await readAll() : undefined;
    if (!all) return [];
    const own = change(ownCodes(all));
    await keepAll([...all.filter(({ userName }) => userName !== user), ...own]);
    return own;
  });
  changing = changed.catch(() => {});
  return changed;
}

/** Whether codes that the user has scanned wait to be ordered. */
export const codesWait = (): boolean => codesOf(codesAtHand(), scanningUser()).length > 0;

/** These SKUs have been ordered: if they stood in the list, the user begins an empty one. The Qel host keeps its own. */
export async function forgetCodes(ordered: number[]): Promise<void> {
  const isOrdered = ({ iSKUId }: ScanCode) => iSKUId !== undefined && ordered.includes(iSKUId);
  if (isWeiXin() || shell()) await changeCodes((own) => (own.some(isOrdered) ? [] : own));
}
