/*
 * Publishes a screen around a single GoodsList: pageInit must create it before view can draw its
 * title, filter button and content, the list calls update whenever it changes, and coming back
 * from another page renews the rows.
 */
import { publish } from '../../app/pageLoader';
import { Screen } from '../../app/Screen';
import { html, navbar } from '../../services/ui';
import { GoodsList } from './GoodsList';
import { channelProductList, type ListedProduct } from './productList';

const PAGE_SIZE = 10;

/** What others sell through the company. */
export class ChannelProductController extends Screen {
  private list!: GoodsList<ListedProduct>;

  pageInit() {
    this.list = new GoodsList(channelProductList(), PAGE_SIZE, () => this.update());
    void this.list.rows.restart();
  }

  afterFromPageBack() {
    void this.list.renew();
  }

  view() {
    return html`
      ${navbar({ title: this.list.view.name, right: this.list.filterButton() })}
      ${this.list.content()}`;
  }
}
publish({ ChannelProductController });
