import { fromAux, fromMain, type QuantityPair, type QuantityRules, rangeOf } from '../../../records/quantityPair';
import { html, stepper, type TemplateResult, texts } from '../../ui';

const t = texts('pages', 'quantityFields');

interface QuantityFieldsOptions {
  rules: QuantityRules;
  quantity: QuantityPair;
  changed: (quantity: QuantityPair) => void;
  /** A field has been left: the moment to check what stands in it. */
  left: () => void;
}

/** A quantity in its units: fields for those that are typed, and what it comes to in the other one. */
export function quantityFields({ rules, quantity, changed, left }: QuantityFieldsOptions): TemplateResult {
  const { entry, unit, auxUnit } = rules;
  const field = (name: 'main' | 'aux') => {
    const own = name === 'main' ? unit : auxUnit?.oUnit;
    if (entry !== 'both' && entry !== name) return html`<span>= ${quantity[name]}${own?.cName}</span>`;
    const pairOf = name === 'main' ? fromMain : fromAux;
    const input = stepper({
      value: quantity[name] ?? '',
      unit: own,
      ...rangeOf(rules, name),
      label: t('订购数量({0})', own?.cName ?? ''),
      changed: (typed) => changed(pairOf(rules, typed)),
      left,
      // A part of a box follows from the pieces; a tap means the whole box.
      wholeSteps: name === 'aux',
    });
    return html`<span>${input}${own?.cName}</span>`;
  };
  const names = entry === 'aux' ? (['aux', 'main'] as const) : auxUnit ? (['main', 'aux'] as const) : ['main' as const];
  return html`<div class="quantity-fields">${names.map(field)}</div>`;
}
