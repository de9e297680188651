/*
 * Acts as the payment provider, in memory: it offers channels, adds their fee and shows the page
 * on which a trade is paid or cancelled. beginTrade opens or reuses the trade of a voucher, and
 * the two open routes then show it and take the payer's choice. A trade and its voucher are tied
 * by cPayNo alone. Paying marks the trade at once and sends the payer back, while the ledger hears
 * of it through separate timers, so the payer can return before the voucher is booked.
 */
import { randomUUID } from 'node:crypto';
import { setTimeout as wait } from 'node:timers/promises';
import { html } from 'hono/html';
import { router } from '../../app/router';
import type { CyberBank } from '../../records/cyberBank';
import { FloatCalc, type Numeric } from '../../records/decimal';
import { type Call, type Endpoint, get, type OpenCall, open, refuse } from '../endpoints';
import { idOf } from '../tenant/masterData';
import { receive, type Voucher } from './ledger';

/** A payment as the provider knows it. */
export interface Trade {
  id: string;
  cPayNo: string;
  /**
   * What the payer hands over, with the channel's fee included, so it can be more than the
   * voucher's iAmount.
   */
  amount: number;
  returnUrl: string;
  isPaid: boolean;
}

/**
 * The inner cyberBank id is the last two digits of the channel's id, so it repeats between
 * suppliers: 9101 and 9201 both give 1. Look channels up by the outer id. What rest holds
 * overrides the defaults above it.
 */
const channel = (id: number, bizId: number, code: string, name: string, rest: Partial<CyberBank> = {}): CyberBank => ({
  id,
  bizId,
  cyberBank: { id: id % 100, code, name },
  settlementId: null,
  usePoundage: false,
  ...rest,
});

/** Every way in which a client can hand a payment over. */
const kinds: [code: string, name: string, rest?: Partial<CyberBank>][] = [
  ['CustomChannelMobile', '云桥收银台'],
  ['OstrelQuickWap', '银行卡快捷支付'],
  ['alimobilewebapy', '支付宝', { canUseAppPay: true }],
  ['NewAlipayWap', '支付宝网页支付', { reqServer: 'archive' }],
  ['weixingzh', '微信公众号支付', { corpAccount: 'wx-stand-in' }],
  ['ChinaUmsPub', '银联商务（微信内）'],
  ['ChinaUmsH5ALi', '银联商务（网页）'],
  ['ChinaUmsApp', '银联商务扫码支付'],
  ['ChinaUmsWXApp', '银联商务（微信App）'],
  ['ChinaUmsPos', 'POS刷卡'],
  ['NorvaleApp', 'Norvale支付'],
  ['OstrelGatewayMobile', '企业网银', { reqServer: 'archive' }],
  ['ostrelwap', 'Ostrel手机支付'],
  ['ostrelwap', 'Ostrel微信支付', { ostrelType: 'Wechat' }],
  ['OstrelPub', 'Ostrel公众号支付'],
  ['OstrelJsAlipay', 'Ostrel支付宝', { ostrelType: 'OstrelJsAlipay' }],
  ['QUICKPAY', '招行快捷支付', { corpAccount: 'M-12' }],
  ['APP_WECHAT', '招行微信支付', { corpAccount: 'M-12' }],
  ['JSAPI_WECHAT', '招行微信支付（微信内）', { corpAccount: 'M-12' }],
];

/**
 * Each call builds new arrays, so two worlds never share trades. The second supplier's ids are
 * 9201 plus the position in kinds, so an entry inserted in the middle renumbers those after it.
 */
