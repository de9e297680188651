/*
 * Draws the sections of an opened delivery: head, parties, goods, papers and amounts. The
 * functions keep no state of their own; they read what is handed in, together with the session,
 * the settings and the options, so a change shows at the next drawing. deliveryGoods draws its
 * lines through lineView, which masks the prices and offers showFields for a closer look at the
 * tenant's own fields.
 */
import { option, unitOption } from '../../../app/options';
import { pricesHidden, session } from '../../../app/session';
import { settings } from '../../../app/settings';
import { open } from '../../../app/views';
import { sum } from '../../../records/decimal';
import { archive } from '../../../records/defines';
import type { Delivery, DeliveryDetail } from '../../../records/delivery';
import { roundMoney } from '../../../records/money';
import { endingOf } from '../../../services/documents/documentState';
import { lineFields, quantityInWords, remarksFoot } from '../../../services/documents/lineDetails';
import { documentHead, infoRow, totalRow } from '../../../services/documents/orderParts';
import { textOrLink } from '../../../services/documents/textOrLink';
import { goodsLine } from '../../../services/goods/goodsLine';
import { detailAddress, price, unitPriceText } from '../../../services/goods/productView';
import { showDefines } from '../../../services/pickers/useDefines/editDefines';
import { type DrawnRows, html, type TemplateResult, texts, when } from '../../../services/ui';
import { headerValues, lineText } from './deliveryTexts';
import type { OpenedDelivery } from './openedDelivery';

const t = texts('pages', 'deliveryView');

export function deliveryHead({ cDeliveryNo, cStatusCode, dSendDate = '' }: Delivery): TemplateResult {
  // Two states have a text of their own; every other code, NOTDELIVER among them, reads as not yet
  // sent.
  const states: Record<string, string> = { DELIVERING: t('已发货'), DELIVERED: t('已收货') };
  const head = documentHead({
    state: states[cStatusCode] ?? t('未发货'),
    ending: endingOf(cStatusCode),
    number: cDeliveryNo,
    note: t('发货时间：{0}', dSendDate),
  });
  return html`<section class="card">${head}</section>`;
}

/** Who gets the goods, who sends them, and what else the tenant wants to be known. `logistics` says how they travel. */
export function deliveryParties(opened: OpenedDelivery, logistics: TemplateResult): TemplateResult {
  const { delivery, definitions } = opened;
  // Without a context both are undefined. isMultBiz decides whether the row is drawn at all, while
  // isShowOrgs merely adds the three organisations to it.
  const { isMultBiz, isShowOrgs } = session.context ?? {};
  // A missing id leaves false in the list instead of a label without a name.
  const organisations = [
    !!delivery.bizId && t('供应商：{0}', delivery.bizName ?? ''),
    ...(isShowOrgs
      ? [
          !!delivery.salesOrgId && t('销售组织：{0}', delivery.salesOrgName ?? ''),
          !!delivery.settlementOrgId && t('财务组织：{0}', delivery.settlementOrgName ?? ''),
          !!delivery.stockOrgId && t('库存组织：{0}', delivery.stockOrgName ?? ''),
        ]
      : []),
  ];
  // The opened delivery itself serves as the conditions, because it carries side and hasStocks.
  const defined = headerValues(delivery, definitions, opened);
  return html`
    <section class="card">
      ${infoRow(
        html`<b>${t('收货人: ')}${delivery.cReceiver}</b> <span class="order-aside">${delivery.cReceiveMobile}</span>`,
        [t('收货地址: {0}', delivery.cReceiveAddress ?? '')],
      )}
      ${when(isMultBiz, () => infoRow(t('商家信息'), organisations))} ${logistics}
      ${when(defined.length > 0, () =>
        infoRow(
          t('其他'),
          defined
            .filter(({ value }) => value.trim())
            .map(({ name, value, type }) => html`${name}：${textOrLink(value, type)}`),
        ),
      )}
    </section>`;
}

/** Shows what the tenant's own fields say of a line. */
function showFields({ delivery }: OpenedDelivery, { oDeliveryDetailDefine, oStock }: DeliveryDetail): void {
  // The warehouse travels as one more field called stock, cut down to its id and name. It is
  // spread last, so it would win over a field of the tenant with the same name; without a
  // warehouse nothing is added.
  const stock = oStock && { id: oStock.id, name: oStock.cName };
  const useDefines = { ...oDeliveryDetailDefine, ...(stock && { stock }) };
  showDefines({ archiveType: archive.deliveryLine, bizId: delivery.bizId, useDefines });
}

