import { fetchRows } from '../../app/query';
import { format, router } from '../../app/router';
import type { Numeric } from '../../records/decimal';
import { orgFunction } from '../../records/organisation';

/** A business that sells: the supplier, or one of several on his platform. */
export interface Seller {
  id: number;
  name: string;
  bizType?: number;
}

/** Whether the seller has sales organisations to choose from. */
export const hasSalesOrgs = (seller?: Pick<Seller, 'bizType'> | null): boolean => seller?.bizType === 1;

/** Whether the client shows a notice over orders from the seller. */
export const hasNotice = ({ bizType }: Seller): boolean => bizType === 1;

/** All with whom the user deals; nothing when they did not come. */
export const fetchSellers = (request?: { quiet: boolean }): Promise<Seller[] | undefined> =>
  fetchRows<Seller>({ url: router.HTTP_ORGINAZATION_GETLIST, pageSize: 99_999, ...request });

/** Where the sales organisations stand: those of one seller, or of all whom the user deals with. */
export const salesOrgsUrl = (bizId?: Numeric): string =>
  bizId === undefined
    ? format(router.HTTP_ORGINAZATION_GETORGINAZATION, orgFunction.sales)
    : format(router.HTTP_ORGINAZATION_GENEXTORGLIST, bizId, orgFunction.sales);

/** Where those stand who keep the books of a sales organisation. */
export const financeOrgsUrl = (salesOrgId: Numeric): string =>
  format(router.HTTP_ORGINAZATION_GENEXTSETTLEMENTLIST, salesOrgId);
