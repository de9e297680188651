/*
 * Turns the values of a search form into query conditions. Empty values drop out first; then each
 * customer field is translated by its entry in a table, or by a general rule if it has none, while
 * applicants need only one rule and an exception.
 */
import { type Condition, contains, containsInAny, equals } from '../../app/conditions';
import { type FilterValues, valueIn } from '../../services/filters/filterForm';

type ToConditions = (value: string) => Condition[];

const customerFields: Record<string, ToConditions | undefined> = {
  agentKeyword: (text) => containsInAny(['agent.name', 'agent.code', 'outSysKey'], text),
  agentIndustry: (id) => [equals('agentIndustryId', id, 'LONG')],
  agentLevel: (id) => [equals('agentLevelId', id, 'LONG')],
  agentStatus: (status) => [equals('activate', status === '1')],
  agentCategory: (id) => [equals('agentCategoryId', id, 'LONG')],
  agentArea: (id) => [equals('agentAreaId', id, 'LONG')],
  // A number without a stated type is sent as LONG: '7' becomes 7 LONG.
  contacterId: (id) => [equals('contacterId', Number(id))],
  agentOrgId: (id) => [equals('orgId', Number(id)), equals('isContainOrg', 'true', 'BOOLEAN')],
};

function filled(filter: FilterValues): [field: string, value: string][] {
  const values = Object.keys(filter).map((field): [string, string] => [field, valueIn(filter, field)]);
  // The text '0' counts as filled; it is a real choice among the statuses.
  return values.filter(([, value]) => value);
}

/** What customers must meet. A field that isn't one of ours is one that the tenant has defined. */
export const customerConditions = (filter: FilterValues): Condition[] => [
  equals('isContainOrg', true),
  ...filled(filter).flatMap(
    ([field, value]) => customerFields[field]?.(value) ?? [{ ...equals(field, value), isDefine: true }],
  ),
];

/**
 * The status is a code and must be equal; other fields match on a part of their text.
 */
export const applicantConditions = (filter: FilterValues): Condition[] =>
  filled(filter).map(([field, value]) =>
    field === 'status' ? equals('status', value, 'INTEGER') : contains(field, value),
  );
