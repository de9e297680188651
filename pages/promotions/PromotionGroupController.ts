/*
 * Shows promotions as strips of product cards, each under its heading and with a button to the
 * whole promotion. PromotionSections loads them and calls strip for each one it draws.
 */
import { publish } from '../../app/pageLoader';
import { Screen } from '../../app/Screen';
import { productCard } from '../../services/goods/productCard';
import { html, icon, navbar, texts } from '../../services/ui';
import { PromotionSections } from './PromotionSections';
import { openPromotion, type Promotion } from './promotionLists';

const t = texts('pages', 'promotionGroup');

/** All promotions that run now. */
export class PromotionGroupController extends Screen {
  private sections!: PromotionSections;

  pageInit() {
    // An empty list of ids asks for all promotions, not for none.
    this.sections = new PromotionSections([], () => this.update());
  }

  view() {
    return html`
      ${navbar({ title: t('促销大全') })}
      <div class="page-content">${this.sections.view(strip, true)}</div>`;
  }
}
publish({ PromotionGroupController });

/**
 * openPromotion passes on only id and name, so the page that opens from here has no banner.
 */
const strip = (promotion: Promotion) => html`
  <div class="promotion-strip">
    ${promotion.products.map(productCard)}
    <button class="promotion-rest" @click=${() => openPromotion(promotion)}>${icon('circle-arrow-right')}${t('查看更多')}</button>
  </div>`;
