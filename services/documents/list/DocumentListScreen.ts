import { cache } from '../../../app/cache';
import { rest } from '../../../app/rest';
import { router } from '../../../app/router';
import { type Page, Screen } from '../../../app/Screen';
import { orderingFor, session } from '../../../app/session';
import type { Seller } from '../../business/sellers';
import {
  dayRange,
  type FilterValues,
  isFiltered,
  noDays,
  type QuickRange,
  quickRange,
  valueIn,
} from '../../filters/filterForm';
import { filterButton, openFilter } from '../../filters/openFilter';
import {
  chips,
  empty,
  html,
  icon,
  navbar,
  PagedList,
  pagedContent,
  pagedRows,
  patiently,
  segments,
  showError,
  texts,
  titleMenu,
  when,
} from '../../ui';
import { ALL, type DocumentQuery, type DocumentType } from './documentType';

const t = texts('services', 'documentListScreen');

/** What the user has searched a kind of documents for. */
interface Searched {
  filter: FilterValues;
  /** He has left the days as they were preset: they follow the calendar, for the client may stay open for days. */
  hasPresetDays?: boolean;
  /** The tab on which the preset days are none: what waits there is shown however old it is. */
  undatedTab?: string;
}

/** What the user was looking at when he left, or to what another screen leads him. */
interface RememberedSearch extends Partial<Searched> {
  selectedOrderType?: string;
  /** The code of the tab. Screens that lead to receipts have a name of their own for it. */
  orderState?: string;
  receiptState?: string;
}

/** A tall phone shows more of them. */
const pageSize = () => (screen.height < 1300 ? 7 : Math.ceil(screen.height / 184));

/** A last day that is today isn't kept: tomorrow the list shall show what is new then. */
const untilNow = (filter: FilterValues, [, until]: string[] = []): FilterValues =>
  until && valueIn(filter, until) === quickRange('week')[1] ? { ...filter, [until]: undefined } : filter;

/** Servers may give no more rows than this at once, whatever they are asked for. */
const MOST_ROWS = 100;

/** Lists documents of several kinds, each with its tabs and its filter. */
export abstract class DocumentListScreen extends Screen {
  private list!: PagedList<unknown>;
  private types: DocumentType[] = [];
  private type!: DocumentType;
  private title = '';
  private tab = ALL;
  /** By the kinds' keys. */
  private searched: Record<string, Searched | undefined> = {};
  private sellers: Seller[] = [];
  private sellerId?: number;
  private homeOrg?: number;
  /** How many documents wait, as the server names its counts. */
  private counts: Record<string, number> = {};

  /** The kinds that the user may choose from, at least one. `asked` is the key of the one that he was led to. */
  protected abstract documentTypes(asked?: string): DocumentType[];
  /** Where the search outlives the screen. */
  protected abstract readonly memory: 'orderListSearchParams' | 'orderManageSearchParams' | 'receiptListSearchParams';
  /** How far back the lists begin. */
  protected abstract readonly period: QuickRange;
  /** Whose documents the user looks at, one seller or organisation at a time; none where he has no choice. */
  protected abstract sellersToChoose(): Promise<Seller[]>;
  /** What the lists are asked for beside what the user searches. */
  protected abstract scopeOf(type: DocumentType, sellerId?: number): Pick<DocumentQuery, 'bizId' | 'orgId'>;

  pageInit({ query }: Page) {
    this.list = new PagedList(
      (page, pages) => this.fetchPage(page, pages),
      () => this.update(),
    );
    this.sellers = [];
    this.sellerId = undefined;
    this.searched = {};
    // Who was led to a kind of documents sees that one, whatever he has looked at before.
    const { selectedOrderType, defaultNav } = query;
    const search: RememberedSearch = selectedOrderType
      ? { selectedOrderType, orderState: defaultNav }
      : (cache.get(this.memory) ?? {});
    const asked = search.selectedOrderType;
    this.types = this.documentTypes(asked);
    const type = this.types.find(({ key }) => !asked || key === asked);
    // A search among documents that he may not see means nothing to others.
    if (type) this.show(type, search);
    else this.show(this.types[0]!);
    void this.load();
  }

  /** The document that was open may have changed, and others with it. */
  afterFromPageBack() {
    const { rows, failed, loading } = this.list;
    if (failed && !rows) {
      void this.load();
    } else if ((rows || loading) && this.homeOrg !== session.context?.currentOrg?.id) {
      this.followHome();
      void this.loadCounts();
      void this.list.restart();
    } else if (rows) {
      void this.renew();
    }
  }

  /** A manager goes on with the organisation that he has chosen on his home screen. */
  private followHome() {
    this.homeOrg = session.context?.currentOrg?.id;
    this.sellerId = (this.sellers.find(({ id }) => id === this.homeOrg) ?? this.sellers[0])?.id;
  }

  /** Loads again what the user sees, and leaves him at his place. */
  protected renew(): Promise<boolean> {
    void this.loadCounts();
    return this.list.renew(Math.floor(MOST_ROWS / pageSize()));
  }

