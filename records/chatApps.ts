/** What an operation of WeChat's calls when it has ended. */
export interface Handlers<Reply> {
  success?: (reply: Reply) => void;
  fail?: (failure: unknown) => void;
  cancel?: () => void;
}

/** What we call of WeChat's in-page SDK, under `window.wx`. */
export interface WechatSdk {
  config(options: {
    debug: boolean;
    appId: string;
    timestamp: number;
    nonceStr: string;
    signature: string;
    jsApiList: string[];
  }): void;
  error(handler: (failure: unknown) => void): void;
  closeWindow(): void;
  scanQRCode(options: Handlers<{ resultStr: string }> & { needResult: 1; scanType: ('qrCode' | 'barCode')[] }): void;
  getLocation(options: Handlers<{ latitude: number; longitude: number }> & { type: 'wgs84' }): void;
  chooseImage(
    options: Handlers<{ localIds: string[] }> & {
      count: number;
      sizeType: ('original' | 'compressed')[];
      sourceType: ('album' | 'camera')[];
    },
  ): void;
  uploadImage(options: Handlers<{ serverId: string }> & { localId: string; isShowProgressTips: 0 | 1 }): void;
}

/** A payment as WeChat takes it from a page. */
export interface WechatOrder {
  appId: string;
  timeStamp: string;
  nonceStr: string;
  package: string;
  signType: string;
  paySign: string;
}

/** WeChat's own bridge, under `window.WeixinJSBridge`. It may come a moment after the page. */
export interface WechatBridge {
  invoke(operation: 'getBrandWCPayRequest', order: WechatOrder, answered: (answer: { err_msg: string }) => void): void;
}

/** What we call of the Qel host's bridge, under `window.HvQelBridge`. */
export interface QelBridge {
  scanQRCode(options: { type: 'qrCode' }): Promise<string>;
  speechToText(): Promise<string | undefined>;
  /** For longer texts. Not every version has it. */
  voiceToText?(): Promise<string | undefined>;
  downloadFile(options: { url: string }): Promise<void>;
  /** Texts that the host keeps for us. */
  getStorage(options: { key: string }): Promise<{ data?: { data?: string } }>;
  setStorage(options: { key: string; data: string }): Promise<void>;
}
