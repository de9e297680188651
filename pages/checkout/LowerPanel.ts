import { rest } from '../../app/rest';
import { router } from '../../app/router';
import { session } from '../../app/session';
import { settings } from '../../app/settings';
import { FloatCalc } from '../../records/decimal';
import type { Order, OrderMemo, PromotionOffer } from '../../records/order';
import { uploadInput } from '../../services/device/upload';
import { currencySign, money } from '../../services/goods/productView';
import {
  html,
  icon,
  live,
  once,
  openSheet,
  personBadge,
  pickCell,
  showError,
  type TemplateResult,
  textArea,
  texts,
  when,
} from '../../services/ui';
import { typedNumber } from '../../services/ui/typedNumber';
import { type Allowances, takesRebates } from './Allowances';
import type { Checkout } from './checkout';
import { isFixed, isManager } from './conditions';
import { rebatesInUse, useRebates } from './orderRecord';
import { addMemo, chooseCoupon, chooseRebates, editAttachments, showMemos } from './subScreens';

const t = texts('pages', 'lowerPanel');

const REMARK_LENGTH = 255;

/** "满减券(代金券)": the coupon in use, with its kind. */
export function couponName({ orderCoupons }: Order): string {
  const [coupon] = orderCoupons ?? [];
  const kinds: Record<number, string> = { 1: t('(代金券)'), 2: t('(折扣券)'), 5: t('(计次卡)'), 6: t('(兑换)') };
  const kind = coupon && kinds[coupon.type];
  return kind ? `${coupon.title}${kind}` : '';
}

/** Files are added by customers, and by managers who order for one. */
const takesFiles = (): boolean => (settings.runtime.env === 'q9x' ? !session.corpUser : !isManager());

/** A row with what is in force at its end. */
const choiceRow = (text: string, value: string | undefined, choose: () => void) => html`
  <button class="cell" @click=${choose}>
    <span class="cell-text">${text}</span><span class="cell-value">${value}</span>${icon('chevron-right')}
  </button>`;

/** What is taken off the whole order, its files and what the customer has to say: the rows under the goods. */
export class LowerPanel {
  constructor(
    private readonly checkout: Checkout,
    private readonly allowances: Allowances,
  ) {}

  private async changeRebates() {
    if (!(await this.checkout.settled())) return;
    const { order } = this.checkout;
    const { rebates } = this.allowances;
    if (!rebates) return;
    const { orderMaxRebateMoney, orderCashMaxRebateMoney } = rebates;
    const fPayMoney = FloatCalc.sub(order.fPayMoney ?? 0, order.fReight ?? 0);
    const choice = await chooseRebates({
      selectItems: { resultArray: rebatesInUse(order) },
      orderInfo: order,
      rebateControl: { orderMaxRebateMoney, orderCashMaxRebateMoney, fPayMoney },
    });
    if (choice) this.checkout.change('rebates', (current) => useRebates(current, choice.resultArray));
  }

  private async changeCoupon() {
    const { usable = [], disable = [] } = this.allowances.coupons ?? {};
    const inUse = this.checkout.order.orderCoupons?.[0]?.couponPk;
    const marked = usable.map((coupon) => ({ ...coupon, isChecked: coupon.sn === inUse }));
    const choice = await chooseCoupon({ usable: marked, disable });
    if (!choice?.isSelect) return;
    this.checkout.change('coupon', (order) => {
      order.orderCoupons = choice.coupon ? [choice.coupon] : [];
    });
  }

  private usePoints(typed: string) {
    const points = Math.min(Number(typed), this.allowances.points ?? 0);
    if (points === Number(this.checkout.order.iPoints ?? 0)) return;
    this.checkout.change('points', (order) => {
      order.iPoints = points;
    });
  }

  private async loadMemos() {
    const { cOrderNo } = this.checkout.order;
    const reply = await rest.getJSON<OrderMemo[] | null>({
      url: router.HTTP_ORDER_FINDORDERMEMOS,
      params: { cOrderNo, pageSize: 999 },
    });
    if (reply?.code !== 200) return;
    this.checkout.edit((order) => {
      order.oOrderMemos = reply.data ?? [];
    });
  }

  private readonly sendMemo = once(async () => {
    const { cOrderNo, cRemark } = this.checkout.order;
    const reply = await rest.postData({
      url: router.HTTP_ORDER_ADDORDERMEMO,
      params: { cOrderNo, cRemark },
      showPreloader: true,
      error: showError,
    });
    if (reply?.code === 200) await this.loadMemos();
  });

  private async changeFiles() {
    const files = await editAttachments(this.checkout.order.oAttachments ?? []);
    if (files) {
      this.checkout.edit((order) => {
        order.oAttachments = files;
      });
    }
  }

  view(): TemplateResult {
    const { order } = this.checkout;
    const rows = [
      ...(order.presaleId ? [] : [this.rebates(order), this.points(order), this.coupon(order)]),
      ...(isFixed(order) ? [] : this.offers(order)),
      takesFiles() && this.files(order),
    ].filter(Boolean);
    return html`
      ${when(rows.length, () => html`<section class="card">${rows}</section>`)}
      <section class="card">${order.oOrderMemos?.length ? this.memos(order, order.oOrderMemos) : this.remark(order)}</section>`;
  }

