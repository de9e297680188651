/** A route of the web site and the page that shows the same thing here. */
export interface Route {
  /** The text that marks the route in a web-site address. */
  router: string;
  page: string;
  /** False where a tourist session may not open the page. */
  touristShow?: false;
  /** The cache key to delete before the page opens, so that it starts without its last search. */
  dropCache?: 'orderListSearchParams';
}

// The first row whose text occurs in the address wins.
const routes: readonly Route[] = [
  { router: 'corp/presaleOrders', page: 'corpPages/orderListManage.html?selectedOrderType=preSaleOrders' },
  { router: 'corp/orders', page: 'corpPages/orderListManage.html?selectedOrderType=salesOrder' },
  { router: 'corp/salereturns', page: 'corpPages/orderListManage.html?selectedOrderType=saleReturnOrder' },
  { router: 'corp/deliverys', page: 'corpPages/orderListManage.html?selectedOrderType=deliveryOrder' },
  { router: 'corp/expenses', page: 'corpPages/orderListManage.html?selectedOrderType=expenseOrders' },
  { router: 'corp/payments', page: 'corpPages/receipt.html?selectedOrderType=receiptOrder' },
  { router: 'corp/refunds', page: 'corpPages/receipt.html?selectedOrderType=refundOrderList' },
  { router: 'corp/withdrawalmngs', page: 'corpPages/orderListManage.html?selectedOrderType=withdrawalOrderList' },
  { router: 'corp/discountRebates', page: 'corpPages/orderListManage.html?selectedOrderType=rebateOrderList' },
  { router: 'corp/goodsRebates', page: 'corpPages/orderListManage.html?selectedOrderType=rebateOrderList' },
  { router: 'corp/customerList', page: 'corpPages/customer.html' },
  { router: 'agentpage/products/list', page: 'pages/products.html' },
  { router: 'agentpage/products/index', page: 'pages/productDetail.html' },
  { router: 'corppage/products/preview', page: 'pages/productDetail.html' },
  { router: 'agentpage/notices/notice', page: 'pages/noticeDetail.html' },
  { router: 'corp/settings/noticeSetting', page: 'pages/noticeDetail.html' },
  { router: '/favoriteProduct', page: 'pages/products.html?dataType=favoriteProduct&nosort=yes' },
  { router: '/promotionProducts', page: 'pages/products.html?dataType=promotionProducts&nosort=yes' },
  { router: '/recentBuyProduct', page: 'pages/products.html?dataType=recentBuyProduct&nosort=yes' },
  { router: '/salesOrder', page: 'pages/ordersList.html', touristShow: false, dropCache: 'orderListSearchParams' },
  {
    router: '/deliveryOrder',
    page: 'pages/ordersList.html?selectedOrderType=deliveryOrder',
    touristShow: false,
    dropCache: 'orderListSearchParams',
  },
  {
    router: '/rebateOrderList',
    page: 'pages/ordersList.html?selectedOrderType=rebateOrderList',
    touristShow: false,
    dropCache: 'orderListSearchParams',
  },
  {
    router: '/saleReturnOrder',
    page: 'pages/ordersList.html?selectedOrderType=saleReturnOrder',
    touristShow: false,
    dropCache: 'orderListSearchParams',
  },
  { router: '/myOrder', page: 'pages/ordersList.html', touristShow: false, dropCache: 'orderListSearchParams' },
  {
    router: '/refundOrderList',
    page: 'pages/ordersList.html?selectedOrderType=refundOrderList',
    touristShow: false,
    dropCache: 'orderListSearchParams',
  },
  {
    router: '/expenseOrders',
    page: 'pages/ordersList.html?selectedOrderType=expenseOrders',
    touristShow: false,
    dropCache: 'orderListSearchParams',
  },
  { router: '/coupons', page: 'pages/myCoupons.html' },
  { router: '/brandProm', page: 'pages/promotionGroup.html' },
];

/** Finds the page for a web-site address and hands the query of the address on to it. */
export function mapping(address: string): Route | undefined {
  const route = routes.find(({ router }) => address.includes(router));
  if (!route) return undefined;
  const query = queryOf(address);
  if (!query) return { ...route };
  return { ...route, page: `${route.page}${route.page.includes('?') ? '&' : '?'}${query}` };
}

function queryOf(address: string): string {
  const [, query = ''] = /\?([^#]*)/.exec(address) ?? [];
  // URLSearchParams would turn a "+" into a blank.
  return [...new URLSearchParams(query.replaceAll('+', '%2B'))]
    .map(([name, value]) => `${encodeURIComponent(name)}=${encodeURIComponent(value)}`)
    .join('&');
}
