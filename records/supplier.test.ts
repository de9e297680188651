/*
 * Supplier 1's relations 11 and 12 are parted by supplier 2's row, yet they join at the first
 * one's place; a single relation leaves `orgs` undefined.
 */
import { expect, test } from 'vitest';
import { toSuppliers } from './supplier';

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
