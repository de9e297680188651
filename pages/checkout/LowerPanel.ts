/*
 * Draws the rows under an order's goods and turns what the user does there into changes of the
 * shared Checkout. Rebates, coupon, points and promotions go through its change method under a
 * named kind, while files, memos and the remark go through edit. What the customer may use comes
 * from the shared Allowances, which the panel reads and, where needed, asks again. Pricing puts
 * another order record into the checkout, so the choosers first wait for it to settle and then
 * read the order.
 */
import { actsForCompany, isStaff } from '../../app/session';
import { settings } from '../../app/settings';
import { FloatCalc } from '../../records/decimal';
import type { Order, PromotionOffer } from '../../records/order';
import { uploadInput } from '../../services/device/upload';
import { couponName } from '../../services/documents/couponName';
import { addMemo, loadMemos, memosView, remarkField } from '../../services/documents/memos';
import { OneTimePost } from '../../services/documents/OneTimePost';
import { money, signedMoney } from '../../services/goods/productView';
import {
  busy,
  html,
  icon,
  numberInput,
  oneAtATime,
  openSheet,
  pickCell,
  readAgain,
  type TemplateResult,
  texts,
  when,
} from '../../services/ui';
import { type Allowances, takesCoupons, takesRebates } from './Allowances';
import { amountOf } from './amounts';
import type { Checkout } from './checkout';
import { isFixed } from './conditions';
import { rebatesInUse, useRebates } from './orderRecord';
import { chooseCoupon, chooseRebates, editFiles } from './subScreens';

const t = texts('pages', 'lowerPanel');

/** Files are added by customers, and by managers who order for one. */
const takesFiles = (): boolean => (settings.runtime.env === 'q9x' ? !isStaff() : !actsForCompany());

/** A row with what is in force at its end. */
const choiceRow = (text: string, value: string | undefined, choose: () => void) => html`
  <button class="cell" @click=${choose}>
    <span class="cell-text">${text}</span><span class="cell-value">${value}</span>${icon('chevron-right')}
  </button>`;

/** What is taken off the whole order, its files and what the customer has to say: the rows under the goods. */
export class LowerPanel {
  /** How many points are used, while that is being typed. */
  private typedPoints?: string;

  /**
   * Keep no order in a field here: the record is replaced by pricing, so it has to be read from
   * checkout each time.
   */
  constructor(
    private readonly checkout: Checkout,
    private readonly allowances: Allowances,
    private readonly update: () => void,
  ) {}

  /**
   * Waits until it is known what suits the order as it is now. It may have no price because its rebates or its coupon
   * were refused: then they are what the user has to change.
   */
  private async settled() {
    // Prices come first because refresh remembers the record it was asked for. Asked earlier, it
    // would load answers for an order that is about to be replaced.
    await busy(this.checkout.settled());
    if (this.checkout.isPriced) await readAgain(this.allowances.refresh(this.checkout.order));
  }

  private readonly changeRebates = oneAtATime(async () => {
    await this.settled();
    // Read only now, as waiting may have brought in another record.
    const { order } = this.checkout;
    const rebates = await busy(this.allowances.rebatesFor(order));
    if (!rebates) return;
    const { orderMaxRebateMoney, orderCashMaxRebateMoney } = rebates;
    // Freight is left out of the amount that the chooser gets: 110 to pay with 10 of freight gives
    // 100. Missing amounts count as 0.
    const fPayMoney = FloatCalc.sub(order.fPayMoney ?? 0, order.fReight ?? 0);
    const choice = await chooseRebates({
      selectItems: { resultArray: rebatesInUse(order) },
      orderInfo: order,
      rebateControl: { orderMaxRebateMoney, orderCashMaxRebateMoney, fPayMoney },
    });
    // Works on the order that change hands over, not on the one read above, which may be outdated
    // by the time the chooser closes.
    if (choice) this.checkout.change('rebates', (current) => useRebates(current, choice.resultArray));
  });

  private readonly changeCoupon = oneAtATime(async () => {
    await this.settled();
    const { order: current } = this.checkout;
    const coupons = await busy(this.allowances.couponsFor(current));
    if (!coupons) return;
    const { usable, disable } = coupons;
    // On the order the coupon is known by couponPk, in the list by sn. Only the first coupon of
    // the order is looked at.
    const inUse = current.orderCoupons?.[0]?.couponPk;
    const marked = usable.map((coupon) => ({ ...coupon, isChecked: coupon.sn === inUse }));
    const choice = await chooseCoupon(current, { usable: marked, disable });
    // A selection without a coupon takes back the one in use, by emptying the list below. Without
    // isSelect nothing changes.
    if (!choice?.isSelect) return;
    this.checkout.change('coupon', (order) => {
      order.orderCoupons = choice.coupon ? [choice.coupon] : [];
    });
  });

