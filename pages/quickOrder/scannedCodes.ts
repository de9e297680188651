import { cache } from '../../app/cache';
import { isWeiXin, shell } from '../../app/host';
import { session } from '../../app/session';

/** The codes that were scanned on this device, by whomever. */
function scannedCodes(): { userName?: string }[] {
  if (isWeiXin()) return (cache.get('codeList') as { list?: { userName?: string }[] } | undefined)?.list ?? [];
  try {
    return JSON.parse(shell()?.storage.getItem('codeList') ?? '[]') ?? [];
  } catch {
    return [];
  }
}

/** Whether codes that the user has scanned wait to be ordered. */
export function codesWait(): boolean {
  const name = session.context?.cUserName;
  return !!name && scannedCodes().some(({ userName }) => userName === name);
}
