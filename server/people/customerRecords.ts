/*
 * Puts together the full record of a customer from several places in the world and takes it apart
 * again when it is saved. Reading goes through recordOf, which lays the live customer, his credit,
 * ways and login over what world.customerRecords keeps. Saving checks everything first, then adds
 * the customer if he is new, settles terms and login if staff are saving, and stores the rest. An
 * approved application enters the same way: it is turned into an unsaved record, and the save that
 * names it marks it as done.
 */
import { router } from '../../app/router';
import type { CustomerRecord, CustomerUser } from '../../records/customerRecord';
import { checkRight } from '../asker';
import { type Call, type Endpoint, get, post, refuse } from '../endpoints';
import { creditOf } from '../orders/credit';
import { entryOf, idOf } from '../tenant/masterData';
import type { World } from '../world';
import { type Account, newAccount } from './accounts';
import { type Company, type Customer, seed as seedCompany } from './company';
import { seed as seedContacts } from './contacts';
import { customersOf } from './customers';
import { applicantOf } from './joinApplications';
import { settleLicences } from './licences';

/** What nothing but the record tells of a customer, and what he and the managers have changed. */
export function seed(): Record<number, CustomerRecord> {
  // A fresh run of the contacts' seed; its ids are repeatable, so those picked here can be looked
  // up among the salesmen later.
  const { salesmen } = seedContacts();
  const records = seedCompany().customers.map(({ agentId, corpId, code, name }) => {
    const staff = salesmen.filter((one) => one.corpId === corpId && one.activate);
    // Spreads customers over the active salesmen of their company. With seven active, 2001 % 7 is
    // 6 and gives the seventh, 2002 gives the first. At least one must be active, or there is
    // nobody to take the id from.
    const corprationContactsId = staff[agentId % staff.length]!.id;
    return { id: agentId, code, name, corprationContactsId, agentDefine: { define41: '经销' } };
  });
  return Object.fromEntries(records.map((record) => [record.id, record]));
}

/**
 * Undefined for a customer without a login; userOf and settleTerms both branch on that.
 */
const accountOf = ({ accounts }: World, { agentId }: Customer): Account | undefined =>
  accounts.find(({ user }) => user.agentId === agentId);

/**
 * The id must belong to an existing company: the result is asserted, not checked.
 */
const companyOf = ({ company }: World, corpId?: number): Company =>
  company.companies.find((one) => one.corpId === corpId)!;

/** A customer who has never had a login is known by whoever runs his shop. */
function userOf(world: World, customer: Customer): CustomerUser {
  const { alias } = companyOf(world, customer.corpId);
  const { contact, mobile, code } = customer;
  // Without an account the login name is made from the customer code, so KH00007 at yuanhe shows
  // as kh00007@yuanhe. No userId is given then.
  const known = accountOf(world, customer)?.user;
  if (!known)
    return { userName: `${code.toLowerCase()}@${alias}`, alias, fullName: contact, countryCode: '86', mobile };
  // The company key is appended for display; settleTerms takes it off again on saving.
  const { userId, cUserName, userName, fullName, countryCode, email, qq } = known;
  return {
    userId,
    userName: `${cUserName ?? userName}@${alias}`,
    alias,
    fullName,
    countryCode,
    mobile: known.mobile,
    email,
    qq,
  };
}

/**
 * The order of the spread matters. Organisation and warehouse stand before the stored record and
 * are defaults that it may override; what follows it, from the salesman to the login, is worked
 * out afresh and wins over older saved values.
 */
