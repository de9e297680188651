/*
 * Keeps the customers' invoice profiles in world.invoiceProfiles and answers the requests that
 * list, save, delete or choose a default among them. The list starts with one usual profile per
 * customer. A request that names a profile by id goes through one lookup, which refuses a profile
 * whose customer the asker doesn't deal with. Saving builds a whole new record, puts it into the
 * list, and then lets it take the default away from its siblings if it asks for that.
 */
import { router } from '../../app/router';
import type { AgentInvoice } from '../../records/agentInvoice';
import { type ListRequest, select } from '../conditions';
import { type Call, del, type Endpoint, get, post, refuse } from '../endpoints';
import { nextId } from '../ids';
import { type Customer, seed as seedCompany } from '../people/company';
import { customerOf, customersOf } from '../people/customers';

export const invoiceTypes = [
  { cCode: 'PLAIN', cName: '增值税普通发票' },
  { cCode: 'VAT', cName: '增值税专用发票' },
  { cCode: 'ECPLAIN', cName: '增值税电子普通发票' },
  { cCode: 'NONE', cName: '不开发票' },
];

const typeName = (code: string) => invoiceTypes.find(({ cCode }) => cCode === code)?.cName;

/** What a customer's orders are invoiced with unless he says otherwise. */
export const usualInvoice = ({ agentId, name }: Pick<Customer, 'agentId' | 'name'>): AgentInvoice => ({
  id: agentId,
  agentId,
  invoiceType: 'PLAIN',
  invoiceTypeName: typeName('PLAIN'),
  invoiceTitleType: 0,
  title: name,
  content: '商品明细',
  taxNum: `9133${String(agentId).padStart(14, '0')}`,
  isDefault: true,
});

/**
 * The undefined fields matter: spread over the usual profile, they blank its title, content and
 * tax number.
 */
const others: Partial<AgentInvoice>[] = [
  {
    invoiceType: 'VAT',
    title: '绍兴市柯桥区百味源副食商行滨海新区冷链仓储分公司',
    bankId: 703,
    bankEntity: { id: 703, name: '江海城市商业银行', bankNo: '313' },
    bankName: '柯桥区支行',
    bankAccount: '330501616132000001287',
    country: '中国',
    province: '浙江省',
    city: '绍兴市',
    area: '柯桥区',
    region: '浙江省 绍兴市 柯桥区',
    detailAddress: '柯北工业园区镜水路1199号3幢',
    telephone: '0575-84120018',
  },
  { invoiceType: 'NONE', title: undefined, content: undefined, taxNum: undefined },
];

/**
 * The first customer alone gets the extra profiles, with the ids 9101 and 9102. A usual profile
 * has its customer's agentId as its id, so these numbers must stay clear of the customers' own.
 */
export const seed = (): AgentInvoice[] =>
  seedCompany().customers.flatMap((customer, index) => [
    usualInvoice(customer),
    ...(index === 0 ? others : []).map((other, place) => ({
      ...usualInvoice(customer),
      id: 9101 + place,
      isDefault: false,
      ...other,
      invoiceTypeName: typeName(other.invoiceType!),
    })),
  ]);

/** Finds a profile for its customer and for the managers of his supplier. */
function findInvoice(call: Pick<Call, 'world' | 'asker'>, id: unknown): AgentInvoice {
  const found = call.world.invoiceProfiles.find((one) => one.id === Number(id));
  if (!found || !customersOf(call).some(({ agentId }) => agentId === found.agentId)) throw refuse('发票信息不存在');
  return found;
}

/** There is one default. */
function makeDefault(invoices: AgentInvoice[], chosen: AgentInvoice): void {
  // Compares objects, not ids: the chosen profile must be the very one in the list, since a copy
  // would leave its customer without a default there. Other customers' profiles aren't touched.
  for (const invoice of invoices) if (invoice.agentId === chosen.agentId) invoice.isDefault = invoice === chosen;
}

export const endpoints: Endpoint[] = [
  get(router.HTTP_BASE_GETINVOICETYPES, () => invoiceTypes),

  post<ListRequest>(router.HTTP_AGENT_GETAGENTINVOICEBYAGENTID, (call) => {
    const agentIds = customersOf(call).map(({ agentId }) => agentId);
    const invoices = call.world.invoiceProfiles.filter(({ agentId }) => agentIds.includes(agentId!));
    // All users of a customer have the same profiles.
    return select(invoices, call.body, { userId: null });
  }),

  post<Partial<AgentInvoice>>(router.HTTP_AGENT_SAVEAGENTINVOICE, (call) => {
    const { world, body } = call;
    const before = body.id ? findInvoice(call, body.id) : undefined;
    // A missing type finds no name and is refused like an unknown code.
    const invoiceTypeName = typeName(body.invoiceType ?? '');
    if (!invoiceTypeName) throw refuse('请选择发票类型');
    if (body.invoiceType !== 'NONE' && !body.title) throw refuse('发票抬头不能为空');
    const bank = world.masterData.banks.find(({ id }) => id === Number(body.bankId));
    // The body is spread first so that what the server decides wins: an existing profile keeps its
    // id and its customer even if the request names others, and the bank's details are taken from
    // the master data. Fields that the body leaves out are not carried over from the old profile.
    const saved: AgentInvoice = {
      ...(body as AgentInvoice),
      id: before?.id ?? nextId(world.invoiceProfiles),
      agentId: before?.agentId ?? customerOf(call, body.agentId).agentId,
      invoiceTypeName,
      bankEntity: bank && { id: bank.id, name: bank.name, bankNo: bank.bankNo },
    };
    world.invoiceProfiles = before
      ? world.invoiceProfiles.map((one) => (one === before ? saved : one))
      : [...world.invoiceProfiles, saved];
    if (saved.isDefault) makeDefault(world.invoiceProfiles, saved);
    return saved;
  }),

  get(router.HTTP_BASE_SETBANKDEFAULT, (call, id) => makeDefault(call.world.invoiceProfiles, findInvoice(call, id))),

  del(router.HTTP_AGENT_DELETEINVOICEBYID, (call, id) => {
    const invoice = findInvoice(call, id);
    call.world.invoiceProfiles = call.world.invoiceProfiles.filter((one) => one !== invoice);
  }),
];
