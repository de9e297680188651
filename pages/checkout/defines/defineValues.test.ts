/*
 * Tests the functions that fill, clear, take over and check the tenant's own fields. They change
 * the order that they are given, so each test builds one with `orderOf`, calls the function with
 * `rules` and then looks at the same order. The first group covers defaults and replies that leave
 * values out, the next test covers emptying after a new quantity, and the last two cover the
 * editor's answers and required fields.
 */
import { describe, expect, test } from 'vitest';
import type { FieldDefinition } from '../../../records/defines';
import type { Order, OrderDetail } from '../../../records/order';
import {
  clearDefines,
  type DefineRules,
  fillDefines,
  missingDefines,
  setHeaderDefines,
  setLineDefines,
} from './defineValues';

/**
 * The name also serves as caption, so lists of missing captions can be compared with field names.
 */
const field = (name: string, rest: Partial<FieldDefinition> = {}): FieldDefinition => ({
  name,
  fieldName: name,
  showCaption: name,
  fieldType: 1,
  ...rest,
});

/**
 * Each definition has a default that betrays it: 'B' appears only for managers, 'org' only in a
 * line with a sales organisation, 'none' only in one without. Everything beside the tenant's
 * fields is switched on unless a test says otherwise.
 */
const rules = (rest: Partial<DefineRules> = {}): DefineRules => ({
  header: [field('define1', { defaultValue: 'A' }), field('define2', { enableType: 2, defaultValue: 'B' })],
  body: [
    field('define21', { defaultValue: 'x' }),
    field('define22', { platForm: 2, defaultValue: 'org' }),
    field('define23', { platForm: 3, defaultValue: 'none' }),
  ],
  forCompany: false,
  sendDates: true,
  transactionTypes: true,
  organisations: true,
  ...rest,
});

/**
 * Lines get the keys k0, k1 and so on by position, which is how a line is found again in an
 * earlier order. What a test gives for a line wins over these.
 */
const orderOf = (order: Partial<Order>, ...lines: Partial<OrderDetail>[]) =>
  ({
    ...order,
    oOrderDetails: lines.map((line, index) => ({ idKey: `k${index}`, iSKUId: index, ...line })),
  }) as Order;

describe('an order is filled', () => {
  test.each<[string, Partial<Order>, Partial<DefineRules>, object]>([
    ['with the defaults of what the user sees', {}, {}, { define1: 'A' }],
    ['with a manager’s fields for managers', {}, { forCompany: true }, { define1: 'A', define2: 'B' }],
    ['but an empty value stays empty', { oOrderDefine: { define1: '' } }, {}, { define1: '' }],
    ['and unknown values stay', { oOrderDefine: { define9: 'Z' } }, {}, { define1: 'A', define9: 'Z' }],
    [
      'and its transaction type is named only while it has one',
      { oOrderDefine: { iTransactionTypeId: 4 }, iTransactionTypeId: null },
      {},
      { define1: 'A' },
    ],
  ])('%s', (_, given, special, values) => {
    const order = orderOf(given);
    // Send dates are off, as they would add a `dSendDate` to the values, even an empty one, and
    // the exact comparison would fail.
    fillDefines(order, rules({ sendDates: false, ...special }));
    expect(order.oOrderDefine).toEqual(values);
  });

  test('each line with the fields that are its own, summed up in one text', () => {
    const order = orderOf(
      { iTransactionTypeId: 7, oTransactionType: { cName: '普通销售' } },
      { salesOrgId: 1, cSaleOrgName: '总部', iStockId: 3, oStock: { cName: '下沙仓' }, dSendDate: '2026-12-28' },
      { oOrderDetailDefine: { define21: '刻字' }, iTransactionTypeId: 8, oTransactionType: { cName: '团购' } },
    );
    fillDefines(order, rules());
    const [one, other] = order.oOrderDetails;
    // In order: send date, the line's fields, warehouse, transaction type, organisation. The line
    // has no type of its own, so it shows type 7 of the order.
    expect(one!.detailDefine).toBe('2026-12-28;x;org;下沙仓;普通销售;总部');
    expect(one!.oOrderDetailDefine).toMatchObject({ idKey: 'k0', iStockId: 3, stock: { id: 3, name: '下沙仓' } });
    // This line keeps its own text and type 8. It has no date, warehouse or organisation, and
    // these leave no gap between the semicolons.
    expect(other!.detailDefine).toBe('刻字;none;团购');
  });

  test('with what a reply has left out, not with what it has emptied', () => {
    const before = orderOf({ oOrderDefine: { define1: '加急' } }, { oOrderDetailDefine: { define21: '刻字' } });
    // Has neither field, so both come from `before`; its line is matched by the key k0. The
    // defaults 'A' and 'x' must not win here.
    const silent = orderOf({}, {});
    fillDefines(silent, rules(), before);
    expect(silent.oOrderDefine).toMatchObject({ define1: '加急' });
    expect(silent.oOrderDetails[0]!.oOrderDetailDefine).toMatchObject({ define21: '刻字' });
    // An empty text is still a value that the reply has given, so '加急' doesn't return.
    const emptied = orderOf({ oOrderDefine: { define1: '' } });
    fillDefines(emptied, rules(), before);
    expect(emptied.oOrderDefine).toMatchObject({ define1: '' });
  });
});

