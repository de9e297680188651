/*
 * Defines the channel's orders and returns as list types. Each starts from a general kind and
 * replaces its filter and card, so that the cards name the sellers and lead to a page opened
 * without buttons. The export holds makers rather than finished types, so options are read when a
 * list is built and not when the module loads.
 */
import { option } from '../../app/options';
import type { OrderRow } from '../../records/order';
import type { SaleReturnRow } from '../../records/saleReturn';
import { documentPage } from '../../services/documents/documentPages';
import { orderFilter } from '../../services/documents/filters/orderFilter';
import { returnFilter } from '../../services/documents/filters/returnFilter';
import { returnCard, returnKind } from '../../services/documents/kinds/goodsKinds';
import { orderCard, orderKind } from '../../services/documents/kinds/orderKind';
import { soldBy } from '../../services/documents/kinds/sellers';
import type { DocumentType } from '../../services/documents/list/documentType';
import { texts } from '../../services/ui';
import { orderFields, ordersBy, returnFields } from './goodsLists';
import { channelOrderConditions, channelReturnConditions } from './queries';

const t = texts('corpPages', 'channelTypes');

/** Nothing can be done with a document of others. */
const toLookAt = (address: string) => `${address}&fromCorp=true&nobutton=true`;

const orders = (): DocumentType<OrderRow> => ({
  ...orderKind(),
  name: t('销售订单'),
  filter: {
    rows: () => orderFilter([...orderFields, 'channelAgentName', 'orderDateStart', 'orderDateEnd', 'orderCreater']),
    days: option('ORDERLISTDEFAULTDISPLAY') ? ['orderStartDate', 'orderEndDate'] : undefined,
  },
  fetchPage: ordersBy(channelOrderConditions),
  // `toLookAt` appends with `&`, so it relies on `documentPage` giving an address that already has
  // a query.
  card: (order) =>
    orderCard(order, {
      sellers: soldBy(order),
      page: `${toLookAt(documentPage('order', order.cOrderNo))}&isChannel=true`,
    }),
});

/**
 * The conditions go into `returnKind`, which is why no `fetchPage` is written here. The filter
 * replaces that of the kind as a whole, since a spread doesn't merge nested objects.
 */
const returns = (): DocumentType<SaleReturnRow> => ({
  ...returnKind(channelReturnConditions),
  filter: { rows: () => returnFilter([...returnFields, 'channelAgentName']) },
  card: (saleReturn) =>
    returnCard(saleReturn, {
      sellers: soldBy(saleReturn),
      page: toLookAt(documentPage('saleReturn', saleReturn.cSaleReturnNo!)),
    }),
});

export const channelTypes = { salesOrder: orders, saleReturnOrder: returns };
