/*
 * Shows the promotions whose ids come in the page's query, one after another below a banner.
 * Loading, the menu and the choice of what to draw are left to PromotionSections, which calls back
 * to have the screen updated.
 */
import { publish } from '../../app/pageLoader';
import { Screen } from '../../app/Screen';
import { productGrid } from '../../services/goods/productCard';
import { html, navbar } from '../../services/ui';
import { PromotionSections } from './PromotionSections';
import { promotionBanner } from './promotionBanner';

/** The promotions behind a picture of the home screen or of a class. */
export class BrandsPromotionController extends Screen {
  private sections!: PromotionSections;

  pageInit() {
    const ids = String(this.page.query.ids ?? '');
    // Splitting an empty string would give one blank id, so a query without ids passes an empty
    // list, which stands for all promotions.
    this.sections = new PromotionSections(ids ? ids.split(',') : [], () => this.update());
  }

  view() {
    const { title, imgUrl } = this.page.query;
    const { sections } = this;
    return html`
      ${navbar({ title: title ?? '' })}
      <div class="floating"><to-top></to-top></div>
      <div class="page-content">
        ${promotionBanner(imgUrl)}
        ${sections.view(({ products }) => productGrid(products), sections.areSeveral)}
      </div>`;
  }
}
publish({ BrandsPromotionController });
