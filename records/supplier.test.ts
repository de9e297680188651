import { expect, test } from 'vitest';
import { relationInUse, toSuppliers } from './supplier';

const row = (bizId: number, agentRelationId: number, orgName = '') => ({
  bizId,
  bizName: `B${bizId}`,
  orgName,
  agentRelationId,
});
const rows = [row(1, 11, '杭州'), row(2, 21), row(1, 12, '雅加达')];

test('suppliers stand in the order of their first relation, with their organisations when there are several', () => {
  expect(toSuppliers(rows).map(({ bizId, orgs }) => [bizId, orgs?.map((org) => org.agentRelationId)])).toEqual([
    [1, [11, 12]],
    [2, undefined],
  ]);
});

test.each([
  ['12', 12],
  ['99', undefined],
  [null, 11],
])('with %s stored, the relation in use is %s', (stored, inUse) => {
  expect(relationInUse(rows, stored)).toBe(inUse);
});
