/*
 * Lets managers see and change how customers stand in the sales channel: their classes, such as
 * category and level, and their trade relations with shops. Reads turn customers into flat rows,
 * with names looked up from ids. Writes change the customer objects that customersOf returns for
 * the asker. A customer has at most one relation for each sales organisation when relations are
 * saved here.
 */
import { router } from '../../app/router';
import type { AgentRelation, RelationChange } from '../../records/agentRelation';
import { checkRight } from '../asker';
import { type ListRequest, select } from '../conditions';
import { type Call, type Endpoint, get, post, refuse } from '../endpoints';
import { entryOf, idOf } from '../tenant/masterData';
import type { Company, Customer, Relation } from './company';
import { customersOf } from './customers';

/** Who sells within a sales organisation, and what is sold together there. */
export const seed = () => ({
  departments: ['流通渠道部', '餐饮渠道部', '电商与团购部'].map((name, index) => ({ id: 471 + index, name })),
  productGroups: ['全部商品', '酒水饮料', '粮油调味'].map((name, index) => ({ id: 481 + index, name })),
});

type Asked = Pick<Call, 'world' | 'asker'>;

/**
 * The asker's corpId must belong to a known company, as the result is used without a test.
 */
const companyOf = ({ world, asker }: Asked): Company =>
  world.company.companies.find(({ corpId }) => corpId === asker.account.user.corpId)!;

/** 1: the platform itself; 3: a dealer who sells on it. */
const typeOf = ({ units }: Company, bizId: number): number => (units[0]!.bizId === bizId ? 1 : 3);

/**
 * Joins a relation with its customer and the names behind its ids; an id that is not found leaves
 * the name undefined. A relation counts as active unless it is set to false, but an inactive
 * customer makes it inactive too.
 */
function relationRow(call: Asked, customer: Customer, relation: Relation): AgentRelation & { belongOrgId: number } {
  const { id, bizId, bizName, saleOrgId, orgName, departmentId, productGroupId, transactionTypeId } = relation;
  const { departments, productGroups } = call.world.channel;
  return {
    id,
    agentId: customer.agentId,
    agentName: customer.name,
    bizId,
    bizName,
    bizType: typeOf(companyOf(call), bizId),
    orgId: saleOrgId,
    belongOrgId: saleOrgId,
    orgName: orgName ?? bizName,
    departmentId,
    departmentName: departments.find((one) => one.id === departmentId)?.name,
    productGroupId,
    productGroupName: productGroups.find((one) => one.id === productGroupId)?.name,
    transactionTypeId,
    transactionTypeName: entryOf('transactionTypes', transactionTypeId)?.name,
    activate: customer.activate && relation.activate !== false,
  };
}

const channelRow = ({ agentId, code, name, category, address, activate, relations }: Customer) => ({
  agentId,
  agentRelationId: relations[0]?.id,
  bizId: relations[0]?.bizId,
  code,
  name,
  agentCategoryName: category,
  oAddress: { cCity: address.city, cArea: address.area, cAddress: address.address },
  activate,
});

/** What the channel is told of a customer. */
const classes = {
  category: ['agentCategory', 'categories'],
  area: ['agentArea', 'areas'],
  level: ['agentLevel', 'levels'],
  industry: ['agentIndustry', 'industries'],
} as const;

/**
 * Checks the right before the lookup and searches among the asker's customers, so one outside them
 * is reported as missing. The id may come as text from a path.
 */
function customerNamed(call: Asked, agentId: unknown): Customer {
  checkRight(call.asker, 'manager', 'channelagent');
  const customer = customersOf(call).find((one) => one.agentId === Number(agentId));
  if (!customer) throw refuse('客户不存在');
  return customer;
}

