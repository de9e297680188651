import { router } from '../../app/router';
import { sum } from '../../records/decimal';
import { checkRight } from '../asker';
import { type Call, type Endpoint, post } from '../endpoints';
import { type Offer, offersOf, toProduct } from './offers';
import { pageOf, toRow } from './productLists';

/** The goods as a supplier's staff see them: they follow from the catalogue. */
export const seed = () => ({});

export const organisationOf = ({ shop }: Offer): string => shop.orgName ?? shop.bizName;

function toManagerRow(call: Call, offer: Offer) {
  const { lsProductSkus } = toProduct(call, offer);
  return {
    ...toRow(call)(offer),
    orgName: organisationOf(offer),
    lInventoryCount: sum(lsProductSkus.map(({ lInventoryCount = 0 }) => lInventoryCount)),
  };
}

/** What others sell through the company; its own unit comes first. */
const ofMerchants = ({ world, asker }: Call, { shop }: Offer): boolean =>
  world.company.companies.find(({ corpId }) => corpId === asker.account.user.corpId)?.units[0]?.bizId !== shop.bizId;

export const endpoints: Endpoint[] = [
  post<Call['query'] & { bizSelfProduct?: boolean }>(router.HTTP_PRODUCT_GETMACORPPRODUCTS, (call) => {
    const { bizSelfProduct, status = -1 } = call.body;
    checkRight(call.asker, 'manager', bizSelfProduct ? 'merchantmanagement' : 'commodityList');
    const goods = offersOf(call)
      .filter(({ article }) => Number(status) === -1 || article.iStatus === Number(status))
      .filter((offer) => !bizSelfProduct || ofMerchants(call, offer));
    return pageOf(call.body, goods, (offer) => toManagerRow(call, offer));
  }),
];
