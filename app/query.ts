import type { ListPage } from '../services/ui';
import { toPage } from './reply';
import type { Params } from './request';
import { rest } from './rest';

type ValueType = 'STRING' | 'LONG' | 'INTEGER' | 'SHORT' | 'DOUBLE' | 'BOOLEAN' | 'LOCALDATETIME';

/** What the rows of a list must meet. */
export interface Condition {
  name: string;
  conditionType: 'eq' | 'neq' | 'like' | 'in' | 'between';
  valueType: ValueType;
  v1: unknown;
  v2?: unknown;
  /** True for a field that the tenant has defined. */
  isDefine: boolean;
  isOuterField: boolean;
  isSkip: boolean;
  /** Of the conditions in a group without "and" logic, one is enough. */
  conditionGroup?: { key: number; isAndLogic: boolean };
}

const plain = { isDefine: false, isOuterField: false, isSkip: false };

const typeOf = (value: unknown): ValueType =>
  typeof value === 'boolean' ? 'BOOLEAN' : typeof value === 'number' ? 'LONG' : 'STRING';

export const equals = (name: string, v1: unknown, valueType = typeOf(v1)): Condition => ({
  name,
  conditionType: 'eq',
  valueType,
  v1,
  ...plain,
});

export const contains = (name: string, v1: string): Condition => ({
  name,
  conditionType: 'like',
  valueType: 'STRING',
  v1,
  ...plain,
});

/** The keyword stands in one of these fields. */
export const containsInAny = (names: string[], keyword: string): Condition[] =>
  names.map((name) => ({ ...contains(name, keyword), conditionGroup: { key: 1, isAndLogic: false } }));

export const oneOf = (name: string, values: (string | number)[], valueType = typeOf(values[0])): Condition => ({
  name,
  conditionType: 'in',
  valueType,
  v1: values.join(),
  ...plain,
});

/** Either bound may be missing. */
export const between = (name: string, v1: unknown, v2: unknown, valueType: ValueType = 'LOCALDATETIME'): Condition => ({
  name,
  conditionType: 'between',
  valueType,
  v1,
  v2,
  ...plain,
});

interface ListRequest {
  url: string;
  /** Counted from 1. */
  page?: number;
  pageSize?: number;
  /** For lists that are posted a query. */
  conditions?: Condition[];
  /** The member of the body in which some lists expect the query. */
  within?: 'querySchema' | 'data';
  /** For lists that are posted something else: what stands beside the page's number. */
  body?: object;
  /** For lists that are read with a plain address. */
  params?: Params;
  /** The user doesn't wait for it: he isn't told when there is no answer. */
  quiet?: boolean;
}

/**
 * Asks for a page of a list; nothing when it did not come. Without a network the user is told at the first
 * page. At further ones the list says so under its rows.
 */
export async function fetchPage<Row>(request: ListRequest): Promise<ListPage<Row> | undefined> {
  const { url, page = 1, pageSize = 20, conditions, within, body, params } = request;
  const pager = { pageIndex: page, pageSize };
  const quiet = request.quiet ?? page > 1;
  const query = conditions ? { conditions, pager } : { ...pager, ...body };
  const reply =
    conditions || body
      ? await rest.postData({ url, params: within ? { [within]: query } : query, quiet, isRead: true })
      : await rest.getJSON({ url, params: { ...pager, ...params }, isAwaited: !quiet });
  return reply && toPage<Row>(reply.data, page, pageSize);
}

/** Asks for a list that is short enough to come whole. */
export async function fetchRows<Row>(request: Omit<ListRequest, 'page'>): Promise<Row[] | undefined> {
  return (await fetchPage<Row>({ pageSize: 999, ...request }))?.rows;
}
