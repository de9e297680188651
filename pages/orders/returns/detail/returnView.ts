/*
 * Draws the parts of an opened return: its head, the receiver and other information, the goods by
 * delivery, the papers and the amounts. The functions keep no state; what is folded, unfolded or
 * drawn so far is handed in, along with the callbacks that change it. Shown values come from
 * `saleReturn`, which may have masked prices, while the logistics are read from `realReturn`. The
 * tenant's own fields pass through `headerOf` for the whole return and through `lineNotes` for a
 * line.
 */
import { isStaff, pricesHidden } from '../../../../app/session';
import { settings } from '../../../../app/settings';
import { open } from '../../../../app/views';
import { archive, fieldsOnForm, fieldType } from '../../../../records/defines';
import { roundMoney } from '../../../../records/money';
import type { SaleReturn, SaleReturnDetail, SaleReturnPrice } from '../../../../records/saleReturn';
import { endingOf } from '../../../../services/documents/documentState';
import { returnStates } from '../../../../services/documents/kinds/goodsKinds';
import { lineFields } from '../../../../services/documents/lineDetails';
import { documentHead, infoRow, moreRow, totalRow } from '../../../../services/documents/orderParts';
import { goodsLine } from '../../../../services/goods/goodsLine';
import { unitPriceText } from '../../../../services/goods/productView';
import { showDefines } from '../../../../services/pickers/useDefines/editDefines';
import { type DrawnRows, html, icon, type TemplateResult, texts, when } from '../../../../services/ui';
import { type DefinedValue, headerValues, lineText } from '../../detail/definedTexts';
import { toEntries } from '../form/lines';
import { fileLink } from './fileLink';
import type { OpenedReturn } from './openedReturn';
import type { ReturnLogistics } from './ReturnLogistics';

const t = texts('pages', 'returnView');

export function returnHead({ cSaleReturnNo = '', cSaleReturnStatus, ...saleReturn }: SaleReturn): TemplateResult {
  const head = documentHead({
    state: cSaleReturnStatus ? returnStates()[cSaleReturnStatus] : '',
    ending: endingOf(cSaleReturnStatus),
    number: cSaleReturnNo,
    note: t('退货时间：{0}', saleReturn.dCreatedDate ?? ''),
    mark: saleReturn.cSource === '1' ? t('手机下单') : undefined,
  });
  const { cOpposeMemo } = saleReturn;
  // The reason shows only on a refused return that has one. A memo left on a return in another
  // state stays hidden.
  const isRefused = cSaleReturnStatus === 'OPPOSESALERETURN' && cOpposeMemo;
  return html`<section class="card">${head}${when(isRefused, () => infoRow(t('驳回理由'), [cOpposeMemo]))}</section>`;
}

/**
 * `headerValues` looks for the fields under the name that orders use, so the return's own are
 * passed as `oOrderDefine`. Fields without a value are dropped here, for both places that show
 * them.
 */
const headerOf = ({ saleReturn, definitions, defineConditions }: OpenedReturn) =>
  headerValues({ oOrderDefine: saleReturn.saleReturnDefine }, definitions.header, defineConditions).filter(
    ({ value }) => value,
  );

const isFileField = ({ type }: DefinedValue) => type === fieldType.file;

/** What the tenant's own fields say of a return. */
function definedRow(opened: OpenedReturn) {
  // Fields meant for the foot are included, so while the information is unfolded they stand here
  // as well as below the amounts.
  const all = headerOf(opened);
  const values = all.filter((one) => !isFileField(one)).map(({ name, value }) => `${name}：${value}`);
  const files = all.filter(isFileField).map(({ name, value }) => html`${name}：${fileLink(value)}`);
  return when(all.length > 0, () => infoRow(t('其他'), [...values, ...files]));
}

/** Shows all that the tenant's own fields say of a line. */
function showFields({ saleReturnDetailDefine, oStock, bizId }: SaleReturnDetail): void {
  const stock = oStock && { id: oStock.id, name: oStock.cName };
  // Without a warehouse the spread adds nothing, so `useDefines` gets no `stock` key at all.
  const useDefines = { ...saleReturnDetailDefine, ...(stock && { stock }) };
  showDefines({ archiveType: archive.returnLine, bizId, useDefines });
}

