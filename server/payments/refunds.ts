/*
 * Takes a refund from a manager's form to its end. Refunds are vouchers of type REFUND in
 * world.payments.vouchers, so the lookup filters on that type and the state lives on the voucher
 * itself. Saving needs the waiting state and leaves the refund in it; confirming moves it to
 * confirmed, opposing to closed, and going back returns a confirmed one to waiting. Lists and
 * details are built from the vouchers through toDetail.
 */
import { router } from '../../app/router';
import { type PaymentDetail, type PaymentStatus, paymentStatus, type RefundRow } from '../../records/payment';
import { checkReader, checkRight } from '../asker';
import { type ListRequest, select } from '../conditions';
import { now } from '../dates';
import { type Call, type Endpoint, get, post, refuse } from '../endpoints';
import { nextId } from '../ids';
import { customerOf } from '../people/customers';
import { usesOf, type Voucher } from './ledger';
import { findVoucher, keepPictures, refundDirections, statusNames, toDetail, vouchersOf } from './payments';

/**
 * Holds no records of its own, since refunds lie among the vouchers of the payments.
 */
export const seed = () => ({});

/**
 * Lifts the customer's name to the top level of the row. The detail must carry its oAgent, as the
 * name is read without a test.
 */
const toRow = (refund: PaymentDetail): RefundRow => {
  const { id, cPayNo, iPayMentStatusCode, iAmount, dPayCreateDate, oAgent, salesOrgName, settlementOrgName } = refund;
  return {
    ...{ id, cPayNo, iPayMentStatusCode, iAmount, dPayCreateDate, salesOrgName, settlementOrgName },
    oAgent,
    agent_cName: oAgent!.cName,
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
    // A page may show an old state, so it is tested here before change runs: a second confirm
    // finds confirmed instead of waiting and is refused.
    if (!from.includes(refund.iPayMentStatusCode)) throw refuse('退款单状态已变化，请刷新后重试');
    change(refund, call);
  });

interface WrittenRefund extends Omit<PaymentDetail, 'iSettlementId'> {
  iSettlementId?: string;
}

/** What a manager has written: a new refund, or a change of one that waits for its audit. */
function save(call: Call<{ refund: WrittenRefund }>): string {
  const { world, body } = call;
  const { cPayNo, agent, bizId, salesOrgId, settlementOrgId, cRefundPayDirection, remark } = body.refund;
  checkRight(call.asker, 'anyManager', cPayNo ? 'modifyRefund' : 'addRefund');
  const saved = cPayNo ? findRefund(call, cPayNo) : undefined;
  if (saved && saved.iPayMentStatusCode !== waiting) throw refuse('退款单状态已变化，请刷新后重试');
  const { agentId, relations } = customerOf(call, agent);
  if (saved && saved.iAgentId !== agentId) throw refuse('客户不可变更');
  // Without a salesOrgId the first relation with this bizId is taken; with one, the relation must
  // belong to that sales organisation too.
  const shop = relations.find((one) => one.bizId === bizId && (!salesOrgId || one.saleOrgId === Number(salesOrgId)));
  if (!shop) throw refuse('该客户与销售组织没有交易关系');
  const iAmount = Number(body.refund.iAmount);
  // Written as a negation so that NaN, from text such as 'abc', is refused along with negative
  // amounts. Zero passes.
  if (!(iAmount >= 0)) throw refuse('请输入正确的退款金额');

  const { vouchers } = world.payments;
  const id = saved?.id ?? nextId(vouchers);
  // The order matters: type and creation date stand before the spread, so a change keeps the saved
  // ones, while the fields after it replace saved values. A new refund with id 57 for customer
  // 1001 gets the number TK-1001-0057; a changed one keeps its number.
  const voucher: Voucher = {
    iPayType: 2,
    dPayCreateDate: now(),
    ...saved,
    id,
    cPayNo: saved?.cPayNo ?? `TK-${agentId}-${String(id).padStart(4, '0')}`,
    cPayType: 'REFUND',
    iPayMentStatusCode: waiting,
    iAgentId: agentId,
    bizId: shop.bizId,
    salesOrgId: shop.saleOrgId,
    settlementOrgId,
    iAmount,
    cRefundPayDirection,
    cVoucherType: 'NORMAL',
    iSettlementId: Number(body.refund.iSettlementId) || null,
    remark,
    lsPaymentAttachments: keepPictures(id, body.refund.lsPaymentAttachments),
  };
  if (saved) vouchers[vouchers.indexOf(saved)] = voucher;
  else vouchers.push(voucher);
  return voucher.cPayNo;
}

export const endpoints: Endpoint[] = [
  get(router.HTTP_REFUND_GETREFUNDPAYDIRECTIONS, () => refundDirections),
  post(router.HTTP_REFUND_SAVE, save),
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
    // The refund must be the very object in the list: for a copy indexOf would give -1, and splice
    // would take out the last voucher.
    world.payments.vouchers.splice(world.payments.vouchers.indexOf(refund), 1);
  }),

  get(router.HTTP_REFUND_GETREFUNDSTATUS, () =>
    Object.values(paymentStatus).map((value) => ({ value, ...statusNames[value] })),
  ),

  post<ListRequest>(router.HTTP_REFUND_GETREFUNDLISTSCHEMA, (call) => {
    checkReader(call.asker, 'refundList');
    const refunds = vouchersOf(call)
      .filter(({ cPayType }) => cPayType === 'REFUND')
      .map((voucher) => toDetail(call.world, voucher));
    // Conditions run on the full details; the rows are cut from the selected content afterwards.
    const { content, totalElements } = select(refunds, call.body, {
      orgId: 'salesOrgId',
      payMentStatusCode: 'iPayMentStatusCode',
    });
    return { content: content.map(toRow), totalElements };
  }),
];
