import { drawSafely, html, keyed, nothing, repeat, type TemplateResult } from './html';
import { skeletonRows } from './navbar';
import { loadFailed } from './pickList';
import { texts } from './texts';

const t = texts('services', 'pagedList');

export interface ListPage<Row> {
  rows: Row[];
  /** How many there are on all pages. */
  total: number;
  /** All that came, as it came, where the screen leaves out some of it. */
  received?: unknown[];
}

/**
 * Some servers give their last page again for every further one. After so many the list has ended: once may be due to new
 * rows, which move the others on.
 */
const REPEATS = 2;

/** The rows of a list that the server sends page by page. Replies that come too late are dropped. */
export class PagedList<Row> {
  /** Absent until the first page has arrived. */
  rows?: Row[];
  total = 0;
  loading = false;
  failed = false;
  /** The user has asked for the first page again and sees that it is on its way. */
  refreshing = false;
  /** The last page that is there. */
  private page = 0;
  /** The page asked for last. */
  private asked = 0;
  private latest = 0;
  private hidden = 0;
  /** What came with the last page. */
  private last: unknown[] = [];
  /** How often that has come again. */
  private repeats = 0;
  private renewal?: Promise<boolean>;

  constructor(
    /** Fetches a page, counted from 1, as long as so many usual ones; nothing when that failed. */
    private readonly fetchPage: (page: number, pages: number) => Promise<ListPage<Row> | undefined>,
    protected readonly changed: () => void,
    /** Tells rows apart: one that comes again on the next page is left out. */
    private readonly keyOf: (row: Row) => unknown = (row) => row,
  ) {}

  get complete(): boolean {
    return this.rows !== undefined && this.rows.length + this.hidden >= this.total;
  }

  /** Begins anew, with the old rows gone from the screen. */
  restart(): Promise<void> {
    this.rows = undefined;
    return this.refresh();
  }

  /** Loads the first page again; the old rows stay until it is there. Silently, nothing moves meanwhile. */
  refresh(silently = false): Promise<void> {
    return this.load(1, !silently);
  }

  /**
   * Loads again, unseen, all pages that are there: the user comes back to his place in the list. One request may ask for
   * `most` of them. Answers whether they have come; who is overtaken by another renewal waits for that.
   */
  renew(most = 1): Promise<boolean> {
    const renewal: Promise<boolean> = this.readAgain(most).then(
      (haveCome) => haveCome ?? (renewal !== this.renewal && this.renewal!),
    );
    this.renewal = renewal;
    return renewal;
  }

  /** Answers nothing when something else has been asked for since. */
  private async readAgain(most: number): Promise<boolean | undefined> {
    if (!this.rows) {
      await this.refresh();
      return !this.failed;
    }
    this.latest += 1;
    const request = this.latest;
    this.loading = true;
    this.refreshing = false;
    const requests = Math.ceil(this.page / most);
    const each = Math.ceil(this.page / requests);
    const replies = await Promise.all(Array.from({ length: requests }, (_, index) => this.fetchPage(index + 1, each)));
    if (request !== this.latest) return undefined;
    this.loading = false;
    const pages = replies.filter((reply) => reply !== undefined);
    const haveCome = pages.length === replies.length;
    if (haveCome) {
      this.failed = false;
      this.page = requests * each;
      this.rows = undefined;
      for (const page of pages) this.take(page);
    } else {
      // Whoever is near the end asks for more again.
      this.rows = this.rows.slice();
    }
    if (this.rows?.length === 0 && !this.complete) await this.load(this.page + 1);
    else this.changed();
    return haveCome && !this.failed;
  }

  /** The user comes back to the list: loads again what he saw, or what had failed. A first page on its way is enough. */
  async comeBack(): Promise<void> {
    if (this.rows || this.failed) await this.renew();
  }

  async more(): Promise<void> {
    if (!this.loading && !this.failed && this.rows && !this.complete) await this.load(this.page + 1);
  }

  async retry(): Promise<void> {
    await this.load(this.asked);
  }

  private async load(page: number, refreshing = false): Promise<void> {
    this.latest += 1;
    const request = this.latest;
    this.asked = page;
    this.refreshing = refreshing;
    this.loading = true;
    this.failed = false;
    const asked = this.fetchPage(page, 1);
    this.changed();
    const reply = await asked;
    if (request !== this.latest) return;
    this.loading = false;
    this.failed = !reply;
    if (reply) {
      if (page === 1) this.rows = undefined;
      this.page = page;
      this.take(reply);
      if (reply.rows.length === 0 && !this.complete) return this.load(page + 1, refreshing);
    }
    this.changed();
  }

