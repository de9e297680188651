/*
 * Draws the rows of an attachment list for the screens that show one. Pictures get a thumbnail
 * that opens a gallery of all the pictures in the list, other files a label with their extension.
 * The caller supplies the action at the end of each row and, if it wants, a way to open files that
 * are not pictures.
 */
import { outsideAddress } from '../../../app/device';
import { type Attachment, extensionOf } from '../../../records/attachment';
import { empty, hideMissing, html, icon, showPictures, type TemplateResult, texts, when } from '../../ui';

const t = texts('services', 'attachmentView');

const PICTURES = ['jpg', 'jpeg', 'png', 'gif', 'bmp'];

/**
 * Undefined for whatever is not a picture; fileView and the gallery both rely on that to tell the
 * two apart.
 */
const pictureOf = (file: Attachment): string | undefined =>
  PICTURES.includes(extensionOf(file)) ? outsideAddress(file.cUrl ?? '') : undefined;

type Open = (file: Attachment) => void;

/** A file as it looks, or its kind, with its name. A picture opens, and with `open` so does any other. */
function fileView(file: Attachment, pictures: string[], open?: Open): TemplateResult {
  const kind = extensionOf(file);
  const picture = pictureOf(file);
  // A name without an extension yields an empty kind, and the general file icon stands in.
  const sign = html`<span class="file-kind ${kind}">${kind.toUpperCase() || icon('file')}</span>`;
  // A size of 0 is still shown, as "0k"; only a missing or empty size hides the note.
  const text = html`
    <span class="cell-text">
      ${file.cOriginalName}
      ${when((file.cFileSize ?? '') !== '', () => html`<span class="cell-note">${file.cFileSize}k</span>`)}
    </span>`;
  if (!picture && open && file.cUrl) {
    return html`<button class="file-open" @click=${() => open(file)}>${sign}${text}</button>`;
  }
  if (!picture) return html`${sign}${text}`;
  return html`
    <button class="file-open" @click=${() => showPictures(pictures, pictures.indexOf(picture))}>
      <span class="file-picture">${sign}<img src=${picture} alt="" loading="lazy" @error=${hideMissing} /></span>${text}
    </button>`;
}

/** The files of a document, each with what can be done with it. */
export function attachmentList(
  files: Attachment[],
  action: (file: Attachment) => TemplateResult,
  open?: Open,
): TemplateResult {
  if (files.length === 0) return empty({ icon: icon('paperclip'), text: t('没有相关的附件～') });
  // Holds pictures only, so positions differ from those in files: with a.jpg, b.pdf and c.png, the
  // last opens at index 1, not 2.
  const pictures = files.map(pictureOf).filter((picture) => picture !== undefined);
  return html`
    <div class="card">
      ${files.map(
        (file) => html`
          <div class="cell attachment">
            ${fileView(file, pictures, open)} ${action(file)}
          </div>`,
      )}
    </div>`;
}
