/*
 * Draws a rebate: its head, its money, the facts about it, the goods it grants and the orders that
 * used it. rebateView puts these parts together and leaves out those that don't apply. The smaller
 * parts are exported where other screens need them too, such as useRow for the list of uses.
 * Nothing is stored here: whether the goods are unfolded comes in from the caller as a Fold, and a
 * tap goes back through its toggle.
 */
import { option } from '../../../app/options';
import { isStaff, session } from '../../../app/session';
import { open } from '../../../app/views';
import { type GrantedGoods, type Rebate, type RebateUse, usedOf } from '../../../records/rebate';
import { endingOf } from '../../../services/documents/documentState';
import { moneyHead } from '../../../services/documents/moneyHead';
import { documentHead } from '../../../services/documents/orderParts';
import { goodsLine, skuLine } from '../../../services/goods/goodsLine';
import { money } from '../../../services/goods/productView';
import { html, icon, shownField, type TemplateResult, texts, when } from '../../../services/ui';

const t = texts('pages', 'rebateView');

/** An order that has used something of a rebate. */
export const useRow = ({ orderNo, createDate, recordStatusName, cStatusCss = '' }: RebateUse, used: string) => html`
  <div class="cell">
    <span class="cell-text">${orderNo}<span class="cell-note pick-note">${createDate}</span></span>
    <span class="cell-value">${used}</span>
    <span class="tag ${cStatusCss}">${recordStatusName}</span>
  </div>`;

/** The days on which it holds. */
export const period = ({ validStartDate, validEndDate }: Rebate) =>
  shownField(
    t('有效期限'),
    `${validStartDate?.slice(0, 10) ?? ''} ${t('至')} ${validEndDate?.slice(0, 10) ?? t('无限制')}`,
  );

/** The goods for which it holds, or doesn't. */
export function limits({ rebateProducts, isWiteList }: Rebate, label = t('选择商品')) {
  // No list at all shows nothing, whereas an empty one still shows both fields, with a text that
  // no goods are chosen.
  if (!rebateProducts) return undefined;
  // A specification follows the name in brackets, and a product without one keeps its bare name.
  const names = rebateProducts.map(
    ({ productName, specDescription }) => productName + (specDescription ? `【${specDescription}】` : ''),
  );
  return html`
    ${shownField(t('使用设置'), isWiteList ? t('白名单') : t('黑名单'))}
    ${shownField(label, names.join('、') || t('暂未选择商品'))}`;
}

/**
 * Staff see more than customers do: the customer's name, the creator and the auditor, and the
 * organisations if the session shows them. The time of the audit is for both sides, once there was
 * one.
 */
function facts(rebate: Rebate): TemplateResult {
  const { agent, salesOrgName, settlementOrgName, submiterUser, confirmUser, confirmDate, useWayCode } = rebate;
  const { useWayName, voucherTypeName, rebateSourceName, validStartDate, memo } = rebate;
  // Whatever status isn't NOTCONFIRM counts as audited, so a later status needs no change here.
  const isAudited = rebate.rebateStatus !== 'NOTCONFIRM';
  return html`
    <section class="card">
      ${when(isStaff(), () => shownField(t('客户名称'), agent?.name))}
      ${when(
        isStaff() && session.context?.isShowOrgs,
        () => html`${shownField(t('销售组织'), salesOrgName)}${shownField(t('财务组织'), settlementOrgName)}`,
      )}
      ${when(isStaff(), () => shownField(t('创建人'), submiterUser?.fullName))}
      ${when(isStaff() && isAudited, () => shownField(t('审核人员'), confirmUser?.fullName))}
      ${when(isAudited, () => shownField(t('审核时间'), confirmDate))} ${shownField(t('应用方式'), useWayName)}
      ${when(useWayCode === 'TOCASH', () => shownField(t('单据类型'), voucherTypeName))}
      ${when(option('STARTREBATESOURCE'), () => shownField(t('返利来源'), rebateSourceName))} ${limits(rebate)}
      ${when(validStartDate, () => period(rebate))}
      ${shownField(t('备注'), memo || t('无'))}
    </section>`;
}

/**
 * One granted product with a row for each of its SKUs. With a quantity field, the available
 * quantity moves to a line of its own above it; without one, it takes the field's place.
 */
