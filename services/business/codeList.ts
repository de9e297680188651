import { cache } from '../../app/cache';
import { isQelApp, isWeiXin, shell } from '../../app/host';
import { session } from '../../app/session';
import { codesFor, codesOf, type ScanCode } from '../../records/scanCode';
import { CODE_LIST, codesIn, codesInShell, keepInShell } from '../device/codeStorage';
import { tradeInUse } from '../goods/catalogueRequests';
import { toast } from '../ui';

/** Whose codes are shown and changed. */
export const scanningUser = (): string | undefined => session.context?.userName ?? session.context?.cUserName;

/** The codes that were scanned on this device, by whomever. Inside WeChat they last until the client is loaded again. */
function codesAtHand(): ScanCode[] {
  if (isWeiXin()) return cache.get(CODE_LIST)?.list ?? [];
  const native = shell();
  return native ? codesInShell(native) : [];
}

const tellFailure = (failure: unknown) => toast(JSON.stringify(failure), 'error');

/** Nothing when the host could not say. */
async function readAll(): Promise<ScanCode[] | undefined> {
  if (isWeiXin() || shell() || !isQelApp()) return codesAtHand();
  try {
    return codesIn((await window.HvQelBridge!.getStorage({ key: CODE_LIST })).data?.data);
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

/** An order has been sent: the user begins with an empty list. The Qel host keeps its own. */
export async function forgetCodes(): Promise<void> {
  if (isWeiXin() || shell()) await changeCodes(() => []);
}
