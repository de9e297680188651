import { getGUID } from '../../../../app/utils';
import { FloatCalc, type Numeric } from '../../../../records/decimal';
import type {
  ReturnableLine,
  ReturnableSku,
  SaleReturn,
  SaleReturnDetail,
  SaleReturnPrice,
  SaleReturnSource,
} from '../../../../records/saleReturn';
import type { PickedProduct } from '../../../../services/pickers/products/pickProducts';
import { lineAmount, withQuantity } from './amounts';

/** The lines that stand together: those of one delivery, or of one product where goods have no source. */
export interface ReturnEntry {
  key: string;
  /** What comes back for a delivery's lines. */
  block?: SaleReturnPrice;
  lines: SaleReturnDetail[];
}

export function toEntries({
  cSaleReturnSourceType,
  oSaleReturnPrices,
  oSaleReturnDetails: lines,
}: SaleReturn): ReturnEntry[] {
  if (cSaleReturnSourceType !== 'NONE') {
    return oSaleReturnPrices.map((block) => ({
      key: block.cVoucherNo ?? '',
      block,
      lines: lines.filter(({ cDeliveryNo }) => cDeliveryNo === block.cVoucherNo),
    }));
  }
  const entries = new Map<string, ReturnEntry>();
  for (const line of lines) {
    const key = `${line.iProductId}/${line.bizId}`;
    const entry = entries.get(key);
    if (entry) entry.lines.push(line);
    else entries.set(key, { key, lines: [line] });
  }
  return [...entries.values()];
}

/** Takes over a return from the server: every line has a key, a price and a quantity, and no list is missing. */
export function openReturn(saleReturn: SaleReturn): SaleReturn {
  const { oAttachments = [], oSaleReturnPrices = [], oSaleReturnDetails = [] } = saleReturn;
  return {
    ...saleReturn,
    oAttachments,
    oSaleReturnPrices,
    oSaleReturnDetails: oSaleReturnDetails.map((line) => ({
      ...line,
      idkey: line.idkey || getGUID(),
      fTransactionPrice: line.fTransactionPrice ?? line.fSalePrice ?? 0,
      fReturnQuantity: line.fReturnQuantity ?? 0,
    })),
  };
}

/** How much of which goods is given back. */
export const quantitiesIn = ({ oSaleReturnDetails }: SaleReturn) =>
  oSaleReturnDetails.map((line) => [line.iDeliveryDetailId, line.iSKUId, Number(line.fReturnQuantity)]);

const withLines = (saleReturn: SaleReturn, oSaleReturnDetails: SaleReturnDetail[]): SaleReturn => ({
  ...saleReturn,
  oSaleReturnDetails,
});

/** The return with one of its lines changed. */
export const changeLine = (
  saleReturn: SaleReturn,
  idkey: string,
  change: (line: SaleReturnDetail) => SaleReturnDetail,
): SaleReturn =>
  withLines(
    saleReturn,
    saleReturn.oSaleReturnDetails.map((line) => (line.idkey === idkey ? change(line) : line)),
  );

/** Takes lines out. What comes back for a delivery goes with the last of its lines. */
export function removeLines(saleReturn: SaleReturn, idkeys: ReadonlySet<string>): SaleReturn {
  const left = saleReturn.oSaleReturnDetails.filter(({ idkey }) => !idkeys.has(idkey));
  const isLeft = ({ cVoucherNo }: SaleReturnPrice) => left.some(({ cDeliveryNo }) => cDeliveryNo === cVoucherNo);
  return { ...withLines(saleReturn, left), oSaleReturnPrices: saleReturn.oSaleReturnPrices.filter(isLeft) };
}

/** Goods of another source, or of another seller, can't stay. */
export const emptied = (saleReturn: SaleReturn, cSaleReturnSourceType?: SaleReturnSource): SaleReturn => ({
  ...saleReturn,
  cSaleReturnSourceType: cSaleReturnSourceType ?? saleReturn.cSaleReturnSourceType,
  oSaleReturnDetails: [],
  oSaleReturnPrices: [],
});

/** What is left of a delivery's goods, or of a SKU in all deliveries. */
export const leftOf = ({ iSendQuantity, fSaleReturnQuantity }: ReturnableSku): number =>
  Number(FloatCalc.sub(iSendQuantity, fSaleReturnQuantity ?? 0));

/**
 * What can be given back of a SKU, delivery by delivery, while a saved return is changed. What that one holds of it
 * isn't gone yet, though the server counts it so, and may leave out the whole line.
 */
