import { type CompanyPicture, isKept, newPicture, withoutPicture } from '../../records/companyPicture';
import { addPicture } from '../device/pictures';
import { photos } from '../documents/photos';
import { html, type TemplateResult, texts } from '../ui';

const t = texts('services', 'licences');

/** Lets the user photograph a licence. Answers with nothing when he left or it failed: he has been told. */
export async function addLicence(): Promise<CompanyPicture | undefined> {
  const picture = await addPicture('mf/uploadImage', 'potentialAgent');
  return picture && newPicture(picture);
}

interface Editing {
  add: () => void;
  changed: (licences: CompanyPicture[]) => void;
  /** Stands beside the camera while there are none. */
  hint?: string;
}

/** The licences of a company, as a card of its record. Without `edit` they can only be looked at. */
export function licencesCard(licences: CompanyPicture[], edit?: Editing): TemplateResult {
  const kept = licences.filter(isKept);
  return html`
    <section class="card">
      <h2 class="card-title">${t('营业执照')}</h2>
      ${photos({
        addresses: kept.map(({ fullUrl, url }) => fullUrl || url || ''),
        edit: edit && {
          add: edit.add,
          addLabel: t('添加营业执照'),
          remove: (index) => edit.changed(withoutPicture(licences, kept[index]!)),
          hint: edit.hint ? html`<p class="cell-note">${edit.hint}</p>` : undefined,
        },
      })}
    </section>`;
}
