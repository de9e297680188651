/*
 * Checks how the text read from a licence becomes form values and how its last day is worded.
 */
import { expect, test } from 'vitest';
import { validityOf, valuesFrom } from './licence';

test('a licence fills in what it says, empties what could not be read, and leaves the rest', () => {
  // The code in brackets is cut off before comparing, so this title matches the licence's type and
  // its name is taken.
  const types = [{ name: 'IndividualBusiness', title: '[03]个体工商户' }];
  const licence = {
    name: 'FailInRecognition',
    type: '个体工商户',
    regNum: '92330604MA2XQ7RK1T',
    establishDate: '20200115',
  };
  expect(valuesFrom(licence, types)).toEqual({
    corpName: '',
    corpType: 'IndividualBusiness',
    creditCode: '92330604MA2XQ7RK1T',
    taxNo: '92330604MA2XQ7RK1T',
    buildDate: '2020年01月15日',
  });
});

test.each([
  ['29991231', '长期'],
  ['20400114', '2040年01月14日'],
  ['FailInRecognition', undefined],
  [undefined, undefined],
])('a licence valid until %s: %s', (validPeriod, text) => {
  expect(validityOf({ validPeriod })).toBe(text);
});
