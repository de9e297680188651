/*
 * Lists a company's products for its managers and shows one of them in full. Both requests check
 * the asker's rights first, then take offers from the catalogue and convert them with `toProduct`,
 * so prices and stock follow the same rules as in the shop. The list adds the organisation and
 * total stock; the single product also gets internal data, its template and its classes. Nothing
 * is stored here.
 */
import { router } from '../../app/router';
import { sum } from '../../records/decimal';
import { checkRight } from '../asker';
import { type Call, type Endpoint, get, post } from '../endpoints';
import type { Article } from './articles';
import { description } from './catalogue';
import { findOffer, type Offer, offersOf, toProduct } from './offers';
import { pageOf, parametersOf, toRow } from './productLists';
import { templates } from './specTemplates';

/** The goods as a supplier's staff see them: they follow from the catalogue. */
export const seed = () => ({});

const organisationOf = ({ shop }: Offer): string => shop.orgName ?? shop.bizName;

function toManagerRow(call: Call, offer: Offer) {
  // The SKUs come from `toProduct` and not from the article, because it takes off what has been
  // ordered. A SKU without a count adds 0.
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

/** What only the supplier knows of a product. */
const internalOf = ({ internal, cCode, id, sales, lsSpecs = [] }: Article): Article['internal'] =>
  internal ?? {
    cERPCode: `ERP-${cCode}`,
    iOrder: id,
    bRecommended: sales > 8800,
    iPSPTemplateId: templates.find(({ cName }) => cName === lsSpecs.map((spec) => spec.cName).join('+'))?.id,
    lsAttachments: [],
  };

/** A product with all that its supplier knows of it. */
function toManaged(call: Call, offer: Offer) {
  const { article } = offer;
  // For a product that a manager saved, this is the record as it was sent; for others it is
  // derived. The template id and secondary classes are taken out because the reply gives them in
  // another form.
  const { iPSPTemplateId, lsSecondaryClasses = [], ...internal } = internalOf(article)!;
  const template = templates.find(({ id }) => id === iPSPTemplateId);
  const { classes } = call.world;
  // The main class stands at the end of `classIds`; saving a product puts the secondary classes
  // before it.
  const productClass = classes.find(({ id }) => id === article.classIds.at(-1));
  const product = toProduct(call, offer);
  // The order of the spreads matters: the product's fields replace internal ones of the same name,
  // and the fields written out below replace both.
  return {
    ...internal,
    ...product,
    iMinOrderQuantity: product.iMinOrderQuantity ?? 1,
    orgName: organisationOf(offer),
    lsSecondaryClasses: lsSecondaryClasses.map((one) => ({
      id: one.id,
      name: classes.find(({ id }) => id === one.id)?.cName,
    })),
    oProductClass: productClass && { id: productClass.id, cName: productClass.cName },
    oPSPTemplate: template && { cName: template.cName },
    lsProductSkus: product.lsProductSkus.map((sku) => ({ ...sku, iMinOrderQuantity: sku.iMinOrderQuantity ?? 1 })),
    oProductAuxUnit: product.oProductAuxUnit ?? product.lsProductSkus[0]?.oProductAuxUnit,
    lsProductParameters: parametersOf(article),
    oProductSub: description(article),
  };
}

export const endpoints: Endpoint[] = [
  post<Call['query'] & { bizSelfProduct?: boolean }>(router.HTTP_PRODUCT_GETMACORPPRODUCTS, (call) => {
    const { bizSelfProduct, status = -1 } = call.body;
    // The two lists need different rights, so the flag is read before the check.
    checkRight(call.asker, 'manager', bizSelfProduct ? 'merchantmanagement' : 'commodityList');
    const goods = offersOf(call)
      .filter(({ article }) => Number(status) === -1 || article.iStatus === Number(status))
      .filter((offer) => !bizSelfProduct || ofMerchants(call, offer));
    return pageOf(call.body, goods, (offer) => toManagerRow(call, offer));
  }),

  get(router.HTTP_PRODUCT_GETCORPPRODUCT, (call) => {
    checkRight(call.asker, 'manager');
    return { product: toManaged(call, findOffer(call, call.query.bizProductId)) };
  }),
];
