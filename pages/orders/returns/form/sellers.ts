import { rest } from '../../../../app/rest';
import { router } from '../../../../app/router';
import { fetchSellers, hasSalesOrgs, type Seller, salesOrgsUrl } from '../../../../services/business/sellers';
import { chooseEntry } from '../../../../services/pickers/smartSelect/chooseEntry';
import { showError, texts } from '../../../../services/ui';

const t = texts('pages', 'sellers');

export interface Organisation {
  id: number;
  name: string;
}

/** What a return says of the organisation that sells, or that there is none. */
export const organisationFields = (organisation?: Organisation) => ({
  salesOrgId: organisation && Number(organisation.id),
  salesOrgName: organisation?.name,
  salesOrg: organisation && { name: organisation.name },
});

/** With which of a seller's organisations a return begins. */
export async function firstOrganisation(seller: Seller): Promise<Organisation | undefined> {
  if (!hasSalesOrgs(seller)) return undefined;
  const organisations = await rest.getJSON<Organisation[] | null>({
    url: salesOrgsUrl(seller.id),
    isAwaited: true,
    error: showError,
  });
  return organisations?.data?.[0];
}

/** From whom a new return starts: the first business, and the first of its organisations. */
export async function firstSeller(): Promise<{ seller?: Seller; organisation?: Organisation } | undefined> {
  const sellers = await fetchSellers();
  const seller = sellers?.[0];
  return seller ? { seller, organisation: await firstOrganisation(seller) } : sellers && {};
}

export const chooseSeller = async (chosen?: number): Promise<Seller | undefined> =>
  (
    await chooseEntry<Seller>({
      pageTitle: t('选择商家'),
      serverUrl: router.HTTP_ORGINAZATION_GETLIST,
      fieldName: 'name',
      selectValue: chosen,
    })
  )?._data;

export const chooseOrganisation = async (bizId: number, chosen?: number): Promise<Organisation | undefined> =>
  (
    await chooseEntry<Organisation>({
      pageTitle: t('选择销售组织'),
      serverUrl: salesOrgsUrl(bizId),
      fieldName: 'name',
      selectValue: chosen,
    })
  )?._data;
