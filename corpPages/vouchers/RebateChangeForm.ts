/*
 * Changes how much a stored rebate grants, either its money or the quantities of its goods, and
 * demands a memo for it. What the user types is held apart from the saved rebate, in amount, memo
 * and typed, and saving lays it over a copy of that rebate. Edits end in changed(), which has the
 * page drawn again. A value that is too low is raised when the user leaves its field, not while it
 * is being typed.
 */
import { option } from '../../app/options';
import { router } from '../../app/router';
import { session } from '../../app/session';
import { getGUID } from '../../app/utils';
import { limits, period, returnedGoods } from '../../pages/payments/rebate/rebateView';
import { FloatCalc } from '../../records/decimal';
import { fromMain, leastOf, type QuantityPair, startPair } from '../../records/quantityPair';
import type { GrantedGoods, Rebate } from '../../records/rebate';
import { quantityField } from '../../services/goods/quantityField';
import { html, shownField, textField, texts, toast, when } from '../../services/ui';
import { grantedQuantity, grantedRules } from './grantedQuantity';
import type { VoucherForm } from './VoucherEditor';

const t = texts('corpPages', 'rebateChangeForm');

const tellLeast = (least: number) => toast(t('输入数量不能小于{0}', least), 'tips');

/** What can still be changed of a rebate: how much it grants, as long as that is enough for what has been used. */
export class RebateChangeForm implements VoucherForm {
  private readonly isInMoney: boolean;
  private readonly usedMoney: number;
  private readonly lines: GrantedGoods[];
  /** How much of them is granted now, where the user has typed it. */
  private readonly typed = new Map<GrantedGoods, QuantityPair>();
  private amount: string;
  private memo: string;
  private isOpen = true;

  constructor(
    private readonly changed: () => void,
    private readonly saved: Rebate,
  ) {
    const { useWayCode, rebateMoney, surplusMoney, memo, rebateReturnProducts } = saved;
    // Other ways of use, and a missing one too, count as money.
    this.isInMoney = useWayCode !== 'NUMBERPRODUCT';
    // What has been used is what was granted less what is left: 1000 granted with 400 left gives
    // 600, the least that the amount may become.
    this.usedMoney = Number(FloatCalc.sub(rebateMoney ?? 0, surplusMoney ?? 0));
    // The lines are copied, so that a missing idkey can be filled in without touching the saved
    // rebate. These copies are also the keys of typed, so they must stay the same objects as long
    // as the form lives.
    this.lines = (rebateReturnProducts ?? []).map((line) => ({ ...line, idkey: line.idkey || getGUID() }));
    this.amount = String(rebateMoney ?? '');
    this.memo = memo ?? '';
  }

  problem() {
    // A rebate in goods has no amount to ask for, so only its memo is checked here.
    if (this.isInMoney && !this.amount) return t('请输入返利金额');
    return this.memo.trim() ? undefined : t('请输入变更备注');
  }

  saving() {
    const { saved, isInMoney, amount, memo, lines, typed } = this;
    const written = (line: GrantedGoods) => {
      // A line that was not typed in goes back with its stored quantities. The test is for
      // undefined and not for falsy, so that a typed 0 is sent as 0 and does not fall back to the
      // old quantity.
      const { main, aux } = typed.get(line) ?? {};
      return { ...line, ...(main !== undefined && { quantity: main }), ...(aux !== undefined && { auxQuantity: aux }) };
    };
    // The saved rebate comes first, so that fields which this form does not show are sent back as
    // they were and the changed ones replace theirs.
    const params = {
      ...saved,
      memo,
      ...(isInMoney && { rebateMoney: Number(amount) }),
      ...(saved.rebateReturnProducts && { rebateReturnProducts: lines.map(written) }),
    };
    return { url: router.HTTP_REBATE_CHANGE, voucher: params, params };
  }

  /**
   * When the money field is left, an amount below usedMoney is set to it and the user is told:
   * with 600 used, 500 becomes 600. An empty amount is left alone there, and problem() asks for it
   * at saving.
   */
  view(isChecked: boolean) {
    const { saved, amount, memo, usedMoney, lines, isOpen } = this;
    const { agent, salesOrgName, settlementOrgName, useWayName, useWayCode, rebateSourceName, voucherTypeName } = saved;
    const toggle = () => {
      this.isOpen = !isOpen;
      this.changed();
    };
    return html`
      <section class="card">
        ${shownField(t('客户名称'), agent?.name)}
        ${when(
          session.context?.isShowOrgs,
          () => html`${shownField(t('销售组织'), salesOrgName)}${shownField(t('应收财务组织'), settlementOrgName)}`,
        )}
        ${when(this.isInMoney, () =>
          textField({
            label: t('返利金额'),
            value: amount,
            hint: String(usedMoney),
            required: true,
            isChecked,
            keyboard: 'decimal',
            decimals: 2,
            changed: (text) => {
              this.amount = text;
              this.changed();
            },
            left: () => {
              if (!this.amount || Number(this.amount) >= usedMoney) return;
              this.amount = String(usedMoney);
              this.changed();
              tellLeast(usedMoney);
            },
          }),
        )}
        ${shownField(t('应用方式'), useWayName)}
        ${when(option('STARTREBATESOURCE'), () => shownField(t('返利来源'), rebateSourceName))}
        ${limits(saved, t('已选商品'))}
        ${when(useWayCode === 'TOCASH', () => shownField(t('单据类型'), voucherTypeName))}
        ${period(saved)}
        ${textField({
          label: t('备注'),
          value: memo,
          placeholder: t('请输入变更信息'),
          required: true,
          isChecked,
          long: true,
          maxLength: 25,
          tooLong: t('最多只能输入25个字'),
          changed: (text) => {
            this.memo = text;
            this.changed();
          },
        })}
      </section>
      ${when(!this.isInMoney && lines.length > 0, () =>
        returnedGoods(lines, { isOpen, toggle }, (line) => this.quantity(line)),
      )}`;
  }

  private quantity(line: GrantedGoods) {
    const rules = grantedRules(line);
    const set = (quantity: QuantityPair) => {
      this.typed.set(line, quantity);
      this.changed();
    };
    return quantityField({
      rules,
      label: t('返货数量'),
      quantity: this.typed.get(line) ?? grantedQuantity(rules, line),
      toNothing: true,
      changed: set,
      // A wrong quantity is replaced by the least one that the rules allow. Where that least is 0,
      // the pair is made from 0 and no message is shown, as there is no lower limit to tell of.
      left: (problem) => {
        if (!problem) return;
        const least = leastOf(rules);
        set(least ? startPair(rules) : fromMain(rules, 0));
        if (least) tellLeast(least);
      },
    });
  }
}
