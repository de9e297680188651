import { texts } from '../../services/ui/texts';
import { runsChannel } from '../organisations';

const t = texts('app', 'tabMenus');

export interface TabMenu {
  viewId: string;
  url: string;
  name: string;
  icon: string;
  /** The right name that opens the tab on the manager's side. */
  auth?: string;
  /** It never comes back as it was left. */
  beginsAnew?: boolean;
}

export const agentMenus = (): TabMenu[] => [
  { viewId: 'view-1', url: 'pages/home.html', name: t('首页'), icon: 'house' },
  { viewId: 'view-2', url: 'pages/category.html', name: t('分类'), icon: 'layout-grid' },
  { viewId: 'view-3', url: 'pages/quickOrder.html', name: t('闪订'), icon: 'zap' },
  { viewId: 'view-4', url: 'pages/scart.html?ref=index', name: t('购物车'), icon: 'shopping-cart', beginsAnew: true },
  { viewId: 'view-5', url: 'pages/user.html', name: t('我的'), icon: 'user-round' },
];

/** Whether this page is a tab of the dealer's side. */
export const isAgentTab = (page: string): boolean => agentMenus().some(({ url }) => url.includes(page.split('?')[0]!));

/** Suppliers who run a channel see it in place of the receipts. */
export function corpMenus(): TabMenu[] {
  const hasChannel = runsChannel();
  const receipts: TabMenu = {
    viewId: 'view-5',
    url: 'corpPages/receipt.html',
    name: t('收款'),
    icon: 'wallet',
    auth: 'receivablesDetail',
  };
  const channel: TabMenu = { viewId: 'view-6', url: 'corpPages/channelIndex.html', name: t('渠道'), icon: 'network' };
  return [
    { viewId: 'view-1', url: 'corpPages/indexManage.html', name: t('首页'), icon: 'house', auth: 'orderDetail' },
    {
      viewId: 'view-2',
      url: 'corpPages/orderListManage.html',
      name: t('订单'),
      icon: 'clipboard-list',
      auth: 'orderList|expenseOrderList|returnedPurchaseList',
    },
    ...(hasChannel ? [] : [receipts]),
    { viewId: 'view-3', url: 'corpPages/customer.html', name: t('客户'), icon: 'users-round', auth: 'agentList' },
    { viewId: 'view-4', url: 'corpPages/productManage.html', name: t('商品'), icon: 'package', auth: 'commodityList' },
    ...(hasChannel ? [channel] : []),
  ];
}
