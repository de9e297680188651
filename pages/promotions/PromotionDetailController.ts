/*
 * Lists the products of the one promotion that the query names, page by page. The PagedList gets
 * its rows from fetchPromoted and is given update as its callback, and view hands the same list to
 * pagedContent to be drawn.
 */
import { publish } from '../../app/pageLoader';
import { Screen } from '../../app/Screen';
import type { Product } from '../../records/product';
import { productGrid, productKey } from '../../services/goods/productCard';
import { empty, html, icon, navbar, PagedList, pagedContent, texts } from '../../services/ui';
import { promotionBanner } from './promotionBanner';
import { fetchPromoted } from './promotionLists';

const t = texts('pages', 'promotionDetail');

/** All products of one promotion. */
export class PromotionDetailController extends Screen {
  private list!: PagedList<Product>;

  pageInit() {
    const { promotionId } = this.page.query;
    this.list = new PagedList(
      (page) => fetchPromoted(String(promotionId), page),
      () => this.update(),
      productKey,
    );
    // The first load is started but not awaited, so view has to cope with a list that has no rows
    // yet.
    void this.list.refresh();
  }

  view() {
    const { promotionName, promotionImgUrl } = this.page.query;
    return html`
      ${navbar({ title: promotionName ?? '' })}
      ${pagedContent({
        list: this.list,
        head: html`${promotionBanner(promotionImgUrl)}`,
        rows: productGrid,
        empty: empty({ icon: icon('badge-percent'), text: t('啊哦，暂无相关促销信息～') }),
      })}`;
  }
}
publish({ PromotionDetailController });
