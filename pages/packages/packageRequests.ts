import { unmasked } from '../../app/reply';
import { rest } from '../../app/rest';
import { router } from '../../app/router';
import type { ComGroup } from '../../records/comGroup';
import type { Envelope } from '../../records/envelope';
import { unitSettings } from '../../services/goods/unitSettings';
import type { PackageLine } from '../checkout/subScreens';
import { PackageChoice } from './PackageChoice';

/** A product as its supplier's shop sells it. */
export interface ProductInShop {
  id: string;
  bizId: string;
  saleOrgId: string;
}

export type PackageHead = Pick<ComGroup, 'id' | 'cName'>;

/**
 * Nothing when there is no such package, or when its goods aren't known any more. Hidden prices still add up: the screens
 * mask them themselves.
 */
function toChoice(reply?: Envelope<ComGroup | null>): PackageChoice | undefined {
  const record = reply && unmasked(reply);
  const isKnown = record?.lsProes?.every(({ oProduct }) => oProduct?.lsProductSkus);
  return record && isKnown ? new PackageChoice(record, unitSettings()) : undefined;
}

/** The packages in which a product is offered. */
export async function fetchPackages({ id, bizId, saleOrgId }: ProductInShop): Promise<PackageHead[] | undefined> {
  const reply = await rest.getJSON<PackageHead[] | null>({
    url: router.HTTP_SHOPPINGCART_GETCOMPREGROUPS,
    params: { iProductId: id, bizId, saleOrgId },
    isAwaited: true,
  });
  return reply && (reply.data ?? []);
}

export const fetchOffered = async (iComGroupID: number, { bizId, saleOrgId }: ProductInShop) =>
  toChoice(
    await rest.getJSON<ComGroup | null>({
      url: router.HTTP_SHOPPINGCART_GETCOMGROUPDETAIL,
      params: { iComGroupID, bizId, saleOrgId },
      isAwaited: true,
    }),
  );

/** A package as it stands in the cart. */
export const fetchFromCart = async (iComGroupID: string) =>
  toChoice(
    await rest.getJSON<ComGroup | null>({
      url: router.HTTP_SHOPPINGCART_GETCARTCOMGROUPINFO,
      params: { iComGroupID },
      isAwaited: true,
    }),
  );

/** A package as an order holds it in the given lines. */
export const fetchOrdered = async (orderdetails: PackageLine[]) =>
  toChoice(
    await rest.postData<ComGroup | null>({
      url: router.HTTP_SHOPPINGCART_GETORDERDETAILCOMGROUPINFO,
      params: { orderdetails },
      isRead: true,
    }),
  );
