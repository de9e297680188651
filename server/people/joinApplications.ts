/*
 * Takes in applications from companies that want to buy from a supplier and lets his staff review,
 * edit and delete them. An applicant passes a captcha and is stored under the company whose key is
 * in the query, with status 0. Staff requests go through applicantsOf, which narrows the list to
 * their own company, and need a right as manager. Approval happens elsewhere: saving a customer
 * made from an application sets its status to 1.
 */
import { router } from '../../app/router';
import type { Applicant, JoinApplication } from '../../records/joinApplication';
import { type Asker, checkRight } from '../asker';
import { type ListRequest, select } from '../conditions';
import { daysAgo, now } from '../dates';
import { type Call, del, type Endpoint, get, post, refuse } from '../endpoints';
import { nextId } from '../ids';
import { checkCaptcha } from './captchas';
import { settleLicences } from './licences';

/** An application with the company that it went to. */
interface StoredApplicant extends Applicant {
  corpId: number;
  /**
   * Sorted as text when listed, so its format has to put later times after earlier ones.
   */
  createTime: string;
}

/**
 * Keeps the order in which the names are written, as none of them looks like a whole number.
 */
const options = (names: Record<string, string>) => Object.entries(names).map(([name, title]) => ({ name, title }));

/**
 * The names are what an application stores, as in corpType or turnover; the titles are their
 * wording.
 */
const optionTypes: Record<string, { name: string; title: string }[]> = {
  CorpType: options({
    LimitedCompany: '有限责任公司',
    JointStock: '股份有限公司',
    IndividualBusiness: '个体工商户',
    OtherType: '其他',
  }),
  TurnoverType: options({
    Below100: '100万以下',
    Below500: '100-500万',
    Below2000: '500-2000万',
    Above2000: '2000万以上',
  }),
  BusinessType: options({ Wholesale: '[01]批发', Retail: '[02]零售', Chain: '[03]连锁经营' }),
  StaffCountType: options({ Below20: '20人以下', Below100: '20-100人', Above100: '100人以上' }),
};

/**
 * The name doubles as the key of the answer: field 1 is answered under define1 in
 * potentialAgentDefine. Whatever is in rest overrides the defaults, as field 4 does with
 * enableType.
 */
const define = (number: number, showCaption: string, fieldType: number, rest = {}) => ({
  name: `define${number}`,
  fieldName: `define${number}`,
  showCaption,
  fieldType,
  requiredType: 0,
  enableType: 1,
  isCanOprate: true,
  readOnly: false,
  ...rest,
});

/** What a licence says, read from its picture. */
const licence = {
  name: '绍兴市上虞区曹娥江酒业商行',
  type: '个体工商户',
  person: '章慧敏',
  address: '浙江省绍兴市上虞区百官街道江扬路318号',
  capital: '50万元整',
  business: null,
  regNum: '92330604MA2XQ7RK1T',
  establishDate: '20200115',
  validPeriod: '29991231',
};

/**
 * Leaves out the id, which seed gives by position. As rest is spread last, it can override any
 * default, such as status.
 */
const applicant = (
  corpId: number,
  corpName: string,
  person: string,
  region: string,
  days: number,
  rest: Partial<Applicant> = {},
): Omit<StoredApplicant, 'id'> => {
  // Exactly one space is expected, between name and mobile; a second one would cut the number off.
  const [contact, mobile] = person.split(' ') as [string, string];
  // Province, city, area and address, parted by single spaces. The address must not contain one,
  // or its remainder is lost.
  const [registerProvince, registerCity, registerArea, registerAddress = ''] = region.split(' ');
  return {
    corpId,
    corpName,
    contact,
    countryCode: '86',
    mobile,
    legalRepresent: contact,
    corpType: 'IndividualBusiness',
    creditCode: '',
    taxNo: '',
    buildDate: '',
    registerFund: null,
    registerCountry: '中国',
    registerProvince,
    registerCity,
    registerArea,
    registerAddress,
    staffCount: '',
    businessType: 'Retail',
    turnover: '',
    businessScope: '',
    status: 0,
    createTime: daysAgo(days),
    ...rest,
  };
};

/**
 * Ids follow this order from 1 on, so a row put in between renumbers those after it. The fourth
 * has status 1 and can no longer be turned into a customer.
 */
const applicants = [
  applicant(
    1001,
    '湖州南浔辑里湖丝文化旅游发展有限公司古镇游客中心综合商店',
    '钮志远 13757210061',
    '浙江省 湖州市 南浔区 适园路18号',
    1,
    {
      contactPosition: '采购经理',
      contactEmail: 'niu@nanxun-shop.example',
      corpType: 'LimitedCompany',
      creditCode: '91330503MA2B4K7Q1X',
      taxNo: '91330503MA2B4K7Q1X',
      buildDate: '2018-05-16',
      registerFund: 500,
      staffCount: 36,
      turnover: 'Below2000',
      businessScope: '预包装食品、酒水饮料零售',
      potentialAgentDefine: { define1: '商超', define3: '2' },
      businessLicences: [
        { id: 1, url: '/pictures/brand-3.svg', fullUrl: '/pictures/brand-3.svg', originalName: '营业执照.jpg' },
      ],
    },
  ),
  applicant(1001, '老范家炒货', '范小军 13757210062', '浙江省 湖州市 安吉县 递铺街道胜利路66号', 3),
  applicant(1001, '金华婺城双溪酒行', '郑一鸣 13757910063', '浙江省 金华市 婺城区 解放西路210号', 8),
  applicant(1001, '桐乡乌镇水岸民宿', '茅小满 13600573053', '浙江省 嘉兴市 桐乡市 乌镇子夜路200号', 40, { status: 1 }),
  applicant(1002, '苏州平江路小食集合店', '吴依依 13506120099', '江苏省 苏州市 姑苏区 平江路72号', 2),
];

