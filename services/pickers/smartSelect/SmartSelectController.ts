/*
 * Loads a list from the opener's endpoint, lets it be filtered by typing, and hands back the
 * tapped entry. In a cascade each choice loads the next level with its value as the parent, and
 * the choices made so far tell which level is showing. A tap is shown for a moment before it
 * counts; loading another list or leaving the page withdraws it.
 */
import { publish } from '../../../app/pageLoader';
import { rest } from '../../../app/rest';
import { type Page, Screen } from '../../../app/Screen';
import { back, currentPage } from '../../../app/views';
import { html, navbar, pickList, searchBar, texts } from '../../ui';
import { bankLogo, logoAddress } from './bankLogo';
import { type Entry, type SmartSelectQuery, toEntries } from './entries';

const t = texts('services', 'smartSelect');

/** How long the tick shows before the choice is handed back. */
const TICK_SHOWN = 500;

/** A list from any endpoint that the opener names: a single choice, or one for each level of a cascade. */
export class SmartSelectController extends Screen {
  private query: SmartSelectQuery = {};
  /** Absent while they load, and when that has failed. */
  private entries?: Entry[];
  /**
   * Present only after a load has failed; it repeats that load with the same parameters.
   */
  private retry?: () => void;
  /**
   * While set, further taps are ignored and this entry alone has the tick.
   */
  private tapped?: Entry;
  /**
   * Its length is the index of the level being shown, so it has to be emptied at each opening.
   */
  private chosen: Entry[] = [];
  private keyword = '';

  pageInit(page: Page) {
    this.query = page.query;
    this.chosen = [];
    void this.load(this.query.httpParams);
  }

  private levels(): string[] {
    // One address becomes a list of one, and a missing address an empty list.
    return [this.query.serverUrl ?? []].flat();
  }

  private async load(params: Record<string, unknown> = {}) {
    const url = this.levels()[this.chosen.length];
    // Without an endpoint the list is empty at once; with one it is undefined, which stands for
    // loading.
    this.entries = url ? undefined : [];
    this.retry = undefined;
    this.tapped = undefined;
    this.keyword = '';
    this.update();
    if (!url) return;
    const { page } = this;
    const { method = 'GET' } = this.query;
    const reply = await (method === 'GET' ? rest.getJSON({ url, params }) : rest.postData({ url, params }));
    // A reply for a page that has since been replaced must not fill the new one.
    if (page !== this.page) return;
    const { selectValue, isOptional } = this.query;
    // The empty choice is ticked only when the opener named no present value. It is offered even
    // if the reply holds no data.
    const none = isOptional ? [{ value: '', name: t('无'), checked: selectValue === undefined, item: {} }] : [];
    if (reply) this.entries = [...none, ...(reply.data ? toEntries(reply.data, url, this.query, logoAddress) : [])];
    else this.retry = () => void this.load(params);
    this.update();
  }

  private choose(entry: Entry) {
    if (this.tapped) return;
    this.tapped = entry;
    this.update();
    const { page } = this;
    setTimeout(() => {
      // Both can have changed during the delay: another load or the removal of the page clears
      // `tapped`, and another page may lie on top.
      if (this.tapped === entry && page === currentPage()) this.take(entry);
    }, TICK_SHOWN);
  }

  private take(entry: Entry) {
    const { container, backOnSelect } = this.query;
    // Here the value is a single text, along with the server's record. Without `backOnSelect` it
    // is a list with one value for each level, even if there is just one.
    if (backOnSelect) {
      void back({ container, value: entry.value, name: entry.name, _data: entry.item });
      return;
    }
    this.chosen.push(entry);
    if (this.chosen.length < this.levels().length) {
      void this.load({ parentId: entry.value });
      return;
    }
    // Commas inside names become spaces. Choosing "A,B" with value 3 and then "C" with value 5
    // gives the name "A B C" and the values 3 and 5 as texts.
    const name = this.chosen.map((item) => item.name.replaceAll(',', ' ')).join(' ');
    void back({ container, value: this.chosen.map((item) => item.value), name });
  }

  beforeRemove() {
    this.tapped = undefined;
  }

  view() {
    // An empty keyword is part of every name, so it keeps all entries. While `entries` is
    // undefined, so are the rows.
    const rows = this.entries
      ?.filter((entry) => entry.name.toLowerCase().includes(this.keyword.trim().toLowerCase()))
      .map((entry) => ({
        key: entry,
        name: entry.name,
        picture: entry.cPhoneImage ? bankLogo(entry.cPhoneImage) : undefined,
        chosen: this.tapped ? this.tapped === entry : entry.checked,
      }));
    const typed = (text: string) => {
      this.keyword = text;
      this.update();
    };
    return html`
      ${navbar({ title: this.query.pageTitle ?? t('请选择') })}
      ${searchBar({ value: this.keyword, typed })}
      <div class="page-content">${pickList({ rows, choose: (row) => this.choose(row.key), retry: this.retry })}</div>`;
  }
}
publish({ SmartSelectController });
