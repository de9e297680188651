import { type Condition, equals } from '../../app/conditions';
import { format, router } from '../../app/router';
import type { AgentRelation, RelationChange } from '../../records/agentRelation';
import { type FilterValues, valueIn } from '../../services/filters/filterForm';

/** Relations with the platform itself, or with the dealers who sell on it. */
export type RelationTab = 'platform' | 'biz';

/** For a dealer who sells, the organisation is the one that he belongs to. */
export function relationConditions(tab: RelationTab, filter: FilterValues): Condition[] {
  const names = { agentId: 'agentId', bizId: 'bizId', orgId: tab === 'platform' ? 'orgId' : 'belongOrgId' };
  return [
    equals('bizType', tab === 'platform' ? 1 : 3, 'SHORT'),
    ...Object.entries(names)
      .filter(([field]) => valueIn(filter, field))
      .map(([field, name]) => equals(name, Number(valueIn(filter, field)))),
  ];
}

/** Something that was chosen, by its id. */
export interface Entry {
  id: number;
  name: string;
}

export type Choice = 'merchant' | 'organisation' | 'department' | 'productGroup' | 'transactionType';

/** A trade relation while it is written. */
export interface RelationForm {
  customer?: Entry;
  merchant?: Entry;
  organisation?: Entry;
  /** Each organisation has its own department, each merchant in it his own group: they come back with them. */
  [terms: `department ${string}` | `productGroup ${string}`]: Entry | undefined;
  /** The group that is sent. The relations that the server lists needn't tell theirs: one that nobody has touched isn't. */
  newGroup?: `productGroup ${string}`;
  transactionType?: Entry;
  isActive: boolean;
}

const groupOf = ({ merchant, organisation }: RelationForm) =>
  `productGroup ${merchant?.id} ${organisation?.id}` as const;

/** The field in which a form has what is chosen. */
export function fieldOf(form: RelationForm, name: Choice) {
  if (name === 'department') return `department ${form.organisation?.id}` as const;
  return name === 'productGroup' ? groupOf(form) : name;
}

/** What the server can't name any more stays until somebody changes it. */
const entry = (id?: number | null, name?: string | null): Entry | undefined =>
  id ? { id, name: name || String(id) } : undefined;

export function formOf(relation: Partial<AgentRelation>): RelationForm {
  const form = {
    customer: entry(relation.agentId, relation.agentName),
    merchant: entry(relation.bizId, relation.bizName),
    organisation: entry(relation.orgId, relation.orgName),
    transactionType: entry(relation.transactionTypeId, relation.transactionTypeName),
    isActive: !!relation.activate,
  };
  const productGroup = entry(relation.productGroupId, relation.productGroupName);
  return {
    ...form,
    [fieldOf(form, 'department')]: entry(relation.departmentId, relation.departmentName),
    ...(productGroup && { [groupOf(form)]: productGroup }),
  };
}

/** What changes with a choice. Whoever chooses something of a merchant or an organisation has chosen them, too. */
export function choiceOf(form: RelationForm, name: Choice, chosen?: Entry): Partial<RelationForm> {
  const field = fieldOf(form, name);
  // "无" is a choice also where the list doesn't tell the group.
  if (form[field]?.id === chosen?.id && (chosen || name !== 'productGroup')) return {};
  const { merchant, organisation } = form;
  return { ...(name !== 'transactionType' && { merchant, organisation }), [field]: chosen };
}

/** A relation as it is `stored` by now, with the user's `changes` in it. What was `shown` of other sellers stays. */
export function withChoices(shown: RelationForm, stored: RelationForm, changes: Partial<RelationForm>): RelationForm {
  const form = { ...shown, ...stored, ...changes };
  const group = groupOf(form);
  // What is left out of a further save may be lost.
  const isNew = group in changes || group === shown.newGroup || group !== groupOf(stored);
  return isNew ? { ...form, newGroup: group } : { ...form, newGroup: undefined, [group]: stored[group] };
}

/** What is saved; `id` is missing of a new relation. */
export const changeOf = (form: RelationForm, id?: number): RelationChange => ({
  actionStatus: id ? 'U' : 'C',
  id,
  agentId: form.customer?.id ?? null,
  activate: form.isActive,
  bizId: form.merchant?.id ?? null,
  orgId: form.organisation?.id ?? null,
  departmentId: form[fieldOf(form, 'department')]?.id ?? null,
  ...(form.newGroup && { productGroupId: form[form.newGroup]?.id ?? null }),
  transactionTypeId: form.transactionType?.id ?? null,
});

export const deletionUrl = (id: number, isSure: boolean): string =>
  format(router.HTTP_AGENT_DELETEAGENTRELATION, id) + (isSure ? '&isVerify=false' : '');
