/*
 * Checks which of the tenant's own fields each kind of reader sees, in the header of a delivery
 * and in the text of a line. One set of definitions and values serves both, so the differences
 * come from the conditions alone.
 */
import { expect, test } from 'vitest';
import type { FieldDefinition, OrderDefinitions } from '../../../records/defines';
import { headerValues, lineText } from './deliveryTexts';

/**
 * The default is there to show that it never stands in for a value the delivery lacks.
 */
const field = (name: string, enableType: number) =>
  ({ name, showCaption: `${name}?`, enableType, fieldType: 1, defaultValue: 'usual' }) as FieldDefinition;
/**
 * One field for each enableType from 0 to 3. The expected texts keep type 2 for the manager and
 * show type 0 to nobody.
 */
const fields = [field('a', 1), field('b', 2), field('c', 3), field('d', 0)];
const definitions: OrderDefinitions = { header: fields, body: fields };
/**
 * An empty value stays in the header as "a?=" but drops out of a line; x has no definition and
 * shows nowhere.
 */
const values = { c: 'C', b: 'B', a: '', d: 'D', x: 'X' };

test.each<[string, Parameters<typeof lineText>[2], string, string]>([
  ['a manager', { side: 'company', hasStocks: true }, 'a?= b?=B c?=C', 'C;B;中心仓'],
  ['a manager for a customer', { side: 'onBehalf', hasStocks: true }, 'a?= c?=C', 'C;中心仓'],
  ['a customer', { side: 'customer', hasStocks: false }, 'a?= c?=C', 'C'],
])('%s reads the fields that are meant for him', (_, conditions, header, line) => {
  const shown = headerValues({ oDeliveryDefine: values }, definitions, conditions);
  expect(shown.map(({ name, value }) => `${name}=${value}`).join(' ')).toBe(header);
  expect(lineText({ oDeliveryDetailDefine: values, oStock: { cName: '中心仓' } }, definitions, conditions)).toBe(line);
  expect(headerValues({}, definitions, conditions)).toEqual([]);
});
