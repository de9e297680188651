import { outsideAddress } from '../../../../app/device';
import { isWeiXin } from '../../../../app/host';
import { getUrl, rest } from '../../../../app/rest';
import { router } from '../../../../app/router';
import { session } from '../../../../app/session';
import { waitHere } from '../../../../app/views';
import type { WechatOrder } from '../../../../records/chatApps';
import type { CyberBank } from '../../../../records/cyberBank';
import type { Envelope } from '../../../../records/envelope';
import type { PaymentVoucher } from '../../../../records/payment';
import { type FrameOptions, frames } from '../../../../services/device/frames';
import { payWithApp } from '../../../../services/device/payment';
import { showError, texts, toast } from '../../../../services/ui';
import { payInPage } from '../../../../services/weixin/payInPage';
import { PAID } from '../../returned/wayBack';
import type { WrittenVoucher } from '../payVoucher';
import type { GatewayBank } from './GatewayBanks';

const t = texts('pages', 'onlinePayment');

/** A voucher that has its number and is to be paid through a channel. */
export interface OnlinePayment {
  /** For what it pays. */
  subject: string;
  /** The document that it pays, also where it changes a stored voucher. */
  orderNo?: string;
  voucher: WrittenVoucher & Pick<PaymentVoucher, 'id' | 'cPayNo'>;
  channel: CyberBank;
  /** From which bank the money comes, where the channel asks for it. */
  bank?: GatewayBank;
  /** Some providers keep the payment under a number of their own: it is looked for there. */
  keptAs: (cPayNo: string) => void;
  /** From now on the user may pay at the provider's. */
  begun: () => void;
  /** He surely hasn't. */
  cancelled: () => void;
  /** `begun`, and asks the server from now on until the voucher is paid, then shows it. */
  awaitPayment: () => void;
  /** The user knows that he has paid: the pay screen takes no further payment. */
  close: () => void;
  /** Goes back from the pay screen. A user who has left it himself sees what has become of his money. */
  leave: () => void;
}

/** Some channels are served by the proxy alone. */
export const viaProxy = (payment: OnlinePayment): OnlinePayment => ({
  ...payment,
  channel: { ...payment.channel, reqServer: 'archive' },
});

const endpointOf = ({ reqServer }: CyberBank): string =>
  reqServer === 'archive' ? router.HTTP_PAYMENT_PAYORDERPROXY : router.HTTP_BASE_NEWONLINEPAY;

const fieldsOf = ({ voucher, channel }: OnlinePayment) => ({
  ...voucher,
  payNo: voucher.cPayNo,
  poundType: channel.cyberbankPADetail?.cType,
});

/** Asks the server for what the provider needs for this payment. A user who has left meanwhile is led nowhere. */
export async function requestPayment<Data>(
  payment: OnlinePayment,
  more: Record<string, unknown> = {},
): Promise<Envelope<Data> | undefined> {
  const { oPaymentDefine, ...fields } = fieldsOf(payment);
  return waitHere(
    rest.getJSON<Data>({
      url: endpointOf(payment.channel),
      params: { ...fields, oPaymentDefine: oPaymentDefine && JSON.stringify(oPaymentDefine), ...more },
      isAwaited: true,
      error: showError,
    }),
  );
}

/** The same request as an address, for a page that asks without the client. So it names the login itself. */
export function paymentAddress(payment: OnlinePayment): string {
  const { oPaymentDefine, ...fields } = fieldsOf(payment);
  return getUrl(endpointOf(payment.channel), { ...fields, token: session.token });
}

/** How long "支付成功" is read before the pay screen is left. */
const READING = 1000;

/** The host itself says that the money is on its way: the screen below learns the rest from the server. */
export async function finish({ close, leave }: OnlinePayment): Promise<void> {
  toast(t('支付成功'), 'success');
  close();
  await new Promise((resolve) => setTimeout(resolve, READING));
  leave();
}

/** Opens WeChat's own payment over the page. It may never answer, so nobody waits for it. */
export function payOverPage(payment: OnlinePayment, order: WechatOrder): void {
  if (!isWeiXin()) {
    toast(t('请在微信环境中使用'), 'tips');
    return;
  }
  payment.begun();
  void payInPage(order).then((outcome) => {
    if (outcome === 'ok') void finish(payment);
    else if (outcome === 'cancel') payment.cancelled();
  });
}

/** Opens an app of the phone. `fetchOrder` gets what the provider has written for it, or nothing. */
export function payInApp(
  payment: OnlinePayment,
  app: 'alipay' | 'wxpay',
  fetchOrder: () => Promise<string | undefined>,
): Promise<void> {
  const begin = async () => {
    const order = await fetchOrder();
    if (order) payment.begun();
    return order;
  };
  return payWithApp(app, begin, () => void finish(payment), payment.cancelled);
}

interface Said {
  data?: unknown;
  _redirect?: unknown;
}

export const hasPaid = (said?: Said): boolean => said?.data === PAID.data;

/** Whether a provider's page has done with the user. It may say other things, such as its height. */
export const isLastWord = (said?: Said): boolean => hasPaid(said) || said?._redirect !== undefined;

/** Shows a provider's page over the pay screen, which is left once he leads back. */
export function payInFrame({ begun, close, leave }: OnlinePayment, options: FrameOptions): void {
  begun();
  frames({ addParams: false, data: {}, ...options, isAnswer: hasPaid }, () => {
    close();
    leave();
  });
}

/** Leaves the client for a provider's page. Phones keep the pay screen: who steps back to it learns that he has paid. */
export function goTo({ awaitPayment }: OnlinePayment, address: string): void {
  const safe = outsideAddress(address);
  if (!safe) {
    toast(t('支付链接无效，请重新发起支付!'), 'tips');
    return;
  }
  awaitPayment();
  location.href = safe;
}
