import { router } from '../../app/router';
import type { NewProduct } from '../../records/newProduct';
import { checkRight } from '../asker';
import { type Call, type Endpoint, post, refuse } from '../endpoints';
import type { Shop } from '../people/company';
import { unitRecords } from '../tenant/masterData';
import { addArticle, freeProductId, soldIn } from './allArticles';
import { type Article, article } from './articles';
import { classPath } from './classes';
import { templates } from './specTemplates';

/** What managers have added to the catalogue, the latest first. */
export const seed = () => [] as Article[];

/** How much of a new product its first delivery brings into the warehouse. */
const FIRST_STOCK = 100;

/** The unit that will sell it: that of the organisation he has chosen, else his own. */
function sellerOf({ world, asker }: Call<unknown>, orgId?: number): Shop {
  const { corpId, bizId } = asker.account.user;
  const units = world.company.companies.find((one) => one.corpId === corpId)?.units ?? [];
  const seller = orgId
    ? units.find(({ saleOrgId }) => saleOrgId === orgId)
    : (units.find((shop) => shop.bizId === bizId) ?? units[0]);
  if (!seller) throw refuse('所属组织不存在');
  return seller;
}

/** A number that may be left out; texts that are none are refused. */
function amount(name: string, value: number | string | undefined, least = 0): number | undefined {
  if (value === undefined) return undefined;
  if (typeof value !== 'number' || value < least) throw refuse(`${name}不正确`);
  return value;
}

function unitOf(id: number | undefined) {
  const found = unitRecords().find((one) => one.id === id);
  if (!found) throw refuse('计量单位不存在');
  const { name: cName, unitPrecision, unitRoundType } = found;
  return { id: found.id, cName, unitPrecision, unitRoundType };
}

function auxUnitOf({ oProductAuxUnit }: NewProduct) {
  if (!oProductAuxUnit) return undefined;
  const { iUnitId, iConversionRate } = oProductAuxUnit;
  if (!iUnitId || !iConversionRate) throw refuse('请同时填写销售数量单位和换算率');
  return { oUnit: unitOf(iUnitId), iConversionRate: amount('销售数量换算率', iConversionRate, 0.0001)! };
}

function parametersOf({ iPSPTemplateId, lsProductParameters }: NewProduct) {
  const template = templates.find(({ id }) => id === iPSPTemplateId);
  const known = template?.lsParamGroups?.flatMap(({ lsParams }) => lsParams) ?? [];
  return lsProductParameters.flatMap(({ id, cParamValue }) => {
    const parameter = known.find((one) => one.id === id);
    return parameter && cParamValue ? [{ cName: parameter.cName, cParamValue }] : [];
  });
}

function save(call: Call<{ newProduct: string }>): void {
  checkRight(call.asker, 'manager', 'commodityEdit');
  const sent = JSON.parse(call.body.newProduct) as NewProduct;
  if (sent.iStatus === 1) checkRight(call.asker, 'manager', 'productPulish');
  // Nobody changes a product from a phone.
  if (sent.id) throw refuse('商品不存在');
  const { cCode, cName, cBarCode, oProductSub, lsAlbums = [] } = sent;
  if (!cCode || !cName) throw refuse('请填写商品编码和名称');
  const { bizId } = sellerOf(call, sent.orgId);
  if (soldIn(call.world, bizId).some((one) => one.cCode === cCode)) throw refuse(`商品编码${cCode}已存在`);

  const oUnit = unitOf(sent.oUnit?.id);
  const iMinOrderQuantity = amount('起订量', sent.iMinOrderQuantity);
  const { cERPCode, iOrder, bRecommended, iPSPTemplateId, lsSecondaryClasses, lsAttachments } = sent;
  const added = article(
    {
      id: freeProductId(),
      name: cName,
      classPath: '',
      brand: '',
      shape: '',
      unit: oUnit.cName,
      price: amount('销售价格', sent.fSalePrice) ?? 0,
      stock: FIRST_STOCK,
      product: {
        cCode,
        cBarCode,
        oUnit,
        oProductSub,
        iMinOrderQuantity,
        iStatus: sent.iStatus,
        classIds: classPath(call.world, sent.oProductClass?.id),
        lsProductParameters: parametersOf(sent),
        imgUrl: lsAlbums[0]?.imgUrl,
        lsAlbums,
        internal: { cERPCode, iOrder, bRecommended, iPSPTemplateId, lsSecondaryClasses, lsAttachments },
      },
      sku: { cBarCode, iMinOrderQuantity, imgUrl: lsAlbums[0]?.imgUrl, oProductAuxUnit: auxUnitOf(sent) },
    },
    bizId,
  );
  addArticle(call.world, added);
}

export const endpoints: Endpoint[] = [post(router.HTTP_PRODUCT_UPDATEPRODUCT, save)];
