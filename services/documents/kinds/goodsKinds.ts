/*
 * Describes deliveries and sale returns to the document list: their tabs, the key of a row and the
 * card that shows it. A status code decides both the words on a card and, through `endingOf`,
 * whether it is shown as ended. Returns also bring their own `fetchPage`, made from the conditions
 * the caller supplies; deliveries leave the fetching to whoever uses them.
 */
import { router } from '../../../app/router';
import { customerNameIn } from '../../../records/customerInList';
import type { DeliveryRow, DeliveryStatus } from '../../../records/delivery';
import type { SaleReturnRow, SaleReturnStatus } from '../../../records/saleReturn';
import { inCurrencyOf, masked, price } from '../../goods/productView';
import { texts } from '../../ui';
import { documentPage } from '../documentPages';
import { endingOf } from '../documentState';
import { documentCard } from '../list/documentCard';
import { allTab, type DocumentBasics, type DocumentType } from '../list/documentType';
import { type ConditionsOf, listBy } from './listBy';
import { type Fact, sellers } from './sellers';

const t = texts('services', 'goodsKinds');

export const deliveryKind = (): DocumentBasics<DeliveryRow> => {
  // These are the words on a card, and they differ from the tabs: `NOTDELIVER` reads 待审核 here but
  // 未发货 as a tab.
  const states: Record<DeliveryStatus, string> = {
    NOTDELIVER: t('待审核'),
    DELIVERING: t('已发货'),
    DELIVERED: t('已收货'),
  };
  return {
    key: 'deliveryOrder',
    name: t('发货单'),
    tabs: [
      allTab(),
      { code: 'NOTDELIVER', text: t('未发货'), count: 'NOTDELIVER' },
      { code: 'DELIVERING', text: t('已发货'), count: 'DELIVERING' },
      { code: 'DELIVERED', text: t('已收货'), count: 'DELIVERED' },
    ],
    keyOf: ({ cDeliveryNo }) => cDeliveryNo,
    // A code that `states` doesn't know falls back to the name the server sent. Of the three known
    // codes only `DELIVERED` has an ending, so the other two stay in colour.
    card: (delivery) =>
      documentCard({
        number: delivery.cDeliveryNo,
        state: states[delivery.cStatusCode] ?? delivery.cStatusName,
        ending: endingOf(delivery.cStatusCode),
        party: customerNameIn(delivery),
        facts: [...sellers(delivery), [t('关联订单：'), delivery.cOrderNo], [t('发货时间：'), delivery.dSendDate]],
        page: documentPage('delivery', delivery.cDeliveryNo),
      }),
  };
};

/**
 * A function, so the texts are looked up when they are needed and not while the module loads. The
 * cards and the tabs of returns share these words.
 */
export const returnStates = (): Record<SaleReturnStatus, string> => ({
  SUBMITSALERETURN: t('待审核'),
  CONFIRMSALERETURNORDER: t('待退货'),
  SALERETURNING: t('退货中'),
  ENDSALERETURN: t('已完成'),
  OPPOSESALERETURN: t('已驳回'),
});

/**
 * Both options replace a default only when they are left out: an empty `sellers` array counts as
 * given and shows no seller at all.
 */
export function returnCard(saleReturn: SaleReturnRow, options: { sellers?: Fact[]; page?: string } = {}) {
  // A return without a status is treated as just submitted, so it reads 待审核 and has no ending.
  const { cSaleReturnNo = '', cSaleReturnStatus = 'SUBMITSALERETURN' } = saleReturn;
  // The card is built inside the callback because `price` has to run while the currency of this
  // return applies.
  return inCurrencyOf(saleReturn, () =>
    documentCard({
      number: cSaleReturnNo,
      state: returnStates()[cSaleReturnStatus],
      ending: endingOf(cSaleReturnStatus),
      party: customerNameIn(saleReturn),
      facts: [...(options.sellers ?? sellers(saleReturn)), [t('退货时间：'), saleReturn.dCreatedDate]],
      amount: { label: t('退货金额：'), value: price(masked(saleReturn.fTotalMoney)) },
      page: options.page ?? documentPage('saleReturn', cSaleReturnNo),
    }),
  );
}

export function returnKind(conditionsOf: ConditionsOf): DocumentType<SaleReturnRow> {
  // Rejected returns have no tab of their own, though their cards have a state and end as closed.
  // `as const` keeps the codes literal, so that they can index `returnStates()`.
  const tabs = ['SUBMITSALERETURN', 'CONFIRMSALERETURNORDER', 'SALERETURNING', 'ENDSALERETURN'] as const;
  return {
    key: 'saleReturnOrder',
    name: t('退货单'),
    tabs: [allTab(), ...tabs.map((code) => ({ code, text: returnStates()[code], count: code }))],
    fetchPage: listBy(router.HTTP_SALERETURN_LISTSCHEMA, conditionsOf, 'querySchema'),
    keyOf: ({ cSaleReturnNo }) => cSaleReturnNo!,
    // Wrapped so that only the row gets through; a further argument would be taken for `options`.
    card: (saleReturn) => returnCard(saleReturn),
  };
}
