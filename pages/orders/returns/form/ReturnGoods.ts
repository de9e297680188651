/*
 * Draws the goods of a return, grouped into entries with their amounts, and lets the user change
 * prices, quantities, rebates, extra fields and the lines themselves. The return lives in the
 * shared draft: small changes go through its edit, while a whole return from the picker, the
 * server or a removal is handed to its take. Amounts aren't stored here but worked out by
 * amountsOf at each drawing. Ticks, folded entries and the number of drawn rows are the state of
 * this view alone, and changing them redraws through the update callback.
 */
import { actsForCompany, pricesHidden, session } from '../../../../app/session';
import { archive, fieldsOnForm } from '../../../../records/defines';
import { roundMoney } from '../../../../records/money';
import { openedPair, type QuantityRules, quantityRules } from '../../../../records/quantityPair';
import type { RebateField } from '../../../../records/rebate';
import type { SaleReturnDetail } from '../../../../records/saleReturn';
import { unknownUnit } from '../../../../records/unit';
import { LineTicks, lineTool } from '../../../../services/documents/LineTicks';
import { lineFields } from '../../../../services/documents/lineDetails';
import { totalRow } from '../../../../services/documents/orderParts';
import { goodsLine } from '../../../../services/goods/goodsLine';
import { masked, perUnit, price, signedMoney, unitPriceText } from '../../../../services/goods/productView';
import { quantityField } from '../../../../services/goods/quantityField';
import { unitSettings } from '../../../../services/goods/unitSettings';
import { pickProducts } from '../../../../services/pickers/products/pickProducts';
import { editDefines } from '../../../../services/pickers/useDefines/editDefines';
import {
  DrawnRows,
  empty,
  guard,
  html,
  icon,
  oneAtATime,
  repeat,
  type TemplateResult,
  texts,
  toast,
  when,
} from '../../../../services/ui';
import { chooseReturnGoods } from '../picker/chooseReturnGoods';
import { type Amounts, lineAmount, mostOf, rebateLimit, withQuantity } from './amounts';
import { type DefineRules, lineText, lineValues, takeLineValues } from './defines';
import { type ReturnDraft, recompute } from './draft';
import { addProducts, changeLine, quantitiesIn, type ReturnEntry, removeLines } from './lines';
import { amountsOf } from './saving';
import { typeAmount } from './typeAmount';

const t = texts('pages', 'returnGoods');

/**
 * The block is missing for goods without a delivery's price block; such an entry gets neither a
 * heading nor amounts of its own.
 */
type PricedEntry = ReturnEntry & { amounts: Amounts };

/** A return counts in main units, up to what was delivered and hasn't been given back. */
const rulesOf = (line: SaleReturnDetail): QuantityRules => {
  // A line without product data still gets a unit, the unknown one under the line's own unit name,
  // so that its quantity can be shown and typed.
  const { oSKU, cProductUnitName = '', iConversionRate } = line;
  const oUnit = oSKU?.oProduct?.oUnit ?? { ...unknownUnit, cName: cProductUnitName };
  const rules = quantityRules(
    { oUnit },
    { oProductAuxUnit: oSKU?.oProductAuxUnit, iConversionRate },
    { ...unitSettings(), skuRates: true },
  );
  // These values must come after the spread to replace the general ones. A minimum of 0 allows a
  // line of which nothing comes back for now.
  return { ...rules, entry: 'main', minimum: 0, limit: mostOf(line) };
};

/** The goods that are given back, with what comes back for them. */
export class ReturnGoods {
  private readonly ticks: LineTicks;
  /**
   * Holds the closed entries rather than the open ones, so an entry that is new to the list starts
   * open.
   */
  private readonly folded = new Set<string>();
  private readonly drawn: DrawnRows;

  constructor(
    private readonly draft: ReturnDraft,
    private readonly rules: DefineRules,
    private readonly hasRebates: boolean,
    private readonly update: () => void,
  ) {
    this.ticks = new LineTicks(update);
    this.drawn = new DrawnRows(update);
  }

