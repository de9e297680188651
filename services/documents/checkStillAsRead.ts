import type { Numeric } from '../../records/decimal';
import { busy, ignoreSecondTap, texts, toast } from '../ui';

const t = texts('services', 'checkStillAsRead');

/** The amount, or the quantities, that somebody reads before he agrees to a document. */
export type Agreed = Numeric | undefined | (Numeric | null | undefined)[];

/** A number may come as a text. A hidden amount is compared as it is shown. */
const comparable = (agreed: Agreed): string =>
  [agreed]
    .flat()
    .map((one) => (Number.isNaN(Number(one ?? 0)) ? one : Number(one ?? 0)))
    .join();

/** Nothing has been done: the user looks at what has changed first. */
export function askToCheck(): void {
  toast(t('单据已有变化，请核对后再确认'), 'tips');
  ignoreSecondTap();
}

/**
 * Whether a document still says what the user has read. Somebody may have changed it since: then it is shown anew, and
 * nobody agrees to what he hasn't seen. `reload` answers whether it has been read again.
 */
export async function checkStillAsRead(agreed: () => Agreed, reload: () => Promise<boolean>): Promise<boolean> {
  const read = comparable(agreed());
  if (!(await busy(reload()))) return false;
  if (comparable(agreed()) === read) return true;
  askToCheck();
  return false;
}

/**
 * The same for a row of a list, in which the user goes on meanwhile: it has been read apart, and says `now`. Only if it has
 * changed, `renew` reads the list again.
 */
export async function checkRowStillAsRead(read: Agreed, now: Agreed, renew: () => Promise<unknown>): Promise<boolean> {
  if (comparable(now) === comparable(read)) return true;
  await renew();
  askToCheck();
  return false;
}
