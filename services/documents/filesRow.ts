import type { Attachment } from '../../records/attachment';
import { uploadInput } from '../device/upload';
import { editAttachments } from '../pickers/attachments/editAttachments';
import { html, type TemplateResult, texts } from '../ui';
import { infoRow } from './orderParts';

const t = texts('services', 'filesRow');

/** The files of a document that is being written. The first is chosen at once, all others on a page of their own. */
export function filesRow(
  files: Attachment[],
  orderType: string,
  changed: (files: Attachment[]) => void,
): TemplateResult {
  const title = t('附件({0})', files.length);
  if (files.length === 0) {
    const add = uploadInput((file) => changed([file]));
    return html`<label class="cell"><span class="cell-text">${title}</span>${t('添加')}${add}</label>`;
  }
  const manage = async () => {
    const list = [...files];
    // The document has it from now on: the login may end while files are being added.
    changed(list);
    changed(await editAttachments(list, orderType));
  };
  return infoRow(html`${title} <span class="order-aside">${t('添加/修改')}</span>`, [], manage);
}
