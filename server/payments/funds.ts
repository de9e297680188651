/*
 * Answers what a customer has to spend: prepaid money, rebates left and credit. Both endpoints
 * take their figures from `fundsOf` and differ in which of them they pass on and under what names.
 */
import { router } from '../../app/router';
import { sum } from '../../records/decimal';
import { type Call, type Endpoint, get } from '../endpoints';
import { creditOf } from '../orders/credit';
import { rebatesOf } from '../orders/rebates';
import { customerOf } from '../people/customers';
import { balanceOf } from './ledger';

export const seed = () => ({});

/** What a customer has and may still order, at one supplier or at all. */
function fundsOf(call: Call) {
  const { iAgentId, bizId } = call.query;
  const { agentId } = customerOf(call, iAgentId);
  // A missing, zero or non-numeric `bizId` becomes undefined, which stands for all suppliers.
  const unit = Number(bizId) || undefined;
  return {
    prepaid: balanceOf(call.world, agentId, unit),
    rebates: sum(rebatesOf(call.world, agentId).map(({ fSurplusMoney }) => fSurplusMoney)),
    credit: creditOf(call.world, agentId, unit),
  };
}

export const endpoints: Endpoint[] = [
  get(router.HTTP_PAYMENT_GETAGENTFUND, (call) => {
    const { prepaid, rebates, credit } = fundsOf(call);
    // `credit` can be missing, and then its fields stay undefined.
    return {
      iPayNotUsedAmount: prepaid,
      iRebateNotUsedAmount: rebates,
      iCreditValue: credit?.balance,
      iCusCreLine: credit?.line,
    };
  }),

  get(router.HTTP_PAYMENT_GETBALANCE, (call) => {
    const { prepaid, credit } = fundsOf(call);
    return { iPayNotUsedAmount: prepaid, creditValue: credit?.balance, isHideCusCreLine: !!credit };
  }),
];
