import { rest } from '../../app/rest';
import { router } from '../../app/router';
import type { InsteadAgent } from '../../app/session';
import type { ListPage } from '../ui';

/** A customer in one of his trade relations. */
export interface Customer extends InsteadAgent {
  agentRelationId: number;
  name: string;
  agentCategoryName?: string;
  agentAreaName?: string;
  address?: { province?: string; city?: string; area?: string; address?: string };
  relationActivate?: boolean;
}

export const isTrue = (name: string) => ({
  name,
  conditionType: 'eq',
  valueType: 'BOOLEAN',
  v1: true,
  isSkip: false,
  isOuterField: false,
});

/** A keyword is looked for in each of these fields. */
const contains = (keyword: string, fields: string[]) =>
  fields.map((name) => ({
    name,
    conditionType: 'like',
    valueType: 'STRING',
    v1: keyword,
    isSkip: false,
    isOuterField: false,
    conditionGroup: { key: 1, isAndLogic: false },
  }));

interface CustomerRequest {
  conditions: object[];
  keyword: string;
  pageIndex: number;
  pageSize: number;
}

/** A page of the supplier's customers; nothing when it did not come. */
export async function fetchCustomers(request: CustomerRequest): Promise<ListPage<Customer> | undefined> {
  const { conditions, keyword, ...pager } = request;
  const found = keyword ? contains(keyword, ['agent.name', 'agent.code']) : [];
  const reply = await rest.postData<{ content?: Customer[]; totalElements?: number } | null>({
    url: router.HTTP_AGENT_GETAGENTLIST,
    params: { conditions: [...conditions, ...found], pager },
  });
  return reply && { rows: reply.data?.content ?? [], total: reply.data?.totalElements ?? 0 };
}
