import { router } from '../../app/router';
import { type PaymentDetail, paymentStatus, type RefundRow } from '../../records/payment';
import { type ListRequest, select } from '../conditions';
import { type Endpoint, get, post } from '../endpoints';
import { statusNames, toDetail, vouchersOf } from './payments';

export const seed = () => ({});

const toRow = ({ id, cPayNo, iPayMentStatusCode, iAmount, dPayCreateDate, oAgent }: PaymentDetail): RefundRow => ({
  id,
  cPayNo,
  iPayMentStatusCode,
  iAmount,
  dPayCreateDate,
  agent_cName: oAgent.cName,
});

export const endpoints: Endpoint[] = [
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
