import { ask } from '../../../app/views';
import type { Numeric } from '../../../records/decimal';

/** Parts of earlier payments, and what they come to. */
export interface PrepaidChoice {
  paymentVerifies: { iAmount: string; iPaymentId: number; id: number }[];
  total: number;
}

interface PrepaidQuery {
  /** The customer whose money it is. */
  agentId?: Numeric | null;
  /** The document, and what is due of it. */
  orderNo: string;
  salePrice: string;
  /** Takes what was paid for the delivery's order, instead of free money. */
  isMove: boolean;
  /** In whose currency the amounts are. */
  bizId?: Numeric | null;
}

export async function choosePrepayments(query: PrepaidQuery): Promise<PrepaidChoice | undefined> {
  const { agentId, orderNo, salePrice, isMove, bizId } = query;
  const address = new URLSearchParams({
    agentId: String(agentId ?? ''),
    isMove: isMove ? 'true' : '',
    salePrice,
    orderNo,
    bizId: String(bizId ?? ''),
  });
  const answer = await ask<{ paymentOrderList?: PrepaidChoice }>(`pages/PaymentOrderList.html?${address}`);
  return answer?.paymentOrderList;
}
