/*
 * Merges the sent pictures into the stored ones by id, into a new array that leaves both inputs as
 * they were.
 */
import type { CompanyPicture } from '../../records/companyPicture';
import { nextId } from '../ids';

/** Does what the pictures are marked for. Whatever isn't marked stays. */
export function settleLicences(stored: CompanyPicture[] = [], sent: CompanyPicture[] = []): CompanyPicture[] {
  const removed = sent.filter(({ actionStatus }) => actionStatus === 'D').map(({ id }) => id);
  const kept = stored.filter(({ id }) => !removed.includes(id));
  for (const { actionStatus, ...licence } of sent) {
    const isKnown = !!licence.id && kept.some(({ id }) => id === licence.id);
    // Counts `stored` too, so that `nextId` still sees the ids removed by this call.
    if (actionStatus !== 'D' && !isKnown) kept.push({ ...licence, id: licence.id ?? nextId([...stored, ...kept]) });
  }
  return kept;
}
