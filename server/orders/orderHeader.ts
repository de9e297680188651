/*
 * Builds the header of a new order from the customer's own data. newOrder copies the buyer, the
 * address and the invoice into the order, and waysOf turns ids and codes into the fields that
 * orders keep. What comes out has no prices, status or order number yet: priceOrder and reach have
 * to follow.
 */
import { randomUUID } from 'node:crypto';
import type { Order, OrderDetail } from '../../records/order';
import type { ShipToAddress } from '../../records/shipToAddress';
import { now } from '../dates';
import { usualInvoice } from '../payments/invoiceProfiles';
import { shopOf } from '../people/addresses';
import type { Customer } from '../people/company';
import { entryOf, idOf, payWays } from '../tenant/masterData';

/** How an order is settled, shipped and paid. */
export interface Ways {
  iSettlementWayId?: number;
  iShippingChoiceId?: number;
  cPaywayCode?: string;
}

/**
 * The ids are looked up by name in the master data when the module loads, so these names must
 * exist there.
 */
export const usualWays: Ways = {
  iSettlementWayId: idOf('settlementWays', '月结'),
  iShippingChoiceId: idOf('shippingChoices', '送货上门'),
  cPaywayCode: 'CREDIT',
};

/** The ways in words; those that aren't named stay as they are. */
export function waysOf({ iSettlementWayId, iShippingChoiceId, cPaywayCode }: Ways): Partial<Order> {
  // When a lookup finds nothing, its spread below adds no fields. The result can therefore be laid
  // over an order without clearing what it has.
  const settlement = entryOf('settlementWays', iSettlementWayId);
  const shipping = entryOf('shippingChoices', iShippingChoiceId);
  const payWay = payWays.find(({ cCode }) => cCode === cPaywayCode);
  return {
    ...(settlement && {
      iSettlementId: settlement.id,
      oSettlementWay: { id: settlement.id, cCode: settlement.code, cName: settlement.name, iDepth: settlement.iDepth },
    }),
    ...(shipping && {
      shippingChoiceId: shipping.id,
      cShippingChoiceCode: shipping.code,
      oShippingChoice: { id: shipping.id, cCode: shipping.code, cName: shipping.name },
    }),
    ...(payWay && { cOrderPayType: payWay.cCode, oPayWayCode: payWay }),
  };
}

/** A new order of a customer, before it is priced. He gets it at his shop and in the usual ways unless told. */
export function newOrder(
  customer: Customer,
  lines: Partial<OrderDetail>[],
  address: ShipToAddress = shopOf(customer),
  ways?: Ways,
): Order {
  const { agentId, name, contact, mobile } = customer;
  // Its values are copied one by one, so the order holds the invoice data as they were when it was
  // made.
  const invoice = usualInvoice(customer);
  // Missing parts are left out before joining, so no double spaces arise: a province A and a city
  // B without country and area give "A B".
  const region = [address.country, address.province, address.city, address.area].filter(Boolean).join(' ');
  // Given ways replace the usual ones key by key. A key that is present but undefined replaces
  // too, and waysOf then leaves that way out. The lines are the given objects themselves, not
  // copies.
  return {
    cDraftNo: randomUUID(),
    iAgentId: agentId,
    agentName: name,
    oAgent: { id: agentId, cName: name },
    ...waysOf({ ...usualWays, ...ways }),
    iReceiveId: address.id,
    cReceiver: address.receiver,
    cReceiveMobile: address.mobile,
    cReceiveAddress: region + address.address,
    cReceiveZipCode: address.zipCode,
    receiveCountryCode: address.countryCode,
    cReceiveContacter: contact,
    cReceiveContacterPhone: `86 ${mobile}`,
    cInvoiceType: invoice.invoiceType,
    oDefaultInvoiceType: { cName: invoice.invoiceTypeName },
    invoiceTitleType: invoice.invoiceTitleType,
    cInvoiceTitle: invoice.title,
    cTaxNum: invoice.taxNum,
    cInvoiceContent: invoice.content,
    invoiceId: invoice.id,
    dOrderDate: now(),
    oOrderDetails: lines as OrderDetail[],
    oOrderBizGroups: [],
    oOrderMemos: [],
    oAttachments: [],
  };
}
