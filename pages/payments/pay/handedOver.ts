import type { Numeric } from '../../../records/decimal';

/** What an outside page that leads to the pay screen has settled already. */
export interface HandedOver {
  bizId?: Numeric;
  agent?: Numeric;
  amount?: Numeric;
  payType?: Numeric;
  /** The names of fields that can't be changed. */
  disableFields: string[];
  /** Of the tenant's own fields, by name. */
  paymentDefine: Record<string, unknown>;
}

const recordIn = (value: unknown): Record<string, unknown> =>
  typeof value === 'object' && !Array.isArray(value) ? { ...value } : {};

const numericIn = (value: unknown): Numeric | undefined =>
  typeof value === 'number' || typeof value === 'string' ? value || undefined : undefined;

/** Whatever doesn't have the form that was agreed on is left to the user. */
export function readHandedOver(given: unknown): HandedOver {
  const { bizId, agent, amount, disableFields, data, paymentDefine } = recordIn(given);
  const toPay = numericIn(amount);
  return {
    bizId: numericIn(bizId),
    agent: numericIn(agent),
    amount: Number(toPay) > 0 ? toPay : undefined,
    payType: numericIn(recordIn(data).iPayType),
    disableFields: Array.isArray(disableFields) ? disableFields : [],
    paymentDefine: recordIn(paymentDefine),
  };
}
