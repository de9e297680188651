/*
 * Supplies the master data that forms choose from: trees of categories, areas and settlement ways,
 * plain lists, warehouses, banks, organisations and addresses. The trees are parsed once from
 * indented text when the module loads and are shared by all worlds, whereas warehouses and banks
 * are read from `world.masterData`. Other modules turn names into ids and back with `idOf`,
 * `entryOf` and `pathTo`, which search the same trees that the endpoints send out. Answers about
 * organisations depend on the company of the asking user, found by `corpId`.
 */
import { router } from '../../app/router';
import type { Warehouse as KeptWarehouse } from '../../records/warehouse';
import { type Endpoint, get, post, refuse } from '../endpoints';
import { allArticles } from '../goods/allArticles';
import { regions, regionsNamed } from './regions';

/** What the forms of both sides choose from. */
interface Entry {
  /**
   * The first id of the list plus the line's position in the outline. A line inserted in the
   * middle therefore shifts the ids of those after it, and a list must not grow into the range of
   * the next: industries start at 391, settlement ways at 401.
   */
  id: number;
  /**
   * Two digits for each level, the parent's code first: 批发部 is the third child of 流通渠道 (01) and
   * gets 0103.
   */
  code: string;
  name: string;
  /** 1 at the top. */
  level: number;
  /**
   * The same number as `level`, under a second name.
   */
  iDepth: number;
  subNodes: Entry[];
  /** Of a settlement way: both sides name their bank accounts. */
  bAccountNotBlank?: boolean;
}

/** Reads an outline, in which two blanks lead one level down. */
function outline(firstId: number, text: string): Entry[] {
  const top: Entry[] = [];
  // The latest entry seen at each level, the top level at index 0. Deeper places may still hold
  // entries of an earlier branch, but a line looks just one level up, and that place is current as
  // long as the outline goes down one level at a time.
  const path: Entry[] = [];
  for (const [index, line] of text.trim().split('\n').entries()) {
    // No indent gives level 1, two blanks level 2, four blanks level 3. An odd number of blanks
    // would give a fraction and find no parent.
    const level = line.search(/\S/) / 2 + 1;
    // At level 1 the index is -1, which holds nothing, so the entry goes to `top`.
    const siblings = path[level - 2]?.subNodes ?? top;
    // Counts the siblings before the entry is pushed, so the first child gets 01. More than 99
    // siblings would break the fixed width.
    const code = (path[level - 2]?.code ?? '') + String(siblings.length + 1).padStart(2, '0');
    const entry: Entry = { id: firstId + index, code, name: line.trim(), level, iDepth: level, subNodes: [] };
    siblings.push(entry);
    path[level - 1] = entry;
  }
  return top;
}

const lists = {
  categories: outline(
    301,
    `
流通渠道
  烟酒专卖
    名烟名酒店
    酒类专营店
  便利店
    社区便利店
    加油站便利店
  批发部
商超渠道
  连锁超市
  单体超市
餐饮渠道
  中餐酒楼
  火锅店
  酒吧与夜场
团购客户`,
  ),
  areas: outline(
    351,
    `
华东大区
  浙江
    杭州
    宁波
    绍兴
    嘉兴
  江苏
    苏州
    南京
  上海
华南大区
  广东
    广州
    深圳
海外`,
  ),
  levels: outline(381, '金牌\n银牌\n普通'),
  industries: outline(391, '酒类零售\n副食批发\n商超零售\n餐饮'),
  settlementWays: outline(
    401,
    `
现金结算
银行转账
  对公转账
  个人网银
票据结算
  银行承兑汇票
  转账支票
月结`,
  ),
  shippingChoices: outline(421, '送货上门\n物流托运\n客户自提'),
  transactionTypes: outline(431, '普通销售\n团购销售\n样品赠送\n寄售'),
  expenseTypes: outline(441, '陈列费\n促销费\n进场费\n运费补贴'),
};

/**
 * Lists an entry before its descendants. `pathTo` relies on this order to give ids from the top
 * down: for 批发部 it yields 301 and then 308.
 */
