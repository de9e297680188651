import { listen } from '../device/speech';
import { html, icon, live, selectAll, type TemplateResult, texts, when } from '../ui';

const t = texts('services', 'searchBox');

interface SearchBoxOptions {
  /** The text searched last. */
  keyword: string;
  /** What else narrows the list: it stands on the chip before the keyword. */
  within?: string;
  /** Runs when a text is sent; an empty one ends the search. */
  search: (keyword: string) => void;
  /** Runs when the chip is removed. */
  clear: () => void;
}

/** Keeps the buttons of the box from taking its focus. */
const keepFocus = (event: Event) => event.preventDefault();

/** A box to type or speak into. What was searched stands in it as a chip, which can be edited or removed. */
export class SearchBox {
  private text = '';
  private isTyping = false;

  constructor(private readonly changed: () => void) {}

  view({ keyword, within, search, clear }: SearchBoxOptions): TemplateResult {
    const chip = this.isTyping ? undefined : searchChip([within, keyword], clear);
    const type = (text: string) => {
      this.text = text;
      this.changed();
    };
    const begin = ({ target }: Event) => {
      this.isTyping = true;
      type(this.text || keyword);
      if (this.text === keyword) selectAll(target as HTMLInputElement);
    };
    const leave = () => {
      if (this.text.trim() && this.text.trim() !== keyword) return;
      this.isTyping = false;
      type('');
    };
    const send = (event: Event) => {
      event.preventDefault();
      const text = this.text.trim();
      this.isTyping = false;
      this.text = '';
      (event.currentTarget as HTMLFormElement).querySelector('input')!.blur();
      if (text || keyword) search(text);
      else this.changed();
    };
    const speak = async (event: Event) => {
      const input = (event.currentTarget as HTMLElement).parentElement!.querySelector('input')!;
      const heard = await listen();
      if (!heard) return;
      type(this.text + heard);
      input.focus({ preventScroll: true });
    };
    return html`
      <form class="searchbar-box" role="search" @submit=${send}>
        ${icon('search')}${chip}
        <input
          type="search"
          enterkeyhint="search"
          aria-label=${t('搜索商品')}
          placeholder=${chip ? '' : within ? t('在{0}中搜索', within) : t('搜索商品')}
          .value=${live(this.text)}
          @focus=${begin}
          @blur=${leave}
          @input=${(event: Event) => type((event.target as HTMLInputElement).value)}
        />
        ${when(
          this.text,
          () => html`
            <button type="button" class="searchbar-clear" aria-label=${t('清空')} @mousedown=${keepFocus} @click=${() => type('')}>
              ${icon('x')}
            </button>`,
        )}
        <button type="button" class="searchbar-clear" aria-label=${t('语音输入')} @mousedown=${keepFocus} @click=${speak}>
          ${icon('mic')}
        </button>
      </form>`;
  }
}

/** What narrows a list, to be removed with a tap; nothing when it is whole. */
export function searchChip(parts: (string | undefined)[], clear: () => void): TemplateResult | undefined {
  const text = parts.filter(Boolean).join(' · ');
  return text
    ? html`<button type="button" class="search-chip" @click=${clear}><span>${text}</span>${icon('x')}</button>`
    : undefined;
}
