import type { WechatBridge, WechatOrder } from '../../records/chatApps';

declare global {
  interface Window {
    WeixinJSBridge?: WechatBridge;
  }
}

const READY = ['WeixinJSBridgeReady', 'onWeixinJSBridgeReady'];

/** WeChat's bridge; older versions announce it under another name. */
const bridgeReady = (): Promise<WechatBridge> =>
  new Promise((resolve) => {
    const take = () => window.WeixinJSBridge && resolve(window.WeixinJSBridge);
    take();
    for (const name of READY) document.addEventListener(name, take, { once: true });
  });

/** Lets the user pay inside WeChat, over the page. Answers with WeChat's word: "ok" when he has, "cancel", or why not. */
export async function payInPage({
  appId,
  timeStamp,
  nonceStr,
  package: prepaid,
  signType,
  paySign,
}: WechatOrder): Promise<string> {
  const bridge = await bridgeReady();
  const order = { appId, timeStamp, nonceStr, package: prepaid, signType, paySign };
  return new Promise((resolve) => {
    bridge.invoke('getBrandWCPayRequest', order, ({ err_msg }) => resolve(String(err_msg).split(':')[1] ?? ''));
  });
}
