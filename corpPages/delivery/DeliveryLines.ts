/*
 * Lists the goods of a delivery, grouped by product, and carries quantities, own fields and
 * remarks back into the editor's draft. view() builds the groups, draws as many as DrawnRows
 * allows and guards each one, so that it is rendered again only when something it depends on has
 * changed. Changes find their line by idKey, not by position or by a line object held since the
 * drawing. Quantities may need a new price and so take another path through the editor than fields
 * and remarks, which are plain edits.
 */
import { option } from '../../app/options';
import { open } from '../../app/views';
import { lineText } from '../../pages/orders/delivery/deliveryTexts';
import { archive, type OrderDefinitions } from '../../records/defines';
import type { DeliveryDetail } from '../../records/delivery';
import { roundMoney } from '../../records/money';
import { numberIn, openedPair } from '../../records/quantityPair';
import { lineTool } from '../../services/documents/LineTicks';
import { lineFields } from '../../services/documents/lineDetails';
import { goodsLine, type SkuLine, skuLine } from '../../services/goods/goodsLine';
import { detailAddress, masked, unitPriceText } from '../../services/goods/productView';
import { quantityField } from '../../services/goods/quantityField';
import { unitSettings } from '../../services/goods/unitSettings';
import { toRemarkLines } from '../../services/pickers/remarks/remarkLines';
import { writeRemarks } from '../../services/pickers/remarks/writeRemarks';
import { editDefines } from '../../services/pickers/useDefines/editDefines';
import {
  DrawnRows,
  guard,
  html,
  icon,
  oneAtATime,
  repeat,
  type TemplateResult,
  texts,
  toast,
  when,
} from '../../services/ui';
import { type DeliveryDraft, rulesOf, withQuantity } from './deliveryAmounts';
import { missingOfLine, READER, takeLineValues } from './deliveryDefines';
import { changeLine, type DeliveryEditor, goodsOf } from './deliveryDraft';

const t = texts('corpPages', 'deliveryLines');

/** The SKUs of one product stand together, where its first one stands. */
const toEntries = (lines: DeliveryDetail[]): DeliveryDetail[][] =>
  [...new Set(lines.map(({ iProductId }) => iProductId))].map((id) => lines.filter((line) => line.iProductId === id));

/** The goods of the delivery being written, and how much of them is sent. */
export class DeliveryLines {
  private isFolded = false;
  /** The user has tried to save: what is missing shows. */
  private isChecked = false;
  /**
   * Counts products and not lines, since view() cuts the list of groups by it.
   */
  private readonly drawn: DrawnRows;
  /** The key of the line whose quantity is a field: in a long list the others are drawn as buttons. */
  private opened?: string;

  constructor(
    private readonly editor: DeliveryEditor,
    private readonly definitions: OrderDefinitions,
    private readonly update: () => void,
  ) {
    this.drawn = new DrawnRows(update);
  }

  /**
   * Unfolds the list as well, because a folded one would hide the very fields that are missing.
   * Nothing here takes isChecked back, so from then on the lines keep telling what they lack.
   */
  check() {
    this.isChecked = true;
    this.isFolded = false;
    this.update();
  }

  private openField({ idKey }: DeliveryDetail) {
    this.opened = idKey;
    this.update();
  }

  private setQuantity(line: DeliveryDetail, typed: string) {
    const settings = unitSettings();
    // Comes from the same rules that details() gives to the quantity field, so the field and this
    // cap agree.
    const most = rulesOf(line, settings).limit!;
    const isTooMuch = numberIn(typed) > most;
    if (isTooMuch) toast(t('超过最大可发货数量'), 'tips');
    // With a limit of 10, a typed 12 is stored as 10 after the notice, and a typed 10 passes as it
    // is.
    const quantity = isTooMuch ? String(most) : typed;
    const enter = (draft: DeliveryDraft) =>
      changeLine(draft, line.idKey, (one) => withQuantity(one, quantity, settings));
    // A new price would take away the rebates that have been typed since the last one.
    const staysPriced = this.editor.isPriced && numberIn(quantity) === numberIn(line.iSendQuantity);
    // Leaving a line of 5 at 5 in a priced draft is a mere edit. Another number, or a draft not
    // yet priced, goes through change(), which names the quantities as what has altered.
    if (staysPriced) this.editor.edit(enter);
    else this.editor.change('quantities', enter);
  }

  private readonly editFields = oneAtATime(async ({ idKey, iSKUId, oDeliveryDetailDefine }: DeliveryDetail) => {
    const { delivery } = this.editor.document;
    const answer = await editDefines({
      archiveType: archive.deliveryLine,
      bizId: delivery.bizId,
      iSKUId,
      order: delivery,
      type: 'delivery',
      useDefines: oDeliveryDetailDefine ?? {},
    });
    // Neither a missing answer nor one marked isOutUrl brings values to take over.
    if (!answer || answer.isOutUrl) return;
    // The line is looked up again in the current draft, as it may have been replaced while the
    // editor was open.
    this.editor.edit((draft) => changeLine(draft, idKey, (line) => takeLineValues(line, answer.useDefine)));
  });

