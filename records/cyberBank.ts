import type { Numeric } from './decimal';

/** A channel through which a supplier takes money online. */
export interface CyberBank {
  /** Of the supplier's account at the provider. */
  id: number;
  /** The kind of the channel; by its code the client knows how to hand a payment over. */
  cyberBank: { id: number; code: string; name: string };
  /** The settlement way that goes with it. */
  settlementId?: number | null;
  /** The supplier's account, as the provider names it. */
  corpAccount?: string;
  /** "archive": payments are asked for at the proxy. */
  reqServer?: string | null;
  canUseAppPay?: boolean;
  ostrelType?: string;
  /** A fee is charged on top of the amount. */
  usePoundage?: boolean;
  cyberbankPADetail?: { iPoundageRate?: Numeric; cType?: Numeric } | null;
  bizId?: number;
  orgId?: number;
}
