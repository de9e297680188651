import { router } from '../../app/router';
import type { JoinApplication } from '../../records/joinApplication';
import { checkRight } from '../asker';
import { type ListRequest, select } from '../conditions';
import { now } from '../dates';
import { type Endpoint, get, post, refuse } from '../endpoints';
import { nextId } from '../ids';
import { checkCaptcha } from './captchas';

/** An application as the supplier's staff find it. */
interface Applicant extends Omit<JoinApplication, 'captcha'> {
  id: number;
  corpId: number;
  /** It has become a customer. */
  status: boolean;
  createDate: string;
}

const options = (names: Record<string, string>) => Object.entries(names).map(([name, title]) => ({ name, title }));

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
  business: '预包装食品、酒水饮料批发兼零售',
  regNum: '92330604MA2XQ7RK1T',
  establishDate: '20200115',
  validPeriod: '29991231',
};

export const seed = () => ({
  applicants: [] as Applicant[],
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

export const endpoints: Endpoint[] = [
  get(router.HTTP_AGENT_POTENTIALAGENTDEFINE, ({ world }, billType, alias) => {
    if (billType !== '7') throw refuse('无效的数据', 996);
    return world.joinApplications.fields[alias];
  }),

  post<string[]>(router.HTTP_AGENT_GETOPTIONTYPESMAP, ({ body }) =>
    Object.fromEntries(body.map((type) => [type, optionTypes[type]])),
  ),

  post<JoinApplication>(router.HTTP_AGENT_SAVEJOINPOTENTIALAGENT, (call) => {
    const { world, body, query } = call;
    const { captcha, ...application } = body;
    checkCaptcha(call, 'agentjoin', captcha);
    const company = world.company.companies.find(({ alias }) => alias === query.alias);
    if (!company) throw refuse('企业不存在');
    const { applicants } = world.joinApplications;
    const { corpId } = company;
    if (applicants.some((one) => one.corpId === corpId && one.corpName === body.corpName && !one.status)) {
      throw refuse('该企业已提交过申请，请等待审核');
    }
    applicants.push({ ...application, id: nextId(applicants), corpId, status: false, createDate: now() });
  }),

  // The supplier's staff review who wants to buy from them.
  post<ListRequest>(router.HTTP_AGENT_GETPOTENTIALAGENTS, ({ world, asker, body }) => {
    checkRight(asker, 'manager', 'potentialAgent');
    const { corpId } = asker.account.user;
    return select(
      world.joinApplications.applicants.filter((one) => one.corpId === corpId),
      body,
    );
  }),

  post(router.HTTP_COMMON_IDENTIFYLICENSES, ({ world, query }) => {
    const file = world.files.uploads.get(query.url?.split('/').at(-1) ?? '');
    if (!file?.name.includes('licence')) throw refuse('营业执照图片不符合要求，请重新上传');
    return { data: licence };
  }),
];
