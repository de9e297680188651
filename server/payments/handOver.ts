/*
 * Hands a payment voucher over to the channel that is to collect the money. `handOver` finds the
 * voucher and the channel, begins a trade and lets the channel's entry in `replies` shape the
 * answer: an address, a form, an order for WeChat or a picture of a code. Other endpoints begin
 * trades for users who come by another way, draw the codes and list the banks to choose from. A
 * terminal that reports a charge goes through `takeCharge`, which books the money.
 */
import { randomUUID } from 'node:crypto';
import { html } from 'hono/html';
import { router } from '../../app/router';
import { type Call, type Endpoint, get, open, post, refuse } from '../endpoints';
import { drawCode } from '../tenant/codePictures';
import type { World } from '../world';
import { receive } from './ledger';
import { findVoucher } from './payments';
import { beginTrade, findChannel, type Trade } from './provider';
import { payWithCard } from './signedCards';

export const seed = () => ({});

const addressOf = ({ origin }: Pick<Call, 'origin'>, { id }: Trade): string => `${origin}/provider/${id}`;

/**
 * The action has no origin, so the form posts to the host of the page that shows it. `html`
 * escapes the inserted values and may return a promise, hence the `await`.
 */
const formOf = async (trade: Trade): Promise<string> =>
  String(
    await html`<form method="post" action="/provider/${trade.id}">
      <input type="hidden" name="out_trade_no" value="${trade.cPayNo}" /><input type="submit" name="submit" />
    </form>`,
  );

/**
 * The text is encoded, as an address with its own `?` or `&` would otherwise break the query.
 */
const codeAddress = ({ origin }: Call, text: string): string =>
  `${origin}/temp/code.svg?text=${encodeURIComponent(text)}`;

/** A payment as WeChat takes it from a page: its trade is the one that was prepaid. */
const pageOrder = ({ id }: Trade) => ({
  appId: 'wx-stand-in',
  timeStamp: String(Math.floor(Date.now() / 1000)),
  nonceStr: randomUUID(),
  package: `prepay_id=${id}`,
  signType: 'MD5',
  paySign: randomUUID(),
});

/** The same for WeChat's app. */
const appOrder = ({ id }: Trade, prefix = '') =>
  Object.fromEntries(
    Object.entries({
      appid: 'wx-stand-in',
      prepayid: id,
      timestamp: String(Math.floor(Date.now() / 1000)),
      sign: randomUUID(),
      noncestr: randomUUID(),
      package: 'Sign=WXPay',
      partnerid: '1900000001',
    }).map(([name, value]) => [prefix + name, value]),
  );

/**
 * Without `ostrelType` the caller gets a plain `url`. Any kind but Wechat gets the same address as
 * `PayInfo`. Wechat gets an order for the app, with names such as `req_appid`, or outside the app
 * a code picture that holds the address.
 */
const forEither = (call: Call, trade: Trade) => {
  const { ostrelType, isApp } = call.query;
  if (!ostrelType) return { url: addressOf(call, trade) };
  if (ostrelType !== 'Wechat') return { PayInfo: addressOf(call, trade) };
  return isApp === 'true'
    ? { PayInfo: appOrder(trade, 'req_') }
    : { pay_url: codeAddress(call, addressOf(call, trade)) };
};

/** What each kind of channel needs to hand a payment over. */
const replies: Record<string, (call: Call, trade: Trade) => unknown> = {
  CustomChannelMobile: (call, trade) => ({ success: true, content: addressOf(call, trade) }),
  NorvaleApp: (call, trade) => ({ showType: 1, content: addressOf(call, trade) }),
  ChinaUmsPub: addressOf,
  ChinaUmsH5ALi: addressOf,
  ChinaUmsApp: addressOf,
  // The order travels as JSON text here, not as an object.
  ChinaUmsWXApp: (_, trade) => JSON.stringify({ appPayRequest: appOrder(trade) }),
  alimobilewebapy: ({ query }, trade) =>
    query.isAliAPPPay === 'true' ? `trade=${trade.id}&amount=${trade.amount}` : formOf(trade),
  NewAlipayWap: (_, trade) => formOf(trade),
  // The bank comes first: without `instCode` the answer asks for one instead of giving an address.
  OstrelGatewayMobile: (call, trade) =>
    call.query.instCode
      ? { isSuccess: true, url: addressOf(call, trade), name: 'order', data: trade.cPayNo }
      : { isSuccess: false, errMsg: '请选择付款银行' },
  ostrelwap: forEither,
  OstrelJsAlipay: forEither,
  OstrelPub: (_, trade) => ({ content: JSON.stringify(pageOrder(trade)) }),
};