function recordOf(world: World, customer: Customer): CustomerRecord {
  const { agentId, code, name, category, area, level, industry, address, relations } = customer;
  // The first trade relation speaks for the customer. If he has none, the organisation is left
  // undefined unless the stored record names one.
  const [relation] = relations;
  const stock = world.masterData.warehouses.find(({ saleOrgId }) => saleOrgId === relation?.saleOrgId);
  const stored = world.customerRecords[agentId];
  // Whether credit is controlled follows from there being a credit at all. Without one, the line
  // last saved is still shown.
  const credit = creditOf(world, agentId);
  const { iSettlementWayId, iShippingChoiceId, cPaywayCode } = world.ways[agentId] ?? {};
  return {
    orgId: relation?.saleOrgId,
    orgName: relation?.orgName ?? relation?.bizName,
    stockIds: stock && [stock.id],
    stocks: stock && [{ id: stock.id, name: stock.name }],
    ...stored,
    corprationContact: world.contacts.salesmen.find(({ id }) => id === stored?.corprationContactsId),
    id: agentId,
    code,
    name,
    address,
    agentCategoryId: idOf('categories', category),
    agentCategory: { name: category },
    agentAreaId: idOf('areas', area),
    agentArea: { name: area },
    agentLevelId: idOf('levels', level),
    agentLevel: { name: level },
    agentIndustryId: idOf('industries', industry),
    agentIndustry: { name: industry },
    payway: cPaywayCode,
    settlementWayId: iSettlementWayId,
    settlementWay: entryOf('settlementWays', iSettlementWayId),
    shippingChoiceId: iShippingChoiceId,
    shippingChoice: entryOf('shippingChoices', iShippingChoiceId),
    cusCreCtl: !!credit,
    cusCreLine: credit?.line ?? stored?.cusCreLine,
    creditValue: credit?.balance,
    user: userOf(world, customer),
  };
}

const codes = ({ company }: World) => company.customers.map(({ code }) => code);

/**
 * Suggests a code but reserves nothing: two calls with no save between them give the same one, and
 * the save refuses the second use within a company.
 */
function newCode(world: World): string {
  // Takes the highest number over the customers of all companies. Non-digits are dropped, so
  // KH00027 counts as 27 and leads to KH00028; a code without digits counts as 0.
  const last = Math.max(...codes(world).map((code) => Number(code.replace(/\D/g, '')) || 0));
  return `KH${String(last + 1).padStart(5, '0')}`;
}

/** Sells to a company that was no customer before. */
function addCustomer({ world, asker }: Pick<Call, 'world' | 'asker'>, { code, name }: CustomerRecord): Customer {
  const { customers } = world.company;
  const { corpId, units } = companyOf(world, asker.account.user.corpId);
  // Counted over all companies, since agentId keys the records, ways and credit lines of the whole
  // world.
  const agentId = Math.max(...customers.map((one) => one.agentId)) + 1;
  // Blank fields are placeholders that settleTerms and the save fill in. The relation is with the
  // company's first unit, and its id follows the seed's pattern: agentId 2113 gives 21130.
  const customer: Customer = {
    agentId,
    corpId,
    code,
    name,
    category: '',
    area: '',
    level: '',
    industry: '',
    address: { country: '', province: '', city: '', area: '', address: '' },
    contact: '',
    mobile: '',
    activate: true,
    relations: units.slice(0, 1).map((shop) => ({ id: agentId * 10, ...shop })),
  };
  customers.push(customer);
  return customer;
}

/** What only the supplier's staff decide. */
function settleTerms(world: World, customer: Customer, record: CustomerRecord): void {
  // The record names categories, areas, levels and industries by id, the customer keeps their
  // names. An id without an entry becomes an empty name.
  const { agentCategoryId, agentAreaId, agentLevelId, agentIndustryId, cusCreCtl, cusCreLine } = record;
  // userId and alias are taken out so that the rest can be copied onto the account without
  // touching its identity.
  const { userName = '', userId: _, alias, ...person } = record.user ?? {};
  Object.assign(customer, {
    code: record.code,
    category: entryOf('categories', agentCategoryId)?.name ?? '',
    area: entryOf('areas', agentAreaId)?.name ?? '',
    level: entryOf('levels', agentLevelId)?.name ?? '',
    industry: entryOf('industries', agentIndustryId)?.name ?? '',
    contact: person.fullName,
    mobile: person.mobile,
  });
  // Turning control off removes the entry; a 0 would still be a line.
  if (cusCreCtl) world.credit.lines[customer.agentId] = Number(cusCreLine);
  else delete world.credit.lines[customer.agentId];

  let account = accountOf(world, customer);
  // A customer without a login gets one here, so after a save by staff he has an account.
  if (!account) {
    const userId = Math.max(...world.accounts.map(({ user }) => Number(user.userId))) + 1;
    const made = newAccount(userId, companyOf(world, customer.corpId), customer, {});
    account = { ...made, password: '123456', passwordState: 'default' };
    world.accounts.push(account);
  }
  // Undoes the suffix added by userOf: kh00007@yuanhe is kept as kh00007. Left on, it would be
  // appended a second time at the next reading.
  const cUserName = userName.replace(`@${alias}`, '');
  Object.assign(account.user, person, { cUserName, userName: cUserName, qq: String(person.qq || '') });
}

