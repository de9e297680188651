/*
 * Describes filter rows whose choices come from the server: trees carry a load function, lists a
 * fetchPage that takes a page number and a keyword. Building a loader sends nothing; the request
 * waits until it is called. Trees built by fetchTree and the option lists read through fetchAll,
 * which keeps a failed request apart from an empty list. Pages of lists go through toEntries,
 * which turns server rows into keyed entries with a name and a note.
 */
import { contains, containsInAny, equals, fetchPage, fetchRows } from '../../app/query';
import type { Params } from '../../app/request';
import { rest } from '../../app/rest';
import { format, router } from '../../app/router';
import { actsForCompany } from '../../app/session';
import { orgFunction } from '../../records/organisation';
import type { PayStatus } from '../../records/payment';
import type { Customer } from '../business/customers';
import { salesOrgsUrl } from '../business/sellers';
import { fetchClassTree } from '../goods/catalogueRequests';
import { type ListPage, showError, texts, toTree } from '../ui';
import type { FilterEntry, FilterOption, ListRow, TreeRow } from './filterForm';

/** What the filters of several lists let choose from. */

const t = texts('services', 'choices');

/**
 * One request with this page size stands for the whole list: nothing here asks for a second page.
 */
const ALL = { pageIndex: 1, pageSize: 99999 };

interface Named {
  id: number | string;
  value?: number | string;
  cCode?: string;
  name?: string;
  cName?: string;
}

async function fetchAll(request: { url: string; params?: Params; isAwaited?: boolean }): Promise<Named[] | undefined> {
  const reply = await rest.getJSON<Named[] | null>({ ...request, error: showError });
  // No reply stays undefined, so callers can tell a failure from an empty list; a reply whose data
  // is null counts as empty.
  return reply && (reply.data ?? []);
}

/**
 * Returns the loader rather than the tree. Params given by a caller replace ALL instead of adding
 * to it: categoryRow sends idepth alone, without a page number or size.
 */
export const fetchTree =
  (url: string, children: string, params: Params = ALL) =>
  async () => {
    const items = await fetchAll({ url, params, isAwaited: true });
    return items && toTree(items, children);
  };

/** `key` is the field by which the server tells them apart. Without an answer their row offers to try again. */
export const fetchOptions =
  (url: string, key: 'id' | 'value' | 'cCode' = 'id', params?: Params) =>
  async (): Promise<FilterOption[] | undefined> =>
    (await fetchAll({ url, params }))?.map((one) => ({ value: String(one[key]), text: one.cName ?? one.name ?? '' }));

/**
 * Unlike fetchTree, fetchOptions has no default params, so the page size has to be passed here.
 */
export const fetchLevels = fetchOptions(router.HTTP_AGENT_GETAGENTLEVELLIST, 'id', ALL);
export const fetchIndustries = fetchOptions(router.HTTP_AGENT_GETAGENTINDUSTRYLIST, 'id', ALL);

export const payStatuses = (): FilterOption[] =>
  (
    [
      ['NOTPAYMENT', t('未付款')],
      ['PARTPAYMENT', t('部分付款')],
      ['CONFIRMPAYMENT', t('部分付款待确认')],
      ['CONFIRMPAYMENT_ALL', t('付款待确认')],
      ['FINISHPAYMENT', t('已付款')],
    ] satisfies [PayStatus, string][]
  ).map(([value, text]) => ({ value, text }));

export const salesOrgRow = (): TreeRow => ({
  kind: 'tree',
  field: 'salesOrgId',
  label: t('销售组织'),
  title: t('选择销售组织'),
  all: t('全部组织'),
  load: fetchTree(salesOrgsUrl(), 'org'),
});

export const settlementOrgRow = (): TreeRow => ({
  kind: 'tree',
  field: 'settlementOrgId',
  label: t('财务组织'),
  title: t('选择财务组织'),
  all: t('全部组织'),
  load: fetchTree(format(router.HTTP_ORGINAZATION_GETORGINAZATION, orgFunction.finance), 'org'),
});

/**
 * The names are spread last, so a caller can replace the texts, and also the field or the loader.
 */
