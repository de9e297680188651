import type { Attachment } from '../../../records/attachment';
import { type CompanyPicture, newPicture } from '../../../records/companyPicture';
import type { JoinApplication, JoinOption } from '../../../records/joinApplication';
import { regs } from '../../../records/patterns';
import { texts } from '../../../services/ui/texts';

const t = texts('pages', 'joinForm');

/** The rows that every supplier asks about. */
const FIELDS = [
  'corpName',
  'contact',
  'countryCode',
  'mobile',
  'legalRepresent',
  'contactPosition',
  'contactEmail',
  'corpType',
  'creditCode',
  'taxNo',
  'buildDate',
  'registerFund',
  'RegisterAddress',
  'registerAddress',
  'staffCount',
  'businessType',
  'turnover',
  'businessScope',
] as const;

export type JoinField = (typeof FIELDS)[number];

export type JoinValues = Record<JoinField, string>;

export interface Picture extends Attachment {
  commentName?: string;
}

export interface JoinForm {
  values: JoinValues;
  /** Province, city and county as they were chosen: some names have blanks of their own. */
  region?: { names: string[]; country?: string };
  /** What is typed into the supplier's own fields, by their names on the form. Nothing stands for the default. */
  defines: Record<string, string | undefined>;
  pictures: Picture[];
}

/** What a user enters of it at once. */
export type Entries = Partial<Pick<JoinForm, 'region' | 'defines'>> & { values?: Partial<JoinValues> };

/** A form that holds what is known already. */
export const newForm = (known: Partial<Record<JoinField, unknown>> = {}): JoinForm => ({
  values: Object.fromEntries(FIELDS.map((field) => [field, String(known[field] ?? '')])) as JoinValues,
  defines: {},
  pictures: [],
});

/** What an option is called, without the code that may stand before it. */
export const plainTitle = (title: string): string => title.replace(/^[^\]]+\]/, '');

/** One of the supplier's own fields, with its value. */
interface Defined {
  name: string;
  value: string;
}

interface Circumstances {
  captcha: string;
  /** Absent where the supplier has no fields of his own. */
  defined?: Defined[];
  alias: string;
  bizId: string;
  isMultilingual: boolean;
}

const pictureOf = ({ commentName, ...file }: Picture): CompanyPicture => ({ ...newPicture(file), commentName });

export function regionOf({ values, region }: JoinForm, isMultilingual: boolean): Partial<JoinApplication> {
  const names = region?.names ?? values.RegisterAddress.split(' ').filter(Boolean);
  if (names.length < 3) return {};
  const [registerProvince, registerCity, registerArea] = names;
  const registerCountry = isMultilingual ? '' : (region?.country ?? '中国');
  return { registerCountry, registerProvince, registerCity, registerArea };
}

/** The application as the server takes it. */
export function applicationOf(form: JoinForm, circumstances: Circumstances): JoinApplication {
  const { captcha, defined, alias, bizId, isMultilingual } = circumstances;
  const { values, pictures } = form;
  const filled = defined?.filter(({ value }) => value).map(({ name, value }) => [name, value]);
  return {
    ...values,
    ...regionOf(form, isMultilingual),
    registerFund: values.registerFund && Number.parseFloat(values.registerFund.replace(/[,，]/g, '')),
    captcha,
    ...(pictures.length > 0 && { businessLicences: pictures.map(pictureOf) }),
    ...(filled && { potentialAgentDefine: Object.fromEntries(filled) }),
    ...(alias && { alias }),
    ...(bizId && { bizId: Number(bizId) }),
  };
}

/** The same from the form that comes with a licence: it asks less of the contact and tells the kinds of pictures apart. */
export function licensedApplicationOf(
  form: JoinForm,
  circumstances: Circumstances,
  corpTypes: JoinOption[] = [],
): JoinApplication {
  const { countryCode, contactPosition, contactEmail, ...application } = applicationOf(form, circumstances);
  const { corpType, staffCount } = form.values;
  const isKnown = corpTypes.some(({ name }) => name === corpType);
  return {
    ...application,
    corpType: !corpType || isKnown ? corpType : 'OtherType',
    staffCount: staffCount && Number.parseInt(staffCount, 10),
    businessLicences: application.businessLicences ?? [],
    ...(circumstances.bizId && { bizId: circumstances.bizId }),
  };
}

interface Checked {
  form: JoinForm;
  /** Absent where none is asked for. */
  captcha?: string;
  /** A required field of the supplier's own is empty. */
  lacksDefined: boolean;
  isPhone: (mobile: string, countryCode: string) => boolean;
}

/** What keeps an application from being sent. */
export interface Problem {
  text: string;
  /** The row whose text is wrong. One that is only missing is marked anyway. */
  field?: JoinField;
}

const required = (): Problem => ({ text: t('请输入必填项') });
const noCaptcha = (): Problem => ({ text: t('请输入验证码') });

/** The first one; nothing when the application may go. */
export function problemOf({ form, captcha, lacksDefined, isPhone }: Checked): Problem | undefined {
  const { corpName, contact, mobile, countryCode, contactEmail } = form.values;
  if (!corpName.trim()) return { text: t('请输入企业名称') };
  if (!contact.trim()) return { text: t('请输入企业联系人') };
  if (!mobile) return { text: t('请输入联系电话') };
  if (!isPhone(mobile, countryCode)) return { text: t('请输入正确的手机号码'), field: 'mobile' };
  if (lacksDefined) return required();
  if (contactEmail && !regs.email.test(contactEmail)) return { text: t('请输入正确的邮箱地址'), field: 'contactEmail' };
  return captcha === '' ? noCaptcha() : undefined;
}

export function licensedProblemOf({ form, captcha, lacksDefined }: Omit<Checked, 'isPhone'>): Problem | undefined {
  const { corpName, contact, mobile, taxNo, RegisterAddress, registerAddress } = form.values;
  if (!mobile) return { text: t('请输入联系电话') };
  if (!regs.phone.test(mobile)) return { text: t('请输入正确的手机号码'), field: 'mobile' };
  if (!corpName.trim()) return { text: t('请输入企业名称') };
  if (!contact.trim()) return { text: t('请输入企业联系人') };
  if (!taxNo) return { text: t('请输入税号') };
  if (!regs.taxNo.test(taxNo)) return { text: t('请输入正确的税号'), field: 'taxNo' };
  if (!RegisterAddress || !registerAddress.trim() || lacksDefined) return required();
  if (!captcha) return noCaptcha();
  return form.pictures.length > 0 ? undefined : { text: t('请上传营业执照') };
}
