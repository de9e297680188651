import type { PaymentAttachment } from '../../../records/payment';
import { addPicture } from '../../../services/device/pictures';
import { photos } from '../../../services/documents/photos';
import { html, type TemplateResult, texts, toast } from '../../../services/ui';
import { isKept } from './payVoucher';

const t = texts('pages', 'proofs');

const MOST = 5;

/** The list with the marks by which the server tells new pictures, stored ones and removed ones apart. */
export const marked = (proofs: PaymentAttachment[]): PaymentAttachment[] =>
  proofs
    .filter((proof) => proof.id || isKept(proof))
    .map((proof) => ({
      ...proof,
      actionStatus: proof.actionStatus ?? (proof.id ? 'U' : 'C'),
      cFullUrl: proof.cFullUrl || proof.cUrl,
    }));

/** Lets the user take or choose one more picture. */
async function add(proofs: PaymentAttachment[]): Promise<PaymentAttachment | undefined> {
  if (proofs.filter(isKept).length < MOST) return addPicture('mf/mobileFileUpload', 'folderName');
  toast(t('最多可上传{0}张凭证', MOST), 'tips');
  return undefined;
}

/** The pictures that prove a payment. `change` gets the list as it should be from then on, made of the current one. */
export function proofGrid(
  proofs: PaymentAttachment[],
  change: (edit: (current: PaymentAttachment[]) => PaymentAttachment[]) => void,
  areRequired = false,
): TemplateResult {
  const shown = proofs.filter(isKept);
  const remove = (removed: PaymentAttachment) =>
    change((current) => marked(current.map((one) => (one === removed ? { ...one, actionStatus: 'D' } : one))));
  const addOne = async () => {
    const picture = await add(proofs);
    if (picture) change((current) => marked([...current, picture]));
  };
  return html`
    <section class="card">
      <h2 class="card-title ${areRequired ? 'required' : ''}">${t('付款凭证')}</h2>
      ${photos({
        addresses: shown.map(({ cFullUrl = '' }) => cFullUrl),
        edit: {
          add: addOne,
          addLabel: t('添加凭证'),
          remove: (index) => remove(shown[index]!),
          hint: html`<p class="cell-note">${t('建议上传付款凭证')}<br />${t('(如汇款单等)')}</p>`,
        },
      })}
    </section>`;
}
