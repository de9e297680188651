/*
 * Runs the add screen's logic with the action 'view' for one class, opens that form for changes
 * and loads the class again on coming back from it.
 */
import { publish } from '../../app/pageLoader';
import type { Page } from '../../app/Screen';
import { open } from '../../app/views';
import { TreeCommodityAddController } from './TreeCommodityAddController';

/** A class of products on a page of its own, which another one changes. */
export class TreeCommodityDetailController extends TreeCommodityAddController {
  override pageInit(page: Page) {
    // The page and its query are copied, so the caller's own objects keep the action they had.
    super.pageInit({ ...page, query: { ...page.query, action: 'view' } });
  }

  afterFromPageBack({ fromPage }: Page) {
    if (fromPage?.name === 'treeCommodityAdd') void this.load();
  }

  protected override edit = () => void open(`corpPages/treeCommodityAdd.html?action=edit&id=${this.page.query.id}`);
}
publish({ treeCommodityDetailController: TreeCommodityDetailController });