export const endpoints: Endpoint[] = [
  get(router.HTTP_AGENT_CORPAGENTINFOVO, (call, relationId) => {
    // The id is that of a trade relation, not of a customer: 20031 is the second relation of
    // customer 2003 and finds him.
    const customer = customersOf(call).find(({ relations }) => relations.some(({ id }) => id === Number(relationId)));
    if (!customer) throw refuse('客户不存在');
    return recordOf(call.world, customer);
  }),

  get(router.HTTP_AGENT_CREATENEWCODE, ({ world, asker }) => {
    checkRight(asker, 'manager');
    return newCode(world);
  }),

  // What an application says of a company that is about to become a customer.
  get(router.HTTP_AGENT_TRANSFER, (call, id): CustomerRecord => {
    // Stores nothing. The application's id travels in the record as potentialAgentId and comes
    // back with the save, which closes the application.
    const applicant = applicantOf(call, id, 'potentialAgentApproved');
    if (applicant.status) throw refuse('该申请已核准');
    const { registerCountry, registerProvince, registerCity, registerArea, registerAddress } = applicant;
    return {
      code: newCode(call.world),
      name: applicant.corpName,
      potentialAgentId: applicant.id,
      taxNo: applicant.taxNo,
      address: {
        country: registerCountry,
        province: registerProvince,
        city: registerCity,
        area: registerArea,
        address: registerAddress,
      },
      businessLicences: applicant.businessLicences,
      user: {
        userName: '',
        fullName: applicant.contact,
        countryCode: applicant.countryCode,
        mobile: applicant.mobile,
        email: applicant.contactEmail,
      },
    };
  }),

  post(router.HTTP_AGENT_SAVEAGENTINFO, (call: Call<CustomerRecord>) => {
    const { body, world, asker } = call;
    const isOwn = asker.account.user.isAgent;
    if (!isOwn) checkRight(asker, 'anyManager', 'agentEdit');
    // A body without an id means a new customer. One with an id must find somebody the asker may
    // see, and a dealer can never create.
    const known = body.id ? customersOf(call).find(({ agentId }) => agentId === body.id) : undefined;
    if (!known && (body.id || isOwn)) throw refuse('客户不存在');
    if (!body.name?.trim()) throw refuse('客户名称不能为空');
    if (!known && typeof body.cusCreCtl !== 'boolean') throw refuse('信用控制不能为空');
    // Codes need to be unique within the company alone; the customer being saved does not clash
    // with himself.
    const isOther = (one: Customer) => one !== known && one.corpId === asker.account.user.corpId;
    if (world.company.customers.some((one) => isOther(one) && one.code === body.code)) throw refuse('客户编码已存在');
    const applicant = world.joinApplications.applicants.find(({ id }) => id === body.potentialAgentId);
    if (!known && applicant?.status) throw refuse('该申请已核准');
    // Compares the part before the @. A login held by the same customer passes, one held by
    // anybody else is refused. Dealers skip this, as their save leaves the login alone.
    const login = body.user?.userName?.split('@')[0];
    const holder = world.accounts.find(({ user }) => user.cUserName === login);
    if (!isOwn && holder && (!known || holder.user.agentId !== known.agentId)) throw refuse('登录账号已存在');

    // The world changes from here on. The refusals above come first so that none of them leaves a
    // half-saved customer.
    const customer = known ?? addCustomer(call, body);
    const { agentId } = customer;
    if (!isOwn) settleTerms(world, customer, body);
    if (applicant) applicant.status = 1;
    customer.name = body.name;
    customer.address = { ...customer.address, ...body.address };
    const businessLicences = settleLicences(world.customerRecords[agentId]?.businessLicences, body.businessLicences);
    // Replaces the stored record rather than merging: a field missing from the body is no longer
    // stored.
    world.customerRecords[agentId] = { ...body, businessLicences };
    // Merged, unlike the record: a choice that is empty or 0 in the body keeps the former one.
    world.ways[agentId] = {
      ...world.ways[agentId],
      ...(body.settlementWayId && { iSettlementWayId: body.settlementWayId }),
      ...(body.shippingChoiceId && { iShippingChoiceId: body.shippingChoiceId }),
      ...(body.payway && { cPaywayCode: body.payway }),
    };
  }),
];