  private readonly writeRemarks = oneAtATime(async () => {
    const { oDeliveryDetails } = this.editor.document.delivery;
    // The goods' details are merged into copies for the remark picker; the lines of the draft
    // don't get them.
    const lines = oDeliveryDetails.map((line) => ({ ...line, ...goodsOf(line) }));
    const remarks = await writeRemarks({ skus: toRemarkLines(lines, 'cRemark') });
    if (!remarks) return;
    // All remarks go into a single edit instead of one for each line.
    this.editor.edit((draft) => {
      for (const { idKey, val } of remarks) changeLine(draft, idKey, (line) => ({ ...line, cRemark: val }));
    });
  });

  view(): TemplateResult {
    const { isFolded } = this;
    const lines = this.editor.document.delivery.oDeliveryDetails;
    const fold = () => {
      this.isFolded = !isFolded;
      this.update();
    };
    // Lines of the products A, B, A become the groups [A, A] and [B]. The heading still counts
    // three lines, while the drawing goes by two groups.
    const entries = toEntries(lines);
    // What entry() draws must show in the guard's list, or a group would stay as it was. The
    // opened key is looked up within the group, so moving the open field concerns only the group
    // it leaves and the one it enters. The lines themselves stand in the list, so a changed line
    // has to be a new object.
    const rows = () => html`
      ${repeat(
        entries.slice(0, this.drawn.count),
        ([first]) => first!.iProductId,
        (entry) => {
          const opened = entry.find(({ idKey }) => idKey === this.opened)?.idKey;
          return guard([...entry, opened, this.isChecked], () => this.entry(entry));
        },
      )}
      ${this.drawn.more(entries.length)}
      <footer class="line-foot">
        <button class="link" @click=${this.writeRemarks}>${icon('message-square-text')}${t('添加商品备注')}</button>
      </footer>`;
    return html`
      <section class="card order-lines">
        <header class="card-title line-head">
          <span class="line-heading">${t('商品清单')}(${lines.length})</span>
          ${lineTool(icon(isFolded ? 'chevron-down' : 'chevron-up'), isFolded ? t('展开') : t('收起'), fold)}
        </header>
        ${when(!isFolded, rows)}
      </section>`;
  }

  private entry(lines: DeliveryDetail[]) {
    // There is always a first line, because toEntries takes its product ids from the lines
    // themselves.
    const [first] = lines as [DeliveryDetail];
    const { bizProductId = 0, cProductName, cProductCode, cProductImgUrl } = goodsOf(first);
    const head = {
      name: cProductName,
      code: cProductCode,
      picture: cProductImgUrl,
      open: () => void open(detailAddress({ id: first.iProductId, bizProductId })),
    };
    // Several SKUs share one product head with a row for each beneath it; a single one is merged
    // with the head into one row.
    return html`
      <article class="line-entry">
        ${
          lines.length > 1
            ? html`${goodsLine(head)}${lines.map((line) => skuLine(this.details(line)))}`
            : goodsLine({ ...head, ...this.details(first) })
        }
      </article>`;
  }

  private details(line: DeliveryDetail): SkuLine {
    const { fTransactionPrice, fSalePayMoney, afterQuantity, iQuantity, iSendQuantity } = line;
    const { cProductName, cProductUnitName, cSpecDescription } = goodsOf(line);
    const rules = rulesOf(line, unitSettings());
    // A line without a quantity shows 0, but an empty text stays empty. That is how the handler
    // for leaving the field recognises a cleared one and puts 0 in; other problems it leaves
    // alone.
    const main = String(iSendQuantity ?? 0);
    return {
      specification: cSpecDescription,
      unitPrice: masked(unitPriceText(fTransactionPrice ?? 0)),
      priceLabel: t('成交价:'),
      unitName: cProductUnitName,
      amount: masked(roundMoney(fSalePayMoney ?? 0)),
      quantity: html`
        <div class="goods-note">${t('已发货/总数量:')}${afterQuantity ?? 0}/${iQuantity ?? 0}${cProductUnitName}</div>
        <div class="line-quantity">
          ${quantityField({
            rules,
            label: t('发货数量 {0}', [cProductName, cSpecDescription].filter(Boolean).join(' ')),
            quantity: openedPair(rules, main, line.iAuxUnitQuantity),
            toNothing: true,
            open: line.idKey === this.opened ? undefined : () => this.openField(line),
            changed: ({ main }) => this.setQuantity(line, main),
            left: (problem) => {
              if (problem === 'missing' && main === '') this.setQuantity(line, '0');
            },
          })}
          ${this.fields(line)}
        </div>`,
    };
  }

  /** What the tenant's own fields say of a line, or which of them it lacks. */
  private fields(line: DeliveryDetail) {
    const { definitions, isChecked } = this;
    const missing = isChecked ? missingOfLine(line, definitions) : [];
    // What is missing takes the place of the values, and a tap leads to the same editor in both
    // cases.
    if (missing.length > 0) return lineFields(t('请填写{0}', missing.join('、')), () => this.editFields(line), true);
    // There may be no room for more than the first.
    const said = [line.oStock?.cName, lineText(line, definitions, READER)].filter(Boolean).join(';');
    // Decided by what could be filled in and not by the text, so a line whose fields are all empty
    // still offers the way to edit them. The stock counts only when the option is on and the line
    // has one.
    const hasAny = definitions.body.length > 0 || (option('OPENSTOCK') && line.oStock);
    return when(hasAny, () => lineFields(said, () => this.editFields(line)));
  }
}