/**
 * Copies each row, so a status changed in one world does not show in the next seeding. Objects
 * nested in a row are shared.
 */
export const seed = () => ({
  applicants: applicants.map((one, index): StoredApplicant => ({ id: index + 1, ...one })),
  /** What a company wants to know of whoever applies, by its key. */
  fields: {
    yuanhe: [
      define(1, '主营渠道', 5, {
        requiredType: 3,
        defineArchives: [
          { code: 'A01', value: '批发' },
          { code: 'A02', value: '商超' },
          { code: 'A03', value: '餐饮' },
        ],
      }),
      define(2, '执照有效期', 1),
      define(3, '门店数量', 2, { maxLength: 4 }),
      define(4, '内部评级', 1, { enableType: 2, requiredType: 2 }),
    ],
  } as Record<string, ReturnType<typeof define>[] | undefined>,
});

/**
 * Gives a new array of the stored objects: sorting it leaves the store's order alone, changing an
 * element does not.
 */
const applicantsOf = ({ world, asker }: Pick<Call, 'world' | 'asker'>) =>
  world.joinApplications.applicants.filter(({ corpId }) => corpId === asker.account.user.corpId);

/** Who may do anything with applications finds them, too. */
const readingRight = ({ account }: Asker): string =>
  ['potentialAgentApproved', 'potentialAgentEdit'].find((right) => account.rights.includes(right)) ?? 'potentialAgent';

/** The application of this id, for the supplier's staff. */
export function applicantOf(call: Pick<Call, 'world' | 'asker'>, id: unknown, right = readingRight(call.asker)) {
  // The right is checked before the search. An application to another company is refused in the
  // same words as one that does not exist.
  checkRight(call.asker, 'manager', right);
  const found = applicantsOf(call).find((one) => one.id === Number(id));
  if (!found) throw refuse('该申请不存在或已被删除');
  return found;
}

export const endpoints: Endpoint[] = [
  get(router.HTTP_AGENT_POTENTIALAGENTDEFINE, ({ world }, billType, alias) => {
    // The type arrives as text, hence the comparison with '7'. A company without fields of its own
    // yields null.
    if (billType !== '7') throw refuse('无效的数据', 996);
    return world.joinApplications.fields[alias] ?? null;
  }),

  post<string[]>(router.HTTP_AGENT_GETOPTIONTYPESMAP, ({ body }) =>
    Object.fromEntries(body.map((type) => [type, optionTypes[type]])),
  ),

  post<JoinApplication>(router.HTTP_AGENT_SAVEJOINPOTENTIALAGENT, (call) => {
    const { world, body, query } = call;
    // These three are split off so that they are not stored with the application.
    const { captcha, alias, RegisterAddress, ...application } = body;
    checkCaptcha(call, 'agentjoin', captcha);
    const company = world.company.companies.find(({ alias }) => alias === query.alias);
    if (!company) throw refuse('企业不存在');
    const { applicants } = world.joinApplications;
    const { corpId } = company;
    // Blocks a second application under the same name to the same company while the first has
    // status 0. Once that is approved, the name may apply again.
    if (applicants.some((one) => one.corpId === corpId && one.corpName === body.corpName && !one.status)) {
      throw refuse('该企业已提交过申请，请等待审核');
    }
    // The server's values come after the spread, so an applicant cannot set his own id, company,
    // status or time.
    applicants.push({ ...application, id: nextId(applicants), corpId, status: 0, createTime: now() });
  }),

  // The supplier's staff review who wants to buy from them.
  post<ListRequest>(router.HTTP_AGENT_GETPOTENTIALAGENTS, (call) => {
    checkRight(call.asker, 'manager', readingRight(call.asker));
    const latestFirst = applicantsOf(call).sort((one, other) => other.createTime.localeCompare(one.createTime));
    return select(latestFirst, call.body);
  }),

  get(router.HTTP_AGENT_GETPOTENTIALAGENTBYID, (call, id) => applicantOf(call, id)),

  post<Applicant>(router.HTTP_AGENT_SAVEPOTENTIALAGENT, (call) => {
    const { body } = call;
    const found = applicantOf(call, body.id, 'potentialAgentEdit');
    if (!body.corpName?.trim() || !body.contact?.trim() || !body.mobile)
      throw refuse('企业名称、联系人和手机号码不能为空');
    // Put back after the body is merged in: an edit can neither approve an application nor move it
    // to another company or date.
    const { corpId, status, createTime } = found;
    const businessLicences = settleLicences(found.businessLicences, body.businessLicences);
    Object.assign(found, body, { corpId, status, createTime, businessLicences });
  }),

  del(router.HTTP_AGENT_DELPOTENTIALAGENT, (call, id) => {
    const found = applicantOf(call, id, 'agentDel');
    const { joinApplications } = call.world;
    // The list is replaced, not cut in place, so it has to be read from joinApplications anew
    // after a deletion.
    joinApplications.applicants = joinApplications.applicants.filter((one) => one !== found);
  }),

  post(router.HTTP_COMMON_IDENTIFYLICENSES, ({ world, query }) => {
    // Uploads are keyed by the last segment of the url: for /files/x7 that is x7.
    const file = world.files.uploads.get(query.url?.split('/').at(-1) ?? '');
    // The file's name decides, not its picture: it must contain "licence", and the answer is then
    // the same fixed text for every file.
    if (!file?.name.includes('licence')) throw refuse('识别服务返回空结果');
    return { data: licence };
  }),
];
