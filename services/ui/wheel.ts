/*
 * Opens a sheet with a scrolling column and settles a promise when the sheet closes. Scrolling and
 * tapping both go through `choose`, which redraws the sheet when the row changes. Only `done` sets
 * the answer before closing; any other way of closing leaves it undefined.
 */
import { html, type TemplateResult } from './html';
import { type Layer, openLayer } from './layers';
import { texts } from './texts';

const t = texts('services', 'wheel');
/**
 * Converts between index and scroll position both ways, so the drawn rows must have this height:
 * index 3 stands at 132.
 */
const ROW = 44;

interface WheelOptions<T> {
  title?: string;
  items: { value: T; text: string }[];
  value?: T;
}

/** A one-column picker. Answers with the chosen value, or nothing when it was closed. */
export function chooseFromWheel<T>({ title, items, value }: WheelOptions<T>): Promise<T | undefined> {
  // A value that is not among the items gives -1, which becomes the first row.
  return new Promise((resolve) => {
    let chosen = Math.max(
      0,
      items.findIndex((item) => item.value === value),
    );
    let answer: T | undefined;

    const done = () => {
      answer = items[chosen]?.value;
      layer.close();
    };
    /** The tapped entry, until the wheel has arrived at it. */
    let tapped: number | undefined;
    const choose = (index: number) => {
      if (index === chosen || !items[index]) return;
      chosen = index;
      layer.update();
    };
    // Rounds to the nearest row: 70 / 44 is 1.59, so row 2. While the wheel glides to a tapped
    // entry, the rows it passes are not chosen.
    const scrolled = (event: Event) => {
      const index = Math.round((event.target as HTMLElement).scrollTop / ROW);
      if (tapped === index) tapped = undefined;
      if (tapped === undefined) choose(index);
    };
    // A press may stop the glide before it arrives; without this, later scrolling would choose
    // nothing until it met the tapped row.
    const release = () => {
      tapped = undefined;
    };
    const turnTo = (event: Event, index: number) => {
      tapped = index;
      choose(index);
      (event.currentTarget as HTMLElement).parentElement!.scrollTo({ top: index * ROW, behavior: 'smooth' });
    };

    const view = (): TemplateResult => html`
      <div class="sheet">
        <div class="sheet-head">
          <button class="sheet-button" @click=${() => layer.close()}>${t('取消')}</button>
          <h2 class="sheet-title">${title}</h2>
          <button class="sheet-button strong" @click=${done}>${t('完成')}</button>
        </div>
        <div class="wheel">
          <div class="wheel-items" @scroll=${scrolled} @pointerdown=${release}>
            ${items.map(
              (item, index) => html`
                <button class="wheel-item ${index === chosen ? 'chosen' : ''}" @click=${(event: Event) => turnTo(event, index)}>
                  ${item.text}
                </button>`,
            )}
          </div>
        </div>
      </div>`;

    const layer: Layer = openLayer('sheet', view, { name: title ?? t('请选择'), closed: () => resolve(answer) });
    // Other wheels may be open below; the last in the document is taken as the new one. It can be
    // scrolled only once its layer is drawn.
    const wheels = document.querySelectorAll('.wheel-items');
    wheels[wheels.length - 1]!.scrollTop = chosen * ROW;
  });
}
