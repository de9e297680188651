import { randomUUID } from 'node:crypto';
import { setTimeout as wait } from 'node:timers/promises';
import { html } from 'hono/html';
import { router } from '../../app/router';
import type { CyberBank } from '../../records/cyberBank';
import { FloatCalc, type Numeric } from '../../records/decimal';
import { type Endpoint, get, type OpenCall, open, refuse } from '../endpoints';
import { receive } from './ledger';
import { findVoucher } from './payments';

/** A payment as the provider knows it. */
interface Trade {
  id: string;
  cPayNo: string;
  amount: number;
  returnUrl: string;
  isPaid: boolean;
}

const channel = (id: number, bizId: number, code: string, name: string, rest: Partial<CyberBank> = {}): CyberBank => ({
  id,
  bizId,
  cyberBank: { id: id % 100, code, name },
  settlementId: null,
  usePoundage: false,
  ...rest,
});

export const seed = () => ({
  /** Through what the suppliers take money. */
  channels: [
    channel(9101, 11, 'CustomChannelMobile', '云桥收银台'),
    channel(9102, 11, 'CustomChannelMobile', '云桥企业网银', {
      usePoundage: true,
      cyberbankPADetail: { iPoundageRate: 0.006, cType: 2 },
    }),
    channel(9201, 12, 'CustomChannelMobile', '云桥收银台'),
  ],
  /** How long the provider's page takes, in milliseconds. */
  delay: 0,
  /** Why he doesn't take the money. */
  refusal: '',
  /** After how many milliseconds he tells us that he has it: he may say so twice, late, or never. */
  answers: [0],
  trades: [] as Trade[],
});

/** What a payment costs its payer. */
function costOf({ usePoundage, cyberbankPADetail }: CyberBank, amount: Numeric): number {
  const rate = usePoundage ? (cyberbankPADetail?.iPoundageRate ?? 0) : 0;
  return FloatCalc.add(amount, FloatCalc.mult(amount, rate).toFixed(2));
}

function findChannel({ world }: OpenCall<unknown>, id: unknown): CyberBank {
  const found = world.provider.channels.find((one) => one.id === Number(id));
  if (!found) throw refuse('支付渠道不存在');
  return found;
}

const page = async (body: unknown): Promise<Response> =>
  new Response(
    String(
      await html`<!doctype html>
      <html lang="zh"><meta charset="utf-8" /><meta name="viewport" content="width=device-width" /><title>云桥收银台</title>
      <style>
        body { margin: 0; padding: 40px 20px; font: 16px/1.5 sans-serif; text-align: center; color: #1f2430 }
        b { display: block; margin: 4px 0 28px; font-size: 34px }
        button { width: 100%; min-height: 48px; margin-bottom: 12px; border: 1px solid #2f6bff; border-radius: 8px; background: #2f6bff; color: #fff; font-size: 17px }
        button[value=cancel] { background: #fff; color: #2f6bff }
        p[role=alert] { color: #d4380d }
      </style>${body}</html>`,
    ),
    { headers: { 'content-type': 'text/html' } },
  );

const cashier = ({ cPayNo, amount }: Trade, problem = '') =>
  page(html`
    <form method="post" enctype="multipart/form-data">
      ${cPayNo}<b>￥${amount.toFixed(2)}</b>
      <p role="alert">${problem}</p>
      <button name="choice" value="pay">确认付款</button>
      <button name="choice" value="cancel">取消付款</button>
    </form>`);

const leadBack = (location: string) => new Response(null, { status: 303, headers: { location } });

function findTrade({ world }: OpenCall<unknown>, id: string): Trade {
  const trade = world.provider.trades.find((one) => one.id === id);
  if (!trade) throw refuse('交易不存在');
  return trade;
}

export const endpoints: Endpoint[] = [
  get(router.HTTP_AGENT_GETAGENTPAYTYPEOFMOBILE, ({ world }, bizId) =>
    world.provider.channels.filter((one) => one.bizId === Number(bizId)),
  ),

  get(router.HTTP_BASE_CALCTOTALPAYS, (call) => {
    const { orderPay = '0', corpCyberBankId } = call.query;
    return { iOrderCost: Number(orderPay), iTotoalCost: costOf(findChannel(call, corpCyberBankId), orderPay) };
  }),

  // The provider's page for a voucher: the same one however often it is asked for.
  get(router.HTTP_BASE_NEWONLINEPAY, (call) => {
    const { cPayNo = '', corpCyberBankId, returnUrl = '' } = call.query;
    const voucher = findVoucher(call, (one) => one.cPayNo === cPayNo);
    const chosen = findChannel(call, corpCyberBankId);
    const amount = costOf(chosen, voucher.iAmount);
    Object.assign(voucher, {
      cCyberbankName: chosen.cyberBank.name,
      factorageMoney: Number(FloatCalc.sub(amount, voucher.iAmount)),
    });
    const { trades } = call.world.provider;
    const known = trades.find((one) => one.cPayNo === cPayNo);
    const trade = known ?? { id: randomUUID(), cPayNo, amount, returnUrl, isPaid: false };
    if (!known) trades.push(trade);
    return { success: true, content: new URL(`/provider/${trade.id}`, returnUrl).href };
  }),

  open.get('provider/{0}', async (call, id) => {
    await wait(call.world.provider.delay, undefined, { ref: false });
    const trade = findTrade(call, id);
    return trade.isPaid ? leadBack(trade.returnUrl) : cashier(trade);
  }),

  open.post<{ choice: 'pay' | 'cancel' }>('provider/{0}', async (call, id) => {
    const { world, body } = call;
    const { delay, refusal, answers } = world.provider;
    const trade = findTrade(call, id);
    if (body.choice === 'cancel') {
      return page(html`付款已取消<script>parent.postMessage({ _redirect: '' }, '*')</script>`);
    }
    await wait(delay, undefined, { ref: false });
    if (refusal) return cashier(trade, refusal);
    trade.isPaid = true;
    const voucher = world.payments.vouchers.find(({ cPayNo }) => cPayNo === trade.cPayNo);
    for (const after of answers) setTimeout(() => voucher && receive(world, voucher), after).unref();
    return leadBack(trade.returnUrl);
  }),

  // The form leads straight to the page that the payment service returns to.
  get(router.HTTP_BASE_NEWONLINEPAY4ALIPAY, async ({ query }) => {
    const { iPaymentVoucherId, corpCyberBankId } = query;
    if (!iPaymentVoucherId || !corpCyberBankId) throw refuse('支付单不存在');
    return String(
      await html`<form action="/pages/mobilePaySuccess.html">
        <input type="hidden" name="outer_trade_no" value="${iPaymentVoucherId}" />
      </form>`,
    );
  }),
];