const flat = (entries: Entry[]): Entry[] => entries.flatMap((entry) => [entry, ...flat(entry.subNodes)]);

// Runs once at load and writes to the shared entries, so that whatever reads
// `lists.settlementWays` later sees the mark. It is true for 对公转账 and false for the rest, parents
// included.
for (const way of flat(lists.settlementWays)) way.bAccountNotBlank = way.name === '对公转账';

/**
 * Compares the whole name and takes the first match, so a name should occur once in its list. An
 * unknown name gives `undefined`.
 */
export const idOf = (list: keyof typeof lists, name: string): number | undefined =>
  flat(lists[list]).find((entry) => entry.name === name)?.id;

/**
 * `Number` lets an id given as text match as well. Anything that is not a number becomes NaN and
 * finds nothing.
 */
export const entryOf = (list: keyof typeof lists, id: unknown): Entry | undefined =>
  flat(lists[list]).find((entry) => entry.id === Number(id));

/** The ids of the entries that lead to this one, itself the last: what belongs to it is found by any of them. */
export const pathTo = (list: keyof typeof lists, name: string | undefined): number[] =>
  flat(lists[list])
    .filter((entry) => flat([entry]).some((one) => one.name === name))
    .map(({ id }) => id);

export const payWays = [
  { cCode: 'ADVANCE', cName: '预存款支付' },
  { cCode: 'ONLINE', cName: '在线支付' },
  { cCode: 'CREDIT', cName: '信用支付' },
  { cCode: 'OFFLINE', cName: '线下转账' },
  { cCode: 'FIRSTPAY', cName: '先款后货' },
];

interface Warehouse {
  id: number;
  code: string;
  name: string;
  /**
   * Ties the warehouse to a business unit: the stock of a product is divided among the warehouses
   * with the same `bizId` as its SKU.
   */
  bizId: number;
  saleOrgId: number;
  /** Its part of the stock, in percent. */
  share: number;
  /** What its keeper has written beside that. */
  details?: Partial<KeptWarehouse>;
}

/**
 * Builds new objects at each call, unlike `lists`. The shares of the warehouses of one `bizId` add
 * up to 100: 60, 25 and 15 for unit 11, 100 and 0 for unit 12.
 */
export const seed = () => ({
  warehouses: [
    { id: 601, code: 'CK01', name: '杭州下沙中心仓', bizId: 11, saleOrgId: 110, share: 60 },
    { id: 602, code: 'CK02', name: '宁波北仑港保税仓', bizId: 11, saleOrgId: 110, share: 25 },
    { id: 603, code: 'CK03', name: '绍兴柯桥前置仓（24小时自提点）', bizId: 11, saleOrgId: 110, share: 15 },
    { id: 604, code: 'CK04', name: '临浦粮油储备库', bizId: 12, saleOrgId: 120, share: 100 },
    { id: 605, code: 'CK05', name: '雅加达分仓', bizId: 12, saleOrgId: 121, share: 0 },
  ] as Warehouse[],
  /** Some logos lie on the bank's own site, some beside the other pictures, some are missing. */
  banks: [
    { id: 701, outSysKey: 'YFNCB', bankNo: '402', name: '越丰农村商业银行', cPhoneImage: 'banks/yuefeng.png' },
    {
      id: 702,
      outSysKey: 'QTB',
      bankNo: '316',
      name: '钱塘银行',
      cPhoneImage: 'https://static.bank.example/qiantang.png',
    },
    { id: 703, outSysKey: 'JHCCB', bankNo: '', name: '江海城市商业银行' },
    {
      id: 704,
      outSysKey: '',
      bankNo: '',
      name: '东湖银行',
      cPhoneImage: 'https://static.bank.example/donghu.png',
    },
    { id: 705, outSysKey: 'HXMYB', bankNo: '323', name: '浣溪民营银行股份有限公司', cPhoneImage: 'banks/huanxi.png' },
  ],
});

/**
 * Copies the tree with its children under another field name, at every depth, and leaves the
 * shared entries as they are. The settlement way endpoint passes it just the top entries without
 * children if `iDepth` is "1", which leaves 现金结算 and 月结.
 */
