/*
 * Runs `select` directly on three fixed rows, with no server and no shared state to reset. The
 * helper `ids` reduces an answer to the ids of its rows, which keep the order of `rows` because
 * `select` filters without sorting. One table holds conditions that work, another those that must
 * be refused; between them stand paging and groups.
 */
import { describe, expect, test } from 'vitest';
import { type Condition, select } from './conditions';

/**
 * The values sit on edges: 90 is a lower bound below, two times are the last and first second of a
 * day, and the lower-case "so-0013" shows that `like` ignores case.
 */
const rows = [
  { id: 1, cOrderNo: 'SO-0001', status: 'CONFIRM', money: 90, created: '2024-03-01 08:00:00', agent: { id: 7 } },
  { id: 2, cOrderNo: 'SO-0002', status: 'CANCEL', money: 250.5, created: '2024-03-02 23:59:59', agent: { id: 8 } },
  { id: 3, cOrderNo: 'so-0013', status: 'CONFIRM', money: 1000, created: '2024-03-03 00:00:00', agent: { id: 7 } },
];
const names = {
  orderNo: 'cOrderNo',
  // The rows have no field `agentId`, so this reads it from the nested object. LONG turns the text
  // "7" into 7, without which the strict comparison would fail.
  agentId: (row: (typeof rows)[number]) => row.agent.id,
  isContainBiz: null,
} as const;

const ids = (...conditions: Condition[]) => select(rows, { conditions }, names).content.map(({ id }) => id);

describe('select', () => {
  test.each<[string, Condition, number[]]>([
    ['eq', { name: 'status', conditionType: 'eq', valueType: 'STRING', v1: 'CONFIRM' }, [1, 3]],
    ['eq with a number sent as text', { name: 'agentId', conditionType: 'eq', valueType: 'LONG', v1: '7' }, [1, 3]],
    ['neq', { name: 'status', conditionType: 'neq', valueType: 'STRING', v1: 'CANCEL' }, [1, 3]],
    [
      'like in a renamed field',
      { name: 'orderNo', conditionType: 'like', valueType: 'STRING', v1: 'SO-00' },
      [1, 2, 3],
    ],
    ['in', { name: 'id', conditionType: 'in', valueType: 'INTEGER', v1: '1,2' }, [1, 2]],
    ['between numbers', { name: 'money', conditionType: 'between', valueType: 'DOUBLE', v1: '90', v2: 999 }, [1, 2]],
    ['from a day on', { name: 'created', type: 'stringTime', v1: '2024-03-02 00:00:00', v2: '' }, [2, 3]],
    [
      'until a day',
      { name: 'created', conditionType: 'between', valueType: 'LOCALDATETIME', v2: '2024-03-02 23:59:59' },
      [1, 2],
    ],
    ['an empty condition', { name: 'status', op: 'eq', type: 'string', v1: '' }, [1, 2, 3]],
    [
      'one that asks for fields',
      { name: 'isContainBiz', conditionType: 'eq', valueType: 'BOOLEAN', v1: true },
      [1, 2, 3],
    ],
  ])('%s', (_, condition, expected) => {
    expect(ids(condition)).toEqual(expected);
  });

  test('joins its conditions and cuts out the page, however the schema is wrapped', () => {
    const querySchema = {
      conditions: [{ name: 'status', conditionType: 'eq', valueType: 'STRING', v1: 'CONFIRM' }],
      pager: { pageIndex: 2, pageSize: 1 },
    };
    // Rows 1 and 3 match. Page 2 of size 1 starts at (2 - 1) * 1 = 1, so only row 3 is cut out,
    // while the total stays 2.
    for (const request of [querySchema, { querySchema }, { data: querySchema }]) {
      expect(select(rows, request)).toEqual({ content: [rows[2]], totalElements: 2 });
    }
  });

  test('takes one of a group of alternatives for enough', () => {
    const like = (name: string, v1: string, isAndLogic = false): Condition => ({
      name,
      conditionType: 'like',
      valueType: 'STRING',
      v1,
      conditionGroup: { key: 1, isAndLogic },
    });
    const confirmed = { name: 'status', conditionType: 'eq', valueType: 'STRING', v1: 'CONFIRM' };
    // Row 3 meets the first alternative and row 1 the second; both are confirmed.
    expect(ids(confirmed, like('orderNo', '0013'), like('created', '03-01'))).toEqual([1, 3]);
    // With "and" logic the shared key no longer counts: no row meets both.
    expect(ids(confirmed, like('orderNo', '0013', true), like('created', '03-01', true))).toEqual([]);
  });

  test.each<[string, Condition]>([
    ['a field that no row has', { name: 'state', conditionType: 'eq', valueType: 'STRING', v1: 'x' }],
    ['an unknown type of condition', { name: 'status', conditionType: 'is', valueType: 'STRING', v1: 'x' }],
    ['a value that is no number', { name: 'id', conditionType: 'eq', valueType: 'LONG', v1: 'x' }],
  ])('refuses %s', (_, condition) => {
    // The first two are refused while the filter is built, the last only when a row is compared.
    expect(() => ids(condition)).toThrow('无效');
  });
});
