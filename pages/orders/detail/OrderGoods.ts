import { option } from '../../../app/options';
import { pricesHidden, session } from '../../../app/session';
import { ask, open } from '../../../app/views';
import type { Numeric } from '../../../records/decimal';
import { archive } from '../../../records/defines';
import type { Order, OrderDetail } from '../../../records/order';
import { lineDiscounts, quantityInWords } from '../../../services/documents/lineDetails';
import { apportioned, type LineEntry, splitPackages, toEntries } from '../../../services/documents/orderGoods';
import { type GoodsLine, goodsLine, type SkuLine, skuLine } from '../../../services/goods/goodsLine';
import { detailAddress, pictureSize, price } from '../../../services/goods/productView';
import { promotionsLink, promotionTag } from '../../../services/goods/promotions/promotionsLink';
import {
  guard,
  html,
  icon,
  keyed,
  repeat,
  showPictures,
  swipeRow,
  type TemplateResult,
  texts,
  when,
} from '../../../services/ui';
import { discountRate } from './amountRows';
import { lineText } from './definedTexts';
import type { OrderScreen } from './openedOrder';

const t = texts('pages', 'orderGoods');

/** How many entries are drawn at once: what a phone shows, and a little more. */
const PART = 6;

const inOrder = (lines: OrderDetail[]): LineEntry[] => {
  const entries = toEntries(lines);
  return [...entries.filter(({ kind }) => kind === 'sale'), ...entries.filter(({ kind }) => kind !== 'sale')];
};

/** How many products, gifts and rebate goods an order lists. */
export const countEntries = ({ oOrderDetails }: Order): number => toEntries(oOrderDetails).length;

/** The goods of an order, to be read. */
export class OrderGoods {
  private drawn = PART;
  isFolded = false;

  constructor(
    private readonly screen: OrderScreen,
    /** Closes or opens a line. */
    private readonly turn: (line: OrderDetail) => void,
  ) {}

  /** Promotions are explained to those who buy. */
  private get explainsPromotions(): boolean {
    const { order, isCorpUser, isOnBehalf } = this.screen.opened;
    return (!isCorpUser || isOnBehalf) && !(option('OPENPRESALE') && order.presaleId);
  }

  private readonly showFields = (line: OrderDetail) => {
    const { realOrder, isCorpUser } = this.screen.opened;
    const real = realOrder.oOrderDetails.find(({ idKey }) => idKey === line.idKey) ?? line;
    const { iStockId, oStock, dSendDate, iTransactionTypeId, oTransactionType, iSaleOrgId, cSaleOrgName } = real;
    const useDefines = {
      ...real.oOrderDetailDefine,
      ...(iStockId && { iStockId: oStock?.cName }),
      ...(dSendDate && { dSendDate }),
      ...(isCorpUser &&
        iTransactionTypeId && {
          iTransactionTypeId,
          transaction: { id: oTransactionType?.id, name: oTransactionType?.cName },
        }),
      ...(option('SHOWAGENTORG') !== 'NONE' && iSaleOrgId && { simpleOrg: { iSaleOrgId, cSaleOrgName } }),
    };
    const place = `archiveType=${archive.orderLine}&readOnly=true&bizId=${real.bizId ?? ''}`;
    void ask(`pages/useDefines.html?orderType=order&${place}`, { useDefines });
  };

  view(): TemplateResult {
    const { order } = this.screen.opened;
    const { packages, others } = splitPackages(order.oOrderDetails, order.oOrderDetailGroups);
    const entries = inOrder(others);
    const fold = () => {
      this.isFolded = !this.isFolded;
      this.screen.update();
    };
    const more = () => {
      this.drawn += PART;
      this.screen.update();
    };
    const rows = () => html`
      ${packages.map(
        ({ group, lines }) => html`
          <section class="line-package">
            <header class="line-title">${promotionTag(group.iPreType)}<b>${group.cApportionName}</b></header>
            ${inOrder(lines).map((entry) => this.entry(entry, true))}
            <footer class="line-count">${t('套数：')}${group.iGroupQuantity}</footer>
          </section>`,
      )}
      ${repeat(
        entries.slice(0, this.drawn),
        ({ key }) => key,
        (entry) =>
          guard([...entry.lines, ...entry.lines.map(({ bClosed }) => bClosed)], () => this.entry(entry, false)),
      )}
      ${when(entries.length > this.drawn, () => keyed(this.drawn, html`<more-rows @near=${more}></more-rows>`))}
      <footer class="line-foot">
        <button class="link" @click=${() => open('pages/viewRemarks.html', { cOrderNo: order.cOrderNo })}>
          ${icon('message-square-text')}${t('查看商品备注')}
        </button>
      </footer>`;
    return html`
      <section class="card">
        <header class="card-title line-head">
          <span class="line-heading">${t('货品清单（{0}）', countEntries(order))}</span>
          <button class="line-tool" aria-label=${this.isFolded ? t('展开') : t('收起')} @click=${fold}>
            ${icon(this.isFolded ? 'chevron-down' : 'chevron-up')}
          </button>
        </header>
        ${when(!this.isFolded, rows)}
      </section>`;
  }