interface InformationOptions {
  isUnfolded: boolean;
  toggle: () => void;
  /** How the goods travel. */
  logistics: ReturnLogistics;
}

/** Who gets the goods back, and what else is said of the return. */
export function returnInformation(opened: OpenedReturn, options: InformationOptions): TemplateResult {
  // `ownSide` decides what is read here, not the side from which the user acts. A company user who
  // deals with the return as a customer still sees the merchant.
  const { saleReturn, realReturn, ownSide, hasSource } = opened;
  const { isUnfolded, toggle, logistics } = options;
  const { cReceiver, cReceiveMobile, cReceiveAddress, cReceiveZipCode, merchant } = saleReturn;
  // Logistics and own fields are built only while unfolded. The logistics take `realReturn`
  // because that object is handed to the page where a waybill is entered, so new entries show up
  // here.
  return html`
    <section class="card">
      ${infoRow(html`<b>${cReceiver}</b> <span class="order-aside">${cReceiveMobile}</span>`, [
        [cReceiveAddress, cReceiveZipCode].filter(Boolean).join(' '),
      ])}
      ${when(ownSide !== 'customer' && merchant?.name, () => infoRow(merchant!.name!, []))}
      ${when(isUnfolded, () => [
        infoRow(hasSource ? t('已发货退货') : t('无来源退货'), []),
        logistics.view(realReturn),
        definedRow(opened),
      ])}
      ${moreRow(isUnfolded, toggle)}
    </section>`;
}

/** From which warehouse a line came, or into which it goes, and what the tenant's own fields say of it. */
function lineNotes({ definitions, defineConditions }: OpenedReturn, line: SaleReturnDetail) {
  // The line's own fields are renamed to what `lineText` expects of an order line.
  const said = lineText(
    { ...line, oOrderDetailDefine: line.saleReturnDetailDefine },
    {},
    definitions.body,
    defineConditions,
  );
  const { side, hasStocks } = defineConditions;
  // The text can be opened for more only if there are fields on the form for this side, or a
  // warehouse to show while stocks are in use. Otherwise it is a plain note.
  const hasMore = fieldsOnForm(definitions.body, side === 'company').length > 0 || (hasStocks && line.oStock?.cName);
  const note = (text: string) => html`<span class="goods-note">${text}</span>`;
  return html`
    ${when(line.stockVo?.cName, () => note(line.stockVo!.cName!))}
    ${when(said, () => (hasMore ? lineFields(said, () => showFields(line)) : note(said)))}`;
}

/**
 * The default also applies when `returnGoods` passes an undefined `beside` on, so a caller without
 * one gets the usual notes.
 */
function lineView(
  opened: OpenedReturn,
  line: SaleReturnDetail,
  beside: GoodsOptions['beside'] = (own) => lineNotes(opened, own),
): TemplateResult {
  const { cProductUnitName = '', fReturnQuantity, iAuxUnitQuantity, cProductAuxUnitName } = line;
  // 24 瓶 that make 2 箱 read "×24瓶(2箱)". The brackets are left out when the auxiliary quantity is
  // missing or 0, or its unit has no name.
  const inAuxUnits = iAuxUnitQuantity && cProductAuxUnitName ? `(${iAuxUnitQuantity}${cProductAuxUnitName})` : '';
  // With hidden prices the amount is taken from the transaction price instead of the line's sum.
  // What stands beside the quantity is withheld from a reader whose own side is the customer.
  return html`
    <article class="line-entry">
      ${goodsLine({
        name: line.cProductName,
        code: line.cProductCode,
        picture: line.cProductImgUrl,
        specification: line.cSpecDescription,
        unitPrice: unitPriceText(line.fTransactionPrice),
        priceLabel: t('成交价:'),
        unitName: cProductUnitName,
        amount: roundMoney(pricesHidden() ? line.fTransactionPrice : line.fSalePayMoney),
        quantity: html`
          <div class="line-quantity">
            <span class="goods-note">×${fReturnQuantity}${cProductUnitName}${inAuxUnits}</span>
            ${when(opened.ownSide !== 'customer', () => beside(line))}
          </div>`,
      })}
    </article>`;
}

