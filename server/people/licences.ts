import type { CompanyPicture } from '../../records/companyPicture';
import { nextId } from '../ids';

/** Does what the pictures are marked for. */
export function settleLicences(licences: CompanyPicture[] = []): CompanyPicture[] {
  const kept: CompanyPicture[] = [];
  for (const { actionStatus, ...licence } of licences) {
    if (actionStatus !== 'D') kept.push({ ...licence, id: licence.id ?? nextId([...licences, ...kept]) });
  }
  return kept;
}
