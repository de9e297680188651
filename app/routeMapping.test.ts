/*
 * Checks which page a web-site address opens, how its query is carried over and which pages carry
 * restrictions. The route is found by text contained in the address, and the first matching row
 * wins.
 */
import { expect, test } from 'vitest';
import { mapping } from './routeMapping';

// '/myOrder/corp/orders' contains two markers and opens the corp page because that row stands
// earlier. A "+" must arrive as %2B, not as a blank.
test.each([
  ['https://shop.example/corp/customerList', 'corpPages/customer.html'],
  [
    'https://shop.example/corp/goodsRebates?id=5',
    'corpPages/orderListManage.html?selectedOrderType=rebateOrderList&id=5',
  ],
  ['agentpage/products/index?id=9&bizProductId=3', 'pages/productDetail.html?id=9&bizProductId=3'],
  ['https://shop.example/#/coupons?type=1#top', 'pages/myCoupons.html?type=1'],
  ['/brandProm?', 'pages/promotionGroup.html'],
  ['/brandProm?name=%E8%8C%B6%26%E9%85%92&code=a+b', 'pages/promotionGroup.html?name=%E8%8C%B6%26%E9%85%92&code=a%2Bb'],
  ['/brandProm?name=茶 酒&rate=5%', 'pages/promotionGroup.html?name=%E8%8C%B6%20%E9%85%92&rate=5%25'],
  ['/myOrder/corp/orders', 'corpPages/orderListManage.html?selectedOrderType=salesOrder'],
])('%s opens %s', (address, page) => {
  expect(mapping(address)?.page).toBe(page);
  // Asking twice shows that the query is added to a copy and doesn't pile up in the route table.
  expect(mapping(address)?.page).toBe(page);
});

// 'corp/ORDERS' finds nothing because the case of the letters counts.
test.each(['', 'https://shop.example/help', 'corp/ORDERS'])('"%s" opens nothing', (address) => {
  expect(mapping(address)).toBeUndefined();
});

test('the document lists are closed to tourists and start without their last search', () => {
  const closed = { touristShow: false, dropCache: 'orderListSearchParams' };
  expect(mapping('/salesOrder')).toMatchObject(closed);
  expect(mapping('/expenseOrders?id=1')).toMatchObject(closed);
  expect(mapping('/coupons')).not.toHaveProperty('touristShow');
});
