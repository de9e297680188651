import { createRef, html, icon, ref } from './html';
import { type Layer, openLayer } from './layers';
import { slides } from './SlideShow';
import { texts } from './texts';

const t = texts('services', 'showPictures');

/** Shows pictures over the whole screen, beginning with one of them. */
export function showPictures(addresses: string[], first = 0): void {
  const popup = createRef<HTMLElement>();
  const layer: Layer = openLayer(
    'popup',
    () => html`
      <div class="popup pictures" ${ref(popup)}>
        ${slides(addresses.map((address) => html`<img src=${address} alt="" />`))}
        <button class="pictures-close" aria-label=${t('关闭')} @click=${() => layer.close()}>${icon('x')}</button>
      </div>`,
  );
  const track = popup.value!.querySelector('.slides-track')!;
  track.scrollLeft = first * track.clientWidth;
}
