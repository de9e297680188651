import { type Page, type PageQuery, Screen } from '../../app/Screen';
import { back } from '../../app/views';
import { html, navbar, nothing, type PickRow, pickList, searchBar, type TemplateResult } from '../ui';

/** A screen with one list, of which the first row tapped is handed back. */
export abstract class PickScreen<Item> extends Screen {
  /** Absent until they have been loaded. */
  protected items?: Item[];
  protected keyword = '';
  private failed = false;
  private tapped?: Item;
  private latest = 0;

  protected abstract title(): string;
  /** Answers nothing when the server refused or didn't answer. */
  protected abstract fetch(): Promise<Item[] | undefined>;
  protected abstract row(item: Item): Omit<PickRow, 'key'>;
  protected abstract result(item: Item): PageQuery;
  protected emptyText?(): string;
  /** The items that the search finds, where there is one. */
  protected find?(items: Item[], keyword: string): Item[];

  pageInit(_page: Page) {
    this.items = undefined;
    this.keyword = '';
    this.tapped = undefined;
    void this.load();
  }

  /** Loads the list; the one on the screen stays until the new one is there. */
  protected async load() {
    this.latest += 1;
    const request = this.latest;
    this.failed = false;
    const items = await this.fetch();
    if (request !== this.latest) return;
    this.failed = !items && !this.items;
    this.items = items ?? this.items;
    this.update();
  }

  protected typed(text: string) {
    this.keyword = text;
    this.update();
  }

  protected entered?(): void;

  protected choose(item: Item) {
    if (this.tapped) return;
    this.tapped = item;
    this.update();
    void back(this.result(item));
  }

  protected foot(): TemplateResult | typeof nothing {
    return nothing;
  }

  protected list(several = false): TemplateResult {
    const found = this.items && this.find ? this.find(this.items, this.keyword.trim()) : this.items;
    const retry = () => {
      this.failed = false;
      this.update();
      void this.load();
    };
    return pickList({
      rows: found?.map((item) => {
        const row = this.row(item);
        return { key: item, ...row, chosen: this.tapped ? this.tapped === item : row.chosen };
      }),
      choose: ({ key }) => this.choose(key as Item),
      several,
      emptyText: this.items?.length === 0 ? this.emptyText?.() : undefined,
      retry: this.failed ? retry : undefined,
    });
  }

  view() {
    const search = () =>
      searchBar({ value: this.keyword, typed: (text) => this.typed(text), entered: () => this.entered?.() });
    return html`
      ${navbar({ title: this.title() })}
      ${this.find ? search() : nothing}
      <div class="page-content">${this.list()}</div>
      ${this.foot()}`;
  }
}