/** How the amount that is paid back comes about. */
function amounts({ hasSource }: OpenedReturn, sums: Omit<SaleReturnPrice, 'cVoucherNo'>, total: string) {
  // Serves both a single delivery and the whole return, since both carry these four sums. Missing
  // rebates count as 0.
  const { fRebateToOrderMoney = 0, fRebateToCashMoney = 0, fTotalMoney, fPayMoney } = sums;
  // Rebates appear only for a return with a source, and not in the environment 'q9x'. A return
  // without a source shows the total alone.
  const hasRebates = hasSource && settings.runtime.env !== 'q9x';
  return html`
    ${when(hasRebates, () => [
      totalRow(t('整单返利'), '-', fRebateToOrderMoney),
      totalRow(t('抵现返利'), '-', fRebateToCashMoney),
    ])}
    ${totalRow(total, '', fTotalMoney)} ${when(hasSource, () => totalRow(t('实际退货金额'), '', fPayMoney))}`;
}

/**
 * `folded` holds the keys of the closed packages, so a package that nobody has touched is open.
 */
interface GoodsOptions {
  folded: ReadonlySet<string>;
  fold: (key: string) => void;
  drawn: DrawnRows;
  /** Stands beside a line's quantity, for managers, in place of its warehouse and fields. */
  beside?: (line: SaleReturnDetail) => TemplateResult;
}

/** The goods by the delivery that they came with, and what is paid back for each. */
export function returnGoods(opened: OpenedReturn, { folded, fold, drawn, beside }: GoodsOptions): TemplateResult {
  const { saleReturn, hasSource } = opened;
  const { oSaleReturnPrices: blocks, oSaleReturnDetails: lines } = saleReturn;
  // Returns with a source are grouped by `toEntries`. Without one, a line belongs to the price
  // block that has the same `cSaleReturnNo`.
  const entries = hasSource
    ? toEntries(saleReturn)
    : blocks.map((block) => ({
        key: '',
        block,
        lines: lines.filter(({ cSaleReturnNo }) => cSaleReturnNo === block.cSaleReturnNo),
      }));
  // The title counts all lines, though a package draws only the first `drawn.count` of its own and
  // lets `drawn.more` deal with the rest. The sums stay visible when a package is closed.
  return html`
    <section class="card">
      <h2 class="card-title">${t('货品清单（{0}）', lines.length)}</h2>
      ${entries.map(({ key, block, lines: own }) => {
        const isOpen = !folded.has(key);
        return html`
          <section class="line-package">
            <button class="line-title line-source" aria-expanded=${isOpen ? 'true' : 'false'} @click=${() => fold(key)}>
              <b>${t('发货单号：{0}', block?.cVoucherNo || t('无'))}</b>${icon(isOpen ? 'chevron-up' : 'chevron-down')}
            </button>
            ${when(isOpen, () => [
              own.slice(0, drawn.count).map((line) => lineView(opened, line, beside)),
              drawn.more(own.length),
            ])}
            <dl class="order-totals">${amounts(opened, block!, t('总退货金额'))}</dl>
          </section>`;
      })}
    </section>`;
}

export function returnPapers({ oAttachments: files = [], cReasonMark }: SaleReturn): TemplateResult {
  // Handed to the row only if there are files; with none, the row shows 0 and has no tap handler.
  const showFiles = () => void open('pages/enclosureList.html', { files, isCorp: isStaff() });
  return html`
    <section class="card">
      ${infoRow(t('附件({0})', files.length), [], files.length > 0 ? showFiles : undefined)}
      ${when(cReasonMark, () => infoRow(t('退货原因'), [cReasonMark]))}
    </section>`;
}

/**
 * The same rows as under a delivery, but with the sums of the whole return. Below them come the
 * tenant's fields that are marked for the foot, with files as links.
 */
export const returnAmounts = (opened: OpenedReturn): TemplateResult => html`
  <dl class="card order-totals">
    ${amounts(opened, opened.saleReturn, t('合计金额'))}
    ${headerOf(opened)
      .filter(({ isFoot }) => isFoot)
      .map(
        (one) => html`
          <div class="order-total">
            <dt>${one.name}</dt><dd>${isFileField(one) ? fileLink(one.value) : one.value}</dd>
          </div>`,
      )}
  </dl>`;
