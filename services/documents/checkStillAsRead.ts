import type { Numeric } from '../../records/decimal';
import { busy, ignoreSecondTap, texts, toast } from '../ui';

const t = texts('services', 'checkStillAsRead');

/**
 * Whether a document still has the amount that the user has read. Somebody may have changed it since: then it is shown
 * anew, and nobody agrees to what he hasn't seen. `reload` answers whether it has been read again.
 */
export async function checkStillAsRead(
  amount: () => Numeric | undefined,
  reload: () => Promise<boolean>,
): Promise<boolean> {
  const read = Number(amount() ?? 0);
  if (!(await busy(reload()))) return false;
  if (Number(amount() ?? 0) === read) return true;
  toast(t('金额已有变化，请核对后再确认'), 'tips');
  ignoreSecondTap();
  return false;
}