const withSubNodesAs = (field: string, entries: Entry[]): object[] =>
  entries.map(({ subNodes, ...entry }) => ({ ...entry, [field]: withSubNodesAs(field, subNodes) }));

/** What the functions of an organisation are called in addresses. */
const SALES = '2';

export const endpoints: Endpoint[] = [
  get(router.HTTP_AGENT_GETAGENTCATEGORYLIST, () => lists.categories),
  get(router.HTTP_AGENT_GETAGENTCATEGORYLISTBYNAMEORCODE, () => flat(lists.categories)),
  get(router.HTTP_AGENT_GETAGENTAREALISTTREE, () => lists.areas),
  get(router.HTTP_AGENT_GETCHANNELAGENTAREA, () => lists.areas),
  get(router.HTTP_AGENT_GETAGENTAREALISTBYNAMEORCODE, () => flat(lists.areas)),
  get(router.HTTP_AGENT_GETAGENTLEVELLISTBYNAMEORCODE, () => lists.levels),
  get(router.HTTP_AGENT_GETAGENTLEVELLIST, () => lists.levels),
  get(router.HTTP_AGENT_GETCHANNELAGENTLEVEL, () => lists.levels),
  get(router.HTTP_AGENT_GETAGENTINDUSTRYLISTBYNAMEORCODE, () => lists.industries),
  get(router.HTTP_AGENT_GETAGENTINDUSTRYLIST, () => lists.industries),
  get(router.HTTP_AGENT_GETCHANNELAGENTINDUSTRY, () => lists.industries),

  // Who asks for one level only wants what can be chosen there.
  get(router.HTTP_BASE_GETSETTLEMENTWAYLIST, ({ query }) =>
    withSubNodesAs(
      'oSubNodes',
      lists.settlementWays.filter(({ subNodes }) => query.iDepth !== '1' || subNodes.length === 0),
    ),
  ),
  get(router.HTTP_AGENT_GETAGENTSETTLEMENTWAYLIST, () => lists.settlementWays),
  get(router.HTTP_BASE_GETSHIPPINGCHOICESLIST, () => lists.shippingChoices),
  get(router.HTTP_BASE_GETSTATUSFORPAYWAYCODES, () => payWays),
  get(router.HTTP_BASE_GETBANKS, ({ world }) => world.masterData.banks),
  get(router.HTTP_BASE_GETBANKBRANCHS, ({ query }, bankNo) => {
    const county = regions.find(({ code, levelType }) => code === query.region && levelType === 3);
    // Branches exist for counties alone; a province, a city or an unknown code gives an empty
    // list. Bank 402 in 柯桥区 (330402) gets 柯桥区支行 with the number 4023304020, the last digit being
    // the position in this list.
    const kinds = county ? ['支行', '营业部', '轻纺城支行'] : [];
    return kinds.map((kind, index) => ({
      bankNo: `${bankNo}${query.region}${index}`,
      name: `${county!.shortName}${kind}`,
    }));
  }),
  get(router.HTTP_ORDER_GETTRANSACTIONTYPELIST, () => lists.transactionTypes),
  get(router.HTTP_EXPENSEORDER_GETEXPENSEORDERINFO, () => ({ types: lists.expenseTypes })),

  get(router.HTTP_AGENT_GETROUNDTYPE, () => ['四舍五入', '舍位', '入位'].map((name, val) => ({ val, name }))),

  get(router.HTTP_ORGINAZATION_GETORGINAZATION, ({ world, asker }, orgFunction) => {
    const company = world.company.companies.find(({ corpId }) => corpId === asker.account.user.corpId);
    return company?.units.map(({ saleOrgId, orgName, bizName }) => ({
      id: saleOrgId,
      code: `ZZ${saleOrgId}`,
      name: `${orgName ?? bizName}${orgFunction === SALES ? '' : '（库存）'}`,
    }));
  }),

  // Beside those who sell, one that only keeps the books.
  get(router.HTTP_ORGINAZATION_GETORGINAZATIONS, ({ world, asker }) => {
    const company = world.company.companies.find(({ corpId }) => corpId === asker.account.user.corpId);
    return [
      { id: 199, name: '集团财务共享中心', orgFunctions: [{ value: 3 }] },
      ...(company?.units ?? []).map(({ saleOrgId, orgName, bizName }) => ({
        id: saleOrgId,
        name: orgName ?? bizName,
        orgFunctions: [{ value: 1 }, { value: Number(SALES) }],
      })),
    ];
  }),

  get(router.HTTP_ORGINAZATION_GETLIST, ({ world, asker }) => {
    const company = world.company.companies.find(({ corpId }) => corpId === asker.account.user.corpId);
    // 1: the platform's own business.
    return company?.units.map(({ bizId, bizName }, index) => ({ id: bizId, name: bizName, bizType: index + 1 }));
  }),

  get(router.HTTP_ORGINAZATION_GENEXTORGLIST, ({ world, asker }, bizId) => {
    const company = world.company.companies.find(({ corpId }) => corpId === asker.account.user.corpId);
    // Several organisations may belong to one business unit, so this filters instead of looking
    // for a single one.
    return company?.units
      .filter((shop) => shop.bizId === Number(bizId))
      .map(({ saleOrgId, orgName, bizName }) => ({ id: saleOrgId, name: orgName ?? bizName }));
  }),

  get(router.HTTP_BASE_GETADDRESSFORMOBILEBYPARENT, ({ query }) =>
    regions.filter(
      ({ iParentId, levelType }) => iParentId === Number(query.iParentId) && levelType === Number(query.levelType),
    ),
  ),

  get(router.HTTP_AGENT_GETADDRESSBYSTRING, ({ query }) => regionsNamed(query.addresssString ?? '')),

  post<{ bizId?: number; saleOrgId?: number; stockOrgId?: number }>(router.HTTP_DELIVERY_STOCKLIST, (call) => {
    const { world, asker, body } = call;
    // Callers may name the organisation in either field; `saleOrgId` wins if both are given.
    const saleOrgId = body.saleOrgId ?? body.stockOrgId;
    const merchant = world.merchants.find(({ id }) => id === Number(body.bizId));
    // An id that belongs to a merchant is answered with the merchant's own warehouses, before the
    // asker's company is considered and without applying the organisation.
    if (merchant) return merchant.warehouses;
    const company = world.company.companies.find(({ corpId }) => corpId === asker.account.user.corpId);
    // A warehouse must belong to a unit of the asker's company, so an asker without a company gets
    // an empty list. The two conditions from the body narrow this further, and one that is left
    // out or 0 does not restrict.
    return world.masterData.warehouses
      .filter(
        (warehouse) =>
          company?.units.some(({ bizId }) => bizId === warehouse.bizId) &&
          (!body.bizId || warehouse.bizId === Number(body.bizId)) &&
          (!saleOrgId || warehouse.saleOrgId === Number(saleOrgId)),
      )
      .map(({ id, code, name }) => ({ id, code, name }));
  }),

  get(router.HTTP_ORDER_GETSKUINVENTORIES, ({ world, query }) => {
    const skus = allArticles(world).flatMap(({ lsProductSkus }) => lsProductSkus);
    const sku = skus.find(({ id }) => id === Number(query.iSkuId));
    if (!sku) throw refuse('商品不存在');
    return world.masterData.warehouses
      .filter(({ bizId }) => bizId === sku.bizId)
      .map(({ id, name, saleOrgId, share }) => {
        // Rounds down per warehouse, so the parts may add up to less than the whole: 99 pieces
        // become 59, 24 and 14. An SKU without a count has 0 everywhere.
        const onHand = Math.floor(((sku.lInventoryCount ?? 0) * share) / 100);
        // A tenth counts as taken, again rounded down: of 250 pieces a share of 25 percent gives
        // 62 on hand and 55 free.
        const free = Math.floor(onHand * 0.9);
        return {
          id: id * 10,
          iStockId: id,
          oStock: { cName: name },
          iInventory: onHand,
          iNotUsedInventory: free,
          notusedInventoryDisplay: String(free),
          stockOrgId: saleOrgId,
        };
      });
  }),
];
