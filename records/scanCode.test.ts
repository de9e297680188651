/*
 * Follows scanned codes through the functions that keep them: they are added, matched with SKUs,
 * picked by the user and turned into order lines. The longer tests feed one step's result into the
 * next, because the marks that a step leaves on a code decide what a later call does with it. The
 * SKUs found come as a map by barcode, where a missing key and an empty list mean different
 * things.
 */
import { expect, test } from 'vitest';
import {
  addCode,
  type CodeSku,
  codesFor,
  codesOf,
  countCodes,
  pickSku,
  resolveCodes,
  type ScanCode,
  sortCodes,
} from './scanCode';

/**
 * `more` is spread last, so it can replace the default user as well as add fields.
 */
const code = (barcode: string, count: ScanCode['count'] = 1, more: Partial<ScanCode> = {}): ScanCode => ({
  barcode,
  count,
  userName: 'mei',
  ...more,
});
const goods = { bizId: 11, bizProductId: 71, iProductId: 7, saleOrgId: 110 };
const sku = (id: number, more: Partial<CodeSku> = {}): CodeSku => ({ id, ...goods, ...more });
const carton = { iConversionRate: 12, oUnit: { cName: '箱', unitPrecision: 0, unitRoundType: 1 } };
const found = (...entries: [string, CodeSku[]][]) => new Map(entries);

test('a code counts on for the user who has scanned it before, and for him alone', () => {
  const stored = [code('A1', '1.1'), code('A1', 5, { userName: 'lin' })];
  const counts = (codes: ScanCode[]) => codes.map(({ barcode, count, userName }) => `${userName} ${barcode} ${count}`);
  // Counts may be texts and are added as decimals: plain floating point would make
  // 3.3000000000000004 of 1.1 and 2.2.
  expect(counts(addCode(stored, code('A1', '2.2')))).toEqual(['mei A1 3.3', 'lin A1 5']);
  expect(counts(addCode(stored, code('a1', 2)))).toEqual(['mei A1 1.1', 'lin A1 5', 'mei a1 2']);
  expect(codesOf(stored, 'lin')).toEqual([stored[1]]);
  // Without a user nothing is returned, not even a code whose own user name is empty.
  expect(codesOf([code('A1', 1, { userName: '' })], undefined)).toEqual([]);
  expect(countCodes([code('A1', '1.5'), code('B2', 2)])).toEqual({ kinds: 2, pieces: 3.5 });
});

test('codes take the SKU that carries them; those that need the user come first', () => {
  // "constructor" is a name that plain objects inherit, so it would show a lookup by property
  // instead of by map key. "later" has no entry below: it wasn't asked about and stays as it is.
  const scanned = [code('one'), code('constructor'), code('two'), code('later')];
  const skus = found(['one', [sku(1)]], ['constructor', []], ['two', [sku(2), sku(3)]]);
  const resolved = resolveCodes(scanned, skus, 'unknown');
  expect(resolved).toMatchObject([
    { barcode: 'constructor', hasError: true, message: 'unknown' },
    { barcode: 'two', hasError: true, hasChoose: true, chooseSource: [{ id: 2 }, { id: 3 }] },
    { barcode: 'one', iSKUId: 1, saleOrgId: 110, salesOrgId: 110 },
    { barcode: 'later' },
  ]);
  // "later" has no error, so its barcode is listed, but without an `iSKUId` it makes no line yet.
  expect(sortCodes(resolved, false)).toMatchObject({
    barcodes: ['one', 'later'],
    hasErrors: true,
    lines: [{ iSKUId: 1 }],
  });

  // Picking clears the error but leaves `hasChoose` set, and the code keeps its place in the list.
  const picked = pickSku(resolved, 'two', sku(3, { saleOrgId: 111 }));
  expect(picked[1]).toMatchObject({ iSKUId: 3, saleOrgId: 111, chooseSource: [{ ischeck: false }, { ischeck: true }] });
  // The pick stays while it can be ordered; an unknown code stays unknown.
  const again = resolveCodes(
    picked,
    found(['two', [sku(2), sku(3)]], ['constructor', [sku(9)]], ['later', [sku(4)]]),
    'unknown',
  );
  // The error mark keeps "constructor" from taking SKU 9. "two" keeps 3 because `hasChoose` is set
  // and 3 is still among those found.
  expect(again.map(({ barcode, iSKUId }) => [barcode, iSKUId])).toEqual([
    ['constructor', undefined],
    ['two', 3],
    ['one', 1],
    ['later', 4],
  ]);
});

test('what a code stood for is found anew once that is gone, or somebody else orders', () => {
  // The code with several SKUs is put first, so the list is reversed to get "one" before "two".
  const [one, two] = resolveCodes(
    [code('one', 1, { trade: 'A' }), code('two', 3, { trade: 'A' })],
    found(['one', [sku(1)]], ['two', [sku(2), sku(3)]]),
    '',
  ).reverse();
  const picked = pickSku([one!, two!], 'two', sku(3));
  expect(codesFor('A', picked)).toEqual(picked);
  expect(codesFor('B', picked)).toEqual([code('one', 1, { trade: 'B' }), code('two', 3, { trade: 'B' })]);

  // Only SKU 2 is left for "two", yet it isn't taken silently: a code that once needed a choice
  // asks again, with nothing checked.
  expect(resolveCodes(picked, found(['one', []], ['two', [sku(2)]]), 'gone')).toMatchObject([
    { barcode: 'one', hasError: true, message: 'gone' },
    { barcode: 'two', hasError: true, hasChoose: true, chooseSource: [{ id: 2, ischeck: false }] },
  ]);
});

test('lines are ordered in both units where the tenant sells so', () => {
  const codes = resolveCodes([code('one', '6')], found(['one', [sku(1, { oProductAuxUnit: carton })]]), '');
  const line = { iSKUId: 1, iQuantity: '6', ...goods, salesOrgId: 110 };
  // 6 pieces at 12 to a carton are 0.5 of a carton; the quantity itself stays the text that was
  // counted.
  expect(sortCodes(codes, true).lines).toEqual([{ ...line, iAuxUnitQuantity: 0.5 }]);
  expect(sortCodes(codes, false).lines).toEqual([line]);
});
