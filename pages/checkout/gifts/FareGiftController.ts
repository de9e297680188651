/*
 * Lets the user choose the gifts of his order on a private copy and hands that copy back when he
 * confirms. pageInit makes the copy and picks the first promotion that is open to choice; view
 * draws that promotion through stepCards, which calls back into this class as its GiftActions.
 * Each change is written straight into the copy, marks its promotion as chosen by the user and
 * draws again. Finishing first checks the limits of the marked promotions, then closes the unsaved
 * form and goes back with the finished order.
 */
import { publish } from '../../../app/pageLoader';
import { type Page, Screen } from '../../../app/Screen';
import { orderingFor } from '../../../app/session';
import { back } from '../../../app/views';
import { giftGroupsOf, giftMoney, giftNumber } from '../../../records/giftCount';
import { roundMoney } from '../../../records/money';
import type { Order, OrderDetailGroup, OrderGiveaway, OrderGiveawayGroup } from '../../../records/order';
import { chooseSku } from '../../../services/goods/chooser/chooseSku';
import { chosenListButton, totalBar } from '../../../services/goods/totalBar';
import { pickProducts } from '../../../services/pickers/products/pickProducts';
import { documentBelow, endWriting, UnsavedForm } from '../../../services/screens/UnsavedForm';
import {
  confirm,
  empty,
  html,
  icon,
  type Layer,
  manySegments,
  navbar,
  oneAtATime,
  openSheet,
  texts,
  toast,
  when,
} from '../../../services/ui';
import { inOrderCurrency } from '../amounts';
import { chosenGiftRows } from './chosenGiftRows';
import {
  addGifts,
  asShown,
  chosenGifts,
  copyForGifts,
  finishGifts,
  isOffered,
  promotionOverLimit,
  promotionsOf,
  removeGift,
  replaceSku,
} from './giftChanges';
import { type GiftActions, promotionHead, promotionName, stepCards } from './giftRows';

const t = texts('pages', 'fareGift');

/** The gifts that an order has earned, where the user may choose. He gets a copy of the order back with his choice. */
export class FareGiftController extends Screen implements GiftActions {
  private order?: Order;
  private shown?: OrderDetailGroup;
  /**
   * Holds the card keys by identity, so it works only as long as the objects of the same copy are
   * drawn.
   */
  private readonly folded = new Set<object>();
  private list?: Layer;
  private readonly unsaved = new UnsavedForm<Order | undefined>();

  pageInit(page: Page) {
    const { orderInfo } = page.query;
    this.order = orderInfo && copyForGifts(orderInfo);
    // If open() gives something back, its two lists replace those of the fresh copy, while the
    // rest of the order still comes from the query.
    const left = this.unsaved.open(documentBelow(page, this.order?.oOrderDetailGroups, this.order?.oOrderDetails));
    if (left) {
      const { oOrderDetailGroups, oOrderDetails } = left;
      Object.assign(this.order!, { oOrderDetailGroups, oOrderDetails });
    } else endWriting(page.url);
    this.unsaved.typed(this.order);
    // Must come after the lists may have been replaced, or the tab would point at a promotion that
    // is no longer in the order. It is undefined where nothing is offered, and view then shows the
    // empty note.
    this.shown = this.offered[0];
    this.folded.clear();
  }

  beforeRemove(page: Page) {
    if (page === this.page) this.unsaved.close();
  }

  override update() {
    // The whole drawing runs inside inOrderCurrency, so the amounts in it are written while the
    // order's currency applies.
    inOrderCurrency(this.order, () => super.update());
  }

  private get promotions(): OrderDetailGroup[] {
    // Read anew from the order each time, so that changed lists are seen at once.
    return this.order ? promotionsOf(this.order) : [];
  }

  private get offered(): OrderDetailGroup[] {
    return this.promotions.filter(isOffered);
  }

  private show(promotion: OrderDetailGroup) {
    this.shown = promotion;
    this.update();
    // Comes after the update, so that the promotion just drawn starts at its top instead of where
    // the last one was scrolled to.
    this.page.container.querySelector('.page-content')!.scrollTop = 0;
  }

  isFolded(step: object): boolean {
    return this.folded.has(step);
  }

  fold(step: object) {
    // Set.delete tells whether the key was there: if it was, the card is now open, otherwise it is
    // added and folds.
    if (!this.folded.delete(step)) this.folded.add(step);
    this.update();
  }

  /** The promotion goes by the user's choice from now on. */
  private changed(promotion = this.shown!) {
    // Without this mark promotionOverLimit would pass over the promotion, however much was chosen.
    promotion.bUserSelected = true;
    this.update();
  }

  setQuantity(gift: OrderGiveaway, quantity: string) {
    // Stays the text that was typed; finishGifts turns it into a number.
    gift.iQuantity = quantity;
    this.changed();
  }

