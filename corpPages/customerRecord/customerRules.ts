import type { CustomerRecord, CustomerUser } from '../../records/customerRecord';
import type { Numeric } from '../../records/decimal';
import { type Field, valuesOfCustomer } from '../../records/defines';

/** The name of a login without the tenant's alias, which follows it: "zhou@yuanhe". */
const withoutAlias = (userName?: string | null, alias = ''): string => (userName ?? '').replace(`@${alias}`, '');

/** A record with all parts that its form fills. */
export interface FormRecord extends CustomerRecord {
  user: CustomerUser;
  address: NonNullable<CustomerRecord['address']>;
  agentDefine: Record<string, string>;
}

/** Of these a user changes single fields. */
export const PARTS = ['user', 'address', 'agentDefine'] as const;

/** The record as its form begins with it: the fields that the tenant has defined have their defaults. */
export function toForm(record: CustomerRecord, alias: string | undefined, fields: Field[]): FormRecord {
  const { user, address, agentDefine } = record;
  return {
    ...structuredClone(record),
    user: { ...user, alias, userName: withoutAlias(user?.userName, alias) },
    address: { ...address },
    agentDefine: valuesOfCustomer(fields, agentDefine),
  };
}

const toNumber = (typed?: Numeric): number => Number(typed || 0);

/** As a number a postcode would lose the zero with which it may begin. */
const toPostcode = (typed?: Numeric): Numeric => (String(typed).startsWith('0') ? typed! : toNumber(typed));

/** What is saved of a form. Its user may or may not see the credit line. */
export const toSave = (form: FormRecord, hasCredit: boolean): CustomerRecord => ({
  ...form,
  erpCode: form.outSysKey,
  stockIds: [form.stockIds ?? []].flat(),
  privateUserSize: toNumber(form.privateUserSize),
  ...(hasCredit && { cusCreLine: toNumber(form.cusCreLine) }),
  address: { ...form.address, zipCode: toPostcode(form.address.zipCode) },
  user: {
    ...form.user,
    userName: `${withoutAlias(form.user.userName, form.user.alias)}@${form.user.alias}`,
    qq: toNumber(form.user.qq),
  },
});