export const endpoints: Endpoint[] = [
  post<ListRequest>(router.HTTP_AGENT_CHANNELLIST, (call) => select(customersOf(call).map(channelRow), call.body)),

  get(router.HTTP_AGENT_CHANNELCUSTOMERDETAIL, (call, agentId) => {
    const customer = customerNamed(call, agentId);
    // Each class gives two entries: category becomes agentCategoryId and agentCategoryName. The
    // customer stores the name, and the id is found from it.
    const named = Object.entries(classes).flatMap(([field, [name, list]]) => {
      const text = customer[field as keyof typeof classes];
      return [
        [`${name}Id`, idOf(list, text)],
        [`${name}Name`, text],
      ];
    });
    return { agentId: customer.agentId, code: customer.code, name: customer.name, ...Object.fromEntries(named) };
  }),

  post<Record<string, unknown>>(router.HTTP_AGENT_CHANNECUSTOMERSAVE, (call) => {
    const customer = customerNamed(call, call.body.agentId);
    for (const [field, [name, list]] of Object.entries(classes)) {
      // The reverse of the detail: the id sent is turned into the name that is stored. An id
      // without an entry empties the field.
      customer[field as keyof typeof classes] = entryOf(list, call.body[`${name}Id`])?.name ?? '';
    }
  }),

  // A plain list of the page's relations, without their number.
  post<ListRequest>(router.HTTP_AGENT_AGENTRELATIONS, (call) => {
    checkRight(call.asker, 'manager', 'channeltransaction');
    const rows = customersOf(call).flatMap((customer) =>
      customer.relations.map((relation) => relationRow(call, customer, relation)),
    );
    return select(rows, call.body).content;
  }),

  post<RelationChange>(router.HTTP_AGENT_POSTAGENTRELATIONS, (call) => {
    checkRight(call.asker, 'manager', 'channeltransaction');
    const { id, agentId, bizId, orgId, departmentId, transactionTypeId, activate } = call.body;
    const customer = customersOf(call).find((one) => one.agentId === agentId);
    if (!customer) throw refuse('客户不存在');
    const known = customer.relations.find((one) => one.id === id);
    // An id must name a relation of this customer; without one a new relation is made.
    if (id && !known) throw refuse('交易关系不存在');
    // A shop can come from the company's own units or from a relation that the customer already
    // has, which covers dealers who sell on the platform.
    const shops = [...companyOf(call).units, ...customer.relations].filter((shop) => shop.bizId === bizId);
    const shop = shops.find(({ saleOrgId }) => !orgId || saleOrgId === orgId);
    // The message tells a shop that exists under another sales organisation from one that is not
    // found at all.
    if (!shop) throw refuse(shops.length > 0 ? '该商家不在所选销售组织中' : '商家不存在');
    // The relation being changed is left out, or saving it unchanged would collide with itself.
    const others = customer.relations.filter((one) => one !== known);
    if (others.some((one) => one.saleOrgId === shop.saleOrgId)) throw refuse('该交易关系已存在');
    // Ids are gathered over the customers of the whole company data, not just this one, so that a
    // new relation gets a number of its own: with 305 as the highest it becomes 306.
    const ids = call.world.company.customers.flatMap(({ relations }) => relations.map((one) => one.id));
    // A request without a productGroupId keeps the former group, while the other terms are taken
    // as sent, even when missing.
    const { productGroupId = known?.productGroupId } = call.body;
    const terms = { departmentId, productGroupId, transactionTypeId, activate };
    // The shop may itself be an existing relation with terms and an id, so the new terms and the
    // id must come after it to win.
    customer.relations = [...others, { ...shop, ...terms, id: known?.id ?? Math.max(...ids) + 1 }];
  }),

  get(router.HTTP_ORGANIZATION_GETBIZORGANIZATIONS, (call) =>
    companyOf(call).units.map(({ bizId, bizName }) => ({ id: bizId, name: bizName, fullName: bizName })),
  ),
  get(router.HTTP_ORGANIZATION_GETDEPARTMENT, ({ world }) => world.channel.departments),
  get(router.HTTP_ORGANIZATION_GETPRODUCTGROUP, ({ world }) => world.channel.productGroups),
];
