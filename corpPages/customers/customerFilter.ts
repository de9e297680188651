/*
 * Describes the rows of two search forms, the one for customers and the one for applicants. The
 * customers' form is put together from fixed rows and from fields that the tenant has defined,
 * which must be loaded with loadSearchedFields before customerRows can be called with them. The
 * field of a row is the name under which its value is later found when the filter is turned into
 * conditions.
 */
import { fetchRows } from '../../app/query';
import { rest } from '../../app/rest';
import { format, router } from '../../app/router';
import { session } from '../../app/session';
import { archive, type FieldDefinition, fieldType } from '../../records/defines';
import { salesOrgsUrl } from '../../services/business/sellers';
import { areaRow, categoryRow, fetchIndustries, fetchLevels, fetchTree } from '../../services/filters/choices';
import type { FilterRow, TreeRow } from '../../services/filters/filterForm';
import { active, type Salesman, salesmenUrl } from '../../services/pickers/people/salesmen';
import { texts, toTree } from '../../services/ui';

const t = texts('corpPages', 'customerFilter');

/**
 * Built on demand, since the address and the texts are worked out when the row is made.
 */
const organisationRow = (): TreeRow => ({
  kind: 'tree',
  field: 'agentOrgId',
  label: t('组织'),
  title: t('选择客户组织'),
  all: t('全部组织'),
  load: fetchTree(salesOrgsUrl(), 'subNodes'),
});

const salesmanRow = (): TreeRow => ({
  kind: 'tree',
  field: 'contacterId',
  label: t('专管业务员'),
  title: t('选择专管业务员'),
  all: t('全部业务员'),
  async load() {
    // One page has to hold all active salesmen, so at most 1999 can be chosen from. A failed
    // request gives no rows, and that is passed on instead of an empty tree.
    const salesmen = await fetchRows<Salesman>({ url: salesmenUrl(), conditions: [active], pageSize: 1999 });
    return (
      salesmen &&
      toTree(
        salesmen.map(({ id, fullName }) => ({ id, name: fullName })),
        '',
      )
    );
  },
});

/** The fields that the tenant has defined for customers, as far as customers are searched by them. */
export async function loadSearchedFields(): Promise<FieldDefinition[] | undefined> {
  const reply = await rest.getJSON<FieldDefinition[] | null>({
    url: format(router.HTTP_ORDER_GETDEFINES, archive.customer),
  });
  // Undefined means that the request failed; an empty list means that the tenant has no such
  // fields.
  return reply && (reply.data ?? []).filter((field) => field.isFilter && field.fieldType !== fieldType.outside);
}

/**
 * Dates and choices get rows of their own kind, and every other type is searched as text. The
 * options of a choice have no separate key, so the value serves as its own caption.
 */
function definedRow({ fieldName, showCaption, fieldType: type, defineArchives }: FieldDefinition): FilterRow {
  const row = { field: fieldName, label: showCaption };
  if (type === fieldType.date) return { kind: 'day', ...row };
  if (type !== fieldType.choice) return { kind: 'text', ...row };
  return { kind: 'chips', ...row, options: (defineArchives ?? []).map(({ value }) => ({ value, text: value })) };
}

/**
 * The fixed field names must match the keys of the table that customerConditions uses, because a
 * name missing there is searched as a field of the tenant's. In the category and area rows, field
 * comes after the spread so that it replaces the name they bring along.
 */
export const customerRows = (defined: FieldDefinition[]): FilterRow[] => [
  { kind: 'text', field: 'agentKeyword', label: t('关键字'), placeholder: t('名称/账号') },
  { kind: 'chips', field: 'agentIndustry', label: t('行业'), options: fetchIndustries },
  { kind: 'chips', field: 'agentLevel', label: t('级别'), options: fetchLevels },
  {
    kind: 'chips',
    field: 'agentStatus',
    label: t('状态'),
    options: [
      { value: '1', text: t('启用') },
      { value: '0', text: t('停用') },
    ],
  },
  ...(session.context?.isShowOrgs && !session.context.isBiz ? [organisationRow()] : []),
  { ...categoryRow(), field: 'agentCategory' },
  { ...areaRow(), field: 'agentArea' },
  salesmanRow(),
  ...defined.map(definedRow),
];

export const applicantRows = (): FilterRow[] => [
  { kind: 'text', field: 'corpName', label: t('企业名称') },
  { kind: 'text', field: 'contact', label: t('联系人') },
  { kind: 'text', field: 'mobile', label: t('联系电话') },
  { kind: 'text', field: 'registerCountry', label: t('国家') },
  { kind: 'text', field: 'registerProvince', label: t('省份') },
  { kind: 'text', field: 'registerCity', label: t('城市') },
  { kind: 'text', field: 'registerArea', label: t('区域') },
  { kind: 'text', field: 'registerAddress', label: t('详细地址') },
  {
    kind: 'chips',
    field: 'status',
    label: t('状态'),
    options: [
      { value: '0', text: t('潜在') },
      { value: '1', text: t('已转正式') },
    ],
  },
];
