/*
 * Turns each change of the text into a request and lists the reply as rows that open their own
 * `url`. Nothing is handed to the opener: the button in the head goes back without a result.
 * `text` holds what was typed last and decides which reply may fill `found`.
 */
import { publish } from '../../../../app/pageLoader';
import { rest } from '../../../../app/rest';
import { type Page, Screen } from '../../../../app/Screen';
import { back, open } from '../../../../app/views';
import { html, pickList, searchBar, texts } from '../../../ui';

const t = texts('services', 'searchWarehouse');

interface Found {
  id?: number;
  name?: string;
  cName?: string;
  /** Where it leads. */
  url?: string;
}

/** Searches any endpoint that the opener names: `key` is the parameter that carries the text. */
export class SearchWarehouseController extends Screen {
  private text = '';
  /** Absent before the first reply. */
  private found?: Found[];

  /**
   * `found` becomes absent, not empty, so the view draws no list until a reply has come.
   */
  pageInit(_page: Page) {
    this.text = '';
    this.found = undefined;
  }

  private async typed(text: string) {
    this.text = text;
    this.update();
    const { url, key } = this.page.query;
    // Without an endpoint or a parameter name the text is still shown, but nothing is requested.
    if (!url || !key) return;
    const reply = await rest.getJSON<Found[]>({ url, params: { [key]: text } });
    // Replies may come out of order: once "ab" is typed, a late one for "a" is dropped. A failed
    // request leaves the rows before it in place.
    if (text !== this.text || !reply) return;
    this.found = Array.isArray(reply.data) ? reply.data : [];
    this.update();
  }

  view() {
    const cancel = () => back();
    // The entry itself is the row's key, which gives `choose` its `url`.
    const rows = this.found?.map((item) => ({ key: item, name: item.name ?? item.cName ?? '' }));
    return html`
      <header class="navbar search-head">
        ${searchBar({ value: this.text, typed: (text) => void this.typed(text) })}
        <button class="navbar-link" @click=${cancel}>${t('取消')}</button>
      </header>
      <div class="page-content">
        <div class="card-title">${t('搜索结果')}</div>
        ${rows ? pickList({ rows, choose: ({ key }) => key.url && void open(key.url) }) : ''}
      </div>`;
  }
}
publish({ searchWarehouseController: SearchWarehouseController });
