/*
 * Keeps two lists of people in world.contacts, the contacts of customers and the salesmen of each
 * company, and serves the requests on them. Seeding derives both from the company seed. Customer
 * contacts are looked up through contactsOf, which leans on customersOf, so a dealer reaches his
 * own people and a manager those of his company's customers. Salesmen are merely read here,
 * filtered by the company of the asker's account.
 */
import { router } from '../../app/router';
import type { Contact } from '../../records/contact';
import { type ListRequest, select } from '../conditions';
import { type Call, type Endpoint, get, post, refuse } from '../endpoints';
import { nextId } from '../ids';
import { seed as seedCompany } from './company';
import { customersOf } from './customers';

/** A salesman of the supplier. */
interface Salesman {
  id: number;
  fullName: string;
  mobile: string;
  email?: string;
  /**
   * Numbered by position within the company, so the first row of the table is YW001 in both
   * companies.
   */
  code: string;
  corpId: number;
  /** Set for those of a single business unit. */
  bizId?: number;
  countryCode?: string;
  activate: boolean;
}

/**
 * Name, department and position. A customer gets the first agentId % 4 of them: 2001 gets one,
 * 2003 all three, 2004 none.
 */
const colleagues = [
  ['王芳', '采购部', '采购主管'],
  ['李大壮', '仓储部', '收货员'],
  ['欧阳静宜', '财务部', '会计'],
];

/**
 * One salesman a line: name, mobile, then optionally e-mail and country code. The parts are told
 * apart by spaces, though a name may hold spaces itself.
 */
const salesmen = `
何俊杰 13588110001 hejj@yuanhe.example 86
林晓燕 13588110002 linxy@yuanhe.example 86
阿依古丽·买买提 13588110003 ayiguli.maimaiti.eastchina@yuanhe.example 86
赵敏 13588110004
钱程 13588110005 qianc@yuanhe.example
孙丽华 13588110006 sunlh@yuanhe.example 86
Budi Santoso 81234567890 budi@yuanhe.example 62
吴大有 13588110008 wudy@yuanhe.example 86
`;

/**
 * Must give the same ids on every run: the seed of the customer records runs it again and keeps
 * salesman ids from that run.
 */
export function seed() {
  const { companies, customers } = seedCompany();
  // One counter serves both lists, so a contact and a salesman never share a seeded id. Customer
  // 2001 takes 501 for his one colleague and 502 for his default contact; the salesmen follow
  // after the last customer.
  let lastId = 500;
  const newId = () => {
    lastId += 1;
    return lastId;
  };
  return {
    customers: customers.flatMap(({ agentId, contact, mobile }): Contact[] => [
      ...colleagues.slice(0, agentId % 4).map(([fullName, department, position], index) => ({
        id: newId(),
        agentId,
        fullName: fullName!,
        mobile: `1360000${String(agentId * 3 + index).slice(-4)}`,
        department,
        position,
        isDefault: false,
      })),
      { id: newId(), agentId, fullName: contact, mobile, position: '店长', isDefault: true },
    ]),
    salesmen: companies.flatMap(({ corpId, units }): Salesman[] =>
      salesmen
        .trim()
        .split('\n')
        .map((row, index) => {
          // The name is matched lazily up to the first space followed by digits, which keeps "Budi
          // Santoso" whole. Absent parts come out undefined. A country code needs an e-mail before
          // it, or it would be taken for the e-mail.
          const [, fullName, mobile, email, countryCode] = /^(.+?) (\d+)(?: (\S+))?(?: (\d+))?$/.exec(row)!;
          return {
            id: newId(),
            code: `YW${String(index + 1).padStart(3, '0')}`,
            corpId,
            bizId: index % 2 ? units[0]?.bizId : undefined,
            fullName: fullName!,
            mobile: mobile!,
            email,
            countryCode,
            activate: fullName !== '吴大有',
          };
        }),
    ),
  };
}

/** Whose people the asker may see: those of his company, or of all customers of a manager's. */
function contactsOf(call: Call<unknown>): Contact[] {
  // Resolved once, before the filter runs. The contacts returned are the stored objects
  // themselves, so a change to one is a change to the world.
  const customers = customersOf(call);
  return call.world.contacts.customers.filter(({ agentId }) => customers.some((one) => one.agentId === agentId));
}

/** Lists call a position by another name. */
const toRow = (contact: Contact) => ({ ...contact, cPosition: contact.position });

export const endpoints: Endpoint[] = [
  get(router.HTTP_AGENT_GETAGENTCONTACTBYID, (call, id) => {
    const contact = contactsOf(call).find((one) => one.id === Number(id));
    if (!contact) throw refuse('联系人不存在');
    return contact;
  }),

  post(router.HTTP_AGENT_SAVECONTACTER, (call: Call<Contact>) => {
    const { body, world } = call;
    // Checks the customer named in the body, for new and known contacts alike, so a contact cannot
    // be moved to a customer out of the asker's reach.
    if (!customersOf(call).some(({ agentId }) => agentId === body.agentId)) throw refuse('客户不存在');
    if (!body.fullName || !body.mobile) throw refuse('姓名和手机号码不能为空');
    const { customers } = world.contacts;
    // An id that is missing or not among the asker's contacts counts as new; the contact is then
    // added under a fresh id in place of the one sent.
    const known = contactsOf(call).find(({ id }) => id === body.id);
    if (known) Object.assign(known, body);
    else customers.push({ ...body, id: nextId(customers) });
  }),

  post(router.HTTP_AGENT_DELETEAGENTCONTACT, (call: Call<number[]>) => {
    const own = contactsOf(call);
    // All or nothing: a single id outside the asker's reach refuses the whole request before
    // anything is removed.
    if (!call.body.every((id) => own.some((contact) => contact.id === id))) throw refuse('联系人不存在');
    const { contacts } = call.world;
    contacts.customers = contacts.customers.filter(({ id }) => !call.body.includes(id));
  }),

  ...[router.HTTP_AGENT_CONTACTSQUERYSCHEMA, router.HTTP_AGENT_CONTACTSQUERY].map((path) =>
    post<ListRequest>(path, (call) => select(contactsOf(call).map(toRow), call.body, { subAgentId: 'subAgentId' })),
  ),

  post<ListRequest>(router.HTTP_AGENT_GETCORPRATIONCONTACT, ({ world, asker, body }) => {
    const { corpId } = asker.account.user;
    return select(
      world.contacts.salesmen.filter((salesman) => salesman.corpId === corpId),
      body,
    );
  }),

  post<ListRequest>(router.HTTP_AGENT_GETALLOPERATORS, ({ world, asker, body }) => {
    const { corpId } = asker.account.user;
    // Salesmen reshaped as users, with the mobile number as user name. The pairs given to select
    // tie the "person." names to these flat fields.
    const operators = world.contacts.salesmen
      .filter((salesman) => salesman.corpId === corpId)
      .map(({ id, code, fullName, mobile }) => ({ userId: id, userName: mobile, code, fullName, mobile, userType: 3 }));
    return select(operators, body, { 'person.fullName': 'fullName', 'person.mobile': 'mobile' });
  }),

  post<ListRequest>(router.HTTP_AGENT_GETBIZRATIONCONTACT, ({ world, asker, body }) => {
    // Compared strictly: salesmen without a business unit match just when the asker's account has
    // none either.
    const { corpId, bizId } = asker.account.user;
    return select(
      world.contacts.salesmen.filter((salesman) => salesman.corpId === corpId && salesman.bizId === bizId),
      body,
    );
  }),
];
