import { router } from '../../app/router';
import type { TenantOptions, UnitOptions } from '../../records/options';
import type { DefinedMenu, MobileCountry, PricePrecision } from '../../records/session';
import { type Endpoint, get, open, refuse } from '../endpoints';

/** A stylesheet of the tenant's own, until `endTime` ("yyyy-MM-dd HH:mm:ss"). */
export interface Theme {
  url: string;
  isAvailable: boolean;
  endTime: string;
  iCorpId: number;
  cCorpName: string;
}

/** Entries of the dealer's home screen: names and the web site's routes. */
const homeMenus: [name: string, url: string][] = [
  ['促销专区', '/promotionProducts'],
  ['最近订购', '/recentBuyProduct'],
  ['我的收藏', '/favoriteProduct'],
  ['我的订单', '/myOrder'],
  ['发货单', '/deliveryOrder'],
  ['优惠券', '/coupons'],
  ['退货单', '/saleReturnOrder'],
  ['品牌促销', '/brandProm'],
];

/** The documents that the dealer finds in "我的". */
const documentMenus: [code: string, name: string][] = [
  ['salesOrder', '我的订单'],
  ['deliveryOrder', '发货单'],
  ['expenseOrders', '费用单'],
  ['saleReturnOrder', '退货单'],
  ['refundOrderList', '退款单'],
  ['rebateOrderList', '返利单'],
  ['coupons', '优惠券'],
];

/** What the tenant has added to the managers' side panel. */
const managerMenus: DefinedMenu[] = [
  { code: 'help', name: '帮助中心', url: 'pages/helpCenter.html' },
  { code: 'service', name: '联系客服', url: 'pages/contactServe.html' },
  { code: 'report', name: '经营周报', url: 'https://report.example/weekly', isOutUrl: true },
  { code: 'training', name: '渠道伙伴培训中心' },
];

export const seed = () => ({
  /** Function options by code; one that is missing is off. */
  options: {
    PASSWORDLEVEL: 'LOW',
    PRODUCTPRICESHOW: '价格面议',
    QUICKORDERISSHOWIMG: true,
    QUICKORDERISSHOWPRICE: true,
    QUICKORDERISSHOWPRODUCTCODE: true,
    QUICKORDERISSHOWSKUDESC: true,
    QUICKORDERISSHOWINVENTORY: true,
    SHOWQUICKCART: true,
    AUXUNITCONVERSIONRATE: 'productsku',
  } as Partial<TenantOptions>,
  /** The options of single business units, by `bizId`. */
  unitOptions: {} as Record<number, Partial<UnitOptions>>,
  menus: [
    {
      code: 'mobileNavigation',
      name: '手机首页',
      children: homeMenus.map(([name, url], index) => ({
        code: `mobileNavigation${index + 1}`,
        name,
        url,
        imgClass: `/pictures/menu-${index + 1}.svg`,
      })),
    },
    {
      code: 'mobileMyVoucher',
      name: '我的单据',
      children: documentMenus.map(([code, name]) => ({ code, name, url: `/${code}` })),
    },
    { code: 'analysis', location: 'ApplicationCenterPage', title: '经营分析', url: 'pages/dataStatistics.html' },
    { code: 'mobileAccountManage', name: '管理端侧栏', children: managerMenus },
  ] as DefinedMenu[],
  /** Products come from a centre of the group's. */
  hasProductCentre: false,
  theme: undefined as Theme | undefined,
  /** What the index page is given besides: the suite's skin, and markup that watches over the client. */
  page: {} as { isMl?: boolean; defineMonitoring?: string },
  /** Addresses of scripts that extend a screen, by the page's address. */
  extensions: {} as Record<string, string>,
  pricePrecision: { pricePrecision: 2, unitPricePrecision: 2, unitPriceRoundType: 0 } as PricePrecision,
  countries: [
    { id: 1, code: '86', viewName: '中国大陆', pattern: '^1[3-9]\\d{9}$', isDefault: true },
    { id: 2, code: '852', viewName: '中国香港', pattern: '^[4-9]\\d{7}$' },
    { id: 3, code: '886', viewName: '中国台湾', pattern: '^09\\d{8}$' },
    { id: 4, code: '62', viewName: 'Indonesia', pattern: '^8\\d{8,11}$' },
  ] as MobileCountry[],
});

export const skuListScript = 'extensions/skuList.js';

const keyValues = (options: object = {}) =>
  Object.entries(options).map(([code, value]) => ({ code, value: String(value) }));

export const endpoints: Endpoint[] = [
  get(router.HTTP_COMMON_GETFUNCTIONOPTIONSBYCODES, ({ world }) => keyValues(world.tenant.options)),

  get(router.HTTP_COMMON_LOADBIZSOPTIONS, ({ world, asker }) => {
    const company = world.company.companies.find(({ corpId }) => corpId === asker.account.user.corpId);
    return company?.units.map(({ bizId }) => ({
      bizId,
      optionKeyValues: keyValues(world.tenant.unitOptions[bizId]),
    }));
  }),

  get(router.HTTP_DEFINES_GETMENUS, ({ world, asker, query }) => {
    if (Number(query.iCorpId) !== asker.account.user.corpId) throw refuse('无效的数据', 996);
    return world.tenant.menus;
  }),

  get(router.HTTP_COMMON_QZCSWITCH, ({ world }) => String(world.tenant.hasProductCentre)),

  get(router.HTTP_AGENT_GETPRICEPRECISION, ({ world }) => world.tenant.pricePrecision),

  // Its `alias` may be a part of the host's name that means nothing here: there is one theme for all.
  open.get(router.HTTP_COMMON_GETTHEMES, ({ world }) => (world.tenant.theme ? [world.tenant.theme] : [])),

  open.get(router.HTTP_BASE_GETMOBILECOUNTRY, ({ world }) => world.tenant.countries),

  // A tenant's script for the product detail: it runs where it is registered.
  open.get(skuListScript, () => new Response('return { pageInit() { this.listSkus(); } };')),

  open.get(router.HTTP_BASE_EXTAPIREGISTER, ({ world, query }) => {
    const extApiUrl = world.tenant.extensions[query.rotues ?? ''];
    return extApiUrl ? [{ extApiUrl }] : [];
  }),

  get(router.HTTP_AGENT_YIGUANANS, ({ asker }, userId) => {
    const { user } = asker.account;
    if (String(user.userId) !== userId) throw refuse('无效的数据', 996);
    return {
      tenantId: user.corpId,
      corpInfo: user.bizName ? { name: user.bizName } : null,
      userInfo: { userName: user.fullName },
    };
  }),
];
