import { isWeiXin, shell } from '../../../../app/host';
import { rest } from '../../../../app/rest';
import { format, router } from '../../../../app/router';
import { store } from '../../../../app/store';
import { open, waitHere } from '../../../../app/views';
import type { WechatOrder } from '../../../../records/chatApps';
import type { CyberBank } from '../../../../records/cyberBank';
import { frames } from '../../../../services/device/frames';
import { showError, texts, toast } from '../../../../services/ui';
import { rememberPlace } from '../../returned/wayBack';
import { continueElsewhere } from './alipay';
import { showCode } from './codePicture';
import { payAtOfficialAccount } from './officialAccount';
import {
  goTo,
  hasPaid,
  type OnlinePayment,
  payInApp,
  payInFrame,
  payOverPage,
  requestPayment,
  viaProxy,
} from './onlinePayment';

const t = texts('pages', 'ostrel');

interface GatewayReply {
  isSuccess: boolean;
  errMsg?: string;
  /** The one field of the bank's form, and where that goes. */
  url: string;
  name: string;
  data: string;
}

/** A bank's own page, opened with the form that the gateway has filled in. */
export async function payAtGateway(payment: OnlinePayment): Promise<void> {
  const { cardAttribute, cardType, instCode } = payment.bank ?? {};
  const reply = await requestPayment<GatewayReply | null>(viaProxy(payment), { cardAttribute, cardType, instCode });
  if (!reply?.data) return;
  const { isSuccess, errMsg, url, name, data } = reply.data;
  if (!isSuccess) {
    toast(errMsg, 'tips');
    return;
  }
  payment.awaitPayment();
  const form = { type: 'object', url, name, data };
  frames({ url: 'pages/form.html', title: t('Ostrel支付'), data: form, isAnswer: hasPaid }, () => {});
}

/** Inside WeChat, over the page. */
export async function payInWeixinPage(payment: OnlinePayment): Promise<void> {
  const reply = await requestPayment<{ content?: string } | null>(payment, { openId: store.get('OpenID') ?? '' });
  if (!reply) return;
  if (reply.code !== 200 || !reply.data) {
    toast(t('获取支付信息异常'), 'error');
    return;
  }
  if (!reply.data.content) return;
  let order: WechatOrder;
  try {
    order = JSON.parse(reply.data.content);
  } catch (failure) {
    toast(t('获取支付信息异常：{0}', (failure as Error).message), 'error');
    return;
  }
  payOverPage(payment, order);
}

/** The supplier's official account stands in for a channel that has none. */
async function payAtSuppliersAccount(payment: OnlinePayment): Promise<void> {
  const { bizId = '', orgId = '' } = payment.channel;
  const reply = await waitHere(
    rest.getJSON<Pick<CyberBank, 'id' | 'corpAccount'> | null>({
      url: format(router.HTTP_PAYMENT_CORPCYBERBANK, bizId),
      params: { orgId },
      isAwaited: true,
      error: showError,
    }),
  );
  if (reply?.data) payAtOfficialAccount(payment, reply.data, { ostrelType: 'wechatpub' });
}

interface AppReply {
  /** An address, or an order for WeChat's app. */
  PayInfo?: string | Record<string, string>;
  /** The picture of a code. */
  pay_url?: string;
}

function openAddress(payment: OnlinePayment, address: string): void {
  if (shell()) {
    payment.awaitPayment();
    shell()!.runtime.openURL(address);
  } else if (isWeiXin()) continueElsewhere(payment, { alipayQR: address });
  else if (window.open(address, '_blank')) payment.awaitPayment();
  else {
    // Browsers may forbid a new window by now.
    rememberPlace();
    goTo(payment, address);
  }
}

async function payWithWeixin(payment: OnlinePayment, { PayInfo, pay_url }: AppReply): Promise<void> {
  if (!shell()) {
    if (!pay_url) return;
    showCode(t('微信扫码'), pay_url);
    payment.awaitPayment();
    return;
  }
  if (!PayInfo || typeof PayInfo === 'string') return;
  const order = JSON.stringify({
    appid: PayInfo.req_appid,
    noncestr: PayInfo.req_noncestr,
    package: PayInfo.req_package,
    partnerid: PayInfo.req_partnerid,
    prepayid: PayInfo.req_prepayid,
    timestamp: PayInfo.req_timestamp,
    sign: PayInfo.req_sign,
  });
  await payInApp(payment, 'wxpay', async () => order);
}

/** With Alipay or WeChat, wherever the client runs. */
export async function payWithEither(payment: OnlinePayment): Promise<void> {
  const { ostrelType } = payment.channel;
  const reply = await requestPayment<AppReply | null>(payment, { ostrelType, isApp: !!shell() });
  if (!reply?.data) return;
  if (ostrelType === 'Wechat') await payWithWeixin(payment, reply.data);
  else if (typeof reply.data.PayInfo === 'string') openAddress(payment, reply.data.PayInfo);
}

async function payAtItsPage(payment: OnlinePayment): Promise<void> {
  const reply = await requestPayment<{ url: string } | null>(payment);
  if (!reply?.data) return;
  const data = { title: 'ostrelpay' };
  payInFrame(payment, { url: reply.data.url, title: t('Ostrel支付'), isFullScreen: true, data });
}

export async function payOnPhone(payment: OnlinePayment): Promise<void> {
  const { ostrelType } = payment.channel;
  if (!ostrelType) await payAtItsPage(payment);
  else if (ostrelType === 'Wechat' && isWeiXin()) await payAtSuppliersAccount(payment);
  else await payWithEither(payment);
}

/** With a card that the user has signed up before. */
export async function payWithSignedCard({ subject, voucher, channel }: OnlinePayment): Promise<void> {
  const query = new URLSearchParams({ payNo: voucher.cPayNo, corpCyberBankId: String(channel.id) });
  await open(`pages/ostrelPayBanks.html?${query}`, { subject }, { replace: true });
}
