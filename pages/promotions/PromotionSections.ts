/*
 * Loads promotions on construction and draws those that have products as sections below each
 * other. A finished load calls changed, so that the owning screen draws again and view can choose
 * between failure, skeleton, empty notice and sections.
 */
import {
  createRef,
  empty,
  html,
  icon,
  loadFailed,
  manySegments,
  ref,
  skeletonRows,
  type TemplateResult,
  texts,
  when,
} from '../../services/ui';
import { fetchPromotions, openPromotion, type Promotion } from './promotionLists';

const t = texts('pages', 'promotionSections');

/** Promotions below each other, each with the first of its products, and a menu that leads to them. */
export class PromotionSections {
  /**
   * Undefined until a reply has come and again after a failed load; an empty array means that the
   * reply held none.
   */
  private promotions?: Promotion[];
  private failed = false;
  private chosen?: Promotion;
  private readonly sections = createRef();

  constructor(
    private readonly ids: string[],
    private readonly changed: () => void,
  ) {
    void this.load();
  }

  /** Whether there are several to tell apart. */
  get areSeveral(): boolean {
    return (this.promotions?.length ?? 0) > 1;
  }

  private async load() {
    this.failed = false;
    this.promotions = await fetchPromotions(this.ids);
    this.failed = !this.promotions;
    // Undefined when no promotion has products; view then returns the empty notice before the menu
    // could read it.
    this.chosen = this.withProducts()[0];
    this.changed();
  }

  private withProducts = () => (this.promotions ?? []).filter(({ products }) => products.length > 0);

  /**
   * Needs the sections to have been drawn. The place among the promotions with products picks the
   * child element, so the element behind the ref may hold nothing but the sections, in the same
   * order. If A and C have products and B has none, C is child 1.
   */
  private choose(promotion: Promotion) {
    this.chosen = promotion;
    this.changed();
    // At once: in older browsers the menu's own movement would end this one.
    this.sections.value!.children[this.withProducts().indexOf(promotion)]!.scrollIntoView();
  }

  view(products: (promotion: Promotion) => TemplateResult, hasHeads: boolean): TemplateResult {
    if (this.failed) return loadFailed(() => this.loadAgain());
    if (!this.promotions) return skeletonRows();
    const shown = this.withProducts();
    if (shown.length === 0) return empty({ icon: icon('badge-percent'), text: t('啊哦，暂无相关促销信息～') });
    const menu = () =>
      manySegments({
        items: shown.map((promotion) => ({ value: promotion, text: promotion.name })),
        value: this.chosen!,
        choose: (promotion) => this.choose(promotion),
      });
    return html`
      ${when(this.areSeveral, () => html`<div class="promotion-menu">${menu()}</div>`)}
      <div ${ref(this.sections)}>
        ${shown.map(
          (promotion) => html`
            <section class="promotion-section">${when(hasHeads, () => heading(promotion))} ${products(promotion)}</section>`,
        )}
      </div>`;
  }

  /**
   * load resets the failure before it first waits, and promotions is still unset after a failed
   * load, so this update already shows the skeleton instead of the failure.
   */
  private loadAgain() {
    void this.load();
    this.changed();
  }
}

const heading = (promotion: Promotion) => html`
  <header class="promotion-heading">
    <h2>${promotion.name}</h2>
    <button class="link soft" @click=${() => openPromotion(promotion)}>${t('更多')}${icon('chevron-right')}</button>
  </header>`;
