/*
 * Runs field definitions through the functions that pick, require and prefill them, for different
 * users and places. Definitions first become form fields, which carry whether they are required
 * and can be filled in; the checks for missing values and the starting values build on those.
 */
import { expect, test } from 'vitest';
import {
  buttonsOnCheckout,
  buttonsOnOrder,
  type FieldDefinition,
  fieldsOnDocument,
  fieldsOnForm,
  fieldType,
  missingOnCheckout,
  missingOnForm,
  valueOfApplication,
  valuesOfCustomer,
  valuesOfDelivery,
  valuesOfOrder,
} from './defines';

const definition = (rest: Partial<FieldDefinition>): FieldDefinition => ({
  name: 'define1',
  fieldName: 'define1',
  showCaption: '采购单号',
  fieldType: 1,
  ...rest,
});

// Each digit is an `enableType` that shows. A manager who orders for a customer gets the
// customer's fields, but the buttons on an order go by `isStaff`, so there he sees 2 and not 3.
test.each([
  ['a customer', false, false, { form: '013', document: '13', checkout: '013', order: '13' }],
  ['a manager for his company', true, true, { form: '0123', document: '123', checkout: '012', order: '12' }],
  ['a manager for a customer', true, false, { form: '013', document: '13', checkout: '013', order: '12' }],
])('%s sees the fields and buttons that each place has for him', (_, isStaff, forCompany, shown) => {
  const types = (definitions: FieldDefinition[]) => definitions.map(({ enableType }) => enableType).join('');
  const fields = [0, 1, 2, 3].map((enableType) => definition({ enableType }));
  const buttons = fields.map((field) => ({ ...field, fieldType: fieldType.button }));
  // Fields and buttons go in together, so a function that let the wrong kind through would show
  // digits twice.
  const all = [...fields, ...buttons];
  expect({
    form: types(fieldsOnForm(all, forCompany)),
    document: types(fieldsOnDocument(all, forCompany)),
    checkout: types(buttonsOnCheckout(all, forCompany)),
    order: types(buttonsOnOrder(all, isStaff)),
  }).toEqual(shown);
});

test.each([
  ['a customer', false, [1, 3]],
  ['a manager for his company', true, [1, 2]],
])('of %s some fields are required', (_, forCompany, required) => {
  // No `enableType` is set, so either form shows all four and `requiredType` alone decides.
  const fields = fieldsOnForm(
    [0, 1, 2, 3].map((requiredType) => definition({ requiredType })),
    forCompany,
  );
  expect(fields.filter(({ isRequired }) => isRequired).map(({ requiredType }) => requiredType)).toEqual(required);
});

// A default steps in only for undefined. Null therefore keeps "A" out, and the emptied field
// counts as missing.
test.each<[string, Partial<FieldDefinition>, Record<string, unknown>, boolean]>([
  ['an empty one', {}, {}, true],
  ['one with a default', { defaultValue: 'A' }, {}, false],
  ['one whose default was emptied', { defaultValue: 'A' }, { define1: null }, true],
  ['one of blanks', {}, { define1: '  ' }, true],
  ['one that cannot be filled in', { isCanOprate: false }, {}, false],
  ['one that is read-only', { readOnly: true }, {}, false],
])('of the required fields, %s', (_, rest, values, missing) => {
  const fields = fieldsOnForm([definition({ requiredType: 1, ...rest })], false);
  expect(missingOnForm(fields, values).length > 0).toBe(missing);
  // An order that is written has been given the default.
  expect(missingOnCheckout(fields, valuesOfOrder(fields, values)).length > 0).toBe(missing);
});

// With `define9` alone, a delivery already has values and gets no default, whereas an order does.
// An emptied field stays empty except for a customer, where "" gives way to "A".
test.each([
  ['nothing yet', undefined, { order: 'A', delivery: 'A', customer: 'A', application: '' }],
  ['no value for it', { define9: 'Z' }, { order: 'A', delivery: '', customer: 'A', application: '' }],
  ['emptied it', { define1: '' }, { order: '', delivery: '', customer: 'A', application: '' }],
  ['a value', { define1: 'B' }, { order: 'B', delivery: 'B', customer: 'B', application: 'B' }],
])('a record that has %s begins with its value or the default', (_, stored, begun) => {
  // The field isn't required, so an application without a value begins with ""; a required one
  // would give undefined, which stands for the default.
  const fields = fieldsOnForm([definition({ defaultValue: 'A' })], true);
  expect({
    order: valuesOfOrder(fields, stored).define1,
    delivery: valuesOfDelivery(fields, stored).define1,
    customer: valuesOfCustomer(fields, stored as Record<string, string>).define1,
    application: valueOfApplication(fields[0]!, (stored ?? {}) as Record<string, string>),
  }).toEqual(begun);
});
