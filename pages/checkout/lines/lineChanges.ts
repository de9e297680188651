import { getGUID } from '../../../app/utils';
import { FloatCalc, type Numeric } from '../../../records/decimal';
import type { Order, OrderDetail, OrderDetailGroup } from '../../../records/order';
import { lineTotal, type OrderSku, tierPrice } from '../../../records/product';
import { countedIn, type Unit } from '../../../records/unit';
import type { PickedProduct } from '../../../services/pickers/products/pickProducts';
import { pick } from '../headParts';
import type { EditedPackage } from '../subScreens';

/** Changes a line. It becomes another record: its row on the screen knows by that when to be drawn again. */
export function changeLine(order: Order, idKey: string, change: (line: OrderDetail) => void): void {
  order.oOrderDetails = order.oOrderDetails.map((line) => {
    if (line.idKey !== idKey) return line;
    const changed = { ...line };
    change(changed);
    return changed;
  });
}

/** Takes lines out of an order and answers them. Its gifts are to be found anew. */
export function removeLines(order: Order, idKeys: ReadonlySet<string>): OrderDetail[] {
  const removed = order.oOrderDetails.filter(({ idKey }) => idKeys.has(idKey));
  order.oOrderDetails = order.oOrderDetails.filter(({ idKey }) => !idKeys.has(idKey));
  order.bClearGiveaway = true;
  return removed;
}

/** Makes more or fewer sets of a package: its lines grow with it. */
export function setPackageCount(order: Order, index: number, count: Numeric): void {
  const groups = order.oOrderDetailGroups ?? [];
  const before = groups.find((group) => group.index === index)?.iGroupQuantity || 1;
  const scaled = (quantity: Numeric, unit: Unit | undefined) =>
    countedIn(unit, FloatCalc.divide(FloatCalc.mult(quantity, count), before));
  const scaledLine = (line: OrderDetail): OrderDetail => {
    const { iQuantity, iAuxUnitQuantity, oSKU } = line;
    return {
      ...line,
      iQuantity: scaled(iQuantity, oSKU.oProduct.oUnit),
      iAuxUnitQuantity: iAuxUnitQuantity && scaled(iAuxUnitQuantity, oSKU.oProductAuxUnit?.oUnit),
    };
  };
  order.oOrderDetails = order.oOrderDetails.map((line) => (line.iGroupIndex === index ? scaledLine(line) : line));
  order.oOrderDetailGroups = groups.map((group) =>
    group.index === index ? { ...group, iGroupQuantity: count } : group,
  );
  order.bClearGiveaway = true;
}

/** One new line for every SKU that has been picked. */
const convertProduct = (products: PickedProduct[]): OrderDetail[] =>
  products.flatMap(({ lsProductSkus, oUnit, saleOrgId, salesOrgId, ...product }) =>
    lsProductSkus.map(({ id, unit, saleOrgId: skuOrgId, ...sku }) => {
      // What is picked into an order may come from another supplier than the order's own.
      const orgId = skuOrgId ?? saleOrgId ?? salesOrgId ?? undefined;
      return {
        ...structuredClone({ ...product, ...sku }),
        idKey: getGUID(),
        bNewOrderDetail: true,
        cOrderProductType: sku.cOrderProductType ?? 'SALE',
        iSKUId: id,
        cProductName: product.cName,
        cProductCode: product.cCode,
        cSkuCode: sku.cCode,
        cProductImgUrl: product.imgUrl,
        cProductUnitName: unit || oUnit?.cName,
        oSKU: structuredClone({ ...sku, id, oProduct: { ...product, oUnit } }) as OrderSku,
        iQuantity: Number(sku.iQuantity),
        iAuxUnitQuantity: sku.iAuxUnitQuantity ? Number(sku.iAuxUnitQuantity) : undefined,
        salesOrgId: orgId,
        saleOrgId: orgId,
      };
    }),
  );

