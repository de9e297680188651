/*
 * Opens a popup layer with one zoomable slide per address, then scrolls to the starting picture;
 * button and slides share one closing function.
 */
import { createRef, html, icon, ref } from './html';
import { type Layer, openLayer } from './layers';
import { slides } from './SlideShow';
import { texts } from './texts';
import { zoomPicture } from './zoomPicture';

const t = texts('services', 'showPictures');

/** Shows pictures over the whole screen, beginning with one of them. */
export function showPictures(addresses: string[], first = 0): void {
  const popup = createRef<HTMLElement>();
  // Throws if called before `openLayer` has returned, since `layer` is unset until then.
  const close = () => layer.close();
  const layer: Layer = openLayer(
    'popup',
    () => html`
      <div class="popup pictures" ${ref(popup)}>
        ${slides(addresses.map((address) => zoomPicture(address, close)))}
        <p class="pictures-hint">${t('双击放大,单击返回')}</p>
        <button class="pictures-close" aria-label=${t('关闭')} @click=${close}>${icon('x')}</button>
      </div>`,
    { name: t('查看图片') },
  );
  // Relies on `openLayer` having drawn the popup by the time it returns.
  const track = popup.value!.querySelector('.slides-track')!;
  // With `first` 2 and a track 360 pixels wide this gives 720.
  track.scrollLeft = first * track.clientWidth;
}