  private rebates(order: Order) {
    if (!takesRebates(order)) return undefined;
    if (!order.isCanUsedRebate) {
      return html`
        <p class="cell cell-note">${t('订单金额未达到{0}元，不可使用返利', order.fMiniRebateRuleMoney ?? 0)}</p>`;
    }
    const used = money(FloatCalc.add(order.fRebateMoney ?? 0, order.fRebateCashMoney ?? 0));
    const { rebates } = this.allowances;
    const limits =
      rebates && !rebates.displayAvailableRebateTips
        ? t(
            '该订单可用的最大折扣为{0}元,最大抵现为{1}元',
            rebates.surplusMaxRebateMoney,
            rebates.surplusCashMaxRebateMoney,
          )
        : '';
    return html`
      <button class="cell" ?disabled=${!rebates} @click=${() => this.changeRebates()}>
        <span class="cell-text">
          ${t('本次使用 {0} 元返利', used)}
          ${when(limits, () => html`<span class="cell-note checkout-note">${limits}</span>`)}
        </span>
        ${icon('chevron-right')}
      </button>`;
  }

  private points(order: Order) {
    const { points } = this.allowances;
    if (points === undefined) return undefined;
    const typed = ({ target }: Event) => {
      const input = target as HTMLInputElement;
      input.value = typedNumber(input.value).split('.')[0]!;
    };
    return html`
      <label class="cell">
        <span class="cell-text">
          ${t('可用积分')} ${points}
          <span class="cell-note checkout-note">${t('抵扣')} ${currencySign()}${money(order.fPointsMoney ?? 0)}</span>
        </span>
        ${t('使用')}
        <input
          class="checkout-points"
          inputmode="numeric"
          autocomplete="off"
          aria-label=${t('使用积分')}
          .value=${live(String(Math.trunc(Number(order.iPoints ?? 0))))}
          @input=${typed}
          @change=${({ target }: Event) => this.usePoints((target as HTMLInputElement).value)}
        />
      </label>`;
  }

  private coupon(order: Order) {
    const { coupons } = this.allowances;
    if (!coupons) return undefined;
    const title = t('可用优惠券({0})', coupons.usable.length);
    return choiceRow(title, couponName(order) || t('请选择'), () => void this.changeCoupon());
  }

  private offers({ oOrderDetailGroups }: Order) {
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
    const choices = [{ id: 0, pName: t('不使用') }, ...promotions.filter(({ id }) => id)];
    const current = choices.find(({ id }) => id === (inForce ?? 0));
    const choose = (id: number) => {
      sheet.close();
      this.checkout.change('promotions', ({ oOrderDetailGroups }) => {
        const group = oOrderDetailGroups?.find(({ index }) => index === 0);
        if (group) group[field] = id;
      });
    };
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
    const added = uploadInput((file) =>
      this.checkout.edit((order) => {
        order.oAttachments = [file];
      }),
    );
    return html`
      <label class="cell">
        <span class="cell-text">${title}</span><span class="cell-value">${t('添加')}</span>${icon('paperclip')}${added}
      </label>`;
  }

  private remark({ cOrderNo, cRemark = '' }: Order) {
    const changed = (text: string) =>
      this.checkout.edit((order) => {
        order.cRemark = text;
      });
    return html`
      <div class="checkout-remark">
        ${textArea({
          value: cRemark,
          label: t('给商家留言'),
          name: 'cRemark',
          placeholder: t('给商家留言'),
          maxLength: REMARK_LENGTH,
          changed,
        })}
        <div class="checkout-remark-foot">
          <span class="cell-note">${t('您还能输入{0}个字符', REMARK_LENGTH - cRemark.length)}</span>
          ${when(cOrderNo, () => html`<button class="button soft small" @click=${this.sendMemo}>${t('确定')}</button>`)}
        </div>
      </div>`;
  }

  private memos({ cOrderNo = '' }: Order, memos: OrderMemo[]) {
    const [{ id, cRemark, oUser }] = memos as [OrderMemo];
    const show = async () => {
      await showMemos(cOrderNo);
      await this.loadMemos();
    };
    const add = async () => {
      if (await addMemo(cOrderNo)) await this.loadMemos();
    };
    return html`
      <h2 class="card-title">${t('留言({0})', memos.length)}</h2>
      <div class="cell">
        ${personBadge(oUser?.cFullName?.slice(0, 1) ?? '', id)}
        <span class="cell-text">${oUser?.cFullName}<span class="cell-note checkout-note">${cRemark}</span></span>
      </div>
      <div class="checkout-memo-buttons">
        <button class="button soft small" @click=${show}>${t('查看全部留言')}</button>
        <button class="button soft small" @click=${add}>${t('添加留言')}</button>
      </div>`;
  }
}
