/*
 * Checks how a stored customer record becomes the values of a form, and how those become the
 * record that is saved. The first and last tests run `toForm` and then `toSave`, since what the
 * one takes off for the form the other has to put back. The one between them covers records with
 * null in place of whole parts.
 */
import { expect, test } from 'vitest';
import type { CustomerUser } from '../../records/customerRecord';
import type { Field } from '../../records/defines';
import { toForm, toSave } from './customerRules';

const field = (name: string, rest: Partial<Field> = {}): Field => ({
  name,
  fieldName: name,
  showCaption: name,
  fieldType: 1,
  isRequired: false,
  isOperable: true,
  ...rest,
});

test('what nobody touches goes back as it came, but for what the server wants otherwise', () => {
  const stored = {
    id: 2001,
    code: 'KH1',
    name: '百味源',
    outSysKey: 'ERP-1',
    stockIds: 601,
    cusCreLine: 1288.5,
    agentDefine: { define1: '经销', define9: 'unknown' },
    user: { userId: 101, userName: 'zhou@yuanhe', qq: 12345 },
    untouched: { deep: [1] },
  };
  // The stored '经销' wins over the default of `define1`, `define2` has nothing stored and takes
  // '是', and `define3` stays out because it isn't operable.
  const fields = [
    field('define1', { defaultValue: '代销' }),
    field('define2', { defaultValue: '是' }),
    field('define3', { isOperable: false, defaultValue: '手机端' }),
  ];
  const form = toForm(stored, 'yuanhe', fields);
  expect(form.user.userName).toBe('zhou');
  // Without the right to the credit line `cusCreLine` passes through unconverted, while a missing
  // postcode and user count are sent as 0.
  expect(toSave(form, false)).toEqual({
    ...stored,
    erpCode: 'ERP-1',
    stockIds: [601],
    privateUserSize: 0,
    address: { zipCode: 0 },
    agentDefine: { define1: '经销', define2: '是', define9: 'unknown' },
    user: { ...stored.user, alias: 'yuanhe' },
  });
});

test('a record that has null for what nobody has filled in opens, too', () => {
  const empty = { code: 'KH1', name: '百味源', address: null, agentDefine: null, stockIds: null };
  const user = { userName: null, fullName: null, mobile: null } as unknown as CustomerUser;
  expect(toForm({ ...empty, user }, 'yuanhe', [field('define1')])).toMatchObject({
    address: {},
    agentDefine: { define1: '' },
    user: { userName: '' },
  });
});

test('numbers are saved as numbers, unless they would lose a digit', () => {
  const form = toForm({ code: 'KH1', name: '百味源' }, 'yuanhe', []);
  const typed = {
    ...form,
    cusCreLine: '',
    privateUserSize: '3',
    user: { ...form.user, userName: 'li@yuanhe', qq: '10001' },
  };
  const postcode = (zipCode: string) => toSave({ ...typed, address: { zipCode } }, true).address?.zipCode;
  // The alias typed along with the name is cut off before it is added, so it doesn't end up there
  // twice.
  expect(toSave(typed, true)).toMatchObject({
    cusCreLine: 0,
    privateUserSize: 3,
    user: { userName: 'li@yuanhe', qq: 10001 },
  });
  expect([postcode('312030'), postcode('010010'), postcode('')]).toEqual([312030, '010010', 0]);
});
