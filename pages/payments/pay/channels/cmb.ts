import { serverAddress } from '../../../../app/device';
import { isIos, shell } from '../../../../app/host';
import { rest } from '../../../../app/rest';
import { format, router } from '../../../../app/router';
import { session } from '../../../../app/session';
import { store } from '../../../../app/store';
import { waitHere } from '../../../../app/views';
import type { Numeric } from '../../../../records/decimal';
import { frames } from '../../../../services/device/frames';
import { askCode, busy, showError, texts } from '../../../../services/ui';
import { isPaid } from '../watchPayment';
import { finish, isLastWord, type OnlinePayment, payInApp, payOverPage } from './onlinePayment';

const t = texts('pages', 'cmb');

type PayType = 'QUICKPAY' | 'APP_WECHAT' | 'JSAPI_WECHAT';

interface WechatInfo {
  appId: string;
  prepayId: string;
  timestamp: string;
  paySign: string;
  nonceStr: string;
  partnerId: string;
  signType: string;
}

const ask = async <Data>(url: string, params: object, keepsNulls = false): Promise<Data | undefined> =>
  (await waitHere(rest.postData<Data | null>({ url, params, keepsNulls, error: showError })))?.data ?? undefined;

const read = async <Data>(url: string, params = {}): Promise<Data | undefined> =>
  (await waitHere(rest.getJSON<Data | null>({ url, params, isAwaited: true, error: showError })))?.data ?? undefined;

const toId = (id?: Numeric | null) => (id ? Number(id) : undefined);

/** The bank keeps a voucher of its own. Answers with what it needs to know of the payment. */
async function beginPayment({ voucher, orderNo = '', channel, keptAs }: OnlinePayment, payType: PayType) {
  const { iAmount, remark = '', bizId, salesOrgId, settlementOrgId, iAgentId } = voucher;
  const payJson = JSON.stringify({
    iAmount: Number(iAmount),
    remark,
    iCyberbankId: channel.id,
    cOrderNo: orderNo,
    deviceType: isIos() ? 'IOS' : 'ANDROID',
    bizId: toId(bizId ?? channel.bizId),
    salesOrgId: toId(salesOrgId),
    settlementOrgId: toId(settlementOrgId),
    agent: iAgentId,
  });
  const saved = await ask<{ cPayNo: string }>(router.HTTP_PAYMENT_SAVENEWONLINEPAY, { payJson });
  if (!saved) return undefined;
  keptAs(saved.cPayNo);
  return {
    outOrderNo: saved.cPayNo,
    corpCyberbankId: channel.id,
    sellerMemberNo: channel.corpAccount,
    payType,
  };
}

/** What goes on to the bank, or to WeChat, as it came. */
const fetchPayInfo = <Data>(model: object) => ask<Data>(router.HTTP_CMC_GETCMBPAYINFO, { model }, true);

async function authorise(): Promise<void> {
  const address = await ask<string>(router.HTTP_CMC_QUICKPAYAUTH, {
    userId: session.context?.userId,
    frontUrl: serverAddress('pages/mobileCommonSuccess.html'),
  });
  if (address) frames({ url: address, title: t('快捷支付授权'), data: {}, isAnswer: isLastWord }, () => {});
}

/** The user agrees with the bank once, whoever he orders for. From then on a code sent to his phone is enough. */
export async function payQuickly(payment: OnlinePayment): Promise<void> {
  const url = format(router.HTTP_CMC_CMBQUICKPAYRECORD, session.context?.userId ?? '');
  const reply = await waitHere(rest.getJSON<object | null>({ url, isAwaited: true, error: showError }));
  if (!reply) return;
  if (!reply.data) {
    await authorise();
    return;
  }
  const model = await beginPayment(payment, 'QUICKPAY');
  const order = model && (await fetchPayInfo<{ orderNo: string }>(model));
  if (!order) return;
  const pay = async (smsCode: string) => {
    // The answer to an earlier code may have got lost.
    const wasPaid = await busy(isPaid(model.outOrderNo));
    if (wasPaid !== false) return !!wasPaid;
    payment.begun();
    const params = { ...order, cmbOrderNo: order.orderNo, smsCode };
    const answer = await ask<{ status: string }>(router.HTTP_CMC_QUICKPAYMODELREQUEST, params);
    return answer?.status === 'OK';
  };
  const code = await askCode({
    title: t('招行快捷支付'),
    label: t('招行订单号：'),
    value: order.orderNo,
    hint: t('请输入短信验证码'),
    ok: t('确定付款'),
    cancel: t('我再想想'),
    check: pay,
  });
  if (code) await finish(payment);
}

export async function payWithWeixinApp(payment: OnlinePayment): Promise<void> {
  const fetchOrder = async () => {
    const model = await beginPayment(payment, 'APP_WECHAT');
    const info =
      model &&
      (await fetchPayInfo<{ result?: { payInfo?: WechatInfo } }>({ ...model, appId: shell()!.runtime.appId }))?.result
        ?.payInfo;
    if (!info) return undefined;
    const { appId: appid, prepayId: prepayid, timestamp, paySign: sign, nonceStr: noncestr, partnerId } = info;
    return JSON.stringify({
      appid,
      prepayid,
      timestamp,
      sign,
      noncestr,
      package: 'Sign=WXPay',
      partnerid: partnerId,
    });
  };
  await payInApp(payment, 'wxpay', fetchOrder);
}

export async function payInWeixinPage(payment: OnlinePayment): Promise<void> {
  const model = await beginPayment(payment, 'JSAPI_WECHAT');
  const ticket =
    model &&
    (await read<{ appId: string }>(router.HTTP_COMMON_GETJSAPITICKET, {
      pageUrl: location.href.split('#')[0],
      isIndependent: true,
    }));
  if (!ticket) return;
  const reply = await fetchPayInfo<{ result?: { payInfo?: WechatInfo } }>({
    ...model,
    appId: ticket.appId,
    openId: store.get('OpenID'),
  });
  const info = reply?.result?.payInfo;
  if (!info) return;
  const { appId, timestamp: timeStamp, nonceStr, prepayId, signType, paySign } = info;
  const order = { appId, timeStamp, nonceStr, package: `prepay_id=${prepayId}`, signType, paySign };
  payOverPage(payment, order);
}
