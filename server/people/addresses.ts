/*
 * Keeps the delivery addresses of customers, with the customer's own shop as the starting one.
 * Requests go through customerOf to settle whose addresses are meant. Saving and deleting put a
 * new array into world.addresses instead of changing the old one, and saving an address as default
 * takes that mark from the customer's others.
 */
import { router } from '../../app/router';
import type { ShipToAddress } from '../../records/shipToAddress';
import { del, type Endpoint, post, refuse } from '../endpoints';
import { nextId } from '../ids';
import type { World } from '../world';
import { type Customer, seed as seedCompany } from './company';
import { customerOf } from './customers';

/** The customer's own shop. */
export const shopOf = ({ agentId, contact, mobile, address }: Customer): ShipToAddress => ({
  id: agentId,
  agentId,
  receiver: contact,
  countryCode: '86',
  mobile,
  ...address,
  isDefault: true,
});

const others = [
  {
    receiver: '李大壮',
    mobile: '13600000002',
    address: '柯北工业园区镜水路1199号3幢冷链仓储中心2号月台（货车请走北门）',
  },
  { receiver: '欧阳静宜', mobile: '13600000003', address: '笛扬路1366号', zipCode: '312030' },
];

/**
 * Each customer starts with his shop as default. The first also gets two more, with ids 9001 and
 * 9002, which take from the shop whatever their entry leaves out.
 */
export const seed = (): ShipToAddress[] =>
  seedCompany().customers.flatMap((customer, index) => [
    shopOf(customer),
    ...(index === 0 ? others : []).map((other, place) => ({
      ...shopOf(customer),
      id: 9001 + place,
      isDefault: false,
      ...other,
    })),
  ]);

export const defaultAddress = ({ addresses }: World, customer: Customer): ShipToAddress => {
  const own = addresses.filter(({ agentId }) => agentId === customer.agentId);
  // Falls back in steps: the marked default, then the first address of the customer, then his shop
  // built on the spot, so there is always a result.
  return own.find(({ isDefault }) => isDefault) ?? own[0] ?? shopOf(customer);
};

export const endpoints: Endpoint[] = [
  post<{ agentId?: number }>(router.HTTP_AGENT_GETAGENTADDRESSLISTBYAGENTID, (call) => {
    const { agentId } = customerOf(call, call.body.agentId);
    return call.world.addresses.filter((one) => one.agentId === agentId);
  }),

  post<Partial<ShipToAddress>>(router.HTTP_BASE_SAVESHIPTOADDRESS, (call) => {
    const { world, body } = call;
    const { agentId } = customerOf(call, body.agentId);
    if (!body.receiver || !body.mobile || typeof body.isDefault !== 'boolean') throw refuse('请填写完整的收货地址');
    // The owner must match as well as the id, so the id of another customer's address counts as
    // not found.
    const before = world.addresses.find((one) => one.id === Number(body.id) && one.agentId === agentId);
    if (body.id && !before) throw refuse('收货地址不存在');
    const id = before?.id ?? nextId(world.addresses);
    // Id and owner come last, so the body cannot change them and an id sent as text stays a
    // number.
    const saved = { ...before, ...body, id, agentId } as ShipToAddress;
    // There is one default.
    const isOther = (one: ShipToAddress) => saved.isDefault && one.agentId === agentId;
    // If A is the default and B is saved as default, A is copied here with isDefault false. Saving
    // with false leaves the others as they are.
    const rest = world.addresses.map((one) => (isOther(one) ? { ...one, isDefault: false } : one));
    world.addresses = before ? rest.map((one) => (one.id === id ? saved : one)) : [...rest, saved];
    return saved;
  }),

  del(router.HTTP_AGENT_DELETESHIPTOADDRESSBYID, (call, id) => {
    const address = call.world.addresses.find((one) => one.id === Number(id));
    if (!address) throw refuse('收货地址不存在');
    // Called for its check of the asker against the address's customer; the result is not needed.
    customerOf(call, address.agentId);
    call.world.addresses = call.world.addresses.filter((one) => one !== address);
  }),
];