function lineView(opened: OpenedDelivery, line: DeliveryDetail): TemplateResult {
  const { side, definitions } = opened;
  const { iProductId, bizProductId = 0, cProductUnitName = '' } = line;
  // Also decides whether the line offers its fields: an empty text leaves the entry out.
  const said = lineText(line, definitions, opened);
  // Either is enough: the option masks for everyone it applies to, pricesHidden for this user.
  const isMasked = option('DISPLAYPRICE') || pricesHidden();
  // What a line comes to would tell its price.
  const masked = (amount: typeof line.fSalePayMoney) => (isMasked ? '***' : amount);
  // A customer is led to the product as he can order it, everybody else, also on behalf of a
  // customer, to the page where products are managed.
  const openProduct = () =>
    open(
      side === 'customer'
        ? detailAddress({ id: iProductId, bizProductId })
        : `corpPages/productDetailManage.html?pid=${iProductId}&bizid=${bizProductId}`,
    );
  // Whose product it is gets told to the company's side alone, and only where there are several
  // businesses.
  const isMultBiz = side === 'company' && session.context?.isMultBiz;
  // The two quantities differ. The note sets what has been sent so far against what was ordered: 3
  // of 10 reads "3/10", and a missing afterQuantity counts as 0. The words below are given
  // iSendQuantity in place of iQuantity, so they speak of this delivery.
  return html`
    <article class="line-entry">
      ${goodsLine({
        name: line.cProductName,
        code: line.cProductCode,
        picture: line.cProductImgUrl,
        open: openProduct,
        note: when(isMultBiz, () => html`<span>${line.oSKU.oProduct.createBizName}</span>`),
        specification: line.cSpecDescription,
        unitPrice: masked(unitPriceText(line.fTransactionPrice)),
        priceLabel: t('成交价:'),
        unitName: cProductUnitName,
        amount: masked(roundMoney(line.fSalePayMoney)),
        quantity: html`
          <div class="goods-note">
            ${t('已发货/总数量:')}${line.afterQuantity ?? 0}/${line.oOrderDetail?.iQuantity}(${cProductUnitName})
          </div>
          <div class="line-quantity">
            <span>${quantityInWords({ ...line, iQuantity: line.iSendQuantity })}</span>
            ${when(said, () => lineFields(said, () => showFields(opened, line)))}
          </div>`,
      })}
    </article>`;
}

/**
 * The title counts all lines, while only the first drawn.count are drawn. With 45 lines and a
 * count of 20 the title says 45 and 20 entries follow; drawn.more is told the full 45, so it can
 * tell that some are left.
 */
export function deliveryGoods(opened: OpenedDelivery, drawn: DrawnRows): TemplateResult {
  const { cDeliveryNo, oDeliveryDetails } = opened.delivery;
  return html`
    <section class="card">
      <h2 class="card-title">${t('货品清单（{0}）', oDeliveryDetails.length)}</h2>
      ${oDeliveryDetails.slice(0, drawn.count).map((line) => lineView(opened, line))}
      ${drawn.more(oDeliveryDetails.length)} ${remarksFoot({ cDeliveryNo })}
    </section>`;
}

/**
 * The row for attachments shows even with a count of 0, but then it leads nowhere. The memo has a
 * row only if it holds a remark, which is why the assertion inside the callback holds.
 */
export function deliveryPapers({ oAttachments, oShippingMemo }: Delivery): TemplateResult {
  const files = oAttachments ?? [];
  const showFiles = () => void open('pages/enclosureList.html', { files });
  return html`
    <section class="card">
      ${infoRow(t('附件({0})', files.length), [], files.length > 0 ? showFiles : undefined)}
      ${when(oShippingMemo?.cRemark, () => infoRow(t('发货备注'), [oShippingMemo!.cRemark]))}
    </section>`;
}

export function deliveryAmounts(delivery: Delivery): TemplateResult {
  const { oDeliveryDetails: lines } = delivery;
  // In the q9x environment both rebate rows are left out, not shown as 0.
  const hasRebates = settings.runtime.env !== 'q9x';
  // Adds up what was sent, whereas the kinds are simply the number of lines: two lines sending 3
  // and 4 read as 2 kinds and 7 pieces.
  const pieces = sum(lines.map(({ iSendQuantity }) => iSendQuantity));
  // Stays 0 while the option is off, which also drops the note in brackets. A line without an
  // auxiliary quantity adds nothing.
  const inAuxUnits = option('OPENAUXUNIT') ? sum(lines.map(({ iAuxUnitQuantity }) => iAuxUnitQuantity ?? 0)) : 0;
  // Whether freight has a row depends on the business the delivery belongs to, hence unitOption
  // with its bizId. Missing freight or rebates show as 0.
  return html`
    <section class="card">
      <dl class="order-totals">
        ${totalRow(t('合计金额'), '', delivery.fTotalMoney)}
        ${when(hasRebates, () => totalRow(t('整单返利'), '', delivery.fRebateToOrderMoney ?? 0))}
        ${when(unitOption(delivery.bizId, 'OPENFREIGHT'), () => totalRow(t('运费'), '', delivery.fReight ?? 0))}
        ${when(hasRebates, () => totalRow(t('抵现返利'), '', delivery.fRebateToCashMoney ?? 0))}
      </dl>
      <div class="cell order-sum">
        <span class="cell-note">
          ${t('{0}种{1}件', lines.length, pieces)}${when(inAuxUnits, () => t('(销售数量：{0})', inAuxUnits))}
        </span>
        <span>${t('实际发货金额')} ${price(delivery.fRealMoney)}</span>
      </div>
    </section>`;
}
