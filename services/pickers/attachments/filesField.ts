import type { Attachment } from '../../../records/attachment';
import { uploadInput } from '../../device/upload';
import { html, icon, type TemplateResult, texts } from '../../ui';

const t = texts('services', 'filesField');

interface FilesFieldOptions {
  count: number;
  hint: string;
  uploaded: (file: Attachment) => void;
  /** Shows the files, to add others or take them away. */
  open: () => void;
}

/** The row of a form for its files. The first file is chosen right here; then there is something to look at. */
export function filesField({ count, hint, uploaded, open }: FilesFieldOptions): TemplateResult {
  const label = html`<span class="field-label">${t('附件({0})', count)}</span>`;
  if (count > 0) {
    return html`
      <button type="button" class="field" @click=${open}>
        ${label}<span class="field-value">${hint}</span>${icon('chevron-right')}
      </button>`;
  }
  return html`
    <label class="field">
      ${label}<span class="field-value empty-value">${hint}</span>${icon('paperclip')}
      ${uploadInput(uploaded, { anySize: true })}
    </label>`;
}