function granted(line: GrantedGoods, quantity?: TemplateResult): TemplateResult {
  const { id, productName, productCode, product, unitType, surplusQuantity, lsSkusList } = line;
  // The unit in which the line is granted: the product's own for UNIT, otherwise its auxiliary
  // one, and no text if the product lacks it.
  const unit = (unitType === 'UNIT' ? product?.unit : product?.productAuxUnit?.unit)?.name ?? '';
  const available = html`${t('可用数量:')}${surplusQuantity}${unit}`;
  const skus = lsSkusList?.length ? lsSkusList : [{ code: productCode, salePrice: product?.salePrice }];
  return html`
    <div class="line-entry">
      ${goodsLine({
        name: productName,
        code: productCode,
        picture: product?.imgUrl,
        more: html`
          ${when(quantity, () => html`<div class="goods-note">${available}</div>`)}
          <div class="line-quantity goods-note">
            ${quantity ?? available}
            <button class="line-defines reach" @click=${() => open(`pages/useRecord.html?id=${id}`)}>
              ${t('使用记录')}${icon('chevron-right')}
            </button>
          </div>`,
      })}
      ${skus.map(({ code, salePrice, specDescription }: NonNullable<typeof lsSkusList>[0]) =>
        skuLine({
          specification: specDescription,
          unitPrice: salePrice,
          unitName: product?.unit?.name,
          more: html`<div class="goods-note">${code} ${t('已使用:')}${usedOf(line)}${unit}</div>`,
        }),
      )}
    </div>`;
}

/**
 * The state belongs to the screen, which flips it in toggle and draws again.
 */
interface Fold {
  isOpen: boolean;
  toggle: () => void;
}

/** The goods that a rebate grants. `quantity`: where their quantities are typed. */
export const returnedGoods = (
  lines: GrantedGoods[],
  { isOpen, toggle }: Fold,
  quantity?: (line: GrantedGoods) => TemplateResult,
): TemplateResult => html`
  <section class="card">
    <button class="cell" aria-expanded=${isOpen ? 'true' : 'false'} @click=${toggle}>
      <span class="cell-text">${t('返货商品清单（{0}）', lines.length)}</span>${icon(isOpen ? 'chevron-up' : 'chevron-down')}
    </button>
    ${when(isOpen, () => lines.map((line) => granted(line, quantity?.(line))))}
  </section>`;

/**
 * Here a use is told in money, with a missing amount shown as 0, while UseRecordController gives
 * the same rows a quantity.
 */
const uses = (records: RebateUse[]): TemplateResult => html`
  <section class="card">
    <h2 class="card-title">${t('使用记录')}</h2>
    ${records.map((record) => useRow(record, money(record.orderRebateMoney ?? 0)))}
  </section>`;

/** Money or goods that the supplier grants for later orders. `fold`: whether its goods are listed. */
export function rebateView(rebate: Rebate, fold: Fold): TemplateResult {
  // The defaults let a rebate without amounts, goods or records be drawn: money counts as 0, and
  // the empty lists fail the length checks below, so their sections are left out.
  const { rebateNo, createDate, rebateStatusName, useWayCode, rebateMoney = 0, surplusMoney = 0 } = rebate;
  const { rebateReturnProducts = [], rebateRecords = [] } = rebate;
  // A rebate in goods shows neither amounts nor a common list of uses; each product line links to
  // its own records instead.
  const isInMoney = useWayCode !== 'NUMBERPRODUCT';
  const head = documentHead({
    state: rebateStatusName,
    ending: endingOf(rebate.rebateStatus),
    number: rebateNo,
    note: t('创建时间：{0}', createDate),
  });
  const parts: [string, string][] = [[t('返利单余额(元)'), money(surplusMoney)]];
  return html`
    <section class="card">${head}</section>
    ${when(isInMoney, () => moneyHead({ title: t('返利金额（元）'), amount: rebateMoney, parts }))} ${facts(rebate)}
    ${when(rebateReturnProducts.length > 0, () => returnedGoods(rebateReturnProducts, fold))}
    ${when(isInMoney && rebateRecords.length > 0, () => uses(rebateRecords))}`;
}