export function withSaved(found: ReturnableLine[], saved: SaleReturnDetail[]): ReturnableLine[] {
  const lines = new Map(found.map((line) => [line.id, line]));
  for (const { iDeliveryDetailId: id, cDeliveryNo, fSendQuantity, fAlreadyQuantity, ...line } of saved) {
    if (!id || !cDeliveryNo || fSendQuantity === undefined) continue;
    lines.set(id, {
      ...line,
      fTransactionPrice: line.oldfTransactionPrice ?? line.fTransactionPrice,
      iSendQuantity: fSendQuantity,
      ...lines.get(id),
      id,
      cDeliveryNo,
      fSaleReturnQuantity: fAlreadyQuantity ?? 0,
    });
  }
  return [...lines.values()];
}

/** How much of a delivery's line is to be given back. Nothing entered is none of it. */
export interface PickedLine {
  line: ReturnableLine;
  quantity: string;
}

function newLine({ line, quantity }: PickedLine): SaleReturnDetail {
  const { id, iSendQuantity, fSaleReturnQuantity, oSKU, ...goods } = line;
  return withQuantity(
    {
      ...goods,
      idkey: getGUID(),
      iDeliveryDetailId: id,
      fReturnQuantity: quantity,
      fSendQuantity: iSendQuantity,
      fSaleReturnQuantity,
      ...(oSKU && { oSKU, bizProductId: oSKU.bizProductId, bizSkuId: oSKU.bizSkuId, bizId: oSKU.bizId }),
    },
    quantity,
  );
}

/** Takes over what was picked of the goods that have been delivered. Lines that weren't looked at stay as they are. */
export function takePicked(saleReturn: SaleReturn, picked: PickedLine[]): SaleReturn {
  const bySource = new Map(picked.map((one) => [one.line.id, one]));
  const kept = saleReturn.oSaleReturnDetails.flatMap((line) => {
    const own = bySource.get(line.iDeliveryDetailId!);
    if (!own) return [line];
    return own.quantity === '' ? [] : [withQuantity(line, own.quantity)];
  });
  const isNew = ({ line, quantity }: PickedLine) =>
    quantity !== '' && !saleReturn.oSaleReturnDetails.some(({ iDeliveryDetailId }) => iDeliveryDetailId === line.id);
  return withLines(saleReturn, [...kept, ...picked.filter(isNew).map(newLine)]);
}

/** Adds goods without a source. More of the same goods makes their line larger. */
export function addProducts(saleReturn: SaleReturn, products: PickedProduct[]): SaleReturn {
  const lines = [...saleReturn.oSaleReturnDetails];
  for (const { lsProductSkus, ...product } of products) {
    for (const sku of lsProductSkus) {
      const index = lines.findIndex(
        ({ bizProductId, bizId, oSKU }) =>
          bizProductId === product.bizProductId && bizId === product.bizId && oSKU?.id === sku.id,
      );
      const before = lines[index];
      if (before) lines[index] = withQuantity(before, FloatCalc.add(before.fReturnQuantity, sku.iQuantity));
      else lines.push(productLine(product, sku));
    }
  }
  return withLines(saleReturn, lines);
}

function productLine(
  product: Omit<PickedProduct, 'lsProductSkus'>,
  sku: PickedProduct['lsProductSkus'][number],
): SaleReturnDetail {
  const price: Numeric = sku.fSalePrice ?? product.fSalePrice ?? 0;
  const { oUnit, isAuxUnitOrder, imgUrl } = product;
  const line = withQuantity(
    {
      idkey: getGUID(),
      iProductId: product.iProductId,
      bizProductId: product.bizProductId,
      bizId: product.bizId,
      salesOrgId: product.salesOrgId ?? undefined,
      iSKUId: sku.id,
      bizSkuId: sku.bizSkuId,
      oSKU: { ...sku, oProduct: { oUnit, isAuxUnitOrder, imgUrl } },
      cProductCode: sku.cCode,
      cProductName: product.cName,
      cProductImgUrl: imgUrl,
      cSpecDescription: sku.cSpecDescription,
      cProductUnitName: oUnit?.cName,
      cProductAuxUnitName: sku.oProductAuxUnit?.oUnit?.cName,
      iConversionRate: sku.oProductAuxUnit?.iConversionRate,
      fSalePrice: price,
      fTransactionPrice: price,
      fSalePayMoney: 0,
      fReturnQuantity: sku.iQuantity,
    },
    sku.iQuantity,
  );
  return { ...line, fSalePayMoney: lineAmount(line) };
}
