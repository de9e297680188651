/*
 * Connects the tenant's own fields with the checkout: reads their definitions, draws them as a
 * row, totals and buttons, opens their editor and tells what is still missing. The work on the
 * values is done by the functions of `defineValues`, which get the current `rules` on each call.
 * `load` must have succeeded before the tenant's fields show up; until then the lists of
 * definitions are empty. What the editor returns goes into the order through the checkout, with
 * new prices only if the answer calls for them.
 */
import { option } from '../../../app/options';
import { router } from '../../../app/router';
import { actsForCompany, isStaff } from '../../../app/session';
import { archive, buttonsOnCheckout, type FieldDefinition, type OrderDefinitions } from '../../../records/defines';
import type { Order, OrderDetail } from '../../../records/order';
import { pressDefined } from '../../../services/documents/pressDefined';
import { readDefinitions } from '../../../services/documents/readDefinitions';
import { textOrLink } from '../../../services/documents/textOrLink';
import { definedText } from '../../../services/pickers/useDefines/definedText';
import { editDefines } from '../../../services/pickers/useDefines/editDefines';
import type { DefineValues } from '../../../services/pickers/useDefines/fields';
import { busy, html, icon, nothing, oneAtATime, type TemplateResult, texts } from '../../../services/ui';
import type { Checkout } from '../checkout';
import { takeAnswer } from '../orderRecord';
import {
  clearDefines,
  type DefineRules,
  fillDefines,
  missingDefines,
  setHeaderDefines,
  setLineDefines,
  shownDefines,
} from './defineValues';

const t = texts('pages', 'orderDefines');

/** The tenant's own fields of an order and of its lines. */
export class OrderDefines {
  definitions: OrderDefinitions = { header: [], body: [] };

  /**
   * Called anew at each use and never stored, so an edit goes to the checkout that is current when
   * the answer arrives.
   */
  constructor(private readonly checkout: () => Checkout) {}

  /** Reads what is defined for an order: each supplier has fields of his own. Answers false when that failed. */
  async load({ bizId }: Order): Promise<boolean> {
    const definitions = await readDefinitions(router.HTTP_ORDER_GETORDERDEFINES, bizId);
    // After a failed reading the earlier definitions stay in use, and the caller learns of it only
    // from the `false`.
    this.definitions = definitions ?? this.definitions;
    return !!definitions;
  }

  /** Fills in what an order doesn't have yet. `before` is the one that was sent, when it comes back priced. */
  fill(order: Order, before?: Order): void {
    fillDefines(order, this.rules, before);
  }

  /**
   * Worked out at each access, so a change of options, user or definitions counts at once.
   * Transaction types need both the option and a member of staff; organisations count unless the
   * option is exactly 'NONE'.
   */
  private get rules(): DefineRules {
    return {
      ...this.definitions,
      forCompany: actsForCompany(),
      sendDates: option('PRODUCTREADYDATE') === true,
      transactionTypes: option('SETTINGTRANSACTIONTYPES') === true && isStaff(),
      organisations: option('SHOWAGENTORG') !== 'NONE',
    };
  }

  /** Whether lines have fields to fill in. */
  get hasLineFields(): boolean {
    // With warehouses switched on, staff may always choose one, other users only if
    // USERSELECTSTOCK allows it too.
    const stocks = option('OPENSTOCK') && (isStaff() || option('USERSELECTSTOCK'));
    return this.definitions.body.length > 0 || !!stocks || this.rules.transactionTypes;
  }

  /** What no longer holds when the quantity of a line has changed. */
  clear(order: Order, idKey: string): void {
    clearDefines(order, idKey);
  }

  /**
   * The common path of both editors: `wanted` says which fields to edit, `take` puts the entered
   * values into the order. No answer means that nothing changes.
   */
  private async edit(
    wanted: Omit<Parameters<typeof editDefines>[0], 'order' | 'orderType' | 'type'>,
    take: (order: Order, entered: DefineValues) => void,
  ): Promise<void> {
    // A page outside may answer with the whole order: no price may be on its way meanwhile.
    await busy(this.checkout().settled());
    // Read only after the wait, because a priced reply may have replaced the order by then.
    const { order } = this.checkout();
    const answer = await editDefines({ ...wanted, order, orderType: 'order', type: 'order' });
    if (!answer) return;
    if (answer.isOutUrl) {
      // Here the answer brings order data instead of entered values, so `take` is not used. `fill`
      // comes last, to bring defaults and the texts of the lines into accord with what was just
      // taken over.
      this.checkout().edit((current) => {
        takeAnswer(current, answer.order as Partial<Order>);
        this.fill(current);
      });
      return;
    }
    const change = (current: Order) => take(current, answer.useDefine);
    // `isChangeNum` decides whether the server must calculate again; otherwise the values go in
    // and the prices stay.
    if (answer.isChangeNum) this.checkout().change('formulas', change);
    else this.checkout().edit(change);
  }

