/*
 * Shows one card for each combination that the page query carries, and publishes the controller.
 * The combination whose id the query names starts unfolded; a tap on a card's button folds or
 * unfolds it and redraws the page. A folded card shows pictures, an open one lists the products
 * and then the gifts. The set of open combinations is the only state kept here.
 */
import { publish } from '../../app/pageLoader';
import { Screen } from '../../app/Screen';
import { open } from '../../app/views';
import type { Numeric } from '../../records/decimal';
import type { Giveaway } from '../../records/promotion';
import { goodsLine } from '../../services/goods/goodsLine';
import { detailAddress } from '../../services/goods/productView';
import type { Combination } from '../../services/goods/promotions/promotionTexts';
import { combinationPictures } from '../../services/goods/promotions/promotionView';
import { html, icon, navbar, nothing, texts, when } from '../../services/ui';

const t = texts('pages', 'combinePromotion');

/** What the combination promotions of a product consist of. */
export class CombinePromotionController extends Screen {
  /**
   * Membership goes by object identity, so the query has to keep handing out the same combination
   * objects.
   */
  private opened = new Set<Combination>();

  pageInit() {
    const { id } = this.page.query;
    this.opened = new Set(this.combinations.filter((combination) => combination.id === id));
  }

  private get combinations(): Combination[] {
    return this.page.query.data ?? [];
  }

  private toggle(combination: Combination) {
    // delete returns false for a combination that wasn't open, and only then is it added.
    if (!this.opened.delete(combination)) this.opened.add(combination);
    this.update();
  }

  view() {
    return html`
      ${navbar({ title: t('组合促销') })}
      <div class="page-content">
        ${this.combinations.map((combination, index) => this.card(combination, index + 1))}
      </div>`;
  }

  private card(combination: Combination, position: number) {
    const isOpen = this.opened.has(combination);
    // A function, so that rows are built for open cards only. Each gift in a group shows the
    // group's iGiveawayNum, while a product shows its own consumerSpending.
    const rows = () => html`
      ${combination.products.map((product) => this.row(product, product.consumerSpending))}
      ${combination.gifts.map(({ lsGiveaways = [], iGiveawayNum }) =>
        lsGiveaways.map((gift) => this.row(gift, iGiveawayNum, true)),
      )}`;
    return html`
      <section class="card">
        <button class="cell" aria-expanded=${isOpen ? 'true' : 'false'} @click=${() => this.toggle(combination)}>
          <span class="cell-text">${t('组合{0}', position)}</span>${icon(isOpen ? 'chevron-up' : 'chevron-down')}
        </button>
        ${isOpen ? rows() : html`<div class="package-pictures">${combinationPictures(combination)}</div>`}
      </section>`;
  }

  private row({ oProduct, oSku }: Giveaway, quantity: Numeric | undefined, isGift = false) {
    if (!oProduct) return nothing;
    return html`
      <article class="package-product">
        ${goodsLine({
          name: oProduct.cName,
          picture: oProduct.imgUrl,
          specification: oSku?.cSpecDescription,
          note: when(isGift, () => html`<span class="tag red">${t('赠品')}</span>`),
          quantity: html`<div class="goods-note">X${quantity}</div>`,
          open: () => void open(detailAddress(oProduct)),
        })}
      </article>`;
  }
}
publish({ CombinePromotionController });
