import { texts } from '../services/ui/texts';

const t = texts('app', 'corpRights');

export interface RightTest {
  state: boolean;
  /** What to tell the user when he lacks the right. */
  errMessage?: string;
  /** Without this right the dashboard itself says so, instead of a message. */
  isDashboard?: true;
}

/** For each name the rights of which a manager needs one, and what he is told without it. */
const requirements = (): Record<string, [anyOf: string[], errMessage: string] | undefined> => ({
  newReceipt: [['newReceipt'], t('没有新增收款单权限!')],
  agentEdit: [['agentEdit'], t('没有编辑客户权限!')],
  agentLevel: [['agentLevel'], t('没有设置客户等级权限!')],
  agentRegion: [['agentArea'], t('没有设置客户区域权限!')],
  agentIndustry: [['agentIndustry'], t('没有设置客户行业权限!')],
  agentType: [['agentCategroy'], t('没有设置客户分类权限!')],
  receiptReturn: [['receiptReturn'], t('没有收款驳回权限!')],
  receivablesConfrim: [['receivablesConfrim'], t('没有收款确认权限!')],
  orderConfirm: [['orderConfirm'], t('没有确认订单权限!')],
  orderReject: [['orderReject'], t('没有驳回订单权限!')],
  commodityList: [
    ['commodityList', 'productPriceShow', 'agnPriceShow', 'agentSalesShow', 'inventoryShow'],
    t('没有查看商品列表权限!'),
  ],
  agentList: [['agentList', 'potentialAgent'], t('没有查看客户列表权限!')],
  receivablesDetail: [
    ['receivablesDetail', 'refundList', 'rebateMoney', 'rebateProduct'],
    t('没有查看收款单列表权限!'),
  ],
  'orderList|expenseOrderList|returnedPurchaseList': [
    ['orderList', 'expenseOrderList', 'returnedPurchaseList'],
    t('没有查看订单列表权限!'),
  ],
  orderList: [['orderList'], t('没有查看订单列表权限!')],
  orderDetail: [
    [
      'orderDetail',
      'orderStatisticsList',
      'deliveryStatisticsList',
      'agentOrderRankingList',
      'agentDeliveryRankingList',
    ],
    t('没有查看统计报表权限!'),
  ],
  expenseOrderList: [['expenseOrderList'], t('没有查看费用单列表权限!')],
  returnedPurchaseList: [['returnedPurchaseList'], t('没有查看退货单列表权限!')],
});

/**
 * Whether a manager may do what the name stands for; what isn't listed everybody may.
 * Rights that aren't loaded, or a number in their place when loading failed, grant nothing.
 */
export function testCorpAut(name: string, rights: Record<string, unknown> | number | null | undefined): RightTest {
  const requirement = requirements()[name];
  if (!requirement) return { state: true };
  const [anyOf, errMessage] = requirement;
  const held = typeof rights === 'object' ? rights : null;
  const state = anyOf.some((right) => Boolean(held?.[right]));
  return name === 'orderDetail' ? { state, errMessage, isDashboard: true } : { state, errMessage };
}
