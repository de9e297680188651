import { html, icon, ignoreSecondTap, showPictures, type TemplateResult, texts, when } from '../ui';

const t = texts('services', 'photos');

interface PhotosOptions {
  addresses: string[];
  /** The pictures to enlarge, where these are not all of them. */
  all?: string[];
  /** Absent where they can only be looked at. */
  edit?: {
    add: () => void;
    /** Says what the camera is for. */
    addLabel: string;
    remove: (index: number) => void | Promise<void>;
    /** Stands beside the camera while there are none. */
    hint?: TemplateResult;
  };
}

/** The next picture moves under the finger. */
async function removeOne(remove: () => void | Promise<void>) {
  await remove();
  ignoreSecondTap();
}

/** The pictures of a document. A tap on one enlarges them all, beginning with it. */
export function photos({ addresses, all = addresses, edit }: PhotosOptions): TemplateResult {
  return html`
    <div class="photos">
      ${addresses.map(
        (address, index) => html`
          <div class="photo">
            <button aria-label=${t('查看图片')} @click=${() => showPictures(all, all.indexOf(address))}>
              <img src=${address} alt="" loading="lazy" />
            </button>
            ${when(
              edit,
              () => html`
                <button
                  class="photo-remove reach"
                  aria-label=${t('删除')}
                  @click=${() => removeOne(() => edit!.remove(index))}
                >
                  ${icon('x')}
                </button>`,
            )}
          </div>`,
      )}
      ${when(
        edit,
        () => html`
          <button class="photo photo-add" aria-label=${edit!.addLabel} @click=${edit!.add}>${icon('camera')}</button>
          ${when(addresses.length === 0, () => edit!.hint)}`,
      )}
    </div>`;
}
