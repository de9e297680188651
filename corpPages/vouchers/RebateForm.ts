/*
 * Holds the form for a new or stored rebate in money: customer and organisations, amount, way of
 * use, validity and the products it is for. Simple fields live in typed, customer and
 * organisations in parties, and products in two lists, stored and picked. A change to any of them
 * ends in changed(), which draws the page again. On saving, problem() must have passed first; then
 * saving() joins the three parts into one rebate, which is both checked against the stored one and
 * sent.
 */
import { option } from '../../app/options';
import { router } from '../../app/router';
import { customerNameIn } from '../../records/customerInList';
import type { Rebate, RebateProduct, RebateRow, RebateWay } from '../../records/rebate';
import { twinIn } from '../../services/documents/DocumentSaving';
import { specText } from '../../services/goods/goodsLine';
import { BillParties } from '../../services/pickers/billParties/BillParties';
import { type PickedProduct, pickProducts } from '../../services/pickers/products/pickProducts';
import {
  chipsField,
  confirm,
  dateField,
  html,
  icon,
  oneAtATime,
  repeat,
  swipeRow,
  textField,
  texts,
  toast,
  when,
} from '../../services/ui';
import { type Option, withStored } from './options';
import type { VoucherForm } from './VoucherEditor';

const t = texts('corpPages', 'rebateForm');

interface Typed {
  amount: string;
  way: RebateWay;
  source?: string;
  voucherType: 'NORMAL' | 'QICHU';
  /** "true": it holds for the products below and for no others; "false": for all others. */
  isWhite: string;
  /**
   * Days as text with the year first, or empty for none, so that comparing the texts compares the
   * days.
   */
  from: string;
  to: string;
  memo: string;
}

/**
 * Gives one entry for each SKU, not for each product: a product picked with three SKUs becomes
 * three entries that share its name and ids.
 */
const toProducts = ({ lsProductSkus, ...product }: PickedProduct): RebateProduct[] =>
  lsProductSkus.map(({ id, cSpecDescription }) => ({
    productName: product.cName,
    productId: product.iProductId,
    skuId: id,
    specDescription: cSpecDescription,
    bizId: product.bizId,
    bizProductId: product.bizProductId,
    saleOrgId: product.saleOrgId,
    salesOrgId: product.salesOrgId,
  }));

/** Looks for a new rebate of the same amount for the same customer. */
const findTwin = (customer: string, { amount, way }: Pick<Typed, 'amount' | 'way'>) =>
  twinIn<RebateRow>(
    { url: router.HTTP_REBATE_LISTSCHEMA, within: 'querySchema', conditions: [] },
    (rebate) =>
      rebate.cRebateStatus === 'NOTCONFIRM' &&
      customerNameIn(rebate) === customer &&
      rebate.cUseWayCode === way &&
      Number(rebate.fRebateMoney) === Number(amount),
    ({ cRebateNo: number, dCreateDate: createDate }) => ({ number, createDate }),
  );

/** Money that is granted to a customer for later orders. */
export class RebateForm implements VoucherForm {
  private readonly parties: BillParties;
  private readonly sources: Option[];
  private readonly typed: Typed;
  /** What the rebate has already, and what has been picked here. */
  private products: { stored: RebateProduct[]; picked: RebateProduct[] };

  constructor(
    private readonly changed: () => void,
    sources: Option[],
    private readonly saved?: Rebate,
  ) {
    this.parties = new BillParties(changed);
    // The customer's name is called name in the rebate but cName in parties, and bizId is taken
    // from the rebate itself, with 0 if it has none.
    if (saved?.agent) this.parties.restore({ ...saved.agent, bizId: saved.bizId ?? 0, cName: saved.agent.name }, saved);
    this.sources = withStored(sources, saved?.rebateSourceId, saved?.rebateSourceName);
    // Where a source is required, a new rebate starts with the first of the list, or with none if
    // the list is empty. A stored rebate keeps its own source, even when that is missing.
    const firstSource = option('REQUIREDEBATESOURCE') ? sources[0]?.value : undefined;
    // Stored values are turned into the text that the fields work with. Of a stored date only the
    // first ten characters are kept, which drops the time of day.
    this.typed = {
      amount: String(saved?.rebateMoney ?? ''),
      way: saved?.useWayCode ?? 'TOORDER',
      source: saved ? String(saved.rebateSourceId ?? '') : firstSource,
      voucherType: saved?.voucherType ?? 'NORMAL',
      isWhite: String(saved?.isWiteList ?? true),
      from: saved?.validStartDate?.slice(0, 10) ?? '',
      to: saved?.validEndDate?.slice(0, 10) ?? '',
      memo: saved?.memo ?? '',
    };
    this.products = { stored: saved?.rebateProducts ?? [], picked: [] };
  }