  remove(gift: OrderGiveaway) {
    removeGift(this.order!, this.shown!, gift);
    this.changed();
  }

  readonly changeSku = oneAtATime(async (gift: OrderGiveaway) => {
    const { order } = this;
    const { iProductId: id, bizProductId, iSkuId } = gift;
    const sku = await chooseSku({ id, bizProductId }, iSkuId);
    // The page may have been opened with another order while the chooser was up. The gift then
    // belongs to the old copy, so the answer is dropped, as it is when the same SKU is chosen.
    if (!sku || sku.id === iSkuId || order !== this.order) return;
    replaceSku(gift, sku);
    this.changed();
  });

  readonly pick = oneAtATime(async (group: OrderGiveawayGroup) => {
    const { iAgentId, bizId, salesOrgId } = this.order!;
    // The group's position among the groups of all promotions, counted from 0, is passed on in
    // place of the group itself.
    const held = this.promotions.flatMap(giftGroupsOf).indexOf(group);
    const products = await pickProducts({ held, iAgentId, bizId, salesOrgId, isOrder: true });
    // Leaving without a product doesn't mark the promotion as chosen by the user.
    if (!products?.length) return;
    addGifts(group, products);
    this.changed();
  });

  private openList() {
    const actions = {
      clear: (promotion: OrderDetailGroup) => this.clearPromotion(promotion),
      remove: (promotion: OrderDetailGroup, gift: OrderGiveaway) => this.clear(promotion, [gift]),
    };
    // Title, action and content are functions that read the promotions when they are called, and
    // the content sets the order's currency for itself because it isn't part of view().
    this.list = openSheet({
      title: () => t('已选清单包含'),
      action: () => html`<button class="link" @click=${() => this.clearAll()}>${t('全部清空')}</button>`,
      content: () => inOrderCurrency(this.order, () => chosenGiftRows(this.promotions, actions)),
    });
  }

  private async clearAll() {
    if (!(await confirm(t('是否要全部清除选择？')))) return;
    this.list?.close();
    // Promotions that the user may not choose from keep their gifts.
    for (const promotion of this.offered) this.clear(promotion);
  }

  private async clearPromotion(promotion: OrderDetailGroup) {
    if (await confirm(t('是否要清除该促销下的赠品？'))) this.clear(promotion);
  }

  /** The purchased product itself is only taken off the list of gifts, never cleared. */
  private clear(promotion: OrderDetailGroup, gifts = chosenGifts(promotion)) {
    // The gift stays in its group with 0, so its row remains and can be raised again; remove() is
    // what takes it out.
    for (const gift of gifts.filter(({ bOriginal }) => !bOriginal)) gift.iQuantity = 0;
    // Looks at all promotions, so a purchased product that is still granted keeps the list open.
    if (this.promotions.flatMap(chosenGifts).length === 0) this.list?.close();
    this.changed(promotion);
  }

  private readonly finish = oneAtATime(async () => {
    const order = this.order!;
    const shown = this.shown!;
    // Confirming counts as choosing, even if nothing was touched here, so the limit is checked for
    // this promotion too.
    shown.bUserSelected = true;
    const tooMany = promotionOverLimit(order);
    if (tooMany) {
      // If the excess is in another promotion, its tab is opened; if it is in this one, the page
      // keeps its scroll position.
      if (tooMany !== shown) this.show(tooMany);
      toast(t('赠品数量已经超过限制'), 'tips');
      return;
    }
    // Reached only when no limit is exceeded, so a refused confirmation leaves the form open.
    this.unsaved.close();
    await back({ order: finishGifts(order) });
  });

  view() {
    const { offered, shown } = this;
    const items = offered.map((promotion) => ({ value: promotion, text: promotionName(promotion) }));
    const tabs = () => manySegments({ items, value: shown!, choose: (promotion) => this.show(promotion) });
    const nothing = () => empty({ icon: icon('gift'), text: t('没有可以选择的赠品') });
    return html`
      ${navbar({ title: t('赠品'), note: orderingFor() })}
      ${when(offered.length > 1, tabs)}
      <div class="page-content">
        ${shown ? html`${promotionHead(shown)}${stepCards(shown, this)}` : nothing()}
      </div>
      ${when(shown, () => this.bar())}`;
  }

  private bar() {
    const gifts = this.promotions.flatMap(chosenGifts).map(asShown);
    // Counts products, not SKUs: SKU 21 and SKU 22 of product 2 make one kind.
    const kinds = new Set(gifts.map(({ iProductId }) => iProductId)).size;
    return totalBar({
      left: chosenListButton(kinds, () => this.openList()),
      amount: roundMoney(giftMoney(gifts)),
      note: t('{0}种 {1}件', kinds, giftNumber(gifts)),
      button: { text: t('确定'), tapped: this.finish },
    });
  }
}
publish({ fareGiftController: FareGiftController });
