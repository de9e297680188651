/*
 * Checks how the lines of a receiving note count goods in pieces and in boxes, and what becomes of
 * the lines when the note is saved. Small helpers build a line with just the units, rate and limit
 * that a case needs. The cases send it through `rulesOf` and the quantity pair functions, or
 * through `openLine`, `received` and `toSave`, and compare plain values, so no server or screen
 * takes part.
 */
import { expect, test } from 'vitest';
import { corrected, fromAux, fromMain } from '../../../records/quantityPair';
import type { ReceivingNote, ReceivingNoteLine } from '../../../records/receivingNote';
import type { Unit } from '../../../records/unit';
import { lacksStock, openLine, quantityOf, received, rulesOf, toPhoto, toSave, totalsOf } from './receivingLines';

const unit = (unitPrecision: number): Unit => ({ cName: '', unitPrecision, unitRoundType: 0 });

/**
 * The pair holds the decimals of the main and of the auxiliary unit. `rest` is spread last, so a
 * case can replace a default or blank it out with undefined.
 */
function line(rest: Partial<ReceivingNoteLine>, [main, aux]: [number, number] = [0, 0], order = ''): ReceivingNoteLine {
  return {
    deliveryDetailId: 1,
    productName: '',
    sendQuantity: 100,
    maxReceiveQuantity: 100,
    receiveQuantity: 0,
    sku: { product: { unit: unit(main), isAuxUnitOrder: order }, productAuxUnit: { unit: unit(aux) } },
    ...rest,
  };
}

/**
 * The order unit 'AUXUNIT' makes `rulesOf` take what is typed as boxes, as long as auxiliary units
 * are open.
 */
const byBox = (conversionRate: number, precisions: [number, number], maxReceiveQuantity = 100) =>
  line({ conversionRate, maxReceiveQuantity }, precisions, 'AUXUNIT');

test.each<[string, ReceivingNoteLine, string, { main: string; aux?: string }]>([
  ['no more than is left of it', line({ maxReceiveQuantity: 6 }), '10', { main: '6', aux: undefined }],
  ['nothing, where nothing is left', line({ maxReceiveQuantity: 0 }), '1', { main: '0', aux: undefined }],
  ['pieces, with the boxes to a tenth', line({ conversionRate: 12 }, [0, 1]), '30', { main: '30', aux: '2.5' }],
  ['pieces, with whole boxes', line({ conversionRate: 12 }), '30', { main: '30', aux: '3' }],
  ['a part of a box', byBox(12, [0, 1]), '1.5', { main: '18', aux: '1.5' }],
  ['boxes of 2.5 kg, which stay 7.5 kg', byBox(2.5, [1, 0], 7.5), '3', { main: '7.5', aux: '3' }],
  ['all but one piece of ten boxes', byBox(12, [0, 0], 120), '9.92', { main: '119', aux: '9.92' }],
  ['no more boxes than are left', byBox(12, [0, 0], 30), '5', { main: '30', aux: '2.5' }],
])('a line receives %s', (_, one, typed, quantity) => {
  const rules = rulesOf(one, true);
  const entered = rules.entry === 'aux' ? fromAux(rules, typed) : fromMain(rules, typed);
  expect(corrected(rules, entered).quantity).toEqual(quantity);
});

test('without auxiliary units a line is received in pieces, whatever it carries', () => {
  expect(rulesOf(byBox(12, [0, 0]), false)).toMatchObject({ entry: 'main', auxUnit: undefined });
});

// These rules have no auxiliary unit, so the pair comes without boxes and `received` has to work
// them out itself: 24 / 12 = 2.
test('a line says how many boxes have arrived, also where boxes are not shown', () => {
  const one = byBox(12, [0, 0]);
  expect(received(one, fromMain(rulesOf(one, false), '24'))).toMatchObject({ receiveAuxQuantity: '2' });
});

test('a photo keeps what the upload says of it, in either spelling', () => {
  const note: ReceivingNote = { id: 7, attachments: [], receivingNoteDetails: [] };
  const photo = { folder: 'signIn', fileName: 'a.png', createDate: '2026-12-24' };
  expect(toPhoto(photo, note)).toMatchObject({ ...photo, actionStatus: 'C', receivingNoteId: 7 });
  expect(toPhoto({ cFolder: 'signIn', cFileName: 'a.png', dCreated: '2026-12-24' }, note)).toMatchObject(photo);
});

test('of a line without a received quantity nothing has arrived', () => {
  expect(quantityOf(line({ receiveQuantity: null }))).toEqual({ main: '0', aux: '0' });
});

// Where the server names no boxes they follow from the pieces, as in 30 / 12 = 2.5. The 9.92 that
// it does name is kept.
test.each([
  [12, null, '1'],
  [30, null, '2.5'],
  [119, 9.92, '9.92'],
])('%s pieces of which the server says they are %s boxes are received as %s', (receiveQuantity, aux, boxes) => {
  const one = openLine({ ...byBox(12, [0, 0]), receiveQuantity, receiveAuxQuantity: aux }, true);
  expect(quantityOf(one)).toEqual({ main: String(receiveQuantity), aux: boxes });
});

// With `sku` blank the units are found under `oSku`. The order unit is read from `sku` alone, so
// entry stays in the main unit, and the unit's name comes from the line.
test('the units also come in the other shape', () => {
  const oSku = { oProduct: { oUnit: unit(2) }, oProductAuxUnit: { oUnit: unit(1) } };
  const rules = rulesOf(line({ sku: undefined, oSku, conversionRate: 2, productUnitName: '瓶' }), true);
  expect(rules).toMatchObject({ entry: 'main', unit: { cName: '瓶', unitPrecision: 2 } });
  expect(rules.auxUnit?.oUnit.unitPrecision).toBe(1);
});

test('a saved note says which lines are new, changed or gone; a new one says nothing', () => {
  const lines = [
    line({ id: 1, receiveQuantity: '0.1', receiveAuxQuantity: '' }),
    line({ id: 2, receiveQuantity: '' }),
    received(line({}), { main: '0.2' }),
  ];
  // The note number is what makes `toSave` add an action to the lines. With an id, 0.1 gives 'U'
  // and an empty quantity, which counts as 0, gives 'D'; without an id it is 'C'.
  const note: ReceivingNote = { receiveNoteNo: 'QSD-1', attachments: [], receivingNoteDetails: lines };
  const sent = toSave(note).receivingNoteDetails;
  expect(sent.map(({ actionStatus, receiveQuantity }) => [actionStatus, receiveQuantity])).toEqual([
    ['U', 0.1],
    ['D', 0],
    ['C', 0.2],
  ]);
  // The sum must be decimal: plain floating point would make 0.30000000000000004 of 0.1 + 0.2.
  expect(totalsOf(lines)).toEqual({ pieces: 0.3, inAuxUnits: 0 });
  expect(lines.map(lacksStock)).toEqual([true, false, true]);
  expect(toSave({ ...note, receiveNoteNo: undefined }).receivingNoteDetails[0]).not.toHaveProperty('actionStatus');
});
