/*
 * Draws the goods of an order at checkout and turns what the user does there into changes of that
 * order. Quantities, prices and gifts go through `checkout.change`, which is told the kind of
 * change, while remarks go through `checkout.edit`. What is typed in a field waits in `typed` and
 * reaches the order when the field is left. Prices and promotion gifts are opened after the
 * checkout has settled, because they build on the result of earlier changes. Goods taken out may
 * move on to the cart, at once or by way of `checkout.forCart`.
 */
import { option } from '../../../app/options';
import { actsForCompany } from '../../../app/session';
import type { Order, OrderDetail } from '../../../records/order';
import type { SkuLineItem } from '../../../records/product';
import { leastOf, type QuantityPair, type QuantityProblem, startPair } from '../../../records/quantityPair';
import { LineTicks, lineTool } from '../../../services/documents/LineTicks';
import { addToCart } from '../../../services/goods/orderRequests';
import { pickProducts } from '../../../services/pickers/products/pickProducts';
import { writeRemarks } from '../../../services/pickers/remarks/writeRemarks';
import {
  busy,
  confirm,
  DrawnRows,
  html,
  icon,
  oneAtATime,
  type TemplateResult,
  texts,
  toast,
  when,
} from '../../../services/ui';
import { amountOf } from '../amounts';
import type { Checkout } from '../checkout';
import { editsPrices, hasFreight, isFixed } from '../conditions';
import type { OrderDefines } from '../defines/OrderDefines';
import { chooseGifts, editPackage } from '../subScreens';
import { editAmount } from './editAmount';
import { addProducts, changeLine, removeLines, replacePackage, setPackageCount } from './lineChanges';
import { setQuantity } from './lineQuantities';
import { type LineActions, type LineState, lineRows, packageKey, rulesOf } from './lineRows';
import { formatDetailData, type PackageView } from './lineView';
import { setAmount } from './priceEdits';

const t = texts('pages', 'orderLines');

/** Puts goods into the cart that have been taken out of an order. */
export const moveToCart = (items: SkuLineItem[]) => addToCart(items, { done: t('移入购物车成功') });

/** The goods of the order being written. */
export class OrderLines implements LineActions {
  private readonly drawn: DrawnRows;
  private isFolded = false;
  private readonly ticks: LineTicks;
  /**
   * Key of the field opened last: the `idKey` of a line or the `packageKey` of a package.
   */
  private opened?: string;
  /** What is being typed in a field, until that is left. */
  private typed?: QuantityPair;

  constructor(
    private readonly checkout: Checkout,
    private readonly defines: OrderDefines,
    /** Draws the screen. */
    private readonly update: () => void,
  ) {
    this.ticks = new LineTicks(update);
    this.drawn = new DrawnRows(update);
  }

  /**
   * Read anew at each use, so that code running after an `await` gets the order the checkout holds
   * by then.
   */
  private get order(): Order {
    return this.checkout.order;
  }

  openField(key: string) {
    this.opened = key;
    this.update();
  }

  /**
   * The typed value is kept in any case, but the screen is drawn again just for the field that is
   * open.
   */
  private type(key: string, quantity: QuantityPair) {
    this.typed = quantity;
    if (key === this.opened) this.update();
  }

  /**
   * Reading also clears, so leaving a field twice, or leaving it without typing, finds nothing and
   * changes nothing.
   */
  private takeTyped(): QuantityPair | undefined {
    const { typed } = this;
    this.typed = undefined;
    return typed;
  }

  typeQuantity({ idKey }: OrderDetail, quantity: QuantityPair) {
    this.type(idKey, quantity);
  }

  /** A line of which there is to be nothing goes; one whose field was only emptied stays as it was. */
  leaveQuantity(line: OrderDetail, problem?: QuantityProblem) {
    const quantity = this.takeTyped();
    if (!quantity) return;
    // Three outcomes follow for a field left with nothing in it. With a minimum, the line goes
    // back to the starting quantity of its rules. Without one, a typed '0' removes the line, while
    // '' merely draws the old quantity again. Any other quantity goes on to `change` as it was
    // typed, even after the message about the minimum.
    const rules = rulesOf(line);
    const isNothing = problem === 'missing';
    if (problem === 'belowMinimum' || (isNothing && rules.minimum)) {
      toast(t('数量不能低于最小起订量{0}', leastOf(rules)), 'tips');
    }
    if (isNothing && rules.minimum) this.change(line, startPair(rules));
    else if (!isNothing) this.change(line, quantity);
    else if (quantity.main && Number(quantity.main) === 0) this.remove(new Set([line.idKey]));
    else this.update();
  }

