/*
 * Issues invoices for deliveries and shows them. Saving puts the amount and a serial number on the
 * delivery itself; the notices endpoint then turns serial numbers into page addresses, and the
 * page finds the delivery by that number.
 */
import { html } from 'hono/html';
import { router } from '../../app/router';
import { type Call, type Endpoint, get, open, post, refuse } from '../endpoints';
import { invoiceTypes } from '../payments/invoiceProfiles';
import { customersOf } from '../people/customers';
import { deliveryFor, invoice } from './deliveryActions';

export const seed = () => ({});

interface Written {
  deliveryNo: string;
  invoiceTitle?: string;
  email?: string;
  invoiceMoney?: number;
}

export const endpoints: Endpoint[] = [
  get(router.HTTP_BASE_GETINVOICETYPEINFO, () =>
    invoiceTypes.map(({ cCode, cName }) => ({ name: cCode, title: cName })),
  ),

  post(router.HTTP_DELIVERY_SAVEINVOICE, (call: Call<Written>) => {
    const { deliveryNo, invoiceTitle, email, invoiceMoney } = call.body;
    const delivery = deliveryFor(call, deliveryNo, invoice);
    if (!invoiceTitle || !email) throw refuse('发票信息不完整');
    // Compares strictly with the payable amount rounded to two decimals, so the request must send
    // a number: 12.5 matches a stored "12.50", but the text "12.50" is refused.
    if (invoiceMoney !== Number(Number(delivery.fPayMoney).toFixed(2))) throw refuse('开票金额与发货单金额不一致');
    // The serial number keeps the digits of the delivery number: FHDD-2001-0004 gives FP20010004.
    // Saving again therefore yields the same number.
    Object.assign(delivery, { invoiceMoney, invoiceSerialNo: `FP${delivery.cDeliveryNo.replace(/\D/g, '')}` });
  }),

  post(router.HTTP_DELIVERY_INVOICENOTICES, (call: Call<string[]>) => {
    const agentIds = customersOf(call).map(({ agentId }) => agentId);
    // Limited to the asker's customers. A number that isn't found among them is left out of the
    // reply without an error.
    const issued = call.world.deliveries.filter(
      ({ invoiceSerialNo = '', iAgentId }) => call.body.includes(invoiceSerialNo) && agentIds.includes(iAgentId),
    );
    return Object.fromEntries(
      issued.map(({ invoiceSerialNo }) => [invoiceSerialNo, { shareUrl: `/outside/invoices/${invoiceSerialNo}` }]),
    );
  }),

  open.get('outside/invoices/{0}', async ({ world }, serialNo) => {
    const delivery = world.deliveries.find(({ invoiceSerialNo }) => invoiceSerialNo === serialNo);
    if (!delivery) throw refuse('发票不存在');
    // The html tag escapes the inserted values, so names with markup characters appear as text.
    const page = await html`<!doctype html>
      <meta charset="utf-8" /><meta name="viewport" content="width=device-width" />
      <h1>电子发票 ${serialNo}</h1><p>${delivery.oAgent.cName}</p><p>￥${delivery.invoiceMoney}</p>`;
    return new Response(String(page), { headers: { 'content-type': 'text/html' } });
  }),
];
