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
  /** Who scanned it. */
  userName: string;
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
 * Gives the codes that were asked about their SKUs. What the user has picked before stays. The codes that need the
 * user stand first from then on.
 */
export function resolveCodes(codes: ScanCode[], found: Map<string, CodeSku[]>, unknown: string): ScanCode[] {
  const resolved = codes.map((code) => {
    const skus = found.get(code.barcode);
    if (!skus || code.hasChoose || code.hasError) return code;
    if (skus.length === 0) return { ...code, hasError: true, message: unknown };
    if (skus.length === 1) return asSku(code, skus[0]!);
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

/** What can be ordered of the codes, and what has to be found out first. */
export function sortCodes(codes: ScanCode[], openAuxUnit: boolean) {
  const right = codes.filter(({ hasError }) => !hasError);
  return {
    /** Codes without a fault, whether their SKU is known or not. */
    barcodes: right.map(({ barcode }) => barcode),
    isResolved: right.every(({ iSKUId }) => iSKUId),
    hasErrors: right.length < codes.length,
    lines: right.filter(({ iSKUId }) => iSKUId).map((code) => toLine(code, openAuxUnit)),
  };
}
