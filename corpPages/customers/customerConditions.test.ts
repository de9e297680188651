/*
 * Pins down how filter values become search conditions. Each case wraps plain strings as filter
 * values, runs them through customerConditions or applicantConditions and compares the outcome as
 * short lines of text, so that a wrong operator, value type or order fails the test.
 */
import { expect, test } from 'vitest';
import type { Condition } from '../../app/conditions';
import { type FilterValues, isFiltered } from '../../services/filters/filterForm';
import { applicantConditions, customerConditions } from './customerConditions';

const filter = (values: Record<string, string>): FilterValues =>
  Object.fromEntries(Object.entries(values).map(([field, value]) => [field, { value }]));

/**
 * Stringifying v1 keeps the number 110 apart from the string "381". It also turns false into the
 * text 'false', which filter(Boolean) keeps, so that only flags which aren't set fall out.
 */
const written = ({ name, conditionType, v1, valueType, isDefine, conditionGroup }: Condition) =>
  [name, conditionType, JSON.stringify(v1), valueType, isDefine && 'defined', conditionGroup && 'any']
    .filter(Boolean)
    .join(' ');

test.each<[Record<string, string>, string[]]>([
  [{ agentKeyword: '' }, []],
  [
    { agentKeyword: '百味' },
    ['agent.name like "百味" STRING any', 'agent.code like "百味" STRING any', 'outSysKey like "百味" STRING any'],
  ],
  [{ agentStatus: '0', agentLevel: '381' }, ['activate eq false BOOLEAN', 'agentLevelId eq "381" LONG']],
  [{ agentOrgId: '110' }, ['orgId eq 110 LONG', 'isContainOrg eq "true" BOOLEAN']],
  [{ contacterId: '7', define41: '代销' }, ['contacterId eq 7 LONG', 'define41 eq "代销" STRING defined']],
])('customers searched for %o', (values, conditions) => {
  expect(customerConditions(filter(values)).map(written)).toEqual(['isContainOrg eq true BOOLEAN', ...conditions]);
  expect(isFiltered(filter(values))).toBe(conditions.length > 0);
});

test('each filled field of an applicant must match', () => {
  // The empty mobile yields no condition, while the status '0' is a non-empty string and stays.
  const asked = filter({ corpName: '酒', registerCity: '湖州', mobile: '', status: '0' });
  expect(applicantConditions(asked).map(written)).toEqual([
    'corpName like "酒" STRING',
    'registerCity like "湖州" STRING',
    'status eq "0" INTEGER',
  ]);
});