export const supplierRow = (names: Partial<TreeRow> = {}): TreeRow => ({
  kind: 'tree',
  field: 'bizId',
  label: t('供应商'),
  title: t('选择供应商'),
  all: t('全部'),
  load: fetchTree(router.HTTP_ORGINAZATION_GETLIST, 'org'),
  ...names,
});

export const categoryRow = (): TreeRow => ({
  kind: 'tree',
  field: 'orderAgentCategory',
  label: t('客户分类'),
  title: t('选择客户分类'),
  all: t('全部分类'),
  load: fetchTree(router.HTTP_AGENT_GETAGENTCATEGORYLIST, 'subNodes', { idepth: 1 }),
});

export const areaRow = (): TreeRow => ({
  kind: 'tree',
  field: 'orderAgentArea',
  label: t('客户区域'),
  title: t('选择客户区域'),
  all: t('全部区域'),
  load: fetchTree(router.HTTP_AGENT_GETAGENTAREALISTTREE, 'subNodes'),
});

export const transactionTypeRow = (): TreeRow => ({
  kind: 'tree',
  field: 'transactionId',
  label: t('交易类型'),
  title: t('选择交易类型'),
  all: t('全部'),
  load: fetchTree(router.HTTP_ORDER_GETTRANSACTIONTYPELIST, 'subNodes', { pageIndex: 1, pageSize: 999 }),
});

export const presaleRow = (): TreeRow => ({
  kind: 'tree',
  field: 'presaleId',
  label: t('预售活动'),
  title: t('选择预售活动'),
  all: t('全部'),
  async load() {
    const url = router.HTTP_PRODUCT_GETPRESALELIST;
    const presales = await fetchRows<Named>({ url, conditions: [], pageSize: 199 });
    return presales && toTree(presales, 'subNodes');
  },
});

export const productClassRow = (): TreeRow => ({
  kind: 'tree',
  field: 'orderProductCategory',
  label: t('商品分类'),
  title: t('选择商品分类'),
  all: t('全部分类'),
  load: fetchClassTree,
});

/** A page of a list, with its rows as they are chosen from. What stands there several times is chosen once. */
function toEntries<Row>(
  page: ListPage<Row> | undefined,
  toEntry: (row: Row) => FilterEntry,
): ListPage<FilterEntry> | undefined {
  if (!page) return undefined;
  // A Map keeps the place of a key's first appearance but the value of its last. Keys 7, 8, 7 give
  // two entries, 7 before 8, and 7 carries the name and note of the third row. This works within
  // one page; a key that returns on a later page is not caught here.
  const rows = [...new Map(page.rows.map(toEntry).map((entry) => [entry.key, entry])).values()];
  // The rows as the server sent them are kept beside the entries, because merging can leave fewer:
  // 20 rows with one repeated key give 19 entries, while received still holds 20.
  return { ...page, rows, received: page.rows };
}

type FilterCustomer = Pick<Customer, 'agentId' | 'agentRelationId' | 'name' | 'agentCategoryName'> & {
  oAddress?: { cCity?: string; cArea?: string; cAddress?: string };
  bizName?: string;
  orgName?: string;
};

function customerEntry({ agentId, name, agentCategoryName, oAddress }: FilterCustomer): FilterEntry {
  // Missing parts of an address join as empty text. An empty place, or none, is then filtered out
  // of the note, so no separator is left dangling: a category without an address shows alone.
  const place = oAddress && [oAddress.cCity, oAddress.cArea, oAddress.cAddress].join('');
  return { key: agentId, name, note: [agentCategoryName, place].filter(Boolean).join(' | ') };
}

/** A customer in one of his trade relations: what tells them apart is the seller. */
const relationEntry = ({ agentRelationId, name, bizName, orgName }: FilterCustomer): FilterEntry => ({
  key: agentRelationId,
  name,
  note: [bizName, orgName].filter(Boolean).join(' | '),
});

const customers = () =>
  ({
    kind: 'list',
    label: t('客户名称'),
    title: t('选择客户名称'),
    placeholder: t('客户名称'),
    isField: true,
  }) as const;

