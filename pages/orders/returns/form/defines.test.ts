/*
 * Checks how defined fields get their values when a return is sent, how a line is put into words,
 * and how entered values go back into the line. Each field's default is its own name, so a result
 * shows which defaults were filled in.
 */
import { expect, test } from 'vitest';
import type { FieldDefinition } from '../../../../records/defines';
import type { SaleReturn, SaleReturnDetail } from '../../../../records/saleReturn';
import { type DefineRules, lineText, takeLineValues, withDefines } from './defines';

const field = (name: string, rest: Partial<FieldDefinition>) =>
  ({ name, showCaption: name, enableType: 1, defaultValue: name, ...rest }) as FieldDefinition;

const rules: DefineRules = {
  header: [field('reason', {}), field('internal', { enableType: 2 })],
  body: [field('all', { platForm: 1 }), field('withOrg', { platForm: 2 }), field('withoutOrg', { platForm: 3 })],
  side: 'onBehalf',
  hasStocks: true,
};
const line = { idkey: 'a', iSKUId: 7, salesOrgId: 1, iStockId: 3, oStock: { cName: '中心仓' } } as SaleReturnDetail;

test('a return is sent with the defaults of its fields, but an emptied one stays empty', () => {
  const send = (saleReturnDefine?: object) =>
    withDefines({ saleReturnDefine, oSaleReturnDetails: [line] } as unknown as SaleReturn, rules);
  expect(send().saleReturnDefine).toEqual({ reason: 'reason' });
  // An empty string counts as entered, so the default must not replace it.
  expect(send({ reason: '' }).saleReturnDefine).toEqual({ reason: '' });
  const values = send().oSaleReturnDetails[0]!.saleReturnDetailDefine;
  expect(values).toMatchObject({ idkey: 'a', all: 'all', withOrg: 'withOrg', stock: { name: '中心仓' } });
  // The line has a salesOrgId, which rules out the field with platForm 3.
  expect(values).not.toHaveProperty('withoutOrg');
});

test('a line says what its fields hold and ends with its warehouse', () => {
  expect(lineText(line, rules)).toBe('all;withoutOrg;中心仓');
  const changed = takeLineValues(line, { all: '', withOrg: '加急', stock: { id: '4', name: '前置仓', stockOrgId: 9 } });
  expect(lineText(changed, rules)).toBe('加急;withoutOrg;前置仓');
  expect(changed).toMatchObject({ iStockId: 4, stockOrgId: 9 });
  // The id is still 4, so the line's stock fields aren't written again; otherwise the missing
  // stockOrgId would wipe out the 9.
  const engraved = takeLineValues(changed, { all: '刻字', stock: { id: 4, name: '前置仓' } });
  expect(engraved).toMatchObject({ iStockId: 4, stockOrgId: 9 });
});
