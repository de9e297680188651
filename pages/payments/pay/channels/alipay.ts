import { serverAddress } from '../../../../app/device';
import { isWeiXin, shell } from '../../../../app/host';
import { session } from '../../../../app/session';
import { canPayWith } from '../../../../services/device/payment';
import { texts } from '../../../../services/ui';
import {
  goTo,
  type OnlinePayment,
  payInApp,
  payInFrame,
  paymentAddress,
  requestPayment,
  viaProxy,
} from './onlinePayment';

const t = texts('pages', 'alipay');

/** WeChat lets nobody pay elsewhere: its user opens this page in another browser and waits in the client. */
export function continueElsewhere(payment: OnlinePayment, query: Record<string, string | number | undefined>): void {
  const known = Object.entries({ ...query, token: session.token }).filter(([, value]) => value !== undefined);
  const address = new URL('pages/paymentTips.html', document.baseURI);
  address.search = String(new URLSearchParams(known.map(([name, value]) => [name, String(value)])));
  goTo(payment, address.href);
}

export async function payWithAlipay(payment: OnlinePayment): Promise<void> {
  const { voucher, channel, awaitPayment } = payment;
  const native = shell();
  if (native && channel.canUseAppPay) {
    await payInApp(
      payment,
      'alipay',
      async () => (await requestPayment<string | null>(payment, { isAliAPPPay: true }))?.data ?? undefined,
    );
    return;
  }
  if (isWeiXin()) {
    continueElsewhere(payment, { cPayNo: voucher.cPayNo, iPaymentVoucherId: voucher.id, iCyberbankId: channel.id });
    return;
  }
  const address = `${serverAddress('pages/alipay.html')}?payurl=${paymentAddress(payment)}`;
  if (native && (await canPayWith('alipay'))) {
    native.runtime.openURL(address);
    awaitPayment();
    return;
  }
  payInFrame(payment, { url: address, title: t('支付'), isFullScreen: true });
}

/** The provider's form comes with the reply; a page of ours sends it. */
export async function payByForm(payment: OnlinePayment): Promise<void> {
  const form = (await requestPayment<string | null>(viaProxy(payment)))?.data;
  if (!form) return;
  payInFrame(payment, { url: 'pages/form.html', title: t('Ostrel支付'), data: { data: form, type: 'string' } });
}
