import { outsideAddress } from '../../app/device';
import { isWeiXin } from '../../app/host';
import { isOwnPage } from '../../app/pageLoader';
import { session } from '../../app/session';
import { settings } from '../../app/settings';
import { open } from '../../app/views';
import { createRef, html, icon, type Layer, navbar, nothing, openLayer, ref, texts, toast } from '../ui';
import { wechatParams } from '../weixin/entry';
import { frameAddress, frameMessage, isAnswer, receiverOf } from './frameMessages';

const t = texts('services', 'frames');

// biome-ignore lint/suspicious/noExplicitAny: each framed page agrees with its opener on what it answers
type Answer = any;

export interface FrameOptions {
  url: string;
  /** Handed to the framed page, which may then answer once. */
  data?: object;
  title?: string;
  /** The title where there is no `title`. */
  name?: string;
  /** False: only the page itself, or the back key, closes the popup. */
  closeButton?: boolean;
  /** Without a heading. */
  isFullScreen?: boolean;
  /** Tells the answer from whatever else the page says. Absent: it says nothing else. */
  isAnswer?: (message: Answer) => boolean;
  /** The answer says itself where to go on. */
  autoRedirect?: boolean;
  /** False: the address is opened as it is. */
  addParams?: boolean;
  onClose?: (options: FrameOptions) => void;
}

/** Follows an answer that names a screen. */
export async function frameReDirect(answer: Answer): Promise<void> {
  if (answer?._redirect === 'toPay') {
    const thirdParam = answer.data ?? {};
    await open(`pages/newpaybill.html?bizId=${encodeURIComponent(thirdParam.bizId ?? '')}`, { thirdParam });
  } else if (answer?._redirect === 'orderList') {
    await open('pages/ordersList.html');
  }
}

/** Called by a child view in which a payment has succeeded. */
export const showPaid = (): void => toast(t('支付成功!'), 'success');

function addressOf({ url, addParams }: FrameOptions): string | undefined {
  const address = addParams ? frameAddress(url, isWeiXin() ? wechatParams() : undefined) : url;
  // Inside the shell our own pages may be files, which no outside address can be.
  return isOwnPage(address.replace('./', '')) ? new URL(address, document.baseURI).href : outsideAddress(address);
}

/** The open frames that await an answer. Only the last one is listened to. */
const awaiting: object[] = [];

/** Opens an outside page over the screen. With `data`, `answered` gets what the page has to say; that closes it. */
export function frames(options: FrameOptions, answered?: (answer: Answer, options: FrameOptions) => void) {
  const given = Object.entries(options).filter(([, value]) => value !== '' && value !== undefined);
  const popup: FrameOptions = {
    url: settings.serviceUrl,
    closeButton: true,
    addParams: true,
    ...Object.fromEntries(given),
  };
  const address = addressOf(popup);
  if (!address) {
    toast(t('无法打开该地址'), 'tips');
    return undefined;
  }
  const frame = createRef<HTMLIFrameElement>();
  let pages = 0;

  const tell = () => {
    pages += 1;
    layer.update();
    const receiver = popup.data && receiverOf(address, pages === 1);
    if (receiver) frame.value?.contentWindow?.postMessage(frameMessage(popup.data!, session.context), receiver);
  };
  const listen = (event: MessageEvent) => {
    const ours = { server: settings.serviceUrl, client: location.href };
    if (awaiting.at(-1) !== popup || !isAnswer(event, { window: frame.value?.contentWindow, address }, ours)) return;
    const take = popup.autoRedirect ? frameReDirect : answered;
    if (!take || popup.isAnswer?.(event.data) === false) return;
    layer.close();
    void take(event.data, popup);
  };
  const close = () => layer.close();
  const closeControl = (style: string) =>
    html`<button class=${style} aria-label=${t('关闭')} @click=${close}>${icon('x')}</button>`;

  if (popup.data) {
    awaiting.push(popup);
    addEventListener('message', listen);
  }
  const layer: Layer = openLayer(
    'popup',
    () => html`
      <div class="popup popup-frame">
        ${
          popup.isFullScreen
            ? closeControl('popup-frame-close')
            : navbar({
                title: popup.title ?? popup.name ?? t('自定义页面'),
                back: false,
                right: popup.closeButton ? closeControl('navbar-link') : nothing,
              })
        }
        ${pages === 0 ? html`<div class="spinner"></div>` : nothing}
        <iframe id="popup-frame" title=${popup.title ?? ''} allow="geolocation" src=${address} @load=${tell} ${ref(frame)}></iframe>
      </div>`,
    {
      closed: () => {
        removeEventListener('message', listen);
        if (popup.data) awaiting.splice(awaiting.indexOf(popup), 1);
        options.onClose?.(options);
      },
    },
  );
  return layer;
}
