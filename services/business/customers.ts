import { type Condition, fetchPage } from '../../app/query';
import { router } from '../../app/router';
import { type InsteadAgent, session } from '../../app/session';

/** A customer in one of his trade relations. */
export interface Customer extends InsteadAgent {
  agentRelationId: number;
  name: string;
  agentCategoryName?: string;
  agentAreaName?: string;
  bizName?: string;
  orgName?: string;
  address?: { country?: string; province?: string; city?: string; area?: string; address?: string };
  relationActivate?: boolean;
}

interface CustomerRequest {
  conditions: Condition[];
  page: number;
  pageSize: number;
}

/** A page of the supplier's customers; nothing when it did not come. */
export const fetchCustomers = (request: CustomerRequest) =>
  fetchPage<Customer>({ url: router.HTTP_AGENT_GETAGENTLIST, ...request });

/** From whom he buys in this relation, where there are several who sell: his relations look alike otherwise. */
export function sellerOf({ bizName, orgName }: Customer): string {
  const { isMultBiz, isShowOrgs } = session.context ?? {};
  return isMultBiz || isShowOrgs ? [bizName, orgName].filter(Boolean).join(' ') : '';
}