  /**
   * Changes typed in place and then redraws, so edits to these fields should come through here to
   * be seen.
   */
  private set(part: Partial<Typed>) {
    Object.assign(this.typed, part);
    this.changed();
  }

  problem() {
    const { amount, way, from, to } = this.typed;
    const problem = this.parties.problem();
    if (problem) return problem;
    if (!amount) return t('请输入返利金额');
    // An empty end is less than any start, so a start without an end is a problem, while both
    // empty compare as equal and pass. An end without a start passes too. With TOCASH the dates
    // are neither shown nor sent, so they are not checked.
    return way !== 'TOCASH' && to < from ? t('请选择正确的有效期限') : undefined;
  }

  saving() {
    const { amount, way, source, voucherType, isWhite, from, to, memo } = this.typed;
    // There is a customer here because problem() has passed; saving() must not be called before
    // that.
    const customer = this.parties.customer!;
    // Dates and source are taken out of the saved rebate, so that an old value cannot slip back in
    // through kept when the new rebate is to go without it, such as the dates after a switch to
    // TOCASH. Only a new rebate gets the rebateCode given here.
    const { validStartDate, validEndDate, rebateSourceId, ...kept } = this.saved ?? { rebateCode: 'CASHDISCOUNTS' };
    const rebate = {
      ...kept,
      agent: this.saved?.agent ?? customer,
      agentId: customer.id,
      ...this.parties.organisationIds(),
      rebateMoney: Number(amount),
      useWayCode: way,
      ...(way === 'TOCASH' ? { voucherType } : { validStartDate: from, validEndDate: to }),
      ...(way === 'TOPRODUCT' && { isWiteList: isWhite }),
      ...(source && option('STARTREBATESOURCE') && { rebateSourceId: Number(source) }),
      rebateProducts: [...this.products.stored, ...this.products.picked],
      memo,
    };
    // A twin is looked for only when the rebate is new, since a stored one could find itself.
    // Amounts are compared as numbers there, so "100" matches "100.00".
    return {
      url: router.HTTP_REBATE_CREATE,
      voucher: rebate,
      params: rebate,
      findTwin: this.saved ? undefined : () => findTwin(customer.cName, { amount, way }),
    };
  }

  /**
   * The customer has to be chosen first, because the picker is asked for the products of that
   * customer.
   */
  private readonly pick = oneAtATime(async () => {
    const { customer } = this.parties;
    if (!customer) {
      toast(t('请选择客户'), 'tips');
      return;
    }
    const products = await pickProducts({ held: this.products, iAgentId: customer.id });
    // The lists are read after the wait, because remove puts a new object in products instead of
    // changing the old one.
    const { stored, picked } = this.products;
    for (const product of (products ?? []).flatMap(toProducts)) {
      // The same SKU under another bizId is another product: with SKU 7 of biz 1 in the list, SKU
      // 7 of biz 2 is added but SKU 7 of biz 1 is not. As picked grows during the loop, doubles
      // within one choice are dropped as well.
      const isSame = ({ skuId, bizId }: RebateProduct) => skuId === product.skuId && bizId === product.bizId;
      if (![...stored, ...picked].some(isSame)) picked.push(product);
    }
    this.changed();
  });

