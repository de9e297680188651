/*
 * Checks how a scanned text is sorted into an action, compared as a whole, and how a bar code
 * loses its format.
 */
import { expect, test } from 'vitest';
import { readScan, withoutFormat } from './scanText';

/**
 * Takes the keyword already encoded, so the rows spell out the escapes that they expect.
 */
const search = (keyword: string) => `pages/products.html?keyword=${keyword}&nosort=yes&dataType=searchProduct`;

// A delivery needs letters or digits after `QD-` up to the end: `QD-2026A7` fits, while the last
// hyphen of `QD-2026-` makes it a product search.
test.each([
  ['a product', '6901234567892', { kind: 'page', url: search('6901234567892') }],
  ['a text with signs', 'A&B 5%', { kind: 'page', url: search('A%26B%205%25') }],
  [
    'a delivery',
    '仓库1 QD-2026A7',
    { kind: 'page', url: 'pages/reviceOrder.html?deliveryNo=%E4%BB%93%E5%BA%931%20QD-2026A7' },
  ],
  ['what only looks like a delivery', 'QD-2026-', { kind: 'page', url: search('QD-2026-') }],
  [
    'an invitation, its empty parameters dropped',
    '请扫码 https://yuanhe.example/?alias=yuanhe&x=&bizId=7&_redirect=join&from=timeline 谢谢',
    { kind: 'join', alias: 'yuanhe', bizId: '7', query: 'from=home&alias=yuanhe&bizId=7&_redirect=join' },
  ],
  [
    'the scan centre',
    'https://yuanhe.example/?_redirect=wxScan&comKey=%E5%85%83%26',
    { kind: 'scanCentre', url: 'pages/wxScan.html?from=home&_redirect=wxScan&comKey=%E5%85%83%26' },
  ],
  ['any other link', 'http://yuanhe.example/a?b=1', { kind: 'link', address: 'http://yuanhe.example/a?b=1' }],
  ['a damaged link', 'https://%%%', { kind: 'page', url: search('https%3A%2F%2F%25%25%25') }],
])('%s', (_, text, action) => {
  expect(readScan(text)).toEqual(action);
});

// In the second row the comma stays, since no format stands before it.
test.each([
  ['EAN_13,6901234567892', '6901234567892'],
  ['https://yuanhe.example/?ids=1,2', 'https://yuanhe.example/?ids=1,2'],
])('the code in %s', (result, code) => {
  expect(withoutFormat(result)).toBe(code);
});