function handOver(call: Call): unknown {
  const { cPayNo = '', corpCyberBankId, iSettlementId } = call.query;
  // A missing `iSettlementId` passes; one that is sent must be a number other than zero.
  if (iSettlementId && !Number(iSettlementId)) throw refuse('数据不合法！', 998);
  const voucher = findVoucher(call, (one) => one.cPayNo === cPayNo);
  const channel = findChannel(call, corpCyberBankId);
  const reply = replies[channel.cyberBank.code];
  if (!reply) throw refuse('支付渠道暂不可用');
  // The trade begins last, so that a channel without a reply leaves none behind.
  return reply(call, beginTrade(call, voucher, channel));
}

const gatewayBank = (BankDes: string, instCode: string) => ({
  BankDes,
  instCode,
  cardAttribute: 'C',
  cardType: 'DC',
});

/** The terminal says what it has charged, perhaps more than once. */
function takeCharge(world: World, { extOrderNo, amt }: { extOrderNo: string; amt: number }): void {
  const voucher = world.payments.vouchers.find(({ cPayNo }) => cPayNo === extOrderNo);
  // `amt` counts hundredths of `iAmount`: 126.5 must come as 12650. Rounding is needed because
  // 19.99 * 100 gives 1998.9999999999998.
  if (!voucher || Math.round(voucher.iAmount * 100) !== amt) throw refuse('支付单不存在');
  receive(world, voucher);
}

/**
 * The proxy serves two ways to pay: with a `captcha` it is a card payment, otherwise it does the
 * same as the endpoint before it.
 */
export const endpoints: Endpoint[] = [
  get(router.HTTP_BASE_NEWONLINEPAY, handOver),
  get(router.HTTP_PAYMENT_PAYORDERPROXY, (call) => (call.query.captcha ? payWithCard(call) : handOver(call))),

  // For who continues in another browser.
  get(router.HTTP_BASE_NEWONLINEPAY4ALIPAY, (call) => {
    const { iPaymentVoucherId, corpCyberBankId } = call.query;
    // This caller names the voucher by its id, where the others send `cPayNo`.
    const voucher = findVoucher(call, ({ id }) => id === Number(iPaymentVoucherId));
    return formOf(beginTrade(call, voucher, findChannel(call, corpCyberBankId)));
  }),

  // WeChat has named the user, who now pays on a page of the client's.
  get(router.HTTP_BASE_GETWEIXINACCESSTOKEN, (call) => {
    const { payNo, corpCyberBankId } = call.query;
    const voucher = findVoucher(call, ({ cPayNo }) => cPayNo === payNo);
    const trade = beginTrade(call, voucher, findChannel(call, corpCyberBankId));
    // The order reaches the page in the query, one parameter for each field, and status 303 makes
    // the browser load it with GET.
    const location = `/wechatpaysuccess.html?${new URLSearchParams(pageOrder(trade))}`;
    return new Response(null, { status: 303, headers: { location } });
  }),
  open.get('provider/weixinLogin', ({ query }) => {
    // `redirect_uri` must already have a query, since the code is appended with `&`.
    const location = `${query.redirect_uri}&code=${randomUUID()}&state=${query.state}`;
    return new Response(null, { status: 303, headers: { location } });
  }),

  get(router.HTTP_DEFINES_GETQRCODE, (call) => codeAddress(call, call.query.text ?? '')),
  open.get('temp/code.svg', ({ query }) => drawCode(query.text)),

  get(router.HTTP_PAYMENT_CORPCYBERBANK, ({ world }, bizId) =>
    world.provider.channels.find((one) => one.bizId === Number(bizId) && one.cyberBank.code === 'weixingzh'),
  ),

  get(router.HTTP_PAYMENT_GETOSTRELCHANNELGROUP, () => [
    {
      BizType: 'B2C',
      CardFlag: 'CC',
      groupName: '信用卡',
      channels: null,
    },
    {
      BizType: 'B2C',
      CardFlag: 'DC',
      groupName: '个人网银',
      channels: [gatewayBank('越丰农村商业银行', 'YFNCB'), gatewayBank('钱塘银行', 'QTB')],
    },
    {
      BizType: 'B2B',
      CardFlag: 'CC',
      groupName: '企业网银',
      channels: [gatewayBank('浣溪民营银行股份有限公司', 'HXMYB')],
    },
  ]),

  post(
    router.HTTP_PAYMENT_NEWPAYMENTNOTIFY,
    ({ world, body }: Call<{ transData: { extOrderNo: string; amt: number } }>) => takeCharge(world, body.transData),
  ),
];
