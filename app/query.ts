import type { ListPage } from '../services/ui';
import { toPage, unmasked } from './reply';
import type { Params } from './request';
import { rest } from './rest';

export * from './conditions';

interface ListRequest {
  url: string;
  /** Counted from 1. */
  page?: number;
  pageSize?: number;
  /** For lists that are posted a query. One of them writes its conditions in a way of its own. */
  conditions?: object[];
  /** The member of the body in which some lists expect the query. */
  within?: 'querySchema' | 'data' | 'condition';
  /** What stands beside the conditions, or beside the page's number for lists that know none. */
  body?: object;
  /** For lists that are read with a plain address. */
  params?: Params;
  /** For those, too: with the true prices also for users from whom they are hidden. The screen masks them itself. */
  isUnmasked?: boolean;
  /** The user doesn't wait for it: he isn't told when there is no answer. */
  quiet?: boolean;
  refused?: () => void;
}

/**
 * Asks for a page of a list; nothing when it did not come. Without a network the user is told at the first
 * page. At further ones the list says so under its rows.
 */
export async function fetchPage<Row>(request: ListRequest): Promise<ListPage<Row> | undefined> {
  const { url, page = 1, pageSize = 20, conditions, within, body, params, isUnmasked, refused } = request;
  const pager = { pageIndex: page, pageSize };
  const quiet = request.quiet ?? page > 1;
  const query = conditions ? { ...body, conditions, pager } : { ...pager, ...body };
  const reply =
    conditions || body
      ? await rest.postData({ url, params: within ? { [within]: query } : query, quiet, isRead: true, refused })
      : await rest.getJSON({ url, params: { ...pager, ...params }, isAwaited: !quiet, refused });
  return reply && toPage<Row>(isUnmasked ? unmasked(reply) : reply.data, page, pageSize);
}

/** Asks for a list that is short enough to come whole. */
export async function fetchRows<Row>(request: Omit<ListRequest, 'page'>): Promise<Row[] | undefined> {
  return (await fetchPage<Row>({ pageSize: 999, ...request }))?.rows;
}
