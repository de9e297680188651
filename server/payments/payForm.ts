import { router } from '../../app/router';
import type { PayableDocument } from '../../records/payment';
import { type Endpoint, get } from '../endpoints';
import { moneyOf } from './ledger';
import { findPayable } from './payments';

interface Organisation {
  id: number;
  name: string;
}

export const seed = () => ({
  /** What the supplier accepts: 1 online, 2 offline. */
  payTypes: [1, 2],
  /** Who keeps the books of a sales organisation. */
  financeOrganisations: {
    110: [{ id: 910, name: '沅禾财务中心' }],
    120: [
      { id: 920, name: '临浦财务部' },
      { id: 921, name: '集团财务共享中心（杭州）' },
    ],
    121: [{ id: 922, name: '雅加达财务部' }],
  } as Record<string, Organisation[]>,
});

export const endpoints: Endpoint[] = [
  get(router.HTTP_PAYMENT_GETPAYTYPES, ({ world }) => world.payForm.payTypes.map((value) => ({ value }))),

  get(router.HTTP_PAYMENT_GETVOUCHERBYVOUCHERNO, (call): PayableDocument => {
    const { world } = call;
    const { cVoucherNo, iAgentId, bizId, salesOrgId } = findPayable(call, call.query.cVoucherNos);
    const { total, paid, unconfirmed, unpaid } = moneyOf(world, cVoucherNo);
    const customer = world.company.customers.find(({ agentId }) => agentId === iAgentId)!;
    const unit = world.company.companies
      .flatMap(({ units }) => units)
      .find((one) => one.bizId === bizId && (!salesOrgId || one.saleOrgId === salesOrgId));
    const finance = world.payForm.financeOrganisations[salesOrgId ?? '']?.[0];
    return {
      fPayMoney: total,
      paidMoney: paid,
      unConfirmMoney: unconfirmed,
      unPaidMoney: unpaid,
      bizId,
      bizName: unit?.bizName,
      salesOrgId,
      salesOrgName: unit?.orgName ?? unit?.bizName,
      settlementOrgId: finance?.id,
      settlementOrgName: finance?.name,
      oAgent: { id: iAgentId, cName: customer.name, bizId },
    };
  }),

  get(
    router.HTTP_ORGINAZATION_GENEXTSETTLEMENTLIST,
    ({ world }, salesOrgId) => world.payForm.financeOrganisations[salesOrgId] ?? [],
  ),
];
