/*
 * Renders one entry of an opened order: the head that its lines share, and a row for each line
 * with its prices, discounts and quantity. entryView builds the head once and merges it with a
 * lone line, or puts it above several. Masking is settled per line before the templates are
 * filled. Closing a line and showing its fields are left to the actions that the caller passes in.
 */
import { option } from '../../../app/options';
import { pricesHidden, session } from '../../../app/session';
import { open } from '../../../app/views';
import type { Numeric } from '../../../records/decimal';
import { roundMoney } from '../../../records/money';
import type { OrderDetail } from '../../../records/order';
import { lineDiscounts, lineFields, ownPicture, quantityInWords } from '../../../services/documents/lineDetails';
import { apportioned, type LineEntry } from '../../../services/documents/orderGoods';
import { type GoodsLine, goodsLine, type SkuLine, skuLine } from '../../../services/goods/goodsLine';
import { detailAddress, perUnit, price, unitPriceText } from '../../../services/goods/productView';
import { promotionsLink } from '../../../services/goods/promotions/promotionsLink';
import { html, swipeRow, type TemplateResult, texts, when } from '../../../services/ui';
import { discountRate } from './amountRows';
import { lineText } from './definedTexts';
import type { OpenedOrder } from './openedOrder';

const t = texts('pages', 'entryView');

/** What a tap on a line does. */
export interface LineActions {
  /** Closes a line or opens it again. */
  turn(line: OrderDetail): void;
  showFields(line: OrderDetail): void;
}

/** What the SKUs of an entry have in common. */
function headOf({ order, side }: OpenedOrder, { kind, lines }: LineEntry, isPacked: boolean): GoodsLine {
  // The first line speaks for all, so an entry needs at least one line, and its lines must agree
  // in product and promotion flags.
  const [{ iProductId, bizId, bizProductId, lsPromotionFlags, oSKU, ...line }] = lines as [OrderDetail];
  // Packed goods get no link to the product and no promotions, even if they were sold. detailsOf
  // is told of the sale separately, because masking applies to packed goods too.
  const isSold = kind === 'sale' && !isPacked;
  const mark = { sale: '', rebate: t('返利'), handGift: t('手工赠品'), gift: t('赠品') }[kind];
  // Promotions are explained to those who buy, and a presale has none.
  const isExplained = isSold && side !== 'company' && !(option('OPENPRESALE') && order.presaleId);
  const product = { productId: iProductId, bizId, bizProductId, iAgentId: order.iAgentId };
  // The creator's name is read only for the company side of a tenant with several businesses;
  // otherwise the value is falsy and its tag is left out.
  const creator = side === 'company' && session.context?.isMultBiz && oSKU.oProduct.createBizName;
  return {
    name: line.cProductName,
    code: line.cProductCode,
    picture: oSKU.oProduct.imgUrl ?? line.cProductImgUrl,
    open:
      isSold && side === 'customer'
        ? () => void open(detailAddress({ id: iProductId, bizProductId: bizProductId! }))
        : undefined,
    note: html`
      ${when(mark, () => html`<span class="tag red">${mark}</span>`)}
      ${when(creator, () => html`<span>${creator}</span>`)}
      ${when(isExplained, () => promotionsLink(lsPromotionFlags, product))}`,
  };
}

