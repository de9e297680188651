import type { Params } from '../../app/request';
import { rest } from '../../app/rest';
import { Screen } from '../../app/Screen';
import {
  empty,
  html,
  icon,
  type ListPage,
  navbar,
  type PagedList,
  pagedContent,
  showError,
  type TemplateResult,
  texts,
  when,
} from '../ui';

const t = texts('services', 'recordListScreen');

interface Words {
  title: string;
  icon: TemplateResult;
  none: string;
}

/** Reads a list that the server has no pages for; nothing when it did not come: the user has been told. */
export async function fetchWhole<Row>(url: string, params?: Params): Promise<ListPage<Row> | undefined> {
  const reply = await rest.getJSON<Row[] | null>({ url, params, isAwaited: true, error: showError });
  return reply && { rows: reply.data ?? [], total: reply.data?.length ?? 0 };
}

/** All records of one kind that the supplier keeps, as they are now whenever the user comes to them. */
export abstract class RecordListScreen<Row> extends Screen {
  protected abstract readonly list: PagedList<Row>;

  protected abstract words(): Words;
  protected abstract rows(rows: Row[]): TemplateResult;
  protected abstract add(): void;

  protected get mayAdd(): boolean {
    return true;
  }

  pageInit() {
    this.list.rows = undefined;
  }

  afterFromPageBack() {
    void this.list.renew();
  }

  view() {
    const { title, none, icon: sign } = this.words();
    const add = () => html`
      <button class="navbar-link" aria-label=${t('新增')} @click=${() => this.add()}>${icon('plus')}</button>`;
    return html`
      ${navbar({ title, right: html`${when(this.mayAdd, add)}` })}
      ${pagedContent({
        list: this.list,
        rows: (rows) => this.rows(rows),
        empty: empty({ icon: sign, text: none }),
        end: '',
      })}`;
  }
}