  /**
   * Passes no error handler, so a failed request for the points is shown, unlike the silent retry
   * that Allowances makes after a load.
   */
  private readonly askForPoints = oneAtATime(() =>
    busy(this.allowances.loadPoints(this.checkout.order, { isAwaited: true })),
  );

  /**
   * While text is held here it wins over the order's own points, so a redraw doesn't overwrite the
   * typing. Undefined gives the field back to the order.
   */
  private typePoints(text: string | undefined) {
    this.typedPoints = text;
    this.update();
  }

  private usePoints(points: number) {
    this.typePoints(undefined);
    // Leaving the field with the same number must not start a change. A missing iPoints equals 0.
    if (points === Number(this.checkout.order.iPoints ?? 0)) return;
    this.checkout.change('points', (order) => {
      order.iPoints = points;
    });
  }

  /**
   * Also called by the controller when the user comes back from a page that may have touched the
   * memos. Without an order number, or without an answer, the memos at hand stay.
   */
  async loadMemos() {
    const { cOrderNo } = this.checkout.order;
    const memos = cOrderNo && (await loadMemos(cOrderNo));
    if (!memos) return;
    this.checkout.edit((order) => {
      order.oOrderMemos = memos;
    });
  }

  /** An order whose answer got lost may have brought the memo along. */
  private readonly memoPost = new OneTimePost(true);

  private readonly sendMemo = oneAtATime(async () => {
    const { cOrderNo, cRemark = '' } = this.checkout.order;
    // The order number is certain here because memos() hands out this method only when there is
    // one. If the memo isn't accepted, the typed text stays.
    if (!(await addMemo(cOrderNo!, cRemark, this.memoPost))) return;
    // It is said: the order doesn't bring it along once more.
    this.checkout.edit((order) => {
      order.cRemark = '';
    });
    await readAgain(this.loadMemos());
  });

  /**
   * An empty list is still an answer and removes all files; only a missing one leaves them as they
   * are.
   */
  private async changeFiles() {
    const files = await editFiles(this.checkout.order.oAttachments ?? []);
    if (files) {
      this.checkout.edit((order) => {
        order.oAttachments = files;
      });
    }
  }

  /**
   * Row methods return undefined or false when they have nothing to show. Filtering these out is
   * what keeps an empty card from being drawn.
   */
  view(): TemplateResult {
    const { order } = this.checkout;
    const rows = [
      ...(order.presaleId ? [] : [this.rebates(order), this.points(order), this.coupon(order)]),
      ...(isFixed(order) ? [] : this.offers(order)),
      takesFiles() && this.files(order),
    ].filter(Boolean);
    return html`
      ${when(rows.length, () => html`<section class="card">${rows}</section>`)}
      <section class="card">${this.memos(order)}</section>`;
  }

  private rebates(order: Order) {
    if (!takesRebates(order)) return undefined;
    if (!order.isCanUsedRebate) {
      return html`
        <p class="cell cell-note">${t('订单金额未达到{0}元，不可使用返利', order.fMiniRebateRuleMoney ?? 0)}</p>`;
    }
    // Both kinds are shown as one sum: 20 and 5 appear as 25.
    const used = money(FloatCalc.add(order.fRebateMoney ?? 0, order.fRebateCashMoney ?? 0));
    const { rebates } = this.allowances;
    // Stays empty while the rebates aren't known, and when the server sets
    // displayAvailableRebateTips.
    const limits =
      rebates && !rebates.displayAvailableRebateTips
        ? t(
            '该订单可用的最大折扣为{0}元,最大抵现为{1}元',
            rebates.surplusMaxRebateMoney,
            rebates.surplusCashMaxRebateMoney,
          )
        : '';
    return html`
      <button class="cell" @click=${this.changeRebates}>
        <span class="cell-text">
          ${t('本次使用 {0} 元返利', used)}
          ${when(limits, () => html`<span class="cell-note order-note">${limits}</span>`)}
        </span>
        ${icon('chevron-right')}
      </button>`;
  }

