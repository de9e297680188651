/*
 * Joins a search bar and a paged list in a side panel. An entered keyword restarts the list, whose
 * changes redraw the panel, and a tapped row closes it and goes to the caller. The keyword lives
 * in this call alone, so each opening starts without one.
 */
import { html, icon, repeat } from './html';
import type { Layer } from './layers';
import { empty } from './navbar';
import { type ListPage, PagedList, pagedContent } from './pagedList';
import { type PickRow, pickCell, searchBar } from './pickList';
import { openSidePanel } from './sidePanel';
import { texts } from './texts';
import { toast } from './toast';

const t = texts('services', 'listPanel');

interface ListPanelOptions<Row extends PickRow> {
  title: string;
  placeholder: string;
  fetchPage: (page: number, keyword: string) => Promise<ListPage<Row> | undefined>;
  choose: (row: Row) => void;
  /** The list is too long to be shown without a keyword: says so. */
  needsKeyword?: string;
}

/** Shows a long list with a search over a panel, to choose one of its rows. */
export function openListPanel<Row extends PickRow>(options: ListPanelOptions<Row>): void {
  const { title, placeholder, fetchPage, choose, needsKeyword } = options;
  let searched = '';
  // While a needed keyword is absent, an empty page with a total of 0 stands in for the request.
  const list = new PagedList<Row>(
    async (page) => (searched || !needsKeyword ? fetchPage(page, searched) : { rows: [], total: 0 }),
    () => panel.update(),
    ({ key }) => key,
  );
  // The hint pops up only when an empty search follows an empty one. `searched` has to be set
  // before the restart, because the fetch reads it.
  const search = (text: string) => {
    if (!text && !searched && needsKeyword) toast(needsKeyword, 'tips');
    searched = text;
    void list.restart();
  };
  const pick = (row: Row) => {
    panel.close();
    choose(row);
  };
  const rows = (found: Row[]) => html`
    <div class="card">${repeat(
      found,
      (row) => row,
      (row) => pickCell(row, () => pick(row)),
    )}</div>`;
  const panel: Layer = openSidePanel({
    title,
    isList: true,
    content: () => html`
      ${searchBar({ value: searched, placeholder, entered: search })}
      ${pagedContent({
        list,
        rows,
        empty: empty({
          icon: icon('search-x'),
          text: searched || !needsKeyword ? t('没有找到相关信息,请您重新搜索!') : needsKeyword,
        }),
      })}`,
  });
  // Comes last because the list redraws through `panel`, which can't be read before it is
  // assigned.
  void list.restart();
}
