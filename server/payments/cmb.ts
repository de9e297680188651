/*
 * Leads a user through online payment with the bank. For quick payment he agrees on the bank's
 * page, a voucher is saved, asking for its payment info sends a code to his mobile, and the last
 * request redeems that code and books the money. The other pay types branch off at the payment
 * info: they begin a trade with a channel and return what WeChat needs to pay it. The voucher's
 * `cPayNo`, sent as `outOrderNo`, ties these calls together.
 */
import { randomUUID } from 'node:crypto';
import { html } from 'hono/html';
import { router } from '../../app/router';
import type { PaymentVoucher } from '../../records/payment';
import { type Call, type Endpoint, get, open, post, refuse } from '../endpoints';
import { redeemCode, sendCode } from '../people/codes';
import { receive } from './ledger';
import { findVoucher, save } from './payments';
import { beginTrade, findChannel, leadBack } from './provider';

export const seed = () => ({
  /** Users who have agreed with the bank. */
  agreed: [] as string[],
});

interface PayModel {
  outOrderNo: string;
  corpCyberbankId: number;
  payType: 'QUICKPAY' | 'APP_WECHAT' | 'JSAPI_WECHAT';
}

const mobileOf = ({ asker }: Pick<Call, 'asker'>): string => asker.account.user.mobile ?? '';

export const endpoints: Endpoint[] = [
  get(router.HTTP_CMC_CMBQUICKPAYRECORD, ({ world }, userId) =>
    world.cmb.agreed.includes(userId) ? { userId } : null,
  ),

  post(router.HTTP_CMC_QUICKPAYAUTH, ({ origin, asker, body }: Call<{ frontUrl: string }>) => {
    const query = new URLSearchParams({ frontUrl: body.frontUrl });
    return `${origin}/provider/agree/${asker.account.user.userId}?${query}`;
  }),
  open.get('provider/agree/{0}', async () => {
    // The form has no action, so it posts to the address of the page itself. That keeps `frontUrl`
    // in the query, where the handler below needs it to lead the user back.
    const page = await html`<!doctype html><meta charset="utf-8" /><meta name="viewport" content="width=device-width" />
      <form method="post"><button style="font-size:20px">同意开通快捷支付</button></form>`;
    return new Response(String(page), { headers: { 'content-type': 'text/html' } });
  }),
  open.post('provider/agree/{0}', ({ world, query }, userId) => {
    world.cmb.agreed.push(userId);
    return leadBack(query.frontUrl!, { respCode: 'SUC0000' });
  }),

  post(router.HTTP_PAYMENT_SAVENEWONLINEPAY, (call: Call<{ payJson: string }>) => {
    // `payJson` is JSON inside the body. The bank's id changes its name on the way into the
    // voucher, and `cOrderNo` is set only if there is one.
    const { iCyberbankId, cOrderNo, ...payment } = JSON.parse(call.body.payJson);
    const pv: PaymentVoucher = {
      ...payment,
      iPayType: 1,
      corpCyberBankId: iCyberbankId,
      ...(cOrderNo && { cOrderNo }),
    };
    return save({ ...call, body: { pv } });
  }),

  post(router.HTTP_CMC_GETCMBPAYINFO, (call: Call<{ model: PayModel }>) => {
    const { outOrderNo, corpCyberbankId, payType } = call.body.model;
    const voucher = findVoucher(call, ({ cPayNo }) => cPayNo === outOrderNo);
    if (payType === 'QUICKPAY') {
      sendCode(call.world, mobileOf(call));
      // The amount goes out as text with two decimals, 126.5 as `126.50`, and must come back
      // exactly so with the code.
      return { orderNo: `CMB${outOrderNo}`, outOrderNo, amount: Number(voucher.iAmount).toFixed(2) };
    }
    const { id } = beginTrade(call, voucher, findChannel(call, corpCyberbankId));
    const payInfo = {
      appId: 'wx-stand-in',
      prepayId: id,
      timestamp: String(Math.floor(Date.now() / 1000)),
      paySign: randomUUID(),
      nonceStr: randomUUID(),
      partnerId: '1900000001',
      signType: 'MD5',
    };
    return { result: { payInfo } };
  }),

  post(router.HTTP_CMC_QUICKPAYMODELREQUEST, (call: Call<{ outOrderNo: string; amount: string; smsCode: string }>) => {
    const { outOrderNo, amount, smsCode } = call.body;
    const voucher = findVoucher(call, ({ cPayNo }) => cPayNo === outOrderNo);
    // The bank has signed what it wrote.
    if (amount !== Number(voucher.iAmount).toFixed(2)) throw refuse('验签失败');
    // Comes after the amount check, so that a wrong amount doesn't use up the code.
    redeemCode(call.world, mobileOf(call), smsCode);
    receive(call.world, voucher);
    return { status: 'OK' };
  }),
];
