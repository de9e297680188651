import { router } from '../../app/router';
import { type ListRequest, select } from '../conditions';
import { type Endpoint, post } from '../endpoints';
import { seed as seedCompany } from './company';

interface Contact {
  id: number;
  fullName: string;
  mobile: string;
  email?: string;
}

/** A person at a customer's. */
interface CustomerContact extends Contact {
  agentId: number;
  /** The sub-account that looks after this contact. */
  subAgentId?: number;
  department?: string;
  cPosition?: string;
  isDefault: boolean;
}

/** A salesman of the supplier. */
interface Salesman extends Contact {
  code: string;
  corpId: number;
  /** Set for those of a single business unit. */
  bizId?: number;
  countryCode?: string;
  activate: boolean;
}

const colleagues = [
  ['王芳', '采购部', '采购主管'],
  ['李大壮', '仓储部', '收货员'],
  ['欧阳静宜', '财务部', '会计'],
];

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

export function seed() {
  const { companies, customers } = seedCompany();
  let lastId = 500;
  const nextId = () => {
    lastId += 1;
    return lastId;
  };
  return {
    customers: customers.flatMap(({ agentId, contact, mobile }): CustomerContact[] => [
      ...colleagues.slice(0, agentId % 4).map(([fullName, department, cPosition], index) => ({
        id: nextId(),
        agentId,
        fullName: fullName!,
        mobile: `1360000${String(agentId * 3 + index).slice(-4)}`,
        department,
        cPosition,
        isDefault: false,
      })),
      { id: nextId(), agentId, fullName: contact, mobile, cPosition: '负责人', isDefault: true },
    ]),
    salesmen: companies.flatMap(({ corpId, units }): Salesman[] =>
      salesmen
        .trim()
        .split('\n')
        .map((row, index) => {
          const [, fullName, mobile, email, countryCode] = /^(.+?) (\d+)(?: (\S+))?(?: (\d+))?$/.exec(row)!;
          return {
            id: nextId(),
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

export const endpoints: Endpoint[] = [
  ...[router.HTTP_AGENT_CONTACTSQUERYSCHEMA, router.HTTP_AGENT_CONTACTSQUERY].map((path) =>
    post<ListRequest>(path, ({ world, asker, body }) => {
      const { isAgent, agentId, corpId } = asker.account.user;
      const mayAsk = world.company.customers.filter((customer) =>
        isAgent ? customer.agentId === agentId : customer.corpId === corpId,
      );
      const contacts = world.contacts.customers.filter((one) =>
        mayAsk.some((customer) => customer.agentId === one.agentId),
      );
      return select(contacts, body, { subAgentId: 'subAgentId' });
    }),
  ),

  post<ListRequest>(router.HTTP_AGENT_GETCORPRATIONCONTACT, ({ world, asker, body }) => {
    const { corpId } = asker.account.user;
    return select(
      world.contacts.salesmen.filter((salesman) => salesman.corpId === corpId),
      body,
    );
  }),

  post<ListRequest>(router.HTTP_AGENT_GETBIZRATIONCONTACT, ({ world, asker, body }) => {
    const { corpId, bizId } = asker.account.user;
    return select(
      world.contacts.salesmen.filter((salesman) => salesman.corpId === corpId && salesman.bizId === bizId),
      body,
    );
  }),
];
