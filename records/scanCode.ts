import { FloatCalc, type Numeric, sum } from './decimal';
import type { Product, ProductSku, SkuLineItem } from './product';

type SkuToOrder = Pick<
  ProductSku,
  'iMinOrderQuantity' | 'oProductAuxUnit' | 'bizId' | 'bizProductId' | 'iProductId' | 'saleOrgId'
>;

/** A SKU that carries a code. */
export interface CodeSku extends SkuToOrder {
  id: number;
  oProduct?: Pick<Product, 'cCode' | 'cName'>;
  lsSkuSpecItems?: { oSpec?: { cName: string }; cSpecItemName: string }[] | null;
  /** The one that the user has picked. */
  ischeck?: boolean;
}

/** A scanned barcode, as the phone keeps it, with the SKU that it stands for once that is known. */
export interface ScanCode extends SkuToOrder {
  barcode: string;
  count: Numeric;
  /** Who scanned it; a manager also by the customer for whom he did. */
  userName: string;
  /** The customer and the supplier for whom the phone keeps what it stands for. */
  trade?: string;
  iSKUId?: number;
  salesOrgId?: number;
  /** It can't be ordered unless the user does something about it. */
  hasError?: boolean;
  message?: string;
  /** Several SKUs carry it. */
  hasChoose?: boolean;
  chooseSource?: CodeSku[];
}

/** So many codes are to be ordered before further ones are scanned. */
export const MOST_CODES = 200;

export const isPlainCode = (text: string): boolean => /^[a-z\d]+$/i.test(text);

export const codesOf = (codes: ScanCode[], userName?: string): ScanCode[] =>
  userName ? codes.filter((code) => code.userName === userName) : [];

/** What a code stands for holds between one customer and one supplier: for others it is as it was scanned. */
export const codesFor = (trade: string, codes: ScanCode[]): ScanCode[] =>
  codes.map((code) => {
    const { barcode, count, userName } = code;
    return code.trade === trade ? code : { barcode, count, userName, trade };
  });

/** A code that its user has scanned before counts on. */
export function addCode(codes: ScanCode[], added: ScanCode): ScanCode[] {
  const isSame = ({ barcode, userName }: ScanCode) => barcode === added.barcode && userName === added.userName;
  if (!codes.some(isSame)) return [...codes, added];
  return codes.map((code) => (isSame(code) ? { ...code, count: FloatCalc.add(code.count, added.count) } : code));
}

export const countCodes = (codes: ScanCode[]) => ({
  kinds: codes.length,
  pieces: sum(codes.map(({ count }) => count)),
});

function asSku(code: ScanCode, sku: CodeSku): ScanCode {
  const { id, iMinOrderQuantity, oProductAuxUnit, bizId, bizProductId, iProductId, saleOrgId } = sku;
  return {
    ...code,
    iSKUId: id,
    iMinOrderQuantity,
    oProductAuxUnit,
    bizId,
    bizProductId,
    iProductId,
    saleOrgId,
    salesOrgId: saleOrgId,
  };
}

const withPicked = (skus: CodeSku[], picked?: number): CodeSku[] =>
  skus.map((sku) => ({ ...sku, ischeck: sku.id === picked }));

/**
 * Gives the codes that were asked about their SKUs. What the user has picked before stays while it is there. The codes
 * that need the user stand first from then on.
 */
export function resolveCodes(codes: ScanCode[], found: Map<string, CodeSku[]>, unknown: string): ScanCode[] {
  const resolved = codes.map((code) => {
    const skus = found.get(code.barcode);
    if (!skus || code.hasError) return code;
    if (skus.length === 0) return { ...code, hasError: true, hasChoose: undefined, message: unknown };
    if (code.hasChoose && skus.some(({ id }) => id === code.iSKUId)) return code;
    if (skus.length === 1 && !code.hasChoose) return asSku(code, skus[0]!);
    return { ...code, hasError: true, hasChoose: true, chooseSource: withPicked(skus, code.iSKUId) };
  });
  return [...resolved.filter(({ hasError }) => hasError), ...resolved.filter(({ hasError }) => !hasError)];
}

/** The user has picked the SKU that a code stands for. */
export const pickSku = (codes: ScanCode[], barcode: string, sku: CodeSku): ScanCode[] =>
  codes.map((code) => {
    if (code.barcode !== barcode) return code;
    const chooseSource = withPicked(code.chooseSource ?? [], sku.id);
    return { ...asSku(code, sku), hasError: undefined, message: undefined, chooseSource };
  });

function toLine(code: ScanCode, openAuxUnit: boolean): SkuLineItem {
  const { iSKUId, count, bizId, bizProductId, iProductId, saleOrgId, oProductAuxUnit } = code;
  const line = { iSKUId: iSKUId!, iQuantity: count, bizId, bizProductId, iProductId, saleOrgId, salesOrgId: saleOrgId };
  if (!openAuxUnit || !oProductAuxUnit?.iConversionRate) return line;
  return { ...line, iAuxUnitQuantity: FloatCalc.divide(count, oProductAuxUnit.iConversionRate) };
}

/** What can be ordered of the codes, and which of them are to be asked about first. */
export function sortCodes(codes: ScanCode[], openAuxUnit: boolean) {
  const right = codes.filter(({ hasError }) => !hasError);
  return {
    barcodes: right.map(({ barcode }) => barcode),
    hasErrors: right.length < codes.length,
    lines: right.filter(({ iSKUId }) => iSKUId).map((code) => toLine(code, openAuxUnit)),
  };
}
