import { router } from '../../app/router';
import { type PaymentDetail, type PaymentStatus, paymentStatus, type RefundRow } from '../../records/payment';
import { checkRight } from '../asker';
import { type ListRequest, select } from '../conditions';
import { type Call, type Endpoint, get, post, refuse } from '../endpoints';
import { usesOf, type Voucher } from './ledger';
import { findVoucher, statusNames, toDetail, vouchersOf } from './payments';

export const seed = () => ({});

const toRow = (refund: PaymentDetail): RefundRow => {
  const { id, cPayNo, iPayMentStatusCode, iAmount, dPayCreateDate, oAgent, salesOrgName, settlementOrgName } = refund;
  return {
    ...{ id, cPayNo, iPayMentStatusCode, iAmount, dPayCreateDate, salesOrgName, settlementOrgName },
    oAgent,
    agent_cName: oAgent.cName,
  };
};

const { waiting, confirmed, closed } = paymentStatus;

const findRefund = (call: Pick<Call, 'world' | 'asker'>, cPayNo: unknown): Voucher =>
  findVoucher(call, (voucher) => voucher.cPayNo === cPayNo && voucher.cPayType === 'REFUND');

type Step = Call<{ cPayNo: string; cMemo?: string }>;

/** What a manager does with a refund that stands in one of these states. */
const step = (path: string, right: string, from: PaymentStatus[], change: (refund: Voucher, call: Step) => void) =>
  post(path, (call: Step) => {
    checkRight(call.asker, 'anyManager', right);
    const refund = findRefund(call, call.body.cPayNo);
    if (!from.includes(refund.iPayMentStatusCode)) throw refuse('退款单状态已变化，请刷新后重试');
    change(refund, call);
  });

export const endpoints: Endpoint[] = [
  get(router.HTTP_REFUND_GETREFUNDDETAIL, (call) => toDetail(call.world, findRefund(call, call.query.cPayNo))),

  step(router.HTTP_REFUND_CONFIRM, 'refundConfrim', [waiting], (refund) => {
    refund.iPayMentStatusCode = confirmed;
  }),
  step(router.HTTP_REFUND_OPPOSE, 'refundReturn', [waiting], (refund, { body }) => {
    Object.assign(refund, { iPayMentStatusCode: closed, cRejectMemo: body.cMemo });
  }),
  step(router.HTTP_REFUND_BACK, 'refundAbandon', [confirmed], (refund, { world }) => {
    if (usesOf(world, refund).length > 0) throw refuse('退款单已核销，不能弃审');
    refund.iPayMentStatusCode = waiting;
  }),
  step(router.HTTP_REFUND_DEL, 'delRefund', [waiting, closed], (refund, { world }) => {
    world.payments.vouchers.splice(world.payments.vouchers.indexOf(refund), 1);
  }),

  get(router.HTTP_REFUND_GETREFUNDSTATUS, () =>
    Object.values(paymentStatus).map((value) => ({ value, ...statusNames[value] })),
  ),

  post<ListRequest>(router.HTTP_REFUND_GETREFUNDLISTSCHEMA, (call) => {
    const refunds = vouchersOf(call)
      .filter(({ cPayType }) => cPayType === 'REFUND')
      .map((voucher) => toDetail(call.world, voucher));
    const { content, totalElements } = select(refunds, call.body, {
      orgId: 'salesOrgId',
      payMentStatusCode: 'iPayMentStatusCode',
    });
    return { content: content.map(toRow), totalElements };
  }),
];