  private show(type: DocumentType, { orderState, receiptState, ...search }: RememberedSearch = {}) {
    this.type = type;
    this.title = type.title ?? type.name;
    this.tab = type.tabs.find(({ code }) => code === (orderState ?? receiptState))?.code ?? ALL;
    // Who comes back to a kind finds its days preset again, and what else he has searched there.
    const { filter = this.searched[type.key]?.filter ?? {}, hasPresetDays = !search.filter, undatedTab } = search;
    this.searched[type.key] = { filter, hasPresetDays, undatedTab };
    this.counts = {};
  }

  private get preset(): FilterValues {
    const days = this.type.filter?.days;
    if (!days) return {};
    const isUndated = this.tab === this.searched[this.type.key]!.undatedTab;
    return isUndated ? noDays(days) : dayRange(days, this.period);
  }

  private get filter(): FilterValues {
    const { filter, hasPresetDays } = this.searched[this.type.key]!;
    return hasPresetDays ? { ...filter, ...this.preset } : filter;
  }

  /** For the server, preset days have no end: the phone's clock may be behind. */
  private get asked(): FilterValues {
    const { type, filter } = this;
    const [, until] = (this.searched[type.key]!.hasPresetDays && type.filter?.days) || [];
    return until ? { ...filter, [until]: undefined } : filter;
  }

  private async load() {
    const { list, page } = this;
    const isHere = () => list === this.list && page.container.isConnected;
    const sellers = await patiently(this.sellersToChoose(), () => {
      if (isHere()) void list.restart();
    });
    if (!isHere()) return;
    this.sellers = sellers;
    this.followHome();
    void this.loadCounts();
    await list.restart();
  }

  private async loadCounts() {
    const { type } = this;
    if (!type.voucher) return;
    const reply = await rest.getJSON<Record<string, number> | null>({
      url: router.HTTP_ORDER_GETORDERSTATUSCOUNTS,
      params: { voucher: type.voucher, orgId: session.insteadAgent?.orgId },
      error: showError,
    });
    if (!reply || type !== this.type) return;
    this.counts = reply.data ?? {};
    this.update();
  }

  private fetchPage(page: number, pages: number) {
    const { type, tab, asked: filter } = this;
    const search: RememberedSearch = {
      selectedOrderType: type.key,
      orderState: tab,
      ...this.searched[type.key],
    };
    cache.set(this.memory, search);
    const scope = this.scopeOf(type, this.sellerId);
    return type.fetchPage({ tab, page, pageSize: pageSize() * pages, filter, ...scope });
  }

  private readonly chooseType = (index: number) => {
    const type = this.types[index]!;
    this.show(type);
    this.title = type.name;
    void this.list.restart();
    void this.loadCounts();
  };

  private readonly chooseTab = (code: string) => {
    this.tab = code;
    void this.list.restart();
  };

  private readonly chooseSeller = (id: number) => {
    this.sellerId = id;
    void this.list.restart();
  };

  private readonly openFilter = () => {
    const { type, filter: values, preset } = this;
    openFilter({
      rows: type.filter!.rows(),
      values,
      done: (filter) => {
        const hasPresetDays = Object.keys(preset).every((day) => valueIn(filter, day) === valueIn(preset, day));
        this.searched[type.key] = {
          ...this.searched[type.key],
          filter: untilNow(filter, type.filter?.days),
          hasPresetDays,
        };
        void this.list.restart();
      },
    });
  };

  view() {
    const { type, list, tab, counts } = this;
    const { filter, create } = type;
    const names = this.types.map(({ name }) => name);
    return html`
      ${navbar({
        title: names.length > 1 ? titleMenu(this.title, names, this.types.indexOf(type), this.chooseType) : this.title,
        note: orderingFor(),
        right: html`
          ${when(create, () => html`<button class="navbar-link" aria-label=${t('新增')} @click=${create}>${icon('plus')}</button>`)}
          ${when(filter, () => filterButton(this.openFilter, isFiltered(this.filter, this.preset)))}`,
      })}
      ${segments({
        items: type.tabs.map(({ code, text, count = '' }) => ({
          value: code,
          text,
          waiting: counts[count] ? t('有{0}张待处理', counts[count]) : undefined,
        })),
        value: tab,
        choose: this.chooseTab,
      })}
      ${pagedContent({
        list,
        head: html`${when(this.sellers.length > 1, () =>
          chips({
            items: this.sellers.map(({ id, name }) => ({ value: id, text: name })),
            isOn: (id) => id === this.sellerId,
            tapped: this.chooseSeller,
            inOneRow: true,
          }),
        )}`,
        rows: (rows) => pagedRows(rows, type.keyOf, type.card),
        empty: this.empty(),
      })}`;
  }

  private empty() {
    return isFiltered(this.filter)
      ? empty({ icon: icon('search-x'), text: t('啊哦，没有找到相关单据~'), note: t('请换个搜索条件试试') })
      : empty({ icon: icon('file-text'), text: t('啊哦，您还没有相关的单据信息～') });
  }
}