  private readonly remove = oneAtATime(async (product: RebateProduct) => {
    if (!(await confirm(t('确认删除该商品?')))) return;
    // Filters by identity and into new arrays, so the caller need not know which list holds the
    // product, and the array inside the saved rebate is left as it was.
    const others = (products: RebateProduct[]) => products.filter((one) => one !== product);
    this.products = { stored: others(this.products.stored), picked: others(this.products.picked) };
    this.changed();
  });

  /**
   * Choosing TOCASH also empties both dates, so a user who then goes back to another way starts
   * without a validity period.
   */
  view(isChecked: boolean) {
    const { amount, way, source, voucherType, isWhite, from, to, memo } = this.typed;
    const { saved, parties } = this;
    // The organisations are fixed only if the stored rebate has both; with one missing the fields
    // stay open, so that it can be filled in.
    const hasOrgs = !!saved?.salesOrgId && !!saved.settlementOrgId;
    return html`
      <section class="card">
        ${parties.customerField({ readOnly: !!saved?.agent, isChecked })}
        ${parties.organisationFields({ readOnly: hasOrgs, isChecked }, t('应收财务组织'))}
        ${textField({
          label: t('返利金额'),
          value: amount,
          hint: t('￥0'),
          required: true,
          isChecked,
          keyboard: 'decimal',
          decimals: 2,
          changed: (text) => this.set({ amount: text }),
        })}
      </section>
      <section class="card">
        ${chipsField<RebateWay>({
          label: t('应用方式'),
          items: [
            { value: 'TOORDER', text: t('整单折扣') },
            { value: 'TOPRODUCT', text: t('分摊返利') },
            { value: 'TOCASH', text: t('直接抵现') },
          ],
          value: way,
          choose: (value) => this.set({ way: value, ...(value === 'TOCASH' && { from: '', to: '' }) }),
        })}
        ${when(way === 'TOCASH', () =>
          chipsField<Typed['voucherType']>({
            label: t('单据类型'),
            items: [
              { value: 'NORMAL', text: t('普通') },
              { value: 'QICHU', text: t('期初') },
            ],
            value: voucherType,
            choose: (value) => this.set({ voucherType: value }),
          }),
        )}
        ${when(option('STARTREBATESOURCE'), () =>
          chipsField({
            label: t('返利来源'),
            items: this.sources,
            value: source,
            choose: (value) => this.set({ source: value }),
          }),
        )}
      </section>
      ${when(way === 'TOPRODUCT', () => this.productsView(isWhite))}
      <section class="card">
        ${when(
          way !== 'TOCASH',
          () => html`
            ${dateField({ label: t('有效期限'), value: from, changed: (day) => this.set({ from: day }) })}
            ${dateField({
              label: t('至'),
              value: to,
              from,
              required: !!from,
              isWrong: isChecked && to < from,
              changed: (day) => this.set({ to: day }),
            })}`,
        )}
        ${textField({
          label: t('备注'),
          value: memo,
          placeholder: t('25字以内'),
          long: true,
          maxLength: 25,
          tooLong: t('最多只能输入25个字'),
          changed: (text) => this.set({ memo: text }),
        })}
      </section>`;
  }

  /**
   * Newly picked products stand above the stored ones. The product objects themselves are the keys
   * of the list, so a row stays with its product when others are added or removed.
   */
  private productsView(isWhite: string) {
    const { stored, picked } = this.products;
    const row = (product: RebateProduct) => html`
      <div class="cell">
        <span class="cell-text">
          ${product.productName}<span class="cell-note pick-note">${specText(product.specDescription)}</span>
        </span>
      </div>`;
    return html`
      <section class="card">
        ${chipsField({
          label: t('使用商品设置'),
          items: [
            { value: 'true', text: t('白名单') },
            { value: 'false', text: t('黑名单') },
          ],
          value: isWhite,
          choose: (value) => this.set({ isWhite: value }),
        })}
        <button class="field" @click=${this.pick}>
          <span class="field-label">${t('选择商品')}</span><span class="field-value"></span>${icon('plus')}
        </button>
        ${repeat(
          [...picked, ...stored],
          (product) => product,
          (product) => swipeRow(row(product), { text: t('删除'), tapped: () => this.remove(product) }),
        )}
      </section>`;
  }
}
