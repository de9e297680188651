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

/** A trade relation while it is written. */
export interface RelationForm {
  customer?: Entry;
  merchant?: Entry;
  organisation?: Entry;
  department?: Entry;
  productGroup?: Entry;
  /** The relations that the server lists needn't tell their group: one that nobody has touched isn't sent. */
  hasNewGroup?: boolean;
  transactionType?: Entry;
  isActive: boolean;
}

/** What the server can't name any more stays until somebody changes it. */
const entry = (id?: number | null, name?: string | null): Entry | undefined =>
  id ? { id, name: name || String(id) } : undefined;

export const formOf = (relation: Partial<AgentRelation>): RelationForm => ({
  customer: entry(relation.agentId, relation.agentName),
  merchant: entry(relation.bizId, relation.bizName),
  organisation: entry(relation.orgId, relation.orgName),
  department: entry(relation.departmentId, relation.departmentName),
  productGroup: entry(relation.productGroupId, relation.productGroupName),
  transactionType: entry(relation.transactionTypeId, relation.transactionTypeName),
  isActive: !!relation.activate,
});

export type Choice = Exclude<keyof RelationForm, 'customer' | 'isActive' | 'hasNewGroup'>;

/**
 * What changes with a choice. What was chosen of a merchant or an organisation goes with it: whoever chooses that has
 * chosen them, too.
 */
export function choiceOf(form: RelationForm, name: Choice, chosen?: Entry): Partial<RelationForm> {
  if (form[name]?.id === chosen?.id) return {};
  const isSeller = name === 'merchant' || name === 'organisation';
  const { merchant, organisation } = form;
  return {
    ...(name !== 'transactionType' && { merchant, organisation }),
    ...(isSeller && { productGroup: undefined }),
    ...((isSeller || name === 'productGroup') && { hasNewGroup: true }),
    ...(name === 'organisation' && { department: undefined }),
    [name]: chosen,
  };
}

/**
 * A relation as it is `now`, with the group that was chosen in this visit: what is left out of a save may be lost. One that
 * nobody has chosen stays as it is `stored`, unless that is another merchant's.
 */
export function withGroup(now: RelationForm, shown: RelationForm, stored?: RelationForm | null): RelationForm {
  const { merchant, organisation, hasNewGroup, productGroup } = shown;
  const isSameSeller = now.merchant?.id === merchant?.id && now.organisation?.id === organisation?.id;
  if (hasNewGroup && isSameSeller) return { ...now, hasNewGroup, productGroup: now.productGroup ?? productGroup };
  if (!stored || now.hasNewGroup) return now;
  const isSameMerchant = stored.merchant?.id === now.merchant?.id;
  return isSameMerchant ? { ...now, productGroup: stored.productGroup } : { ...now, hasNewGroup: true };
}

/** What is saved; `id` is missing of a new relation. */
export const changeOf = (form: RelationForm, id?: number): RelationChange => ({
  actionStatus: id ? 'U' : 'C',
  id,
  agentId: form.customer?.id ?? null,
  activate: form.isActive,
  bizId: form.merchant?.id ?? null,
  orgId: form.organisation?.id ?? null,
  departmentId: form.department?.id ?? null,
  ...(form.hasNewGroup && { productGroupId: form.productGroup?.id ?? null }),
  transactionTypeId: form.transactionType?.id ?? null,
});

export const deletionUrl = (id: number, isSure: boolean): string =>
  format(router.HTTP_AGENT_DELETEAGENTRELATION, id) + (isSure ? '&isVerify=false' : '');
