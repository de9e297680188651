import { format, router } from '../../../../app/router';
import { orgFunction } from '../../../../records/organisation';
import { texts } from '../../../ui/texts';

const t = texts('services', 'kinds');

export type Item = Record<string, unknown>;

/** A kind of master data: where its list lies and which fields of an entry are shown and handed back. */
export interface OptionKind {
  title: string;
  url: string;
  /** The field of the reply that holds the list, if it isn't the reply itself. */
  list?: string;
  code?: string;
  text: string;
  id?: string;
}

const named = { code: 'code', text: 'name', id: 'id' };
const specTemplate = () => ({ title: t('选择规格模版'), url: router.HTTP_AGENT_GETTEMPLATES, text: 'cName', id: 'id' });

const kinds = () => ({
  stocks: { title: t('选择仓库'), url: router.HTTP_DELIVERY_STOCKLIST, ...named },
  agentType: { title: t('选择客户分类'), url: router.HTTP_AGENT_GETAGENTCATEGORYLISTBYNAMEORCODE, ...named },
  agentRegion: { title: t('选择客户区域'), url: router.HTTP_AGENT_GETAGENTAREALISTBYNAMEORCODE, ...named },
  agentLevel: { title: t('选择客户级别'), url: router.HTTP_AGENT_GETAGENTLEVELLISTBYNAMEORCODE, ...named },
  agentIndustry: { title: t('选择客户行业'), url: router.HTTP_AGENT_GETAGENTINDUSTRYLISTBYNAMEORCODE, ...named },
  salesman: {
    title: t('选择专管业务员'),
    url: router.HTTP_AGENT_GETCORPRATIONCONTACT,
    list: 'content',
    ...named,
    text: 'fullName',
  },
  settlementWay: { title: t('选择结算方式'), url: router.HTTP_BASE_GETSETTLEMENTWAYLIST, ...named },
  payway: {
    title: t('选择支付方式'),
    url: router.HTTP_BASE_GETSTATUSFORPAYWAYCODES,
    code: 'cCode',
    text: 'cName',
  },
  shippingChoice: { title: t('选择发运方式'), url: router.HTTP_BASE_GETSHIPPINGCHOICESLIST, ...named },
  productClassTemplate: specTemplate(),
  productTemplate: specTemplate(),
  productUnitRoundType: { title: t('选择舍入规则'), url: router.HTTP_AGENT_GETROUNDTYPE, text: 'name', id: 'val' },
  productUnit: { title: t('选择计量单位'), url: router.HTTP_PRODUCT_GETUNITS, text: 'name', id: 'id' },
  productAuxUnit: { title: t('选择销售单位'), url: router.HTTP_PRODUCT_GETUNITS, text: 'name', id: 'id' },
  expenseType: {
    title: t('费用类型'),
    url: router.HTTP_EXPENSEORDER_GETEXPENSEORDERINFO,
    list: 'types',
    text: 'name',
    id: 'id',
  },
  transactionType: { title: t('交易类型'), url: router.HTTP_ORDER_GETTRANSACTIONTYPELIST, ...named },
  organization: {
    title: t('选择组织'),
    url: format(router.HTTP_ORGINAZATION_GETORGINAZATION, orgFunction.stock),
    ...named,
  },
  saleOrgs: {
    title: t('选择组织'),
    url: format(router.HTTP_ORGINAZATION_GETORGINAZATION, orgFunction.sales),
    ...named,
  },
  channelAgentIndustry: {
    title: t('选择渠道客户行业'),
    url: router.HTTP_AGENT_GETCHANNELAGENTINDUSTRY,
    ...named,
  },
  channelAgentLevel: { title: t('选择渠道客户级别'), url: router.HTTP_AGENT_GETCHANNELAGENTLEVEL, ...named },
});

export type OptionType = keyof ReturnType<typeof kinds>;

/** By the key with which an opener names them. */
export const optionKinds: () => Record<string, OptionKind | undefined> = kinds;

/** An entry as openers get it. What its kind doesn't have is missing. */
export interface Option {
  code?: string;
  text?: string;
  id?: string;
}

export interface OptionRow extends Option {
  item: Item;
}

const textOf = (item: Item, field?: string): string | undefined => {
  const value = field && item[field];
  return value === undefined || value === null || value === '' ? undefined : String(value);
};

/** What is searched, and handed back, of a salesman. */
const salesmanText = ({ fullName, mobile, email }: Item) => `${fullName ?? ''};${mobile ?? ''};\n${email ?? ''}`;

export function toRows(type: string, data: unknown): OptionRow[] {
  const kind = optionKinds()[type];
  const list = kind?.list ? (data as Item | null | undefined)?.[kind.list] : data;
  if (!kind || !Array.isArray(list)) return [];
  return list.map((item: Item) => ({
    code: textOf(item, kind.code),
    text: type === 'salesman' ? salesmanText(item) : textOf(item, kind.text),
    id: textOf(item, kind.id),
    item,
  }));
}

/** The ids in the opener's present value: one, or several joined by commas. */
export function toTicks(selectValue: unknown): Set<string> {
  const id = (selectValue as { id?: unknown } | null | undefined)?.id;
  return new Set(
    String(id ?? '')
      .split(',')
      .filter(Boolean),
  );
}

/** A unit also tells how quantities in it are rounded. */
export function oneChoice(type: string, { code, text, id, item }: OptionRow) {
  const { unitPrecision, unitRoundType } = item;
  const ext = type === 'productUnit' ? JSON.stringify({ unitPrecision, unitRoundType }) : '';
  return { code, text, id, type, ext };
}

/** The ticked rows, in the order of the list. */
export function severalChoices(type: string, rows: OptionRow[], ticks: Set<string>) {
  const data = rows.filter(({ id }) => id && ticks.has(id)).map(({ code, text, id }): Option => ({ code, text, id }));
  const join = (field: keyof Option) => data.map((option) => option[field] ?? '').join(',');
  return { type, multi: true, data, id: join('id'), text: join('text') };
}
