import { expect, test } from 'vitest';
import { redirectPage } from './redirectPage';

test.each([
  ['pages_orderDetail', 'oid~12*type~a', 'pages/orderDetail.html?oid=12&type=a&noback=true'],
  ['pages_orderDetail', '', 'pages/orderDetail.html?noback=true'],
  ['pages_orderDetail', 'oid~A+1&2', 'pages/orderDetail.html?oid=A%2B1%262&noback=true'],
  ['pages_form', 'data~a~b', 'pages/form.html?data=a~b&noback=true'],
])('%s with "%s" is %s', (page, parameters, address) => {
  expect(redirectPage(page, parameters)).toBe(address);
});
