import {
  fieldsOfLine,
  fieldsOnDocument,
  type OrderDefinitions,
  valueOnReturnLine,
  valuesOfOrder,
} from '../../../../records/defines';
import type { SaleReturn, SaleReturnDetail } from '../../../../records/saleReturn';
import { withFileName } from '../../../../services/pickers/useDefines/definedText';
import type { DefineValues } from '../../../../services/pickers/useDefines/fields';
import type { DefineConditions } from '../../detail/definedTexts';

/** The fields that the tenant has defined for returns, and who fills them in. */
export interface DefineRules extends OrderDefinitions, Pick<DefineConditions, 'side' | 'hasStocks'> {}

export const headerFields = ({ header, side }: DefineRules) => fieldsOnDocument(header, side === 'company');

/** Those of all lines: `fieldsOfLine` tells which of them one has. */
const bodyFields = ({ body, side }: DefineRules) => fieldsOnDocument(body, side === 'company');

export const headerValues = ({ saleReturnDefine }: SaleReturn, rules: DefineRules): Record<string, unknown> =>
  valuesOfOrder(headerFields(rules), saleReturnDefine);

/** The values of a line, with its warehouse. */
export function lineValues(line: SaleReturnDetail, rules: DefineRules): DefineValues {
  const { idkey, iSKUId, iStockId, oStock } = line;
  const entered = line.saleReturnDetailDefine as DefineValues | undefined;
  const warehouse = rules.hasStocks && iStockId && { iStockId, stock: { id: iStockId, name: oStock?.cName ?? '' } };
  return {
    ...valuesOfOrder(fieldsOfLine(bodyFields(rules), line), { ...warehouse, ...entered }),
    // The supplier may have changed it since.
    ...(Number(entered?.stock?.id) !== Number(iStockId) && warehouse),
    idkey,
    iSKUId,
  };
}

/** What the list says of a line. */
export function lineText(line: SaleReturnDetail, rules: DefineRules): string {
  const stored = line.saleReturnDetailDefine ?? {};
  const values = bodyFields(rules).map((field) =>
    withFileName(String(valueOnReturnLine(field, stored) || ''), field.fieldType),
  );
  return [...values, rules.hasStocks && line.iStockId && line.oStock?.cName].filter(Boolean).join(';');
}

/** Takes over what has been entered for a line. Its warehouse comes back without the organisation, unless it is another. */
export function takeLineValues(line: SaleReturnDetail, entered: DefineValues): SaleReturnDetail {
  const { stock } = entered;
  const isOther = stock && Number(stock.id) !== line.iStockId;
  return {
    ...line,
    saleReturnDetailDefine: entered,
    ...(isOther && { iStockId: Number(stock.id), stockOrgId: stock.stockOrgId, oStock: { cName: stock.name } }),
  };
}

/** What has been written of these lines, where they have come without it. */
export function keepLineValues(lines: SaleReturnDetail[], { oSaleReturnDetails }: SaleReturn): SaleReturnDetail[] {
  const written = new Map(
    oSaleReturnDetails.map(({ idkey, saleReturnDetailDefine }) => [idkey, saleReturnDetailDefine]),
  );
  return lines.map((line) => ({
    ...line,
    saleReturnDetailDefine: line.saleReturnDetailDefine ?? written.get(line.idkey),
  }));
}

/** The return with all values that nobody has touched: so it is sent. */
export const withDefines = (saleReturn: SaleReturn, rules: DefineRules): SaleReturn => ({
  ...saleReturn,
  saleReturnDefine: headerValues(saleReturn, rules),
  oSaleReturnDetails: saleReturn.oSaleReturnDetails.map((line) => ({
    ...line,
    saleReturnDetailDefine: lineValues(line, rules),
  })),
});
