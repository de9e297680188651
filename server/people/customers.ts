import { router } from '../../app/router';
import { archive } from '../../records/defines';
import type { LoginContext } from '../../records/session';
import { checkRight } from '../asker';
import { type ListRequest, select } from '../conditions';
import { type Call, del, type Endpoint, type Fields, get, post, refuse } from '../endpoints';
import { idOf, pathTo } from '../tenant/masterData';
import type { Customer } from './company';

export const seed = () => ({
  /** For whom each manager has ordered, the latest first. */
  hot: {} as Record<LoginContext['userId'], number[]>,
});

/** A manager sees all customers of his company, those he orders for first. A dealer sees himself. */
export function customersOf({ world, asker }: Pick<Call, 'world' | 'asker'>): Customer[] {
  const { isAgent, corpId, userId } = asker.account.user;
  if (isAgent) return asker.customer ? [asker.customer] : [];
  const hot = world.customers.hot[userId] ?? [];
  const rank = ({ agentId }: Customer) => (hot.includes(agentId) ? hot.indexOf(agentId) : hot.length);
  return world.company.customers
    .filter((customer) => customer.corpId === corpId)
    .sort((one, other) => rank(one) - rank(other));
}

/** Whose documents are listed: the asker's own, those of the customer he orders for, or of all a manager sees. */
export const listedCustomers = (call: Pick<Call, 'world' | 'asker'>): Customer[] =>
  call.asker.customer ? [call.asker.customer] : customersOf(call);

/** Whose business a request is about: the asker's own, that of the customer he orders for, or of one a manager names. */
export function customerOf(call: Pick<Call, 'world' | 'asker'>, agentId: unknown): Customer {
  const customer = listedCustomers(call).find((one) => one.agentId === Number(agentId ?? call.asker.customer?.agentId));
  if (!customer) throw refuse('客户不存在');
  return customer;
}

/** Finds a document for those who may see it: its customer and the managers of his supplier. */
export function findDocument<Document extends { iAgentId: number }>(
  call: Pick<Call, 'world' | 'asker'>,
  documents: Document[],
  isAsked: (document: Document) => boolean,
): Document {
  const found = documents.find(isAsked);
  if (!found || !customersOf(call).some(({ agentId }) => agentId === found.iAgentId)) throw refuse('单据不存在');
  return found;
}

/** A customer once for each of his trade relations. */
const toRows = ({ relations, category, area, level, industry, address, activate, ...customer }: Customer) =>
  relations.map(({ id, bizId, bizName, saleOrgId, orgName, activate: isOpen = true }) => ({
    agentId: customer.agentId,
    agentRelationId: id,
    bizId,
    bizName,
    orgId: saleOrgId,
    orgName,
    name: customer.name,
    code: customer.code,
    agentCategoryId: idOf('categories', category),
    agentCategoryName: category,
    agentAreaId: idOf('areas', area),
    agentAreaName: area,
    agentLevelId: idOf('levels', level),
    agentLevelName: level,
    agentIndustryId: idOf('industries', industry),
    agentIndustryName: industry,
    address,
    oAddress: { cCity: address.city, cArea: address.area, cAddress: address.address },
    relationActivate: activate && isOpen,
    activate,
  }));

export const endpoints: Endpoint[] = [
  post<ListRequest>(router.HTTP_AGENT_GETAGENTLIST, (call) => {
    const { customerRecords, documents } = call.world;
    const record = ({ agentId }: { agentId: number }) => customerRecords[agentId];
    const defined = (documents.definitions[archive.customer] ?? []).map(({ name }) => [
      name,
      (row: { agentId: number }) => (record(row)?.agentDefine as Fields | undefined)?.[name],
    ]);
    return select(customersOf(call).flatMap(toRows), call.body, {
      isContainBiz: null,
      isContainOrg: null,
      'agent.name': 'name',
      'agent.code': 'code',
      outSysKey: 'code',
      agentCategoryId: ({ agentCategoryName }) => pathTo('categories', agentCategoryName),
      agentAreaId: ({ agentAreaName }) => pathTo('areas', agentAreaName),
      contacterId: (row) => record(row)?.corprationContactsId,
      ...Object.fromEntries(defined),
    });
  }),

  // What is deleted is the trade relation. Who has ordered in it is asked about first.
  del(router.HTTP_AGENT_DELAGENTS, (call, relationId) => {
    // Customers and trade relations have lists of their own, and either right will do.
    const { rights } = call.asker.account;
    checkRight(call.asker, 'manager', rights.includes('channeltransactionDel') ? undefined : 'agentDel');
    const customer = customersOf(call).find(({ relations }) => relations.some(({ id }) => id === Number(relationId)));
    if (!customer) throw refuse('客户不存在');
    const hasOrdered = call.world.orders.some(({ iAgentId }) => iAgentId === customer.agentId);
    if (hasOrdered && call.query.isVerify !== 'false') throw refuse('该客户已有业务单据，确定要删除吗？', 987);
    customer.relations = customer.relations.filter(({ id }) => id !== Number(relationId));
  }),

  post<ListRequest>(router.HTTP_AGENT_AGENTS, (call) =>
    select(
      customersOf(call).map(({ agentId, code, name, category, activate }) => ({
        agentId,
        code,
        name,
        agentCategoryName: category,
        activate,
      })),
      call.body,
    ),
  ),

  get(router.HTTP_AGENT_GETAGENTEVNINFO, () => ({ cantmaintance: false })),

  // From now on the manager orders for this customer.
  get(router.HTTP_AGENT_ADDHOTAGENTS, (call) => {
    const customer = customersOf(call).find(({ agentId }) => agentId === Number(call.query.iAgentId));
    if (call.asker.account.user.isAgent || !customer) throw refuse('客户不存在');
    if (!customer.activate) throw refuse('该客户已停用，不能代下单');
    const { userId } = call.asker.account.user;
    const { hot } = call.world.customers;
    hot[userId] = [...new Set([customer.agentId, ...(hot[userId] ?? [])])];
    return customer.agentId;
  }),
];
