import { cache } from '../../../app/cache';
import { rest } from '../../../app/rest';
import { router } from '../../../app/router';
import { type Page, Screen } from '../../../app/Screen';
import { orderingFor, session } from '../../../app/session';
import { dayRange, type FilterValues, type QuickRange } from '../../filters/filterForm';
import { openFilter } from '../../filters/openFilter';
import {
  chips,
  empty,
  html,
  icon,
  navbar,
  PagedList,
  pagedContent,
  repeat,
  segments,
  showError,
  texts,
  titleMenu,
  when,
} from '../../ui';
import { ALL, type DocumentType } from './documentType';

const t = texts('services', 'documentList');

interface Supplier {
  id: number;
  name: string;
}

/** What the user was looking at when he left. */
interface RememberedSearch {
  selectedOrderType: string;
  orderState: string;
  filter: FilterValues;
}

/** A tall phone shows more of them. */
const pageSize = () => (screen.height < 1300 ? 7 : Math.ceil(screen.height / 184));

/** Lists documents of several kinds, each with its tabs and its filter. */
export abstract class DocumentListScreen extends Screen {
  private list!: PagedList<unknown>;
  private types: DocumentType[] = [];
  private type!: DocumentType;
  private title = '';
  private tab = ALL;
  /** What each kind is searched for. */
  private filters: Record<string, FilterValues | undefined> = {};
  private suppliers: Supplier[] = [];
  private supplierId?: number;
  /** How many documents wait, as the server names its counts. */
  private counts: Record<string, number> = {};

  /** The kinds that the user may choose from, at least one. `asked` is the key of the one that he was led to. */
  protected abstract documentTypes(asked?: string): DocumentType[];
  /** Where the search outlives the screen. */
  protected abstract readonly memory: 'orderListSearchParams' | 'orderManageSearchParams';
  /** How far back the lists begin. */
  protected abstract readonly period: QuickRange;

  pageInit({ query }: Page) {
    this.list = new PagedList(
      (page) => this.fetchPage(page),
      () => this.update(),
    );
    this.suppliers = [];
    this.supplierId = undefined;
    this.filters = {};
    const remembered = cache.get(this.memory) as RememberedSearch | undefined;
    const key = remembered?.selectedOrderType ?? query.selectedOrderType;
    this.types = this.documentTypes(key);
    this.show(this.types.find((type) => type.key === key) ?? this.types[0]!, remembered);
    void this.load();
  }

  /** The document that was open may have changed, and others with it. */
  afterFromPageBack() {
    if (this.list.rows) this.renew();
  }

  /** Loads again what the user sees, and leaves him at his place. */
  protected renew() {
    void this.list.renew();
    void this.loadCounts();
  }

  private show(type: DocumentType, remembered?: RememberedSearch) {
    this.type = type;
    this.title = type.title ?? type.name;
    this.tab = type.tabs.find(({ code }) => code === remembered?.orderState)?.code ?? ALL;
    this.filters[type.key] = remembered?.filter ?? {
      ...this.filters[type.key],
      ...(type.filter && dayRange(type.filter.days, this.period)),
    };
    this.counts = {};
  }

  private async load() {
    const { list } = this;
    if (session.context?.isShowOrgs) await this.loadSuppliers();
    if (list !== this.list) return;
    void this.loadCounts();
    await list.restart();
  }

  private async loadSuppliers() {
    const url = router.HTTP_ORGINAZATION_GETLIST;
    const reply = await rest.getJSON<Supplier[] | null>({ url, error: showError });
    const { insteadAgent } = session;
    this.suppliers = (reply?.data ?? []).filter(({ id }) => !insteadAgent || id === insteadAgent.bizId);
    this.supplierId = insteadAgent?.bizId ?? this.suppliers[0]?.id;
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

  private fetchPage(page: number) {
    const { type, tab, supplierId: bizId } = this;
    const filter = this.filters[type.key] ?? {};
    cache.set(this.memory, { selectedOrderType: type.key, orderState: tab, filter } satisfies RememberedSearch);
    return type.fetchPage({ tab, page, pageSize: pageSize(), filter, bizId, orgId: session.insteadAgent?.orgId });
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

  private readonly chooseSupplier = (id: number) => {
    this.supplierId = id;
    void this.list.restart();
  };

  private readonly openFilter = () => {
    const { type } = this;
    openFilter({
      rows: type.filter!.rows(),
      values: this.filters[type.key] ?? {},
      done: (values) => {
        this.filters[type.key] = values;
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
          ${when(
            filter,
            () => html`
              <button class="navbar-link" aria-label=${t('筛选')} @click=${this.openFilter}>${icon('list-filter')}</button>`,
          )}`,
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
        head: html`${when(this.suppliers.length > 1, () => this.supplierChips())}`,
        rows: (rows) =>
          html`${repeat(
            rows,
            (row) => type.keyOf(row),
            (row) => type.card(row),
          )}`,
        empty: this.empty(),
      })}`;
  }

  private supplierChips() {
    return html`
      <div class="document-suppliers">
        ${chips({
          items: this.suppliers.map(({ id, name }) => ({ value: id, text: name })),
          isOn: (id) => id === this.supplierId,
          tapped: this.chooseSupplier,
        })}
      </div>`;
  }

  private empty() {
    const isSearched = Object.values(this.filters[this.type.key] ?? {}).some((field) => field?.value);
    return isSearched
      ? empty({ icon: icon('search-x'), text: t('啊哦，没有找到相关单据~'), note: t('请换个搜索条件试试') })
      : empty({ icon: icon('file-text'), text: t('啊哦，您还没有相关的单据信息～') });
  }
}