  /**
   * Finds the line by its idkey in the current return and passes on that version. The editors
   * below wait for the user, and writing back the line they started with would undo what changed
   * meanwhile.
   */
  private change({ idkey }: SaleReturnDetail, change: (line: SaleReturnDetail) => SaleReturnDetail) {
    this.draft.edit((saleReturn) => changeLine(saleReturn, idkey, change));
  }

  private readonly editPrice = oneAtATime(async (line: SaleReturnDetail) => {
    const { fTransactionPrice, oldfTransactionPrice: full } = line;
    // The limit is the full price as it is displayed, since that is what the user can type.
    // Without a full price there is no limit.
    const most = full == null ? undefined : Number(unitPriceText(full));
    const typed = await typeAmount({
      title: line.cProductName,
      label: t('成交价'),
      value: unitPriceText(fTransactionPrice),
      decimals: session.pricePrecision?.unitPricePrecision ?? 2,
      most,
      tooMuch: t('最大退货金额不能超过{0}', most ?? 0),
    });
    // What is shown of the full price stands for all of it.
    const entered = Number(typed) === most ? full : typed;
    // If a full price of 3.33333 is shown as 3.33, typing 3.33 stores 3.33333, while 3.32 is
    // stored as typed. A cancelled dialog gives nothing to enter and leaves the line alone.
    if (entered) this.change(line, (current) => ({ ...current, fTransactionPrice: entered }));
  });

  /**
   * Needs an entry with a block; amounts, which offers this editor, is drawn only for those.
   */
  private readonly editRebate = oneAtATime(async ({ block, amounts }: PricedEntry, rebate: RebateField) => {
    const isToOrder = rebate === 'fRebateToOrderMoney';
    const limit = rebateLimit(block!, rebate);
    // A rebate can't exceed the money it is taken from: the total for the one on the whole order,
    // the amount to be paid back for the one used as cash.
    const worth = isToOrder ? amounts.fTotalMoney : amounts.fPayMoney;
    const title = isToOrder ? t('整单返利') : t('抵现返利');
    const typed = await typeAmount({
      title,
      label: t('金额'),
      value: amounts[rebate],
      decimals: 2,
      most: Math.min(limit, worth),
      tooMuch: limit > worth ? t('已超过使用上限') : t('最大{0}不能超过{1}', title, limit),
    });
    if (!typed) return;
    // Only the block with the same voucher number gets the new value; the others keep their
    // objects.
    this.draft.edit((saleReturn) => ({
      ...saleReturn,
      oSaleReturnPrices: saleReturn.oSaleReturnPrices.map((one) =>
        one.cVoucherNo === block!.cVoucherNo ? { ...one, [rebate]: typed } : one,
      ),
    }));
  });

  private readonly editFields = oneAtATime(async (line: SaleReturnDetail) => {
    const answer = await editDefines({
      archiveType: archive.returnLine,
      bizId: line.oSKU?.bizId ?? line.bizId,
      iSKUId: line.iSKUId,
      order: this.draft.saleReturn,
      type: 'saleReturn',
      useDefines: lineValues(line, this.rules),
    });
    // An answer marked isOutUrl is not written to the line, nor is a cancelled dialog.
    if (answer && !answer.isOutUrl) this.change(line, (current) => takeLineValues(current, answer.useDefine));
  });

