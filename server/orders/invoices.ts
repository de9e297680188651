import { html } from 'hono/html';
import { router } from '../../app/router';
import { type Call, type Endpoint, open, post, refuse } from '../endpoints';
import { customersOf } from '../people/customers';

export const seed = () => ({});

export const endpoints: Endpoint[] = [
  post(router.HTTP_DELIVERY_INVOICENOTICES, (call: Call<string[]>) => {
    const agentIds = customersOf(call).map(({ agentId }) => agentId);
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
    const page = await html`<!doctype html>
      <meta charset="utf-8" /><meta name="viewport" content="width=device-width" />
      <h1>电子发票 ${serialNo}</h1><p>${delivery.oAgent.cName}</p><p>￥${delivery.invoiceMoney}</p>`;
    return new Response(String(page), { headers: { 'content-type': 'text/html' } });
  }),
];
