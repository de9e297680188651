import { outsideAddress } from '../../../app/device';
import { type Attachment, extensionOf } from '../../../records/attachment';
import { empty, hideMissing, html, icon, showPictures, type TemplateResult, texts, when } from '../../ui';

const t = texts('services', 'attachmentView');

const PICTURES = ['jpg', 'jpeg', 'png', 'gif', 'bmp'];

const pictureOf = (file: Attachment): string | undefined =>
  PICTURES.includes(extensionOf(file)) ? outsideAddress(file.cUrl ?? '') : undefined;

/** What a file looks like: the picture itself, or its kind. */
function preview(file: Attachment, pictures: string[]): TemplateResult {
  const kind = extensionOf(file);
  const picture = pictureOf(file);
  const sign = html`<span class="file-kind ${kind}">${kind.toUpperCase() || icon('file')}</span>`;
  if (!picture) return sign;
  return html`
    <button class="file-picture" aria-label=${t('查看图片')} @click=${() => showPictures(pictures, pictures.indexOf(picture))}>
      ${sign}<img src=${picture} alt="" loading="lazy" @error=${hideMissing} />
    </button>`;
}

/** The files of a document, each with what can be done with it. */
export function attachmentList(files: Attachment[], action: (file: Attachment) => TemplateResult): TemplateResult {
  if (files.length === 0) return empty({ icon: icon('paperclip'), text: t('没有相关的附件～') });
  const pictures = files.map(pictureOf).filter((picture) => picture !== undefined);
  return html`
    <div class="card">
      ${files.map(
        (file) => html`
          <div class="cell attachment">
            ${preview(file, pictures)}
            <span class="cell-text">
              ${file.cOriginalName}
              ${when((file.cFileSize ?? '') !== '', () => html`<span class="cell-note">${file.cFileSize}k</span>`)}
            </span>
            ${action(file)}
          </div>`,
      )}
    </div>`;
}
