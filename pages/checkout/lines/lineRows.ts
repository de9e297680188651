/*
 * Draws one supplier's part of the order list: its packages first, then as many of the other
 * entries as count allows. The caller holds the state, and this code changes nothing itself: taps
 * and typed texts go out through LineActions, and the result comes back as a new LineState or as
 * new line objects. Each entry sits behind a guard that compares lines by identity, so a change to
 * a line shows when the line object is replaced, not when it is altered in place.
 */
import { option } from '../../../app/options';
import { actsForCompany, pricesHidden } from '../../../app/session';
import type { Numeric } from '../../../records/decimal';
import type { OrderDetail } from '../../../records/order';
import type { QuantityPair, QuantityProblem, QuantityRules } from '../../../records/quantityPair';
import { wholeUnit } from '../../../records/unit';
import { lineDiscounts, lineFields, ownPicture, quantityInWords } from '../../../services/documents/lineDetails';
import { apportioned, type LineEntry } from '../../../services/documents/orderGoods';
import { goodsLine, type SkuLine, skuLine } from '../../../services/goods/goodsLine';
import { masked, perUnit, price, unitPriceText } from '../../../services/goods/productView';
import { promotionsLink, promotionTag } from '../../../services/goods/promotions/promotionsLink';
import { quantityField } from '../../../services/goods/quantityField';
import { unitSettings } from '../../../services/goods/unitSettings';
import {
  guard,
  html,
  icon,
  nothing,
  repeat,
  rowTick,
  stepper,
  type TemplateResult,
  texts,
  when,
} from '../../../services/ui';
import { lineRules, pairOfLine } from './lineQuantities';
import type { BusinessView, PackageView } from './lineView';
import { specialDiscount } from './priceEdits';

const t = texts('pages', 'lineRows');

/** What a tap or a typed quantity does. */
export interface LineActions {
  /**
   * Gets the lines that one tick stands for: a single line, those of a product, or those of a
   * whole package.
   */
  tick(lines: OrderDetail[]): void;
  /** Quantities become fields when they are tapped. */
  openField(key: string): void;
  typeQuantity(line: OrderDetail, quantity: QuantityPair): void;
  /**
   * The problem is whatever the quantity field reports on leaving; it is absent when there is
   * none.
   */
  leaveQuantity(line: OrderDetail, problem?: QuantityProblem): void;
  typeCount(view: PackageView, text: string): void;
  leaveCount(view: PackageView): void;
  editPrice(line: OrderDetail): void;
  editDefines(line: OrderDetail): void;
  editPackage(view: PackageView): void;
}

/** How the list stands at the moment. */
export interface LineState {
  /** What promotions take off is settled: the list is only read. */
  fixed: boolean;
  /** Prices may be typed. */
  priced: boolean;
  /** The order has never been saved: list prices are shown beside those agreed upon. */
  isNew: boolean;
  /**
   * Whether lines show their detailDefine fields, which can be edited from the row.
   */
  hasDefines: boolean;
  /** The keys of the ticked lines, while lines are chosen to be deleted. */
  ticked?: ReadonlySet<string>;
  /** The line or package whose quantity is a field. */
  opened?: string;
  /** What is being typed there. */
  typed?: QuantityPair;
}

/**
 * Shares the opened field of LineState with the idKeys of lines; the prefix keeps a group index
 * such as 1 from being taken for a line's key.
 */
export const packageKey = ({ group }: PackageView): string => `package ${group.index}`;

/** What is given away may be less than what can be ordered. */
export function rulesOf(line: OrderDetail): QuantityRules {
  const rules = lineRules(line, unitSettings(), actsForCompany());
  // Lowers the minimum to 0 for gifts added by the user; the other rules stay as lineRules gives
  // them.
  return line.bUserAddGiveaway ? { ...rules, minimum: 0 } : rules;
}

const keyOf = ({ key }: LineEntry) => key;

/** The order holds true amounts, also for those who may not see them. */
const amountText = (amount: Numeric) => price(masked(amount));

/**
 * Read at each call, so that a changed option takes effect at the next drawing. It governs the
 * discounts, the amounts and the struck-out list prices.
 */
const showsPrices = () => !option('HIDEPORDERROMOTION');

