import { expect, test } from 'vitest';
import { fillSlots, format, router } from './router';

test('the table is complete', () => {
  const areas: Record<string, number> = {};
  for (const key of Object.keys(router)) {
    const area = key.split('_')[1];
    areas[area] = (areas[area] ?? 0) + 1;
  }
  const advice = 'The table has changed: put the counts right here';
  expect(Object.entries(areas).join(' '), advice).toBe(
    'COMMON,17 STATISTIC,3 BARCODE,1 BROADCAST,3 DEFINES,2 PRODUCT,48 ORDER,58 SHOPPINGCART,12 PAYMENT,31 ' +
      'SALERETURN,19 DELIVERY,25 SIGNIN,9 EXPENSEORDER,10 REBATE,12 REFUND,9 WITHDRAWAL,4 AGENT,121 REGISTER,3 ' +
      'FORGET,6 BASE,19 ORGINAZATION,8 ORGANIZATION,8 CMC,4',
  );

  const paths = Object.values(router);
  const having = (text: string) => paths.filter((path) => path.includes(text)).length;
  const counts = {
    all: paths.length,
    changed: having('isChange=1'),
    body: having('isBody=true'),
    slots: having('{0}'),
  };
  expect(counts, advice).toEqual({ all: 432, changed: 218, body: 133, slots: 86 });
});

test.each([
  [format('m/user/{0}/switch', 7), 'm/user/7/switch'],
  [format('{0}/{1}/{0}?code={2}', 'a', 'b', 0), 'a/b/a?code=0'],
  [fillSlots('{0}-{1}', ['{1}$&', '$1']), '{1}$&-$1'],
  [format('m/{0}?isChange=1', '../logout?x='), 'm/..%2Flogout%3Fx%3D?isChange=1'],
  [format('{0}-{1}', ''), '-{1}'],
  [format('m/{0}'), 'm/{0}'],
])('slots are filled literally, those of a path without leading elsewhere: %s', (filled, expected) => {
  expect(filled).toBe(expected);
});