  private readonly add = oneAtATime(async () => {
    const { saleReturn } = this.draft;
    // With a source, the picker gets the whole return and the lines already saved, and answers
    // with a whole return. Without one, products are picked freely and added to the current lines.
    if (saleReturn.cSaleReturnSourceType !== 'NONE') {
      const chosen = await chooseReturnGoods(saleReturn, this.draft.saved);
      if (chosen) this.draft.take(chosen);
      return;
    }
    const { oAgent, agent = 0, bizId, salesOrgId } = saleReturn;
    // The customer's record goes before the plain number, and 0 stands in when there is neither.
    const iAgentId = oAgent?.id ?? agent;
    // Tells the picker how much of each product the return holds already.
    const held = quantitiesIn(saleReturn);
    const products = await pickProducts({ held, iAgentId, bizId, salesOrgId, isShowAllProduct: true });
    if (products?.length) this.draft.edit((current) => addProducts(current, products));
  });

  /** The lines of a delivery leave once the server has worked out the rest. */
  private readonly remove = oneAtATime(async (idkeys: ReadonlySet<string>) => {
    const left = removeLines(this.draft.saleReturn, idkeys);
    const computed = left.cSaleReturnSourceType === 'NONE' ? left : await recompute(left);
    // Without an answer from the server the lines stay, and so do the ticks, so the user can try
    // again without choosing anew.
    if (!computed) return;
    this.draft.take(computed);
    this.ticks.choose(false);
  });

  view(): TemplateResult {
    const { saleReturn } = this.draft;
    const { entries } = amountsOf(saleReturn, this.hasRebates);
    // What was started from an order holds the goods of that order.
    const mayAdd = !saleReturn.cOrderNo;
    // A return that was started from an order offers no button here, as goods can't be added to
    // it.
    const nothing = () =>
      empty({
        icon: icon('package-open'),
        text: mayAdd ? t('请选择退货商品') : t('没有可退的商品'),
        action: html`${when(mayAdd, () => html`<button class="button soft" @click=${this.add}>${t('添加商品')}</button>`)}`,
      });
    return html`
      <section class="card order-lines">
        <header class="card-title line-head">
          <span class="line-heading">${t('货品清单')}(${entries.length})</span>
          ${this.ticks.tool(entries.length > 0)}
          ${when(mayAdd && entries.length > 0, () => lineTool(icon('plus'), t('添加商品'), this.add))}
        </header>
        ${entries.length === 0 ? nothing() : ''}
        ${repeat(
          entries.slice(0, this.drawn.count),
          ({ key }) => key,
          (entry) => this.entry(entry),
        )}
        ${this.drawn.more(entries.length)}
      </section>`;
  }

  private entry(entry: PricedEntry) {
    const { key, block, lines } = entry;
    // Folding hides the lines but not the amounts below them. Without a block there is no heading
    // and so no button to fold with.
    const isOpen = !this.folded.has(key);
    const fold = () => {
      if (isOpen) this.folded.add(key);
      else this.folded.delete(key);
      this.update();
    };
    // The tick in the heading stands for all lines of the entry, including those not drawn yet.
    const keys = lines.map(({ idkey }) => idkey);
    const title = () => html`
      <header class="line-title">
        ${this.ticks.before(keys, key)}
        <button class="line-source" aria-expanded=${isOpen ? 'true' : 'false'} @click=${fold}>
          <b>${t('发货单号：{0}', block?.cVoucherNo || t('无'))}</b>${icon(isOpen ? 'chevron-up' : 'chevron-down')}
        </button>
      </header>`;
    // A line is drawn again only if its object or its tick changes. Edits must therefore replace
    // the line instead of altering it, and whatever else its drawing comes to depend on belongs in
    // the guard's list. The tick is undefined without a set and false in one that lacks the line,
    // so lines also follow when the set appears or goes.
    return html`
      <section class="line-package">
        ${when(block, title)}
        ${when(isOpen, () => [
          repeat(
            lines.slice(0, this.drawn.count),
            ({ idkey }) => idkey,
            (line) => guard([line, this.ticks.ticked?.has(line.idkey)], () => this.line(line)),
          ),
          this.drawn.more(lines.length),
        ])}
        ${when(block, () => this.amounts(entry))}
      </section>`;
  }