/** Why a line costs less. */
function discounts(line: OrderDetail, kind: LineEntry['kind'], packed: boolean) {
  if (!showsPrices()) return nothing;
  // Pairs of label and amount. The promotion share is worded differently on a plain sale line than
  // on gifts, rebates and packed lines, and points count only under their option.
  const marks = [
    [t('特殊优惠'), specialDiscount(line)],
    [kind === 'sale' && !packed ? t('促销优惠') : t('已优惠'), line.fPromotionMoney ?? 0],
    [t('返利优惠'), apportioned(line, 'REBATE')],
    [t('积分抵扣'), option('AGENTSYNCWMB') ? (line.fPointsMoney ?? 0) : 0],
  ] as const;
  // A zero, also one given as text such as '0.00', is passed on as the number 0 and not masked, so
  // it still reads as no discount.
  return lineDiscounts(marks.map(([name, amount]) => [name, Number(amount) === 0 ? 0 : masked(amount)]));
}

export function lineRows(
  { packages, entries }: BusinessView,
  count: number,
  state: LineState,
  actions: LineActions,
): TemplateResult {
  const { ticked, opened, typed } = state;

  // Yields a tick only while lines are being chosen, that is, while ticked is set.
  const tickOf = (lines: OrderDetail[], label: string) =>
    when(ticked, () => {
      // A tick for several lines is on only when every one of them is ticked; with one of two
      // ticked it stays off.
      const on = lines.every(({ idKey }) => ticked!.has(idKey));
      return rowTick(label, on, () => actions.tick(lines));
    });

  function quantity(line: OrderDetail, kind: LineEntry['kind'], packed: boolean) {
    // Computed gifts and rebates can't be changed here. Inside a package the quantity is shown as
    // words too, since the count of the package is what gets typed.
    const isTyped = kind === 'sale' || kind === 'handGift';
    if (!isTyped || packed || state.fixed) return html`<div class="goods-note">${quantityInWords(line)}</div>`;
    const isOpen = line.idKey === opened;
    // An open field shows what is being typed, and the line's own pair until something has been
    // typed. A closed one gets an open action in its place.
    return quantityField({
      rules: rulesOf(line),
      quantity: (isOpen && typed) || pairOfLine(line),
      changed: (entered) => actions.typeQuantity(line, entered),
      left: (problem) => actions.leaveQuantity(line, problem),
      open: isOpen ? undefined : () => actions.openField(line.idKey),
    });
  }

  /** What was agreed upon, beside the list price where that is another. */
  function unitPrice(line: OrderDetail, kind: LineEntry['kind'], packed: boolean) {
    const { fTransactionPrice = 0, fSalePrice = 0 } = line;
    // Compared as numbers, since amounts may be texts: '10.0' and 10 are the same price. The list
    // price is left out where prices are hidden, as it is not masked like the agreed one.
    const isOther = state.isNew && showsPrices() && Number(fSalePrice) !== Number(fTransactionPrice) && !pricesHidden();
    const text = html`
      ${t('成交价:')}${amountText(unitPriceText(fTransactionPrice))}${perUnit(line.cProductUnitName)}
      ${when(isOther, () => html`<s>${price(fSalePrice)}</s>`)}`;
    // Only sale lines outside packages let their price be edited, and only while state.priced
    // holds.
    return state.priced && kind === 'sale' && !packed
      ? html`<button class="line-price" @click=${() => actions.editPrice(line)}><span>${text}</span>${icon('pencil')}</button>`
      : html`<span class="goods-unit-price">${text}</span>`;
  }

  const defines = (line: OrderDetail) =>
    when(state.hasDefines, () => lineFields(line.detailDefine, () => actions.editDefines(line)));

  // Builds what differs from line to line of a product. A packed line loses its unit price when
  // promotions are hidden, while an unpacked one keeps it; the amount is dropped in both cases.
  const details = (line: OrderDetail, kind: LineEntry['kind'], packed: boolean): SkuLine => ({
    ...ownPicture(line),
    specification: line.cSpecDescription,
    quantity: html`
      <div class="goods-money">
        ${when(!packed || showsPrices(), () => unitPrice(line, kind, packed))} ${discounts(line, kind, packed)}
        ${when(showsPrices(), () => html`<span class="goods-amount">${amountText(line.fSalePayMoney ?? '')}</span>`)}
      </div>
      <div class="line-quantity">${quantity(line, kind, packed)} ${defines(line)}</div>`,
  });

  function row({ kind, lines }: LineEntry, packed: boolean) {
    // Name, code and picture of the product are read from the first line, so an entry must hold at
    // least one.
    const [first] = lines as [OrderDetail];
    const { iProductId, bizId, bizProductId, lsPromotionFlags } = first;
    const isGift = kind === 'gift' || kind === 'handGift';
    const mark = isGift ? t('赠品') : kind === 'rebate' ? t('返利') : '';
    // Kept as a function so that the link is built only where it is shown: on unpacked, unmarked
    // entries of someone not acting for the company.
    const promotions = () => promotionsLink(lsPromotionFlags, { productId: iProductId, bizId, bizProductId });
    // What can't be ticked stands in the same column.
    const before = (ticks: OrderDetail[], label: string) =>
      kind === 'gift' || packed ? when(ticked, () => html`<span class="row-tick"></span>`) : tickOf(ticks, label);
    const head = {
      name: first.cProductName,
      code: first.cProductCode,
      picture: first.oSKU.oProduct.imgUrl ?? first.cProductImgUrl,
      note: mark ? html`<span class="tag red">${mark}</span>` : when(!packed && !actsForCompany(), promotions),
      before: before(lines, first.cProductName),
    };
    // Ticks this one line, whereas the tick in the head stands for all lines of the entry.
    const ownLine = (line: OrderDetail) =>
      skuLine({ ...details(line, kind, packed), before: before([line], line.cSpecDescription ?? '') });
    // Several lines get a head and a row each. A single line is merged with the head into one row,
    // its details replacing fields of the same name.
    return html`
      <article class="line-entry">
        ${lines.length > 1 ? html`${goodsLine(head)}${lines.map(ownLine)}` : goodsLine({ ...head, ...details(first, kind, packed) })}
      </article>`;
  }

  /** Draws a row again when something in it has changed. */
  function drawn(entry: LineEntry, packed = false) {
    const own = entry.lines.find(({ idKey }) => idKey === opened);
    // Joined into a text such as 'true,false', because the guard compares by identity and a fresh
    // array would differ at every drawing.
    const ticks = ticked && entry.lines.map(({ idKey }) => ticked.has(idKey)).join();
    const { fixed, priced, isNew, hasDefines } = state;
    // The opened key and the typed text count only for the entry that holds the opened line, so
    // typing in one row leaves the others undrawn. Whatever else a row comes to depend on must be
    // added here, or it will show old values.
    const circumstances = [ticks, own && opened, own && typed, fixed, priced, isNew, hasDefines];
    return guard([...entry.lines, ...circumstances], () => row(entry, packed));
  }

  function packageCard(view: PackageView) {
    const { group } = view;
    // Gifts in the package are included, so ticking the package takes them along.
    const lines = view.entries.flatMap((entry) => entry.lines);
    const name = group.cApportionName ?? '';
    // Once a line has a specification, the number of sets is plain text, and changes go through
    // the edit button, which is withheld from those acting for the company.
    const hasSpecs = lines.some(({ cSpecDescription }) => cSpecDescription);
    const isOpen = packageKey(view) === opened;
    // Sets are whole, so only the main part of the typed pair is used. A missing count reads as 1,
    // and a minimum of 0 or none becomes 1.
    const field = () =>
      stepper({
        value: (isOpen && typed?.main) || String(group.iGroupQuantity ?? 1),
        unit: wholeUnit,
        min: group.iMinOrderQuantity || 1,
        label: t('套数'),
        changed: (text) => actions.typeCount(view, text),
        left: () => actions.leaveCount(view),
        open: isOpen ? undefined : () => actions.openField(packageKey(view)),
      });
    const edit = () => html`<button class="link" @click=${() => actions.editPackage(view)}>${t('编辑')}</button>`;
    return html`
      <section class="line-package">
        <header class="line-title">
          ${tickOf(lines, name)}
          ${promotionTag(group.iPreType)}
          <b>${name}</b>
        </header>
        ${repeat(view.entries, keyOf, (entry) => drawn(entry, true))}
        <footer class="line-count">
          ${t('套数：')}
          ${state.fixed || hasSpecs ? group.iGroupQuantity : field()}
          ${when(!state.fixed && hasSpecs && !actsForCompany(), edit)}
        </footer>
      </section>`;
  }

  // The count limits entries, not single lines, and leaves packages alone. The arrow around drawn
  // matters: repeat also hands over an index, which would otherwise arrive as packed.
  return html`
    ${repeat(packages, packageKey, packageCard)}
    ${repeat(entries.slice(0, count), keyOf, (entry) => drawn(entry))}`;
}
