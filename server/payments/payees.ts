import type { Shop } from '../people/company';
import type { World } from '../world';

interface Organisation {
  id: number;
  name: string;
}

/** Who keeps the books of a sales organisation. */
export const financeOrganisations: Record<string, Organisation[]> = {
  110: [{ id: 910, name: '沅禾财务中心' }],
  120: [
    { id: 920, name: '临浦财务部' },
    { id: 921, name: '集团财务共享中心（杭州）' },
  ],
  121: [{ id: 922, name: '雅加达财务部' }],
};

/** The business unit that gets money, or one organisation of it. */
const shopOf = ({ company }: World, bizId?: number, salesOrgId?: number): Shop | undefined =>
  company.companies
    .flatMap(({ units }) => units)
    .find((one) => one.bizId === bizId && (!salesOrgId || one.saleOrgId === Number(salesOrgId)));

interface Payee {
  bizId?: number;
  salesOrgId?: number;
  settlementOrgId?: number;
}

/** Who gets the money, with names. The organisation that keeps the books is the usual one unless it is said. */
export function payeeOf(world: World, { bizId, salesOrgId, settlementOrgId }: Payee) {
  const shop = shopOf(world, bizId, salesOrgId);
  const own = financeOrganisations[salesOrgId ?? ''] ?? [];
  const finance = own.find(({ id }) => id === Number(settlementOrgId)) ?? own[0];
  return {
    bizId,
    bizName: shop?.bizName,
    salesOrgId,
    salesOrgName: shop?.orgName ?? shop?.bizName,
    settlementOrgId: finance?.id,
    settlementOrgName: finance?.name,
  };
}
