import { rest } from '../../../../app/rest';
import { format, router } from '../../../../app/router';
import { chooseEntry } from '../../../../services/pickers/smartSelect/chooseEntry';
import { showError, texts } from '../../../../services/ui';

const t = texts('pages', 'returnSellers');

/** A business of the supplier's. Those of type 1 have sales organisations. */
export interface Seller {
  id: number;
  name: string;
  bizType?: number;
}

export interface Organisation {
  id: number;
  name: string;
}

/** How the function of selling is called in addresses. */
const SALES = 2;

const organisationsOf = (bizId: number) => format(router.HTTP_ORGINAZATION_GENEXTORGLIST, bizId, SALES);

/** From whom a new return starts: the first business, and the first of its organisations. */
export async function firstSeller(): Promise<{ seller?: Seller; organisation?: Organisation } | undefined> {
  const sellers = await rest.getJSON<Seller[] | null>({
    url: router.HTTP_ORGINAZATION_GETLIST,
    params: { pageIndex: 1, pageSize: 99999 },
    isAwaited: true,
    error: showError,
  });
  const seller = sellers?.data?.[0];
  if (seller?.bizType !== 1) return sellers && { seller };
  const organisations = await rest.getJSON<Organisation[] | null>({
    url: organisationsOf(seller.id),
    error: showError,
  });
  return { seller, organisation: organisations?.data?.[0] };
}

export const chooseSeller = async (chosen?: number): Promise<Seller | undefined> =>
  (
    await chooseEntry<Seller>({
      pageTitle: t('选择商家'),
      serverUrl: router.HTTP_ORGINAZATION_GETLIST,
      fieldValue: 'id',
      fieldName: 'name',
      selectValue: chosen,
    })
  )?._data;

export const chooseOrganisation = async (bizId: number, chosen?: number): Promise<Organisation | undefined> =>
  (
    await chooseEntry<Organisation>({
      pageTitle: t('选择销售组织'),
      serverUrl: organisationsOf(bizId),
      fieldValue: 'id',
      fieldName: 'name',
      selectValue: chosen,
    })
  )?._data;
