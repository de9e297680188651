import { numberIn } from '../../../../records/quantityPair';
import type { SaleReturn, SaleReturnPrice } from '../../../../records/saleReturn';
import { texts } from '../../../../services/ui/texts';
import { addUp, blockAmounts, lineAmount } from './amounts';
import { toEntries } from './lines';

const t = texts('pages', 'saving');

/** Why a return can't be saved yet, apart from the reason that it needs. */
export function problemOf(saleReturn: SaleReturn, needsSeller: boolean): string | undefined {
  const { cSaleReturnNo, bizId, cReceiver, cReceiveMobile, cReceiveAddress, oSaleReturnDetails } = saleReturn;
  if (needsSeller && !cSaleReturnNo && !bizId) return t('请选择商家');
  if (!cReceiver) return t('请输入收货人');
  if (!cReceiveMobile) return t('请输入收货人电话');
  if (!cReceiveAddress) return t('请输入收货地址');
  const isEmpty = oSaleReturnDetails.every(({ fReturnQuantity }) => numberIn(fReturnQuantity) === 0);
  return isEmpty ? t('请选择退货商品') : undefined;
}

/** The amounts of a return as they are shown and sent: of each entry, and of all. */
export function amountsOf(saleReturn: SaleReturn, hasRebates: boolean) {
  const entries = toEntries(saleReturn).map((entry) => ({
    ...entry,
    amounts: blockAmounts(entry.block ?? {}, entry.lines, hasRebates),
  }));
  return { entries, total: addUp(entries.map(({ amounts }) => amounts)) };
}

const inMoney = ({ fTotalMoney, fPayMoney, ...rest }: Record<'fTotalMoney' | 'fPayMoney', number>) => ({
  ...rest,
  fTotalMoney: fTotalMoney.toFixed(2),
  fPayMoney: fPayMoney.toFixed(2),
});

/** The return as it is saved: with the amounts that the user has seen, and without goods of which nothing comes back. */
export function toSave(written: SaleReturn, hasRebates: boolean): SaleReturn {
  const goods = written.oSaleReturnDetails.filter(({ fReturnQuantity }) => numberIn(fReturnQuantity) !== 0);
  const saleReturn = { ...written, oSaleReturnDetails: goods };
  const { entries, total } = amountsOf(saleReturn, hasRebates);
  const hasSource = saleReturn.cSaleReturnSourceType !== 'NONE';
  return {
    ...saleReturn,
    ...inMoney(total),
    saleOrgId: saleReturn.salesOrgId,
    oSaleReturnDetails: goods.map(({ oSKU, ...line }) => ({
      ...line,
      ...(!hasSource && { oSKU }),
      fReturnQuantity: Number(line.fReturnQuantity),
      fTransactionPrice: Number(line.fTransactionPrice),
      fSalePayMoney: lineAmount(line),
    })),
    oSaleReturnPrices: hasSource
      ? entries
          .filter(({ lines }) => lines.length > 0)
          .map(({ block, amounts }): SaleReturnPrice => ({ ...block, ...inMoney(amounts) }))
      : saleReturn.oSaleReturnPrices,
  };
}