  /**
   * The quantity and the clearing of the line's defines belong to one change, so the order is not
   * passed on with one done and the other still to do.
   */
  private change({ idKey }: OrderDetail, quantity: QuantityPair) {
    this.checkout.change('lines', (order) => {
      setQuantity(order, idKey, quantity);
      this.defines.clear(order, idKey);
    });
  }

  /**
   * The count is wrapped as the main quantity of a pair, so that packages and lines can share
   * `typed`; `packageKey` tells their fields apart.
   */
  typeCount(view: PackageView, text: string) {
    this.type(packageKey(view), { main: text });
  }

  leaveCount({ group }: PackageView) {
    const typed = this.takeTyped();
    if (!typed) return;
    const minimum = group.iMinOrderQuantity || 1;
    // An empty text, '0' or one that is no number counts as 1. With a minimum of 3, typing '2'
    // shows the message and sets 3; without a minimum, '0' quietly becomes 1.
    const count = Number(typed.main) || 1;
    if (count < minimum) toast(t('不能低于最小起订套数'), 'tips');
    this.checkout.change('lines', (order) => setPackageCount(order, group.index, Math.max(count, minimum)));
  }

  readonly editPrice = oneAtATime(async ({ idKey }: OrderDetail) => {
    await busy(this.checkout.settled());
    // A price goes by the amount of its line. One that was refused can be typed again.
    if (this.checkout.awaits('lines')) return;
    // The line is looked up by its key after the wait, since changes replace line records. If it
    // has gone meanwhile, no dialog opens and nothing changes.
    const line = this.order.oOrderDetails.find((one) => one.idKey === idKey);
    const amount = line && (await editAmount(this.order, line));
    if (amount) this.checkout.change('prices', (order) => setAmount(order, idKey, amount));
  });

  editDefines(line: OrderDetail) {
    void this.defines.editLine(line);
  }

  /**
   * The inner `editPackage` is the imported screen, not this field. It gets the package's lines in
   * the shape it expects, each carrying the package's id and number of sets.
   */
  readonly editPackage = oneAtATime(async ({ group, entries }: PackageView) => {
    const { iComPromotionGroupId, iGroupQuantity } = group;
    const lines = entries.flatMap((entry) => entry.lines);
    const edited = await editPackage(
      lines.map(({ iSKUId, iQuantity, iAuxUnitQuantity, bizId, salesOrgId }) => ({
        iSKUId,
        iQuantity,
        iAuxUnitQuantity,
        iComPreGroupId: iComPromotionGroupId,
        iGroupQuantity,
        bizId,
        saleOrgId: salesOrgId,
      })),
    );
    // The key of the first line tells `replacePackage` which package was meant when the order
    // holds the same one twice. Without an answer from the screen the order stays as it is.
    if (edited) this.checkout.change('lines', (order) => replacePackage(order, lines[0]?.idKey, edited));
  });

  private readonly add = oneAtATime(async (type?: 'chooseGift') => {
    const { order } = this;
    const { iAgentId, bizId, salesOrgId } = order;
    // The gifts of promotions change by themselves.
    const held = order.oOrderDetails
      .filter(({ cOrderProductType, bUserAddGiveaway }) => cOrderProductType !== 'GIFT' || bUserAddGiveaway)
      .map(({ iSKUId, iQuantity }) => [iSKUId, Number(iQuantity)]);
    // Without a `type` this picks ordinary goods for the order; 'chooseGift' picks gifts to be
    // added by hand. `held` tells the picker which SKUs the order has already, and how many of
    // each.
    const products = await pickProducts({ held, iAgentId, bizId, salesOrgId, order, type, isOrder: !type });
    if (!products?.length) return;
    const isBack = ({ iSKUId }: SkuLineItem) =>
      products.some(({ lsProductSkus }) => lsProductSkus.some(({ id }) => id === iSKUId));
    // Goods picked again after being deleted must leave the list for the cart, or they would end
    // up both in the order and in the cart. The match is by SKU, across all earlier deletions.
    this.checkout.forCart = this.checkout.forCart.map((items) => items.filter((item) => !isBack(item)));
    this.checkout.change('lines', (current) => addProducts(current, products));
  });

