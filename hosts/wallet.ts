import type { PaymentChannel } from '../records/nativeShell';
import type { Phone } from './phone';

const TRADE = /(?:prepay_?id|trade)\W+([\da-f-]{36})/;

/** Pays at the stand-in provider, whose trade is named in every order that he writes. */
export async function pay({ screen }: Phone, order: string): Promise<void> {
  const answer = await screen.confirm(order, 'Pay this?', ['Pay', 'Cancel']);
  if (answer !== 0) throw { code: -2, message: 'The user has cancelled' };
  const choice = new FormData();
  choice.append('choice', 'pay');
  const response = await fetch(`/provider/${order.match(TRADE)?.[1]}`, { method: 'POST', body: choice });
  // He leads back from a payment, and says why there was none.
  if (!response.redirected) throw { code: -1, message: 'The provider has refused' };
}

/** The apps that pay. One that isn't there yet is after it has been installed. */
export function createWallet(phone: Phone): PaymentChannel[] {
  const failures: Record<number, number> = { '-2': 62001, '-1': 62007 };
  const alipay: PaymentChannel = {
    id: 'alipay',
    description: '支付宝',
    ready: false,
    install: () => {
      alipay.ready = true;
      phone.screen.toast('Installed');
    },
    pay: (order) =>
      pay(phone, order).catch(({ code, message }) => {
        throw { code: failures[code], message };
      }),
  };
  return [
    alipay,
    { id: 'wxpay', description: '微信', ready: true, install: () => {}, pay: (order) => pay(phone, order) },
  ];
}
