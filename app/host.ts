import type { QelBridge, WechatSdk } from '../records/chatApps';
import type { NativeShell } from '../records/nativeShell';

declare global {
  interface Window {
    nativeShell?: NativeShell;
    wx?: WechatSdk;
    HvQelBridge?: QelBridge;
    __wxjs_environment?: string;
  }
}

const agent = navigator.userAgent;

export const shell = (): NativeShell | undefined => window.nativeShell;

export const isAndroid = (): boolean => /android/i.test(agent);

export const isIos = (): boolean => /iphone|ipad|ipod/i.test(agent);

export const isWeiXin = (): boolean => /micromessenger/i.test(agent);

export const isWxMiniProgram = (): boolean => window.__wxjs_environment === 'miniprogram';

export const isAlipayMiniProgram = (): boolean => agent.includes('AlipayClient');

export const isQelApp = (): boolean => agent.includes('Kivalo');

export const isIphoneX = (): boolean => /iphone/i.test(agent) && screen.height === 812 && screen.width === 375;

export function isApp(): boolean {
  if (shell()) return true;
  return !location.href.includes('http') && location.href.includes('file://');
}
