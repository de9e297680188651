/*
 * Pins what tidying does to a record's nulls and numbers, and above all what it must leave alone.
 */
import { expect, test } from 'vitest';
import { tidy } from './tidy';

test('null is taken out of a record, but not of what the client only keeps for others', () => {
  // A function, so that each call and each expectation gets a fresh record. The null inside the
  // array stays, unlike the null fields around it.
  const sent = () => ({ memo: null, lines: [{ id: 1, unit: null }, null], oOrderDefine: { define1: null } });
  expect(tidy(sent())).toEqual({ lines: [{ id: 1 }, null], oOrderDefine: { define1: null } });
  // With true as second argument the nulls stay.
  expect(tidy(sent(), true)).toEqual(sent());
  // What a login hands out goes back with every request.
  const parameter = { price: '1.50', source: null };
  expect(tidy({ parameter })).toEqual({ parameter });
});

// Noise far behind the point goes, but a value that needs its many digits keeps them.
test.each([
  [1052.0000000000002, 1052],
  [1594413190.8000002, 1594413190.8],
  [0.1 + 0.2 - 0.3, 0],
  // Neither the third of a price nor a long number is noise.
  [3.3333333333333335, 3.3333333333333335],
  [1234567890123456, 1234567890123456],
  [98765432109.87, 98765432109.87],
  [1e-7, 1e-7],
])('%s means %s', (sent, meant) => expect(tidy({ sent })).toEqual({ sent: meant }));

test('numbers may come as texts; names, codes and wordings stay as they are written', () => {
  const sent = {
    iQuantity: '3.00',
    fPayMoney: '380.16000000000014',
    salePrice: '-7.5',
    iPayType: '2',
    iCreditValue: '9.90',
  };
  expect(tidy(sent)).toEqual({ iQuantity: 3, fPayMoney: 380.16, salePrice: -7.5, iPayType: 2, iCreditValue: 9.9 });
  // "10.10" would lose its last zero and "0571" its first one if they became numbers.
  const texts = { cCode: '10.10', fax: '0571', fSalePrice: '***', fPrice: '12.5-36', oOrderDefine: { price: '1.50' } };
  expect(tidy(structuredClone(texts))).toEqual(texts);
});
