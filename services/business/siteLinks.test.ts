/*
 * Checks which addresses linkTarget turns into a page of the client, which it leaves as outside
 * addresses and which it drops.
 */
import { expect, test, vi } from 'vitest';
import { linkTarget } from './siteLinks';

vi.mock('../../app/host', () => ({ isApp: () => false }));
vi.mock('../../app/settings', () => ({ settings: {} }));
vi.stubGlobal('document', { baseURI: 'https://client.cn/' });

// A route counts without a host too, a list link without an id goes outside, and the escaped "&"
// in "1%262" must come out escaped again.
test.each([
  ['https://shop.cn/agentpage/products/list?id=7', { page: 'pages/products.html?id=7' }],
  ['/agentpage/products/index?id=9&bizProductId=3', { page: 'pages/productDetail.html?pid=9&bizProductId=3' }],
  ['corp/settings/noticeSetting?id=1%262', { page: 'pages/noticeDetail.html?id=1%262' }],
  ['https://shop.cn/agentpage/products/list?name=x', { outside: 'https://shop.cn/agentpage/products/list?name=x' }],
  [' www.shop.cn/sale', { outside: 'http://www.shop.cn/sale' }],
  ['javascript:alert(1)//http://shop.cn', undefined],
  ['', undefined],
])('%s', (address, target) => {
  expect(linkTarget(address)).toEqual(target);
});
