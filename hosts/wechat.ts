/*
 * Offers WeChat's interface of callbacks over the promises of the phone. Scanning, locating,
 * choosing and uploading each start their work and pass it to settle, which picks the callback.
 */
import { html } from 'lit-html';
import type { Handlers, WechatSdk } from '../records/chatApps';
import type { Phone } from './phone';

/** WeChat tells a user who leaves apart from a failure. */
function settle<Reply>(work: Promise<Reply>, { success, fail, cancel }: Handlers<Reply>): void {
  // Both functions go to one then, so an error thrown inside success doesn't also call fail. Code
  // -2 is what a box on the screen rejects with when the user leaves it.
  work.then(success, (failure: { code?: number }) => (failure.code === -2 ? cancel?.() : fail?.(failure)));
}

export function createWechat(phone: Phone): WechatSdk {
  const scan = async () => {
    const { text, format } = await phone.scan();
    // A QR code gives its bare text, any other code its format first: CODE_128 with the text 42
    // becomes "CODE_128,42".
    return { resultStr: format === 'QR_CODE' ? text : `${format},${text}` };
  };
  /** WeChat keeps the picture and names it; the supplier's server fetches it by that name. */
  const keep = async (path: string) => {
    const { text } = await phone.files.upload(path, 'temp/wechatMedia', {});
    return { serverId: JSON.parse(text).data as string };
  };
  return {
    config: ({ appId }) => console.log(`WeChat serves ${appId}`),
    error: () => {},
    closeWindow: () => void phone.screen.show(html`<div class="cover full">The window is closed</div>`),
    scanQRCode: (options) => settle(scan(), options),
    getLocation: (options) => settle(phone.position(), options),
    chooseImage: (options) =>
      settle(
        phone.choosePicture('Choose a picture').then((path) => ({ localIds: [path] })),
        options,
      ),
    uploadImage: (options) => settle(keep(options.localId), options),
  };
}