  private take({ rows, total, received = rows }: ListPage<Row>): void {
    const before = this.rows ?? [];
    // A row without a key stands for itself.
    const keyOf = (row: Row) => (row && this.keyOf(row)) ?? row;
    const textOf = (row: unknown) => JSON.stringify(keyOf(row as Row));
    const last = this.last;
    const comesAgain =
      this.rows !== undefined &&
      received.length === last.length &&
      received.every((row, index) => textOf(row) === textOf(last[index]));
    this.last = received;
    this.repeats = comesAgain ? this.repeats + 1 : 0;
    const known = new Set(before.map(keyOf));
    const added = comesAgain ? [] : rows.filter((row) => !known.has(keyOf(row)));
    this.hidden = received.length - added.length + (this.rows ? this.hidden : 0);
    this.rows = [...before, ...added];
    // An empty page ends the list, whatever its total says.
    const hasEnded = received.length === 0 || this.repeats >= REPEATS;
    this.total = hasEnded ? this.rows.length + this.hidden : total;
  }
}

const PULL = 64;

/** Loads the first page again when the list is pulled down. */
function pullHandlers(list: PagedList<unknown>) {
  let start: number | undefined;
  let pulled = 0;
  const move = (content: HTMLElement, distance: number) => {
    pulled = distance;
    content.style.setProperty('--pulled', `${Math.min(distance / 2, PULL)}px`);
    content.classList.toggle('pull-ready', distance / 2 >= PULL);
  };
  return {
    touchstart(event: TouchEvent) {
      const content = event.currentTarget as HTMLElement;
      start = content.scrollTop <= 0 ? event.touches[0]!.clientY : undefined;
    },
    touchmove(event: TouchEvent) {
      if (start !== undefined) move(event.currentTarget as HTMLElement, Math.max(0, event.touches[0]!.clientY - start));
    },
    touchend(event: TouchEvent) {
      if (pulled / 2 >= PULL) void list.refresh();
      move(event.currentTarget as HTMLElement, 0);
      start = undefined;
    },
  };
}

/** Draws each row once: a new one moves the others on, and the last of a page comes again with the next one. */
export const pagedRows = <Row>(
  rows: Row[],
  keyOf: (row: Row) => unknown,
  draw: (row: Row) => TemplateResult,
): TemplateResult =>
  html`${repeat(
    new Map(rows.map((row) => [keyOf(row) ?? row, row])),
    ([key]) => key,
    ([, row]) => draw(row),
  )}`;

interface PagedContentOptions<Row> {
  list: PagedList<Row>;
  /** Draws the rows; called only when there are some. */
  rows: (rows: Row[]) => TemplateResult;
  /** Shown when there are none. */
  empty: TemplateResult;
  /** Above the rows, scrolling with them. */
  head?: TemplateResult | typeof nothing;
  loading?: TemplateResult;
  /** Under the last row when nothing more follows. */
  end?: string;
}

const handlers = new WeakMap<object, ReturnType<typeof pullHandlers>>();

/** The scrolling part of a page that shows a paged list, in all its states. */
export function pagedContent<Row>({ list, rows, empty, head, loading, end }: PagedContentOptions<Row>): TemplateResult {
  if (!handlers.has(list)) handlers.set(list, pullHandlers(list as PagedList<unknown>));
  const on = handlers.get(list)!;
  const retry = () => list.retry();
  const moreFailed = () => html`
    <div class="list-end">${t('加载失败')} <button class="link" @click=${retry}>${t('点击重试')}</button></div>`;
  const more = () =>
    keyed(list.rows, html`<more-rows @near=${() => list.more()}><div class="spinner small"></div></more-rows>`);
  const drawRows = (all: Row[]) => {
    try {
      return rows(all);
    } catch {
      return all.map((row) => drawSafely(() => rows([row])));
    }
  };
  const body = () => {
    if (!list.rows) return list.failed ? loadFailed(retry) : (loading ?? skeletonRows());
    if (list.rows.length === 0) return list.failed && !list.complete ? loadFailed(retry) : empty;
    const foot = list.failed
      ? moreFailed()
      : html`<div class="list-end">${list.complete ? (end ?? t('没有更多了哦~')) : more()}</div>`;
    return html`${drawRows(list.rows)}${foot}`;
  };
  return html`
    <div
      class="page-content"
      @touchstart=${on.touchstart}
      @touchmove=${{ handleEvent: on.touchmove, passive: true }}
      @touchend=${on.touchend}
    >
      <div class="pull-sign" aria-hidden="true">${list.loading && list.refreshing && list.rows ? html`<div class="spinner small"></div>` : nothing}</div>
      ${head ?? nothing}${body()}
    </div>`;
}