  private readonly chooseGifts = oneAtATime(async () => {
    // Gifts go by the prices on their way; those that were refused can be chosen again.
    await busy(this.checkout.settled());
    if (this.checkout.awaits('lines')) return;
    const chosen = await chooseGifts(this.order);
    // The chosen fields are laid over the order; fields that `chosen` does not name keep their
    // values.
    if (chosen) this.checkout.change('promotions', (order) => Object.assign(order, chosen));
  });

  private readonly writeRemarks = oneAtATime(async () => {
    const remarks = await writeRemarks({ orderInfo: this.order });
    if (!remarks) return;
    this.checkout.edit((order) => {
      for (const { idKey, val } of remarks) {
        // `changeLine` gives the line a new record, by which its row notices the new remark.
        changeLine(order, idKey!, (line) => {
          line.cMemo = val;
        });
      }
    });
  });

  tick(lines: OrderDetail[]) {
    this.ticks.toggle(lines.map(({ idKey }) => idKey));
  }

  /**
   * Declining the question leaves the ticks as they are. After consent they are cleared first,
   * then the lines go, and what was removed is the source for the cart.
   */
  private readonly deleteTicked = oneAtATime(async (ticked: ReadonlySet<string>) => {
    if (!(await confirm(t('是否确定要删除该商品？')))) return;
    this.ticks.choose(false);
    const removed = this.remove(ticked);
    // The cart knows no presales: their goods would be ordinary ones there.
    if (actsForCompany() || !option('PRODUCTRETURNSHOPPINGCART') || this.order.presaleId) return;
    // Gifts, rebates and other lines that are not plain sales are left out: the order loses them
    // without the cart gaining them.
    const items = removed
      .filter(({ cOrderProductType }) => cOrderProductType === 'SALE')
      .map(({ iSKUId, iQuantity, iAuxUnitQuantity = null, bizId, bizProductId, iProductId, salesOrgId }) => ({
        ...{ iSKUId, iQuantity, iAuxUnitQuantity, bizId, bizProductId, iProductId, salesOrgId },
        saleOrgId: salesOrgId,
      }));
    // An order that has a number already keeps the goods waiting in `forCart`, one list for each
    // deletion, from which `add` can strike them again. For an order without a number they go into
    // the cart right away.
    if (this.order.cOrderNo) this.checkout.forCart.push(items);
    else await moveToCart(items);
  });

  /**
   * The answer is filled in by the callback, so this needs `checkout.change` to run it before
   * returning. If it ran later, the caller would get an empty list and nothing would reach the
   * cart.
   */
  private remove(idKeys: ReadonlySet<string>): OrderDetail[] {
    let removed: OrderDetail[] = [];
    this.checkout.change('lines', (order) => {
      removed = removeLines(order, idKeys);
    });
    return removed;
  }

  view(): TemplateResult {
    const { order } = this;
    const businesses = formatDetailData(order, actsForCompany());
    // The goods inside packages are counted one by one: a package of 3 entries beside 2 loose ones
    // makes 5.
    const count = businesses.reduce(
      (sum, { packages, entries }) =>
        packages.reduce((all, packed) => all + packed.entries.length, sum) + entries.length,
      0,
    );
    // A user who has cleared all gifts may change his mind.
    const mayChooseGifts = order.oOrderDetailGroups?.length
      ? order.oOrderDetailGroups.some(({ bCanChangeGiveaway }) => bCanChangeGiveaway)
      : order.oOrderDetails.some(({ cOrderProductType }) => cOrderProductType === 'GIFT');
    const giftBar = () => html`
      <section class="card">
        <button class="cell" @click=${this.chooseGifts}>
          ${icon('gift')}<span class="cell-text">${t('您已满足获赠条件')}</span>${t('去选择')}${icon('chevron-right')}
        </button>
      </section>`;
    return html`
      ${when(mayChooseGifts, giftBar)}
      <section class="card order-lines ${this.checkout.isPriced ? '' : 'unpriced'}">
        ${this.head(count)} ${when(!this.isFolded, () => html`${this.rows(businesses)}${this.foot()}`)}
      </section>`;
  }

