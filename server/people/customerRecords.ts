import { router } from '../../app/router';
import type { CompanyPicture } from '../../records/companyPicture';
import type { CustomerRecord } from '../../records/customerRecord';
import { type Call, type Endpoint, get, post, refuse } from '../endpoints';
import { nextId } from '../ids';
import { creditOf } from '../orders/credit';
import { entryOf } from '../tenant/masterData';
import type { Customer } from './company';
import { customersOf } from './customers';

/** What customers and managers have changed, by customer. */
export const seed = () => ({}) as Record<number, CustomerRecord>;

function recordOf({ world }: Pick<Call, 'world'>, customer: Customer): CustomerRecord {
  const { agentId, code, name, category, area, level, industry, address } = customer;
  const credit = creditOf(world, agentId);
  const { iSettlementWayId, iShippingChoiceId, cPaywayCode } = world.ways[agentId] ?? {};
  return {
    agentCategory: { name: category },
    agentArea: { name: area },
    agentLevel: { name: level },
    agentIndustry: { name: industry },
    address,
    ...world.customerRecords[agentId],
    id: agentId,
    code,
    name,
    payway: cPaywayCode,
    settlementWayId: iSettlementWayId,
    settlementWay: entryOf('settlementWays', iSettlementWayId),
    shippingChoiceId: iShippingChoiceId,
    shippingChoice: entryOf('shippingChoices', iShippingChoiceId),
    cusCreLine: credit?.line,
    creditValue: credit?.balance,
  };
}

/** Does what the pictures are marked for. */
export function settleLicences(licences: CompanyPicture[] = []): CompanyPicture[] {
  const kept: CompanyPicture[] = [];
  for (const { actionStatus, ...licence } of licences) {
    if (actionStatus !== 'D') kept.push({ ...licence, id: licence.id ?? nextId([...licences, ...kept]) });
  }
  return kept;
}

export const endpoints: Endpoint[] = [
  get(router.HTTP_AGENT_CORPAGENTINFOVO, (call, relationId) => {
    const customer = customersOf(call).find(({ relations }) => relations.some(({ id }) => id === Number(relationId)));
    if (!customer) throw refuse('客户不存在');
    return recordOf(call, customer);
  }),

  post(router.HTTP_AGENT_SAVEAGENTINFO, (call: Call<CustomerRecord>) => {
    const { body, world } = call;
    const customer = customersOf(call).find(({ agentId }) => agentId === body.id);
    if (!customer) throw refuse('客户不存在');
    if (!body.name?.trim()) throw refuse('客户名称不能为空');
    const { agentId } = customer;
    world.customerRecords[agentId] = { ...body, businessLicences: settleLicences(body.businessLicences) };
    world.ways[agentId] = {
      ...world.ways[agentId],
      iSettlementWayId: body.settlementWayId,
      iShippingChoiceId: body.shippingChoiceId,
    };
    customer.name = body.name;
  }),
];