/** Gifts added by hand stand in a group of their own, and every line has a day on which it is sent. */
function mergeOrderGroup(order: Order): void {
  const groups = order.oOrderDetailGroups ?? [];
  let byHand = groups.find(({ bUserAddGiveawayGroup }) => bUserAddGiveawayGroup);
  for (const line of order.oOrderDetails) {
    if (!line.dSendDate && order.dSendDate) line.dSendDate = order.dSendDate;
    if (!line.bUserAddGiveaway) continue;
    if (!byHand) {
      byHand = { bUserAddGiveawayGroup: true, cApportionName: '手工赠品', index: groups.length + 1 };
      order.oOrderDetailGroups = [...groups, byHand];
    }
    line.iGroupIndex = byHand.index;
  }
}

export function addProducts(order: Order, products: PickedProduct[]): void {
  order.oOrderDetails = [...order.oOrderDetails, ...convertProduct(products)];
  mergeOrderGroup(order);
  order.bClearGiveaway = true;
}

function packageLines({ index }: OrderDetailGroup, { lsProes }: EditedPackage): OrderDetail[] {
  return lsProes.flatMap(({ oProduct: { lsProductSkus, ...product } }) =>
    lsProductSkus.map((sku) => ({
      idKey: getGUID(),
      cOrderProductType: 'SALE',
      iSKUId: sku.id,
      iProductId: product.id,
      oSKU: { ...sku, oProduct: product },
      cProductName: product.cName,
      cProductCode: product.cCode,
      cErpCode: product.cERPCode,
      cProductImgUrl: product.imgUrl,
      cProductUnitName: product.oUnit?.cName,
      cProductAuxUnitName: sku.oProductAuxUnit?.oUnit?.cName ?? '',
      cSpecDescription: sku.cSpecDescription,
      iQuantity: sku.iQuantity,
      iAuxUnitQuantity: sku.iAuxUnitQuantity,
      iConversionRate: sku.oProductAuxUnit?.iConversionRate,
      iMinOrderQuantity: sku.iMinOrderQuantity,
      fSalePrice: sku.fSalePrice,
      fTransactionPrice: tierPrice(sku, sku.iQuantity),
      fSaleCost: sku.fSaleCost,
      fSalePayMoney: lineTotal(sku, sku.iQuantity),
      iComPreGroupId: sku.iComPreGroupId,
      iGroupIndex: index,
      bizId: sku.bizId,
      bizProductId: sku.bizProductId,
      bizSkuId: sku.bizSkuId,
      saleOrgId: sku.saleOrgId ?? product.saleOrgId,
      salesOrgId: sku.saleOrgId ?? product.saleOrgId,
    })),
  );
}

/** What the user has written on a line, or chosen for it. */
const WRITTEN = [
  ...(['cMemo', 'oOrderDetailDefine', 'detailDefine', 'dSendDate', 'iStockId', 'stockOrgId', 'oStock'] as const),
  ...(['iTransactionTypeId', 'oTransactionType', 'iSaleOrgId', 'cSaleOrgName'] as const),
];

/** Puts a package anew in the place of the one with this line: an order may hold the same package twice. */
export function replacePackage(order: Order, idKey: string | undefined, edited: EditedPackage): void {
  const groups = order.oOrderDetailGroups ?? [];
  const tapped = order.oOrderDetails.find((line) => line.idKey === idKey)?.iGroupIndex;
  const same = groups.filter(({ iComPromotionGroupId }) => iComPromotionGroupId === edited.id);
  const group = same.find(({ index }) => index === tapped) ?? same.at(-1);
  if (!group) return;
  const isOther = ({ iGroupIndex }: OrderDetail) => iGroupIndex !== group.index;
  const before = order.oOrderDetails.filter((line) => !isOther(line) && line.cOrderProductType === 'SALE');
  const lines = packageLines(group, edited).map((line) => {
    const old = before.find(({ iSKUId }) => iSKUId === line.iSKUId);
    if (!old) return line;
    // It is another record, and so are its own fields.
    const { id, idKey: _, ...values } = old.oOrderDetailDefine ?? {};
    return { ...line, ...pick(old, WRITTEN), oOrderDetailDefine: values };
  });
  order.oOrderDetails = [...order.oOrderDetails.filter(isOther), ...lines];
  order.oOrderDetailGroups = groups.map((one) =>
    one === group ? { ...group, iGroupQuantity: edited.iGroupQuantity } : one,
  );
  order.bClearGiveaway = true;
}
