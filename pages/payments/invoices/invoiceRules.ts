import type { AgentInvoice } from '../../../records/agentInvoice';
import { texts } from '../../../services/ui/texts';
import { isAccountLength } from '../banks/accountRules';

const t = texts('pages', 'invoiceRules');

/** A profile while it is written. */
export type Draft = Partial<AgentInvoice> & { invoiceType: string };

/** What the form begins with. What is invoiced is written in Chinese, whatever the user reads. */
export function draftOf(invoice: Partial<AgentInvoice> = {}): Draft {
  const { bankId, invoiceBankName = '', bankEntity, content } = invoice;
  const named = bankId ? { id: Number(bankId), name: invoiceBankName } : undefined;
  return { invoiceType: '', ...invoice, content: content || '商品明细', bankEntity: bankEntity ?? named };
}

const PERSON = 1;

/** By their numbers. */
export const titleKinds = () => [t('企业'), t('个人'), t('非营利组织')];

/** No person gets a VAT invoice. */
export const offeredKinds = (invoiceType: string) =>
  titleKinds()
    .map((text, value) => ({ value, text }))
    .filter(({ value }) => invoiceType !== 'VAT' || value !== PERSON);

/** How much of the form shows: nothing but the type, the usual fields, or also those of a VAT invoice. */
export type Extent = 'none' | 'usual' | 'all';

const extents: Record<string, Extent | undefined> = {
  NONE: 'none',
  VAT: 'all',
  PLAIN: 'usual',
  ECPLAIN: 'usual',
  sVehicleSalesUnifiedInvoice: 'usual',
};

/** A type that the client doesn't know leaves the form as it was. */
export const extentOf = (invoiceType: string, before: Extent): Extent => extents[invoiceType] ?? before;

export const withType = (draft: Draft, invoiceType: string): Draft => ({
  ...draft,
  invoiceType,
  invoiceTitleType: invoiceType === 'VAT' && draft.invoiceTitleType === PERSON ? undefined : draft.invoiceTitleType,
});

export const regionOf = ({ province, city, area, region = '' }: Partial<AgentInvoice>): string =>
  province ? [province, city, area].filter(Boolean).join(' ') : region;

interface Check {
  field: keyof AgentInvoice;
  forVat?: boolean;
  /** Asked for only when this one is filled in. */
  besides?: keyof AgentInvoice;
  /** Unless said, the field is empty. */
  fails?: (draft: Draft) => boolean;
  message: () => string;
}

const isEmpty = (value: unknown): boolean => !String(value ?? '').trim();

const checks: Check[] = [
  { field: 'title', message: () => t('发票抬头不能为空') },
  { field: 'content', message: () => t('发票内容不能为空') },
  { field: 'invoiceTitleType', message: () => t('请选择发票抬头类型') },
  { field: 'taxNum', forVat: true, message: () => t('纳税人识别码不能为空') },
  { field: 'bankName', forVat: true, message: () => t('支行名称不能为空') },
  { field: 'bankAccount', forVat: true, message: () => t('账号不能为空') },
  {
    field: 'bankAccount',
    forVat: true,
    fails: ({ bankAccount }) => !isAccountLength(bankAccount),
    message: () => t('银行账户是9-25位'),
  },
  { field: 'bankEntity', forVat: true, message: () => t('增值税发票必须选择开户行') },
  { field: 'detailAddress', forVat: true, message: () => t('营业地址不能为空') },
  { field: 'telephone', forVat: true, message: () => t('营业电话不能为空') },
  {
    field: 'telephone',
    forVat: true,
    fails: ({ telephone = '' }) => telephone.length < 7,
    message: () => t('请输入正确的营业电话'),
  },
  { field: 'bankEntity', besides: 'bankAccount', message: () => t('请选择银行信息') },
];

const checksFor = (draft: Draft): Check[] =>
  draft.invoiceType === 'NONE'
    ? []
    : checks.filter(
        ({ forVat, besides }) => (!forVat || draft.invoiceType === 'VAT') && (!besides || !isEmpty(draft[besides])),
      );

export const isRequired = (draft: Draft, field: keyof AgentInvoice): boolean =>
  checksFor(draft).some((check) => check.field === field && !check.fails);

/** Why the profile can't be saved, if so. */
export const problemOf = (draft: Draft): string | undefined =>
  checksFor(draft)
    .find(({ field, fails }) => (fails ? fails(draft) : isEmpty(draft[field])))
    ?.message();

/** As the server takes it: the bank by its id, the title's kind also by its name. The type's name is its own affair. */
export const toSave = ({ bankEntity, invoiceTypeName, ...draft }: Draft): Draft => ({
  ...draft,
  isDefault: !!draft.isDefault,
  invoiceTitleTypeName: titleKinds()[draft.invoiceTitleType ?? -1] ?? '',
  invoiceBankName: bankEntity?.name ?? '',
  bankId: bankEntity?.id,
  region: regionOf(draft),
});
