/*
 * Answers what the pay screen asks before money is sent: the ways to pay, what a document still
 * costs, who receives the money, and which finance organisations go with a sales organisation. The
 * amounts are worked out from the ledger at each request.
 */
import { router } from '../../app/router';
import { type Endpoint, get } from '../endpoints';
import { moneyOf } from './ledger';
import { financeOrganisations, payeeOf } from './payees';
import { findPayable, payTypes } from './payments';

export const seed = () => ({
  /** What the supplier accepts. */
  payTypes,
});

export const endpoints: Endpoint[] = [
  get(router.HTTP_PAYMENT_GETPAYTYPES, ({ world }) => world.payForm.payTypes),

  get(router.HTTP_PAYMENT_GETVOUCHERBYVOUCHERNO, (call) => {
    const { world } = call;
    const document = findPayable(call, call.query.cVoucherNos);
    const { cVoucherNo, iAgentId, bizId } = document;
    // An order of 1252 with a transfer of 200 still waiting gives paid 0, unconfirmed 200 and
    // unpaid 1052.
    const { total, paid, unconfirmed, unpaid } = moneyOf(world, cVoucherNo);
    const { customers, companies } = world.company;
    const customer = customers.find(({ agentId }) => agentId === iAgentId)!;
    const { bizMode } = companies.find(({ corpId }) => corpId === customer.corpId)!;
    // The null settlement fields must come after the payee's, or they wouldn't replace them.
    return {
      fPayMoney: total,
      paidMoney: paid,
      unConfirmMoney: unconfirmed,
      unPaidMoney: unpaid,
      ...payeeOf(world, document),
      // A company without organisations has none that keeps its books.
      ...(bizMode < 3 && { settlementOrgId: null, settlementOrgName: null }),
      oAgent: { id: iAgentId, cName: customer.name, bizId },
    };
  }),

  get(router.HTTP_ORGINAZATION_GENEXTSETTLEMENTLIST, (_, salesOrgId) => financeOrganisations[salesOrgId] ?? []),
];
