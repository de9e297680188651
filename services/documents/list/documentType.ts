import type { FilterRow, FilterValues, RangeRow } from '../../filters/filterForm';
import type { ListPage, TemplateResult } from '../../ui';
import { texts } from '../../ui/texts';

const t = texts('services', 'documentType');

export const ALL = 'all';

/** What a list of documents asks the server for. */
export interface DocumentQuery {
  /** The code of the tab. */
  tab: string;
  page: number;
  pageSize: number;
  filter: FilterValues;
  /** The supplier, where a dealer has chosen one of several. */
  bizId?: number;
  /** The organisation that sells: a manager's choice, or that of the customer for whom he orders. */
  orgId?: number;
}

export interface DocumentTab {
  code: string;
  text: string;
  /** Under which name the server counts what waits there. */
  count?: string;
}

export const allTab = (): DocumentTab => ({ code: ALL, text: t('全部') });

/** One kind of documents, as a list shows it. */
// biome-ignore lint/suspicious/noExplicitAny: each kind draws the rows that it has fetched itself
export interface DocumentType<Row = any> {
  key: string;
  /** In the menu. */
  name: string;
  /** Over the list, unless it was chosen from the menu. */
  title?: string;
  tabs: DocumentTab[];
  /** Under which name the server counts its documents; absent: nothing is counted. */
  voucher?: string;
  filter?: {
    /** Drawn anew each time: they follow what the tenant has switched on. */
    rows: () => FilterRow[];
    /** The days that are preset. */
    days?: RangeRow['fields'];
  };
  /** Absent unless the user may make one. */
  create?: () => void;
  fetchPage: (query: DocumentQuery) => Promise<ListPage<Row> | undefined>;
  /** The document's number. */
  keyOf: (row: Row) => string;
  card: (row: Row) => TemplateResult;
}

/** What all lists have in common of a kind of documents. */
export type DocumentBasics<Row> = Pick<DocumentType<Row>, 'key' | 'name' | 'title' | 'tabs' | 'keyOf' | 'card'>;