  private line(line: SaleReturnDetail) {
    const { cProductName, cProductUnitName = '', fTransactionPrice, fReturnQuantity } = line;
    const rules = rulesOf(line);
    // Counts per line, by its delivery detail; a missing number or 0 means no source.
    const hasSource = !!line.iDeliveryDetailId;
    const unitPrice = html`
      <span>${hasSource ? t('成交价:') : t('单价:')}${price(masked(unitPriceText(fTransactionPrice)))}${perUnit(cProductUnitName)}</span>`;
    // The price can be edited if it is visible and the line either comes from a delivery or is
    // entered for the company. A customer's line without source shows it as plain text.
    const isFixed = pricesHidden() || !(hasSource || actsForCompany());
    const setQuantity = (quantity: string) => this.change(line, (current) => withQuantity(current, quantity));
    const said = lineText(line, this.rules);
    // The amount is rounded for display only. Leaving the quantity empty writes 0, so the line
    // stays in the return, while a quantity above the limit brings up a message that names the
    // limit.
    return html`
      <article class="line-entry">
        ${goodsLine({
          name: cProductName,
          code: line.cProductCode,
          picture: line.cProductImgUrl,
          specification: line.cSpecDescription,
          before: this.ticks.before([line.idkey], cProductName),
          quantity: html`
            <div class="goods-money">
              ${
                isFixed
                  ? html`<span class="goods-unit-price">${unitPrice}</span>`
                  : html`<button class="line-price reach" @click=${() => this.editPrice(line)}>${unitPrice}${icon('pencil')}</button>`
              }
              <span class="goods-amount">${price(masked(roundMoney(lineAmount(line))))}</span>
            </div>
            <div class="line-quantity">
              ${quantityField({
                rules,
                label: t('退货数量({0})', cProductUnitName),
                quantity: openedPair(rules, fReturnQuantity, line.iAuxUnitQuantity),
                toNothing: true,
                changed: ({ main }) => setQuantity(main),
                left: (problem) => {
                  if (problem === 'aboveLimit') toast(t('最大退货数量不能超过{0}', rules.limit ?? 0), 'tips');
                  if (problem === 'missing') setQuantity('0');
                },
              })}
              ${
                fieldsOnForm(this.rules.body, actsForCompany()).length > 0
                  ? lineFields(said, () => this.editFields(line))
                  : when(said, () => html`<span class="goods-note">${said}</span>`)
              }
            </div>`,
        })}
      </article>`;
  }

  private amounts(entry: PricedEntry) {
    const { block, amounts } = entry;
    // A rebate with a limit of 0 has nothing to edit and is plain text, as with hidden prices. The
    // button needs no masking, because hidden prices never get that far.
    const rebate = (name: string, field: RebateField) =>
      pricesHidden() || rebateLimit(block!, field) === 0
        ? totalRow(name, '-', masked(amounts[field]))
        : html`
          <button class="order-total return-rebate" @click=${() => this.editRebate(entry, field)}>
            <span>${name}</span><span>- ${signedMoney(amounts[field])}${icon('pencil')}</span>
          </button>`;
    return html`
      <div class="order-totals">
        ${when(this.hasRebates, () => [
          rebate(t('整单返利'), 'fRebateToOrderMoney'),
          rebate(t('抵现返利'), 'fRebateToCashMoney'),
        ])}
        ${totalRow(t('总退货金额'), '', masked(amounts.fTotalMoney))}
        ${totalRow(t('实际退货金额'), '', masked(amounts.fPayMoney))}
      </div>`;
  }

  /** Takes the place of the screen's lower bar while lines are chosen to be deleted. */
  bar(): TemplateResult | undefined {
    // Hands over the keys of all lines, also of folded entries and rows not drawn yet. While this
    // gives undefined, the screen shows its own bar.
    return this.ticks.bar(
      this.draft.saleReturn.oSaleReturnDetails.map(({ idkey }) => idkey),
      this.remove,
    );
  }
}
