import { type FilterRow, type FilterValues, isFiltered } from '../../services/filters/filterForm';
import { filterButton, openFilter } from '../../services/filters/openFilter';
import { empty, icon, type ListPage, PagedList, pagedContent, type TemplateResult, texts } from '../../services/ui';

const t = texts('corpPages', 'goodsList');

export interface Pager {
  page: number;
  pageSize: number;
}

/** One of the lists in which a manager looks up the supplier's goods. */
export interface GoodsView<Row = unknown> {
  name: string;
  /** Who may see it. */
  right: string;
  filter: () => FilterRow[];
  /** What it is searched for before the user has chosen anything. */
  values?: FilterValues;
  fetchPage: (pager: Pager, filter: FilterValues) => Promise<ListPage<Row> | undefined>;
  rows(rows: Row[]): TemplateResult;
  /** What tells rows apart, where the server says it; otherwise all that they hold. */
  keyOf?(row: Row): unknown;
}

/** A view while it is on screen, with what the user has searched it for. */
export class GoodsList<Row> {
  readonly rows: PagedList<Row>;
  private filter: FilterValues;

  constructor(
    readonly view: GoodsView<Row>,
    pageSize: number,
    changed: () => void,
  ) {
    this.filter = view.values ?? {};
    this.rows = new PagedList(
      (page) => view.fetchPage({ page, pageSize }, this.filter),
      changed,
      view.keyOf ?? JSON.stringify,
    );
  }

  /** The user comes back to his place in the list: what it shows may have changed. */
  async renew(): Promise<void> {
    await this.rows.comeBack();
  }

  private isSearched(): boolean {
    return isFiltered(this.filter, this.view.values);
  }

  filterButton(): TemplateResult {
    const done = (values: FilterValues) => {
      this.filter = values;
      void this.rows.restart();
    };
    const filter = () => openFilter({ rows: this.view.filter(), values: this.filter, done });
    return filterButton(filter, this.isSearched());
  }

  content(): TemplateResult {
    return pagedContent({
      list: this.rows,
      rows: (rows) => this.view.rows(rows),
      empty: this.isSearched()
        ? empty({ icon: icon('search-x'), text: t('啊哦，没有找到相关信息～'), note: t('请换个搜索条件试试') })
        : empty({ icon: icon('package-open'), text: t('啊哦，您还没有相关的信息～') }),
    });
  }
}