/**
 * The request is the same for both kinds of entry; toEntry decides what counts as one choice. With
 * customerEntry, two relations of one customer share an agentId and merge into one row.
 * relationEntry keys them by agentRelationId, so both remain.
 */
export const customerRow = (toEntry = customerEntry): ListRow => ({
  ...customers(),
  field: 'orderAgentName',
  async fetchPage(page, keyword) {
    const conditions = [equals('activate', true), equals('isContainOrg', true)];
    if (keyword) conditions.push(contains('agent.name', keyword));
    const url = router.HTTP_AGENT_GETAGENTLIST;
    return toEntries(await fetchPage<FilterCustomer>({ url, conditions, page }), toEntry);
  },
});

/** For lists that know a customer by his trade relation. */
export const relationRow = (): ListRow => customerRow(relationEntry);

const namedCustomerRow = (field: string, request: { url: string; within?: 'data' }): ListRow => ({
  ...customers(),
  field,
  // Without a keyword no condition is sent. Unlike customerRow, this names the code as well as the
  // name for the search, and doesn't ask for active customers.
  async fetchPage(page, keyword) {
    const conditions = keyword ? containsInAny(['name', 'code'], keyword) : [];
    return toEntries(await fetchPage<FilterCustomer>({ ...request, conditions, page }), customerEntry);
  },
});

export const channelCustomerRow = (): ListRow =>
  namedCustomerRow('channelAgentName', { url: router.HTTP_AGENT_GETCHANNELAGENTS, within: 'data' });

/** Also those with whom nobody trades at present. */
export const anyCustomerRow = (): ListRow => namedCustomerRow('agentId', { url: router.HTTP_AGENT_AGENTS });

interface Operator {
  userId: number;
  fullName: string;
  userName: string;
  userType: number;
}

export const operatorRow = (): ListRow => ({
  kind: 'list',
  field: 'orderCreater',
  label: t('制单人员'),
  title: t('选择制单人'),
  placeholder: t('人员编码/名称/账户'),
  needsKeyword: t('请输入关键字搜索'),
  async fetchPage(page, keyword) {
    // The position in this list is the userType, so the order must not change: the 3 asked for
    // below picks the fourth text. A type beyond the list gives undefined, which the note leaves
    // out.
    const kinds = [t('经销商用户'), t('企业注册'), t('经销商'), t('业务员')];
    const found = await fetchPage<Operator>({
      url: router.HTTP_AGENT_GETALLOPERATORS,
      conditions: [
        equals('userType', 3, 'SHORT'),
        ...containsInAny(['code', 'person.fullName', 'userName', 'person.mobile'], keyword),
      ],
      page,
    });
    return toEntries(found, ({ userId, fullName, userName, userType }) => ({
      key: userId,
      name: fullName,
      note: [kinds[userType], userName].filter(Boolean).join(' | '),
    }));
  },
});

interface FilterProduct {
  id: number;
  cName: string;
  cCode?: string;
  oUnit?: { cName: string };
}

export const productRow = (): ListRow => ({
  kind: 'list',
  field: 'orderProductSpecified',
  label: t('特定商品'),
  title: t('选择特定商品'),
  placeholder: t('商品编码/名称'),
  async fetchPage(page, keyword) {
    // The address and the extra status both depend on actsForCompany() and have to change
    // together. When it is false, spreading false adds no status at all. The keyword travels as a
    // parameter here, not as a condition, and the page number goes both into the parameters and to
    // fetchPage.
    const found = await fetchPage<FilterProduct>({
      url: actsForCompany() ? router.HTTP_PRODUCT_GETPOPPRODUCTS : router.HTTP_PRODUCT_GETMUPPRODUCTS,
      params: { currentPage: page, keyword, ...(actsForCompany() && { status: -1 }) },
      page,
    });
    return toEntries(found, ({ id, cName, cCode, oUnit }) => ({
      key: id,
      name: cName,
      note: [cCode, oUnit && t('计量单位{0}', ` ${oUnit.cName}`)].filter(Boolean).join(' | '),
    }));
  },
});
