import { FloatCalc, type Numeric, sum } from '../../../../records/decimal';
import { roundMoney } from '../../../../records/money';
import type { RebateField } from '../../../../records/rebate';
import type { SaleReturn, SaleReturnDetail, SaleReturnPrice } from '../../../../records/saleReturn';
import { unitConvert, unknownUnit } from '../../../../records/unit';

/** How much of a line can be given back at most. Goods without a source have no limit. */
export const mostOf = ({ iDeliveryDetailId, fSendQuantity, fAlreadyQuantity = 0 }: SaleReturnDetail) =>
  iDeliveryDetailId && fSendQuantity !== undefined ? Number(FloatCalc.sub(fSendQuantity, fAlreadyQuantity)) : undefined;

/** What a line comes to. All of it at its full price comes to what the server has said, to the last decimal. */
export function lineAmount(line: SaleReturnDetail): number {
  const { fTransactionPrice, fReturnQuantity, oldfTransactionPrice, oldfSalePayMoney } = line;
  const isWhole =
    oldfSalePayMoney !== undefined &&
    Number(fTransactionPrice) === Number(oldfTransactionPrice) &&
    Number(fReturnQuantity) === mostOf(line);
  return isWhole ? Number(oldfSalePayMoney) : FloatCalc.mult(fTransactionPrice, fReturnQuantity);
}

/** The line with another quantity, in its auxiliary unit, too. */
export function withQuantity(line: SaleReturnDetail, fReturnQuantity: Numeric): SaleReturnDetail {
  const { oSKU, iConversionRate, iAuxUnitQuantity } = line;
  const auxUnit = oSKU?.oProductAuxUnit ?? { iConversionRate: 0, oUnit: unknownUnit };
  const rate = iConversionRate || auxUnit.iConversionRate;
  const inAuxUnits = unitConvert(1, fReturnQuantity, unknownUnit, { ...auxUnit, iConversionRate: rate });
  return { ...line, fReturnQuantity, iAuxUnitQuantity: rate ? Number(inAuxUnits) : iAuxUnitQuantity };
}

/** The most that a rebate may be: what the server has worked out for these goods. */
export const rebateLimit = (block: SaleReturnPrice, rebate: RebateField): number =>
  Number(block[`old${rebate}`] ?? block[rebate] ?? 0);

export type Amounts = Record<'fTotalMoney' | 'fPayMoney' | RebateField, number>;

/**
 * What comes back for the goods of one delivery. Its rebates are cut to what the goods are worth, while the return
 * keeps them as they were entered: a quantity that is lowered and raised again leaves them whole.
 */
export function blockAmounts(
  { fRebateToOrderMoney = 0, fRebateToCashMoney = 0 }: Partial<SaleReturnPrice>,
  lines: SaleReturnDetail[],
  hasRebates: boolean,
): Amounts {
  const fTotalMoney = Number(roundMoney(sum(lines.map(lineAmount))));
  const toOrder = hasRebates ? Math.min(Number(fRebateToOrderMoney), fTotalMoney) : 0;
  const fPayMoney = Number(FloatCalc.sub(fTotalMoney, toOrder));
  return {
    fTotalMoney,
    fPayMoney,
    fRebateToOrderMoney: toOrder,
    fRebateToCashMoney: hasRebates ? Math.min(Number(fRebateToCashMoney), fPayMoney) : 0,
  };
}

export const addUp = (blocks: Amounts[]): Amounts => ({
  fTotalMoney: sum(blocks.map(({ fTotalMoney }) => fTotalMoney)),
  fPayMoney: sum(blocks.map(({ fPayMoney }) => fPayMoney)),
  fRebateToOrderMoney: sum(blocks.map(({ fRebateToOrderMoney }) => fRebateToOrderMoney)),
  fRebateToCashMoney: sum(blocks.map(({ fRebateToCashMoney }) => fRebateToCashMoney)),
});

const REBATES: RebateField[] = ['fRebateToOrderMoney', 'fRebateToCashMoney'];

export const mayHaveRebates = ({ cSaleReturnSourceType, oSaleReturnPrices }: SaleReturn): boolean =>
  cSaleReturnSourceType !== 'NONE' &&
  oSaleReturnPrices.some((block) => REBATES.some((rebate) => rebateLimit(block, rebate) > 0));

/** The return as the server works it out again: with the rebates that it has found itself. */
export const toRecompute = (saleReturn: SaleReturn): SaleReturn => ({
  ...saleReturn,
  oSaleReturnPrices: saleReturn.oSaleReturnPrices.map((block) => ({
    ...block,
    ...Object.fromEntries(REBATES.map((rebate) => [rebate, rebateLimit(block, rebate)])),
  })),
});

/** Takes over what the server has worked out. A rebate that the user has lowered stays as low. */
export function takeRecomputed(computed: SaleReturn, before: SaleReturn): SaleReturn {
  const own = new Map(before.oSaleReturnPrices.map((block) => [block.cVoucherNo, block]));
  const rebates = (block: SaleReturnPrice) =>
    REBATES.flatMap((rebate) => {
      const limit = Number(block[rebate] ?? 0);
      const entered = own.get(block.cVoucherNo);
      const isLowered = entered && Number(entered[rebate] ?? 0) < rebateLimit(entered, rebate);
      return [
        [`old${rebate}`, limit],
        [rebate, isLowered ? Math.min(Number(entered[rebate] ?? 0), limit) : limit],
      ];
    });
  return {
    ...computed,
    oSaleReturnPrices: computed.oSaleReturnPrices.map((block) => ({ ...block, ...Object.fromEntries(rebates(block)) })),
  };
}