/** What one line costs, and why, and how much of it was ordered. */
function detailsOf(
  opened: OpenedOrder,
  line: OrderDetail,
  isSold: boolean,
  isPacked: boolean,
  actions: LineActions,
): SkuLine {
  // What a line comes to would tell its price.
  const isMasked = pricesHidden() || (isSold && opened.isMasked);
  // Unlike the masking in amountRows, this hides a zero as well, so a price of 0 also reads "***"
  // to those who may not see it.
  const masked = (amount: Numeric = 0) => (isMasked ? '***' : amount);
  // A discount of zero stays 0 even when masked, so that "***" doesn't suggest a discount where
  // none was given.
  const maskedRest = (amount: Numeric = 0) => (Number(amount) === 0 ? 0 : masked(amount));
  // With the option set, a packed line keeps only its total, any other line keeps its deal price
  // and total, and both lose their discounts.
  const showsPrices = !option('HIDEPORDERROMOTION');
  const said = lineText(line, opened.order, opened.definitions.body, opened.defineConditions);
  const unitName = line.cProductUnitName ?? '';
  // A rate beside a price would let the other price be worked out, so it goes when prices are
  // hidden. discountRate also answers an empty text for a list price of 0, and then the note is
  // left out.
  const isRated = isSold && !isPacked && option('SHOWDISCOUNT') && !pricesHidden();
  const rate = isRated ? discountRate(line) : '';
  const listPrice = () => html`
    <span class="goods-unit-price">${t('单价:')}<s>${price(unitPriceText(line.fSalePrice ?? 0))}</s>${perUnit(unitName)}</span>`;
  const dealPrice = () => html`
    <span class="goods-unit-price">${t('成交价:')}${price(masked(unitPriceText(line.fTransactionPrice ?? 0)))}${perUnit(unitName)}</span>`;
  // The special offer counts only for sold goods that aren't packed; for others a plain 0 is
  // passed. Points are passed unmasked.
  const discounts = () =>
    lineDiscounts([
      [t('特殊优惠'), isSold && !isPacked ? maskedRest(apportioned(line, 'PARTICULARLY')) : 0],
      [t('已优惠'), maskedRest(line.fPromotionMoney)],
      [t('返利优惠'), maskedRest(apportioned(line, 'REBATE'))],
      [t('积分抵扣'), line.fPointsMoney ?? 0],
    ]);
  const fields = () => lineFields(said, () => actions.showFields(line));
  return {
    specification: line.cSpecDescription,
    mark: line.isShowOpenDetail ? t('已关闭') : undefined,
    quantity: html`
      ${when(isPacked && showsPrices, listPrice)}
      <div class="goods-money">
        ${when(!isPacked || showsPrices, dealPrice)}
        <span class="goods-amount">${price(masked(roundMoney(line.fSalePayMoney ?? 0)))}</span>
      </div>
      ${when(showsPrices, discounts)}
      <div class="line-quantity">
        <span class="goods-note">${quantityInWords(line)}</span>
        ${when(rate, () => html`<span class="goods-note">${t('折扣率：')}${rate}</span>`)} ${when(said, fields)}
      </div>`,
  };
}

/** A manager closes what won't be delivered any more, or opens it again. */
function swipeable({ rights }: OpenedOrder, line: OrderDetail, row: TemplateResult, { turn }: LineActions) {
  // Each flag needs its own right: who may only close lines can't reopen a closed one. Without a
  // match the row is returned as it is, with nothing to swipe.
  const mayTurn =
    (line.isShowClosedDetail && rights.closedOrderDetail) || (line.isShowOpenDetail && rights.openOrderDetail);
  // The text tells the direction, but turn receives just the line, so its handler must read the
  // direction from the line's flags.
  const text = line.isShowClosedDetail ? t('关闭') : t('打开');
  return mayTurn ? swipeRow(row, { text, tapped: () => turn(line) }) : row;
}

/** A product with the SKUs that were ordered of it, a gift, or goods of a rebate. */
export function entryView(
  opened: OpenedOrder,
  entry: LineEntry,
  isPacked: boolean,
  actions: LineActions,
): TemplateResult {
  const head = headOf(opened, entry, isPacked);
  // ownPicture is spread last, so what it answers replaces the same keys of the details, and those
  // of the head where a line stands alone.
  const details = (line: OrderDetail) => ({
    ...detailsOf(opened, line, entry.kind === 'sale', isPacked, actions),
    ...ownPicture(line),
  });
  // This decides two things that must agree: a lone line carries the head in its own row, and only
  // otherwise is the head rendered separately. Without that the product would appear twice or not
  // at all.
  const isAlone = entry.lines.length === 1;
  const row = (line: OrderDetail) => (isAlone ? goodsLine({ ...head, ...details(line) }) : skuLine(details(line)));
  return html`
    <article class="line-entry">
      ${when(!isAlone, () => goodsLine(head))} ${entry.lines.map((line) => swipeable(opened, line, row(line), actions))}
    </article>`;
}