  private entry({ kind, lines }: LineEntry, isPacked: boolean): TemplateResult {
    const [first] = lines as [OrderDetail];
    const { isCorpUser, isOnBehalf } = this.screen.opened;
    const marks = { sale: '', rebate: t('返利'), handGift: t('手工赠品'), gift: t('赠品') };
    const { iProductId, bizId, bizProductId, lsPromotionFlags, oSKU } = first;
    const explained = kind === 'sale' && !isPacked && this.explainsPromotions;
    const { createBizName } = oSKU.oProduct;
    const head: GoodsLine = {
      name: first.cProductName,
      code: first.cProductCode,
      picture: oSKU.oProduct.imgUrl ?? first.cProductImgUrl,
      open:
        !isCorpUser && kind === 'sale' && !isPacked
          ? () => void open(detailAddress({ id: iProductId, bizProductId: bizProductId! }))
          : undefined,
      note: html`
        ${when(marks[kind], () => html`<span class="tag red">${marks[kind]}</span>`)}
        ${when(isCorpUser && !isOnBehalf && session.context?.isMultBiz && createBizName, () => html`<span>${createBizName}</span>`)}
        ${when(explained, () => promotionsLink(lsPromotionFlags, { productId: iProductId, bizId, bizProductId, iAgentId: this.screen.opened.order.iAgentId }))}`,
    };
    const ownPicture = ({ oSKU: { imgUrl } }: OrderDetail) =>
      option('SHOWPRODUCTSKUIMAGE') && session.showImage ? imgUrl : undefined;
    if (lines.length === 1) {
      const whole = { ...head, ...this.details(first, kind, isPacked), picture: ownPicture(first) ?? head.picture };
      return html`<article class="line-entry">${this.swipeable(first, goodsLine(whole))}</article>`;
    }
    return html`
      <article class="line-entry">
        ${goodsLine(head)}
        ${lines.map((line) => {
          const picture = ownPicture(line);
          const openPicture = () => {
            if (/^https?:\/\//.test(picture!)) showPictures([pictureSize(picture!, 'PL')]);
          };
          return this.swipeable(line, skuLine({ ...this.details(line, kind, isPacked), picture, openPicture }));
        })}
      </article>`;
  }

  /** A manager closes what won't be delivered any more, or opens it again. */
  private swipeable(line: OrderDetail, row: TemplateResult): TemplateResult {
    const { rights } = this.screen.opened;
    const mayTurn =
      (line.isShowClosedDetail && rights.closedOrderDetail) || (line.isShowOpenDetail && rights.openOrderDetail);
    if (!mayTurn) return row;
    return swipeRow(row, { text: line.isShowClosedDetail ? t('关闭') : t('打开'), tapped: () => this.turn(line) });
  }

  private details(line: OrderDetail, kind: LineEntry['kind'], isPacked: boolean): SkuLine {
    const { opened } = this.screen;
    // What a line comes to would tell its price.
    const isMasked = pricesHidden() || (kind === 'sale' && opened.isMasked);
    const masked = (amount: Numeric = 0) => (isMasked ? '***' : amount);
    const maskedRest = (amount: Numeric = 0) => (Number(amount) === 0 ? 0 : masked(amount));
    const showsPrices = !option('HIDEPORDERROMOTION');
    const said = lineText(line, opened.order, opened.definitions.body, opened.defineConditions);
    const unitName = line.cProductUnitName ?? '';
    const listPrice = () => html`
      <span class="goods-unit-price">${t('单价:')}<s>${price(line.fSalePrice ?? 0)}</s>/${unitName}</span>`;
    const discounts = () =>
      lineDiscounts([
        [t('特殊优惠'), kind === 'sale' && !isPacked ? maskedRest(apportioned(line, 'PARTICULARLY')) : 0],
        [t('已优惠'), maskedRest(line.fPromotionMoney)],
        [t('返利优惠'), maskedRest(apportioned(line, 'REBATE'))],
        [t('积分抵扣'), line.fPointsMoney ?? 0],
      ]);
    const rate = kind === 'sale' && !isPacked && option('SHOWDISCOUNT') && !pricesHidden() ? discountRate(line) : '';
    return {
      specification: line.cSpecDescription,
      mark: line.bClosed ? t('已关闭') : undefined,
      quantity: html`
        ${when(isPacked && showsPrices, listPrice)}
        <div class="goods-money">
          ${when(
            !isPacked || showsPrices,
            () =>
              html`<span class="goods-unit-price">${t('成交价:')}${price(masked(line.fTransactionPrice))}/${unitName}</span>`,
          )}
          <span class="goods-amount">${price(masked(line.fSalePayMoney))}</span>
        </div>
        ${when(showsPrices, discounts)}
        <div class="line-quantity">
          <span class="goods-note">${quantityInWords(line)}</span>
          ${when(rate, () => html`<span class="goods-note">${t('折扣率：')}${rate}</span>`)}
          ${when(
            said,
            () => html`
              <button class="line-defines reach" @click=${() => this.showFields(line)}>
                <span>${said}</span>${t('更多')}${icon('chevron-right')}
              </button>`,
          )}
        </div>`,
    };
  }
}
