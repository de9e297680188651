import type { Product } from '../../records/product';
import {
  corrected,
  fromAux,
  fromMain,
  type QuantityPair,
  type QuantityProblem,
  type QuantityRules,
  quantityRules,
  rangeOf,
} from '../../records/quantityPair';
import { html, nothing, stepper, type TemplateResult, texts } from '../ui';
import { unitSettings } from './unitSettings';

const t = texts('services', 'quantityField');

/** In which units a SKU is ordered, and how much of it: what every quantity field and every request goes by. */
export const orderRules = (
  product: Pick<Product, 'oUnit' | 'isAuxUnitOrder'>,
  sku: Parameters<typeof quantityRules>[1],
): QuantityRules => quantityRules(product, sku, unitSettings());

interface QuantityFieldOptions {
  rules: QuantityRules;
  quantity: QuantityPair;
  label?: string;
  /** Every change, by typing or by a tap. */
  changed: (quantity: QuantityPair) => void;
  /**
   * The field has been left. Too little has become the minimum and too much the limit already: here the user is told,
   * and the quantity saved. "missing" is no quantity at all.
   */
  left?: (problem: QuantityProblem | undefined, tapped: boolean) => void;
  /** The minus leads on to nothing, where a line is taken away so. Below the minimum it is told as a problem. */
  toNothing?: boolean;
  /** The limit holds for what is typed, not for what is tapped. */
  tapsPassLimit?: boolean;
  /** Gets what can't be a quantity, such as "-3"; without it only the digits are taken. */
  refused?: (text: string) => void;
  /** Says nothing of the other unit, where there is no room for it. */
  isShort?: boolean;
  /** In a long list: draws the row again without `open`, so that only the quantity in use is a field. */
  open?: () => void;
}

function fieldIn(typed: 'main' | 'aux', options: QuantityFieldOptions, companion = false): TemplateResult {
  const { rules, quantity, changed, left, toNothing, tapsPassLimit, isShort, ...rest } = options;
  const { unit, auxUnit } = rules;
  const [own, other] = typed === 'aux' ? [auxUnit?.oUnit, unit] : [unit, auxUnit?.oUnit];
  const tapRules = tapsPassLimit ? { ...rules, limit: undefined } : rules;
  let current = quantity;
  const enter = (next: QuantityPair) => {
    current = next;
    changed(next);
  };
  const leave = (tapped: boolean) => {
    const { quantity: right, problem } = corrected(tapped ? tapRules : rules, current, tapped);
    if (right !== current) enter(right);
    left?.(problem, tapped);
  };
  const field = stepper({
    label: t('订购数量({0})', own?.cName ?? ''),
    ...rest,
    value: quantity[typed] ?? '',
    unit: own,
    ...rangeOf(tapRules, typed),
    ...(toNothing && { min: 0 }),
    changed: (text) => enter((typed === 'aux' ? fromAux : fromMain)(rules, text)),
    left: leave,
    // A part of a box follows from the pieces; a tap means the whole box.
    wholeSteps: typed === 'aux',
  });
  const otherQuantity = quantity[typed === 'aux' ? 'main' : 'aux'] || 0;
  return html`
    <span class="quantity-field">
      ${field}<span>${own?.cName}</span>
      ${companion && !isShort && other ? html`<small>(${otherQuantity}${other.cName})</small>` : nothing}
    </span>`;
}

/**
 * The quantity of a line, typed in the unit in which the product is ordered, with what it comes to in the other:
 * "− 2 + 箱 (24瓶)".
 */
export const quantityField = (options: QuantityFieldOptions): TemplateResult =>
  fieldIn(options.rules.entry === 'aux' ? 'aux' : 'main', options, true);

/** The same with a field for each unit, where both may be typed. */
export const quantityFields = (options: QuantityFieldOptions): TemplateResult =>
  options.rules.entry === 'both' ? html`${fieldIn('main', options)}${fieldIn('aux', options)}` : quantityField(options);