export const seed = () => ({
  /** Through what the suppliers take money. */
  channels: [
    channel(9101, 11, 'CustomChannelMobile', '云桥收银台', { settlementId: idOf('settlementWays', '个人网银') }),
    channel(9102, 11, 'CustomChannelMobile', '云桥企业网银', {
      usePoundage: true,
      cyberbankPADetail: { iPoundageRate: 0.006, cType: 2 },
    }),
    // This supplier takes whatever there is.
    ...kinds.map(([code, name, rest], index) => channel(9201 + index, 12, code, name, rest)),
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
  // A rate counts only while usePoundage is on; a missing detail means no fee.
  const rate = usePoundage ? (cyberbankPADetail?.iPoundageRate ?? 0) : 0;
  // The fee is rounded to cents before it is added. At a rate of 0.006, 1234.50 costs 7.407,
  // rounded to 7.41, which makes 1241.91.
  return FloatCalc.add(amount, FloatCalc.mult(amount, rate).toFixed(2));
}

/**
 * The id may come as text from a query. A missing one becomes NaN, which equals no id, and so ends
 * in the same refusal as an unknown one.
 */
export function findChannel({ world }: Pick<OpenCall, 'world'>, id: unknown): CyberBank {
  const found = world.provider.channels.find((one) => one.id === Number(id));
  if (!found) throw refuse('支付渠道不存在');
  return found;
}

/**
 * Hono's html can return a promise, so it is awaited before String turns it into text. The script
 * tells the embedding page how tall the content is.
 */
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
      </style>${body}
      <script>parent.postMessage({ height: document.body.scrollHeight }, '*')</script></html>`,
    ),
    { headers: { 'content-type': 'text/html' } },
  );

/**
 * The form names no action, so the browser posts it to the address it was loaded from, and the
 * pressed button supplies the choice.
 */
const cashier = ({ cPayNo, amount }: Trade, problem = '') =>
  page(html`
    <form method="post" enctype="multipart/form-data">
      ${cPayNo}<b>￥${amount.toFixed(2)}</b>
      <p role="alert">${problem}</p>
      <button name="choice" value="pay">确认付款</button>
      <button name="choice" value="cancel">取消付款</button>
    </form>`);

/** Whoever leads back adds to the address what he has to say. */
export function leadBack(address: string, said: Record<string, string>): Response {
  // The address must be absolute, or URL throws. A parameter that it already carries under the
  // same name is replaced, not doubled.
  const location = new URL(address);
  for (const [name, value] of Object.entries(said)) location.searchParams.set(name, value);
  // Status 303 makes the browser fetch the next page with GET, even when it comes from the posted
  // form.
  return new Response(null, { status: 303, headers: { location: location.href } });
}

const endTrade = ({ id, cPayNo, returnUrl }: Trade) => leadBack(returnUrl, { outer_trade_no: cPayNo, trade_no: id });

function findTrade({ world }: OpenCall<unknown>, id: string): Trade {
  const trade = world.provider.trades.find((one) => one.id === id);
  if (!trade) throw refuse('交易不存在');
  return trade;
}

/** The provider's page for a voucher: the same one however often it is asked for, with what is due by now. */
export function beginTrade(
  { world, origin, query }: Pick<Call, 'world' | 'origin' | 'query'>,
  voucher: Voucher,
  chosen: CyberBank,
): Trade {
  const amount = costOf(chosen, voucher.iAmount);
  // Written before the search for a known trade, so a voucher that is opened again through another
  // channel gets that channel's name and fee. For 1234.50 at 0.006 factorageMoney is 7.41.
  Object.assign(voucher, {
    cCyberbankName: chosen.cyberBank.name,
    factorageMoney: Number(FloatCalc.sub(amount, voucher.iAmount)),
  });
  const { trades } = world.provider;
  const known = trades.find(({ cPayNo }) => cPayNo === voucher.cPayNo);
  // An unpaid trade keeps its id and returnUrl and takes the new amount in place, so a page
  // address already handed out still works. A paid one keeps the amount that was paid.
  if (known) return known.isPaid ? known : Object.assign(known, { amount });
  const returnUrl = query.returnUrl || `${origin}/pages/mobilePaySuccess.html`;
  const trade = { id: randomUUID(), cPayNo: voucher.cPayNo, amount, returnUrl, isPaid: false };
  trades.push(trade);
  return trade;
}

export const endpoints: Endpoint[] = [
  get(router.HTTP_AGENT_GETAGENTPAYTYPEOFMOBILE, ({ world, query }, bizId) => {
    // A missing orgId passes, but text that is no number is refused, and so is '0'.
    if (query.orgId && !Number(query.orgId)) throw refuse('数据不合法！', 998);
    return world.provider.channels.filter((one) => one.bizId === Number(bizId));
  }),

  get(router.HTTP_BASE_CALCTOTALPAYS, (call) => {
    // Without orderPay both costs are 0. For 250 through channel 9102 the answer is 250 and 251.5.
    const { orderPay = '0', corpCyberBankId } = call.query;
    return { iOrderCost: Number(orderPay), iTotoalCost: costOf(findChannel(call, corpCyberBankId), orderPay) };
  }),

  open.get('provider/{0}', async (call, id) => {
    // With ref set to false, a pending wait doesn't keep the process alive.
    await wait(call.world.provider.delay, undefined, { ref: false });
    // Looked up after the wait, so a payment made in the meantime is seen and leads back to the
    // shop.
    const trade = findTrade(call, id);
    return trade.isPaid ? endTrade(trade) : cashier(trade);
  }),

  // A shop's form leads here without a choice.
  open.post<{ choice?: 'pay' | 'cancel' }>('provider/{0}', async (call, id) => {
    const { world, body } = call;
    const { delay, refusal, answers } = world.provider;
    const trade = findTrade(call, id);
    if (!body.choice) return cashier(trade);
    // Cancelling leaves the trade as it is, so it can still be paid later.
    if (body.choice === 'cancel') {
      return page(html`付款已取消<script>parent.postMessage({ _redirect: '' }, '*')</script>`);
    }
    await wait(delay, undefined, { ref: false });
    // The trade stays unpaid and the form comes back with the reason, ready for another try.
    if (refusal) return cashier(trade, refusal);
    trade.isPaid = true;
    const voucher = world.payments.vouchers.find(({ cPayNo }) => cPayNo === trade.cPayNo);
    // Each entry in answers starts its own timer: [0, 500] calls receive twice for the same
    // voucher, and an empty list never calls it. Without a matching voucher the trade is paid but
    // nothing is booked.
    for (const after of answers) setTimeout(() => voucher && receive(world, voucher), after).unref();
    return endTrade(trade);
  }),
];
