/*
 * Takes a product that a manager sends, checks it and turns it into a catalogue article. `save`
 * does the work: it settles rights, the earlier version, the seller and the product code before it
 * builds anything, and the helpers translate units and parameters. A refusal throws, and the
 * article is kept in the last step, so a refused request changes nothing.
 */
import { router } from '../../app/router';
import type { NewProduct } from '../../records/newProduct';
import type { Unit } from '../../records/unit';
import { checkRight } from '../asker';
import { type Call, type Endpoint, post, refuse } from '../endpoints';
import type { Shop } from '../people/company';
import type { World } from '../world';
import { freeProductId, keepArticle, soldIn } from './allArticles';
import { type Article, article } from './articles';
import { classPath } from './classes';
import { templates } from './specTemplates';
import { findUnit } from './units';

/** What managers have added to the catalogue, the latest first. */
export const seed = () => [] as Article[];

/** How much of a new product its first delivery brings into the warehouse. */
const FIRST_STOCK = 100;

/** The unit that will sell it: that of the chosen organisation, else the manager's own. */
function sellerOf({ world, asker }: Call<unknown>, orgId?: number): Shop {
  // An organisation that is named but not found in the manager's company is refused, with no
  // fallback. Only without one does the choice go to his own unit, then to the company's first.
  const { corpId, bizId } = asker.account.user;
  const units = world.company.companies.find((one) => one.corpId === corpId)?.units ?? [];
  const seller = orgId
    ? units.find(({ saleOrgId }) => saleOrgId === orgId)
    : (units.find((shop) => shop.bizId === bizId) ?? units[0]);
  if (!seller) throw refuse('所属组织不存在');
  return seller;
}

function unitOf(world: World, wanted: number | undefined): Unit {
  const { id, name: cName, unitPrecision, unitRoundType } = findUnit(world, wanted);
  return { id, cName, unitPrecision, unitRoundType };
}

function auxUnitOf(world: World, { oProductAuxUnit }: NewProduct) {
  if (!oProductAuxUnit) return undefined;
  const { iUnitId, iConversionRate } = oProductAuxUnit;
  // Unit and rate go together; a rate of 0 counts as missing.
  if (!iUnitId || !iConversionRate) throw refuse('请同时填写销售数量单位和换算率');
  return { oUnit: unitOf(world, iUnitId), iConversionRate };
}

function parametersOf({ iPSPTemplateId, lsProductParameters }: NewProduct) {
  const template = templates.find(({ id }) => id === iPSPTemplateId);
  const known = template?.lsParamGroups?.flatMap(({ lsParams = [] }) => lsParams) ?? [];
  // Names come from the template, matched by id. Parameters it doesn't know and empty values are
  // dropped, so without a template the list is empty.
  return lsProductParameters.flatMap(({ id, cParamValue }) => {
    const parameter = known.find((one) => one.id === id);
    return parameter && cParamValue ? [{ cName: parameter.cName, cParamValue }] : [];
  });
}

function save(call: Call<{ newProduct: string }>): void {
  checkRight(call.asker, 'manager', 'commodityEdit');
  const sent = JSON.parse(call.body.newProduct) as NewProduct;
  // Putting a product on sale takes a second right beyond that of editing.
  if (sent.iStatus === 1) checkRight(call.asker, 'manager', 'productPulish');
  // An id means an edit, and only products added by managers can be found here; any other id is
  // refused.
  const before = sent.id ? call.world.newProducts.find(({ id }) => id === sent.id) : undefined;
  if (sent.id && !before) throw refuse('商品不存在');
  const { cCode, cName, cBarCode, oProductSub, iMinOrderQuantity, lsSecondaryClasses = [], lsAlbums = [] } = sent;
  if (!cCode || !cName) throw refuse('请填写商品编码和名称');
  const { bizId } = sellerOf(call, sent.orgId);
  // Codes need to be unique within the selling unit only. The earlier version is left out, so an
  // edit may keep its own code.
  if (soldIn(call.world, bizId).some((one) => one !== before && one.cCode === cCode))
    throw refuse(`商品编码${cCode}已存在`);

  const oUnit = unitOf(call.world, sent.oUnit?.id);
  // An edit keeps its id; a new product gets a free one. Secondary classes go before the main one,
  // since the manager's view reads the last class id as the main class. The whole sent record is
  // kept as `internal`, from which that view takes what the article itself doesn't hold.
  const added = article(
    {
      id: before?.id ?? freeProductId(),
      name: cName,
      classPath: '',
      brand: '',
      shape: '',
      unit: oUnit.cName,
      price: sent.fSalePrice ?? 0,
      stock: FIRST_STOCK,
      product: {
        cCode,
        cBarCode,
        oUnit,
        oProductSub: oProductSub ?? {},
        iMinOrderQuantity,
        iStatus: sent.iStatus,
        classIds: [...lsSecondaryClasses, sent.oProductClass].flatMap((one) => classPath(call.world, one?.id)),
        lsProductParameters: parametersOf(sent),
        imgUrl: lsAlbums[0]?.imgUrl,
        lsAlbums,
        internal: sent,
      },
      sku: { cBarCode, iMinOrderQuantity, imgUrl: lsAlbums[0]?.imgUrl, oProductAuxUnit: auxUnitOf(call.world, sent) },
    },
    bizId,
  );
  keepArticle(call.world, added);
}

export const endpoints: Endpoint[] = [post(router.HTTP_PRODUCT_UPDATEPRODUCT, save)];