  private head(count: number) {
    const toggle = () => {
      this.isFolded = !this.isFolded;
      this.update();
    };
    const tools = () => html`
      ${this.ticks.tool(count > 0)}
      ${when(!this.order.presaleId, () => lineTool(icon('plus'), t('添加商品'), () => this.add()))}`;
    return html`
      <header class="card-title line-head">
        <span class="line-heading">${t('货品清单')}(${count})</span>
        ${when(!isFixed(this.order), tools)}
        ${this.isFolded ? lineTool(icon('chevron-down'), t('展开'), toggle) : lineTool(icon('chevron-up'), t('收起'), toggle)}
      </header>`;
  }

  private rows(businesses: ReturnType<typeof formatDetailData>) {
    const { order } = this;
    // One state for all rows of this drawing. The rows call back through `this`, which is passed
    // along as their `LineActions`.
    const state: LineState = {
      fixed: isFixed(order),
      priced: editsPrices(order),
      isNew: !order.cOrderNo,
      hasDefines: this.defines.hasLineFields,
      ticked: this.ticks.ticked,
      opened: this.opened,
      typed: this.typed,
    };
    let above = 0;
    const parts = businesses.map((business) => {
      // The limit of drawn rows is shared by all businesses in turn. With a limit of 20 and
      // businesses of 12 and 30 loose entries, the first is given 20 and the second 20 - 12 = 8. A
      // business beyond the limit gets 0, never a negative number. Entries inside packages do not
      // use up the limit.
      const count = Math.max(this.drawn.count - above, 0);
      above += business.entries.length;
      const { bizName, freight: fReight } = business.biz;
      const supplier = () => html`
        <header class="line-title line-supplier">
          ${icon('store')}<b>${bizName}</b>${when(hasFreight(order), () => t('(运费：{0})', amountOf({ fReight }, 'fReight')))}
        </header>`;
      // The supplier's name and freight are shown just when there is more than one business to
      // tell apart.
      return html`${when(businesses.length > 1, supplier)}${lineRows(business, count, state, this)}`;
    });
    return html`${parts}${this.drawn.more(above)}`;
  }

  private foot() {
    const hasLines = this.order.oOrderDetails.length > 0;
    // Whether gifts may be added by hand. This is apart from the method `chooseGifts`, which opens
    // the choice of gifts that promotions grant.
    const chooseGifts = actsForCompany() && option('USERSELECTGIVEAWAY') && !isFixed(this.order);
    const gifts = () => html`
      <button class="link" @click=${() => this.add('chooseGift')}>${icon('gift')}${t('选择赠品')}</button>`;
    const remarks = () => html`
      <button class="link" @click=${this.writeRemarks}>${icon('message-square-text')}${t('添加商品备注')}</button>`;
    const tools = () => html`
      <footer class="line-foot">${when(chooseGifts, gifts)}${when(hasLines, remarks)}</footer>`;
    // An order without lines shows the note and can still offer gifts, but no remarks, as there is
    // no line to write them on.
    return html`
      ${when(!hasLines, () => html`<p class="cell cell-note">${t('请添加要结算的商品')}</p>`)}
      ${when(hasLines || chooseGifts, tools)}`;
  }

  /** Takes the place of the screen's lower bar while lines are being chosen to be deleted. */
  bar(): TemplateResult | undefined {
    // Gifts that promotions brought cannot be chosen for deletion; those added by hand can, but
    // just by someone acting for the company.
    const lines = this.order.oOrderDetails.filter(
      ({ cOrderProductType, bUserAddGiveaway }) =>
        cOrderProductType !== 'GIFT' || (bUserAddGiveaway && actsForCompany()),
    );
    return this.ticks.bar(
      lines.map(({ idKey }) => idKey),
      this.deleteTicked,
    );
  }
}