  private points(order: Order) {
    const { points, arePointsUnknown } = this.allowances;
    // Zero points still get a field. Without a number, the row appears only if the answer got
    // lost, and tapping it asks again.
    if (points === undefined) return arePointsUnknown && choiceRow(t('可用积分'), '', this.askForPoints);
    // Typing is capped at once: with 50 points, 80 becomes 50. The order itself changes only when
    // the field is left.
    return html`
      <label class="cell">
        <span class="cell-text">
          ${t('可用积分')} ${points}
          <span class="cell-note order-note">${t('抵扣')} ${signedMoney(amountOf(order, 'fPointsMoney'))}</span>
        </span>
        ${t('使用')}
        ${numberInput({
          style: 'checkout-points',
          label: t('使用积分'),
          value: this.typedPoints ?? String(Math.trunc(Number(order.iPoints ?? 0))),
          changed: (text) => this.typePoints(Number(text) > points ? String(points) : text),
          left: (number) => this.usePoints(Number(number)),
        })}
      </label>`;
  }

  private coupon(order: Order) {
    if (!takesCoupons(order)) return undefined;
    const { coupons } = this.allowances;
    // A dash means that the list isn't known yet, while 0 means that no coupon is usable.
    const title = t('可用优惠券({0})', coupons?.usable.length ?? '-');
    return choiceRow(title, couponName(order) || t('请选择'), this.changeCoupon);
  }

  private offers({ oOrderDetailGroups }: Order) {
    // Offers for the whole order sit in the group with index 0; without that group there are no
    // rows.
    const group = oOrderDetailGroups?.find(({ index }) => index === 0);
    if (!group) return [];
    const { lsMoneyPromotions = [], lsGiveawayPromotions = [] } = group;
    return [
      this.offer(t('整单优惠(金额类)'), lsMoneyPromotions, 'iEntityMoneyPreId', group.iEntityMoneyPreId),
      this.offer(t('整单优惠(赠品类)'), lsGiveawayPromotions, 'iEntityGiveawayPreId', group.iEntityGiveawayPreId),
    ];
  }

  private offer(
    title: string,
    promotions: PromotionOffer[],
    field: 'iEntityMoneyPreId' | 'iEntityGiveawayPreId',
    inForce: number | null | undefined,
  ) {
    if (promotions.length === 0) return undefined;
    // Id 0 means that no promotion is used, so offers without an id are dropped. A null or
    // undefined inForce is read as 0 and selects this first choice.
    const choices = [{ id: 0, pName: t('不使用') }, ...promotions.filter(({ id }) => id)];
    const current = choices.find(({ id }) => id === (inForce ?? 0));
    const choose = (id: number) => {
      sheet.close();
      this.checkout.change('promotions', ({ oOrderDetailGroups }) => {
        // Looked up again, since the order being changed may not be the one that was drawn.
        const group = oOrderDetailGroups?.find(({ index }) => index === 0);
        if (group) group[field] = id;
      });
    };
    // Assigned by open, used by choose: a choice can only be tapped once the sheet exists.
    let sheet: ReturnType<typeof openSheet>;
    const open = () => {
      sheet = openSheet({
        title: () => t('选择整单优惠'),
        content: () => html`
          ${choices.map(({ id, pName }) => pickCell({ key: id, name: pName, chosen: id === current?.id }, () => choose(id)))}`,
      });
    };
    return choiceRow(title, current?.pName, open);
  }

  private files({ oAttachments = [] }: Order) {
    const title = t('附件({0})', oAttachments.length);
    if (oAttachments.length > 0) return choiceRow(title, t('添加/修改'), () => void this.changeFiles());
    const added = uploadInput(
      (file) =>
        this.checkout.edit((order) => {
          // Replacing the whole list loses nothing, as this input is offered only while there are
          // no files.
          order.oAttachments = [file];
        }),
      { anySize: true },
    );
    return html`
      <label class="cell">
        <span class="cell-text">${title}</span><span class="cell-value">${t('添加')}</span>${icon('paperclip')}${added}
      </label>`;
  }

  private memos({ cOrderNo = '', cRemark = '', oOrderMemos }: Order) {
    // Existing memos take the place of the remark field.
    if (oOrderMemos?.length) {
      return memosView({ cOrderNo, memos: oOrderMemos });
    }
    const changed = (text: string) =>
      this.checkout.edit((order) => {
        order.cRemark = text;
      });
    // Without an order number there is nothing to send to, so the text just stays in cRemark on
    // the order.
    return remarkField({ text: cRemark, changed, send: cOrderNo ? this.sendMemo : undefined });
  }
}