test('another quantity empties what the server lists, in that line only', () => {
  const values = { define21: '刻字', define22: '3' };
  // The paths to empty carry the place in front of the name. Those of the head apply whichever
  // line has changed, those of the body only to the line with the given key, here k1.
  const order = orderOf(
    {
      oOrderDefine: { define1: '加急', define4: 5 },
      __outFields: { clear: { header: ['oOrderDefine.define4'], body: ['oOrderDetailDefine.define22'] } },
    },
    { oOrderDetailDefine: values },
    { oOrderDetailDefine: values },
  );
  clearDefines(order, 'k1');
  expect(order.oOrderDefine).toEqual({ define1: '加急', define4: '' });
  expect(order.oOrderDetails.map(({ oOrderDetailDefine }) => oOrderDetailDefine)).toEqual([
    values,
    { define21: '刻字', define22: '' },
  ]);
});

describe('what the editor hands back', () => {
  const transaction = { id: 7, name: '普通销售' };

  test('for the order sets the send dates of lines that have none of their own; only another transaction type reaches them', () => {
    const order = orderOf(
      { iTransactionTypeId: 7 },
      { dSendDate: '2026-12-30', iTransactionTypeId: 8 },
      { iTransactionTypeId: 7 },
    );
    // Type 7 is what the order already has, so the first line keeps its 8. The order had no date,
    // and the second line gets the new one because it has none.
    setHeaderDefines(order, { define1: '加急', dSendDate: '2026-12-28', transaction }, rules());
    expect(order).toMatchObject({
      dSendDate: '2026-12-28',
      oOrderDefine: { define1: '加急', dSendDate: '2026-12-28', iTransactionTypeId: 7 },
      oOrderDetails: [
        { dSendDate: '2026-12-30', iTransactionTypeId: 8 },
        { dSendDate: '2026-12-28', iTransactionTypeId: 7 },
      ],
    });
    // The second line's 28th equals the order's former date, so it doesn't count as its own and
    // moves to the 29th; the first line's 30th stays. The id '9' is a text and becomes the number
    // 9 in every line, even where 8 stood.
    setHeaderDefines(order, { dSendDate: '2026-12-29', transaction: { id: '9', name: '团购' } }, rules());
    expect(order.oOrderDetails.map(({ dSendDate }) => dSendDate)).toEqual(['2026-12-30', '2026-12-29']);
    expect(order.oOrderDetails.map(({ iTransactionTypeId }) => iTransactionTypeId)).toEqual([9, 9]);
  });

  // The order goes out with its latest line: the 30th moves it on from the 28th, the 20th doesn't
  // bring it forward, and an order without a date takes that of the line.
  test.each([
    ['2026-12-28', '2026-12-30', '2026-12-30'],
    ['2026-12-28', '2026-12-20', '2026-12-28'],
    [undefined, '2026-12-20', '2026-12-20'],
  ])('for a line: an order of %s with a line of %s is sent on %s', (dSendDate, chosen, sent) => {
    const order = orderOf({ dSendDate }, {}, {});
    const stock = { id: '601', name: '下沙仓', stockOrgId: 110 };
    setLineDefines(order, { idKey: 'k1', define21: '刻字', dSendDate: chosen, stock }, rules());
    expect(order.dSendDate).toBe(sent);
    // The line keeps the day that was chosen, even where the order's is later. The warehouse's id
    // '601' becomes a number, both in the line and among its values.
    expect(order.oOrderDetails[1]).toMatchObject({
      dSendDate: chosen,
      iStockId: 601,
      stockOrgId: 110,
      oOrderDetailDefine: { define21: '刻字', iStockId: 601 },
    });
    expect(order.oOrderDetails[0]!.iStockId).toBeUndefined();
  });
});

describe('required fields', () => {
  // As the cases below show, 1 is required of everybody, 2 of managers and 3 of dealers.
  const required = (requiredType: number, name = 'define1') => field(name, { requiredType });
  const locked = { ...required(1), isCanOprate: false };

  test.each<[string, FieldDefinition[], FieldDefinition[], boolean, { header: string[]; body: string[] }]>([
    ['of everybody', [required(1)], [], false, { header: ['define1'], body: [] }],
    ['of managers, asked of a dealer', [required(2)], [], false, { header: [], body: [] }],
    ['of dealers, asked of a manager', [required(3)], [], true, { header: [], body: [] }],
    ['that nobody can fill in', [locked], [], false, { header: [], body: [] }],
    ['of lines, each named once', [], [required(1, 'define21')], false, { header: [], body: ['define21'] }],
    ['of lines after the order’s', [required(1)], [required(1, 'define21')], false, { header: ['define1'], body: [] }],
  ])('%s', (_, header, body, forCompany, missing) => {
    // A blank counts as empty. Both lines lack `define21`, yet its caption is expected once, and
    // not at all while the head itself lacks something.
    const order = orderOf({ oOrderDefine: { define1: ' ' } }, {}, {});
    expect(missingDefines(order, rules({ header, body, forCompany }))).toEqual(missing);
  });
});
