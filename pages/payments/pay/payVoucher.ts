import type { Side } from '../../../app/session';
import type { CyberBank } from '../../../records/cyberBank';
import type { Numeric } from '../../../records/decimal';
import {
  type PayableDocument,
  type PaymentAttachment,
  type PaymentDetail,
  type PaymentVoucher,
  type PayType,
  payType,
} from '../../../records/payment';
import { remarkProblem } from '../../../records/remark';
import type { DefineValues } from '../../../services/pickers/useDefines/fields';
import { texts } from '../../../services/ui/texts';
import type { PrepaidChoice } from '../prepayments/choosePrepayments';
import { type Purpose, usesPrepaid } from './payRules';

const t = texts('pages', 'payVoucher');

export interface Named {
  id: Numeric;
  name: string;
}

export interface SettlementWay extends Named {
  /** Both sides must name their bank account. */
  needsCards: boolean;
}

/** For whom the money is. */
export interface Payer {
  id?: Numeric;
  cName?: string;
  bizId?: Numeric;
}

/** A bank account as the screen shows it. */
export interface Card {
  /** "0": the user wants none. */
  id: Numeric;
  name: string;
  account?: string;
  logo?: string;
}

export const NO_CARD = '0';

const isRealCard = (card?: Card): boolean => !!card?.id && String(card.id) !== NO_CARD;

/** What stands on the pay screen. */
export interface PayForm {
  type?: PayType;
  amount: string;
  payer: Payer;
  unit?: Named;
  salesOrg?: Named;
  financeOrg?: Named;
  voucherType: 'NORMAL' | 'QICHU';
  payDate: string;
  receiptDate: string;
  settlementWay?: SettlementWay;
  payerCard?: Card;
  payeeCard?: Card;
  /** The tenant's own fields: what has been typed into them, and as they are sent. */
  typedDefines: DefineValues;
  defines?: Record<string, unknown>;
  remark: string;
  proofs: PaymentAttachment[];
  channel?: CyberBank;
  prepaid?: PrepaidChoice;
}

/** Who fills it in, and for what. */
export interface Situation {
  purpose: Purpose;
  /** The number of the document that is paid. */
  orderNo?: string;
  document?: PayableDocument;
  voucher?: PaymentDetail;
  side: Side;
  /** The customer himself, or the one for whom a manager orders. */
  customerId?: Numeric | null;
  /** The business unit of the login. */
  bizId?: Numeric;
  showsUnits: boolean;
  showsOrgs: boolean;
  needsProof: boolean;
}

export const payerId = ({ payer }: Pick<PayForm, 'payer'>, { customerId }: Pick<Situation, 'customerId'>) =>
  customerId ?? payer.id;

/** A stored picture that was removed on the screen stays in its list. */
export const isKept = ({ actionStatus }: PaymentAttachment): boolean => actionStatus !== 'D';

/** Who gets the money. A document says so itself. */
function payeeOf(
  form: PayForm,
  situation: Situation,
): Pick<PaymentVoucher, 'bizId' | 'salesOrgId' | 'settlementOrgId'> {
  const { showsUnits, showsOrgs, document, voucher, side, bizId } = situation;
  if (!showsUnits && !showsOrgs) return {};
  const known = document ?? voucher;
  const payee = known ?? {
    bizId: side === 'company' ? bizId : form.unit?.id,
    salesOrgId: form.salesOrg?.id,
    settlementOrgId: form.financeOrg?.id,
  };
  const toId = (id?: Numeric | null) => (id ? (id as number) : undefined);
  return {
    bizId: toId(payee.bizId ?? form.payer.bizId),
    salesOrgId: toId(payee.salesOrgId),
    settlementOrgId: toId(payee.settlementOrgId),
  };
}

/** The voucher as it is saved. */
export interface WrittenVoucher extends Omit<Partial<PaymentVoucher>, 'iPayType'> {
  iPayType: string;
  /** The settlement way asks both sides for their bank account. */
  cardMust?: boolean;
}

export function voucherOf(form: PayForm, situation: Situation): WrittenVoucher {
  const { voucher, side, orderNo } = situation;
  const agent = payerId(form, situation) as number;
  const offline = () => ({
    iAgentFinanId: form.payerCard?.id ?? null,
    iCorpFinanId: form.payeeCard?.id ?? null,
    iSettlementId: (form.settlementWay?.id ?? voucher?.iSettlementId) as number,
    cardMust: form.settlementWay?.needsCards,
    cVoucherType: form.voucherType,
    lsPaymentAttachments: form.proofs.filter(isKept),
  });
  const online = () => ({
    corpCyberBankId: form.channel?.id,
    iCyberbankId: form.channel?.cyberBank.id,
    iSettlementId: form.channel?.settlementId ?? null,
  });
  return {
    ...(voucher && { id: voucher.id, cPayNo: voucher.cPayNo }),
    iAmount: form.amount,
    iPayType: String(form.type),
    agent,
    ...(side !== 'customer' && { iAgentId: agent }),
    ...(side === 'company' && { dReceiptDate: form.receiptDate }),
    dPayFinishDate: form.payDate,
    ...payeeOf(form, situation),
    ...(orderNo && { cOrderNo: orderNo }),
    remark: form.remark,
    oPaymentDefine: form.defines,
    ...(form.type === payType.offline ? offline() : online()),
  };
}

/** The first reason why what stands there can't be sent. */
export function problemOf(form: PayForm, situation: Situation): string | undefined {
  const { voucher, side, purpose, showsUnits, showsOrgs, needsProof } = situation;
  if (usesPrepaid(form.type)) {
    return Number(form.prepaid?.total) > 0 ? undefined : t('没有选择支付单信息,请重新选择或切换其它支付方式!');
  }
  const isOffline = form.type === payType.offline;
  const { bizId, salesOrgId, settlementOrgId } = payeeOf(form, situation);
  const { payDate, receiptDate } = form;
  const checks: [fails: boolean, text: string][] = [
    [!!voucher && Number(voucher.iUsedMoney) > Number(form.amount), t('支付单修改金额不能小于已核销金额')],
    [side === 'company' && !!payDate && !!receiptDate && payDate > receiptDate, t('到账时间不能早于支付时间！')],
    [isOffline && !form.settlementWay, t('请选择结算方式')],
    [showsUnits && !bizId, t('请补充商家信息！')],
    [showsOrgs && purpose === 'free' && !(salesOrgId && settlementOrgId), t('请补充组织信息！')],
    [isOffline && needsProof && !form.proofs.some(isKept), t('请上传相关凭证')],
    [!(Number(form.amount) > 0), t('付款金额必须大于0')],
    [!!remarkProblem(form.remark), t('备注包含非法字符,请重新输入!')],
    [
      isOffline && !!form.settlementWay?.needsCards && !(isRealCard(form.payerCard) && isRealCard(form.payeeCard)),
      t('未选择银行卡'),
    ],
    [side === 'company' && !payerId(form, situation), t('请选择客户!')],
  ];
  return checks.find(([fails]) => fails)?.[1];
}
