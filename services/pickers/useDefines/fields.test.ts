/*
 * Checks the rules for what stands beside the tenant's fields, what the form returns, how a line
 * is found and what an outside page receives. The functions are called directly with small literal
 * documents, without a screen or server.
 */
import { describe, expect, test } from 'vitest';
import type { Side } from '../../../app/session';
import { archive, type FieldDefinition, fieldsOnForm } from '../../../records/defines';
import { lineOf, orderWith, resultOf, type Sections, sectionsFor, withStock } from './fields';

const definition = (rest: Partial<FieldDefinition>): FieldDefinition => ({
  name: 'define1',
  fieldName: 'define1',
  showCaption: '采购单号',
  fieldType: 1,
  ...rest,
});

const all = { OPENSTOCK: true, SETTINGTRANSACTIONTYPES: true, PRODUCTREADYDATE: true };
/**
 * Returns the names of the offered sections joined by spaces, in the order in which sectionsFor
 * lists them. The expected texts below depend on that order; '' means that nothing is offered.
 */
const sections = (archiveType: number, side: Side = 'company', options: object = all, orderType = 'order') => {
  const option = (code: string) => (options as Record<string, unknown>)[code];
  const offered = sectionsFor({ archiveType, orderType, isManyOrgan: true, option, side });
  return Object.keys(offered)
    .filter((name) => offered[name as keyof Sections])
    .join(' ');
};

// A dealer's line loses stock until USERSELECTSTOCK is on, and loses transaction in either case.
// Deliveries and returns pass an empty orderType, which rules out the send date. In the last case
// SHOWAGENTORG hides the organisation although the tenant has several.
test.each([
  ['an order', sections(archive.orderHeader), 'transaction sendDate sendDateOpen'],
  ['its line', sections(archive.orderLine), 'stock organisation transaction sendDate sendDateOpen'],
  ['… for a dealer', sections(archive.orderLine, 'customer'), 'organisation sendDate'],
  [
    '… who may choose',
    sections(archive.orderLine, 'customer', { ...all, USERSELECTSTOCK: true }),
    'stock organisation sendDate',
  ],
  ['… on behalf', sections(archive.orderLine, 'onBehalf'), 'stock organisation transaction sendDate'],
  ['a delivery', sections(archive.deliveryHeader, 'company', all, ''), ''],
  ['its line', sections(archive.deliveryLine, 'company', all, ''), 'stock'],
  ['a return’s line', sections(archive.returnLine, 'company', all, ''), ''],
  ['a line without organisations', sections(archive.orderLine, 'customer', { SHOWAGENTORG: 'NONE' }), ''],
])('beside the fields of %s stand: %s', (_, offered, expected) => {
  expect(offered).toBe(expected);
});

describe('the result', () => {
  const shown: Sections = { stock: true, organisation: true, transaction: true, sendDate: true, sendDateOpen: true };
  // define1 has no value below, so its default 'A' reaches the result. define2 can't be operated,
  // so its default 'B' must not.
  const fields = fieldsOnForm(
    [definition({ defaultValue: 'A' }), definition({ fieldName: 'define2', isCanOprate: false, defaultValue: 'B' })],
    true,
  );

  test('holds the given values, those of the form and what was chosen', () => {
    const given = { idKey: 'k', iSKUId: 7, define9: 1, stockOrgId: 1, stock: { id: 1, name: '旧仓', stockOrgId: 1 } };
    // Replaces warehouse 1 and both places that hold its organisation. resultOf then turns 601
    // into '601' and copies it to iStockId.
    const chosen = withStock(given, { iStockId: 601, oStock: { cName: '下沙仓' }, stockOrgId: 110 });
    const values = {
      ...chosen,
      transaction: { id: 431, name: '普通销售' },
      simpleOrg: { iSaleOrgId: 120, cSaleOrgName: '杭州总部' },
    };
    expect(resultOf(fields, values, shown)).toEqual({
      idKey: 'k',
      iSKUId: 7,
      define9: 1,
      define1: 'A',
      stock: { id: '601', name: '下沙仓', stockOrgId: 110 },
      iStockId: '601',
      stockOrgId: 110,
      transaction: { id: 431, name: '普通销售' },
      iTransactionTypeId: 431,
      simpleOrg: { iSaleOrgId: 120, cSaleOrgName: '杭州总部' },
      iSaleOrgId: '杭州总部',
    });
  });

  test('has no choice that was not made, and leaves alone what is not offered', () => {
    const none = { stock: false, organisation: false, transaction: false, sendDate: false, sendDateOpen: false };
    // An id of '' counts as no choice, so the whole transaction is dropped although its section is
    // offered.
    expect(resultOf([], { transaction: { id: '', name: '' } }, shown)).toEqual({});
    const given = { stock: { id: 1, name: '旧仓' }, simpleOrg: { iSaleOrgId: 2, cSaleOrgName: '总部' } };
    // With the sections off, the stock keeps its numeric id, and neither iStockId nor iSaleOrgId
    // is added.
    expect(resultOf([], given, none)).toEqual(given);
  });
});

test('a line is found by the key of its kind of document', () => {
  const document = { oOrderDetails: [{ idKey: 'a' }], oSaleReturnDetails: [{ idkey: 'b', salesOrgId: 3 }] };
  // toBe asks for the very line of the document, not a copy. The delivery case has no list of
  // lines at all and must give undefined without throwing.
  expect(lineOf(document, 'order', { idKey: 'a' })).toBe(document.oOrderDetails[0]);
  expect(lineOf(document, 'saleReturn', { idkey: 'b' })).toBe(document.oSaleReturnDetails[0]);
  expect(lineOf(document, 'delivery', { idKey: 'a' })).toBeUndefined();
});

describe('an outside page gets a copy of the order', () => {
  const order = { oOrderDetails: [{ idKey: 'a', iTransactionTypeId: 9 }, { idKey: 'b' }] };
  const transaction = { id: 431, name: '普通销售' };

  test('with the header’s fields, whose transaction type also fills the lines that have none', () => {
    const { data, index } = orderWith(order, { define1: 'A', transaction });
    expect(index).toBeUndefined();
    // The first line keeps its own type 9; the second has none and takes 431 from the header.
    expect(data).toMatchObject({
      oOrderDefine: { define1: 'A' },
      iTransactionTypeId: 431,
      oTransactionType: { id: 431, cName: '普通销售' },
      oOrderDetails: [{ iTransactionTypeId: 9 }, { iTransactionTypeId: 431 }],
    });
  });

  test('with a line’s fields in that line', () => {
    const stock = { id: '601', name: '下沙仓', stockOrgId: 110 };
    const { data, index } = orderWith(order, { idKey: 'b', define1: 'A', stock });
    expect(index).toBe(1);
    expect(data.oOrderDetails?.[1]).toMatchObject({
      oOrderDetailDefine: { define1: 'A' },
      iStockId: '601',
      stockOrgId: 110,
    });
    // The order passed in must stay untouched, since the line was filled in a clone.
    expect(order.oOrderDetails[1]).toEqual({ idKey: 'b' });
  });
});