  private readonly editHeader = oneAtATime(async () => {
    const { oOrderDefine, oTransactionType, iTransactionTypeId, bizId } = this.checkout().order;
    const transaction = { id: iTransactionTypeId ?? '', name: oTransactionType?.cName ?? '' };
    // An order without a transaction type passes no `transaction` at all, rather than one with an
    // empty id: spreading the empty id adds nothing.
    const useDefines = { ...oOrderDefine, ...(iTransactionTypeId && { transaction }) };
    await this.edit({ archiveType: archive.orderHeader, bizId, useDefines }, (order, entered) =>
      setHeaderDefines(order, entered, this.rules),
    );
  });

  readonly editLine = oneAtATime(
    async ({ iSKUId, bizId, iSaleOrgId, cSaleOrgName, oOrderDetailDefine }: OrderDetail) => {
      // The organisation is handed over only if the tenant shows organisations and the line has
      // one. Otherwise this is a falsy value, and the spread below adds nothing.
      const simpleOrg = this.rules.organisations && iSaleOrgId && { iSaleOrgId, cSaleOrgName: cSaleOrgName ?? '' };
      const useDefines = { ...oOrderDetailDefine, ...(simpleOrg && { simpleOrg }) };
      await this.edit({ archiveType: archive.orderLine, bizId, iSKUId, useDefines }, (order, entered) =>
        setLineDefines(order, entered, this.rules),
      );
    },
  );

  /** Stands among the rows of the order's head. */
  row(): TemplateResult {
    const { order } = this.checkout();
    const { sendDates, transactionTypes } = this.rules;
    // Send date first, then the tenant's fields, then the transaction type. Empty values are kept
    // here, so that a field without a value still makes the row appear and can be filled in; they
    // are dropped only when the notes are drawn.
    const rows = [
      ...(sendDates ? [{ caption: t('预计发货日期'), value: order.dSendDate ?? '' }] : []),
      ...shownDefines(order, this.rules).map(({ caption, value, type }) => ({
        caption,
        value: definedText(type, value),
      })),
      ...(transactionTypes ? [{ caption: t('交易类型'), value: order.oTransactionType?.cName ?? '' }] : []),
    ];
    // With nothing to fill in there is no button either.
    if (rows.length === 0) return html`${nothing}`;
    const missing = missingDefines(order, this.rules).header;
    return html`
      <button class="cell ${missing.length > 0 ? 'missing' : ''}" @click=${this.editHeader}>
        <span class="cell-text">
          ${t('其他')}
          ${rows.filter(({ value }) => value).map(({ caption, value }) => html`<span class="cell-note order-note">${caption}：${value}</span>`)}
          ${missing.map((caption) => html`<span class="cell-note order-note empty-value">${caption}：${t('必填')}</span>`)}
        </span>
        ${icon('chevron-right')}
      </button>`;
  }

  totals(): TemplateResult {
    // Values are texts by now, so a 0 arrives as '0' and is shown, while an empty field is left
    // out.
    const rows = shownDefines(this.checkout().order, this.rules).filter(({ isFoot, value }) => isFoot && value);
    return html`${rows.map(({ caption, value, type }) => html`<div class="order-total"><dt>${caption}</dt><dd>${textOrLink(value, type)}</dd></div>`)}`;
  }

  buttons(): TemplateResult {
    const { forCompany, header } = this.rules;
    return html`${buttonsOnCheckout(header, forCompany).map(
      (button) => html`
        <button class="button soft" @click=${() => this.press(button)}>${button.showCaption}</button>`,
    )}`;
  }

  /**
   * Takes the order at the moment of pressing, not the one for which the button was drawn.
   */
  private readonly press = oneAtATime((button: FieldDefinition) => pressDefined(button, this.checkout().order, 'tips'));

  /** A required field of the order itself is still empty. */
  get headLacks(): boolean {
    return missingDefines(this.checkout().order, this.rules).header.length > 0;
  }

  /** Why the order can't be sent yet. */
  missing(): string | undefined {
    // `missingDefines` names fields of lines only when the head lacks none, so the two kinds of
    // message never appear together. For two missing head fields the result is two sentences with
    // '<br/>' between them; when nothing is missing it is undefined.
    const { header, body } = missingDefines(this.checkout().order, this.rules);
    const lines = [
      ...header.map((caption) => t('表头自定义项【{0}】不能为空！', caption)),
      ...body.map((caption) => t('表体自定义项【{0}】不能为空！', caption)),
    ];
    return lines.length > 0 ? lines.join('<br/>') : undefined;
  }
}
