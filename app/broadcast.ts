import { dialog, html, type Layer, texts } from '../services/ui';
import { device } from './device';
import { shell } from './host';
import { rest } from './rest';
import { router } from './router';
import { session } from './session';
import { currentPage } from './views';

const t = texts('app', 'broadcast');

interface Broadcast {
  id: string | number;
  title: string;
  content: string;
  outhref?: string;
}

const PERIOD = 1_000_000;

/** Its "http://" was left out. Other names, such as "a.html", may be files on the server. */
const BARE_HOST = /^([\w-]+\.)+(com|cn|net|org|vip|top|cc)([:/?#]|$)/i;

let shown = false;

const dismissedId = () => shell()?.storage.getItem('broadId') ?? session.broadId;

function dismiss(id: string): void {
  if (shell()) shell()!.storage.setItem('broadId', id);
  else session.broadId = id;
}

function link(address: string, layer: () => Layer) {
  const follow = () => {
    layer().close();
    const url = address.trim();
    device.openWebView(BARE_HOST.test(url) ? `http://${url}` : url);
  };
  return html`<p class="dialog-text"><button class="link" @click=${follow}>${t('请访问：')}${address}</button></p>`;
}

async function ask(timer: ReturnType<typeof setInterval>): Promise<void> {
  const reply = await rest.getJSON<{ broadCast?: Broadcast } | null>({
    url: router.HTTP_BROADCAST_GETBROADCAST,
    error: ({ message }) => console.warn(message),
  });
  const broadcast = reply?.data?.broadCast;
  if (!broadcast || shown || !currentPage() || String(broadcast.id) === dismissedId()) return;
  shown = true;
  const { title, content, outhref } = broadcast;
  const known = await dialog({
    title,
    text: content,
    content: outhref ? (layer) => link(outhref, layer) : undefined,
    buttons: [{ text: t('我知道了'), value: true, strong: true }],
  });
  shown = false;
  if (!known) return;
  clearInterval(timer);
  dismiss(String(broadcast.id));
}

/** Asks now and then whether the platform has something to tell everybody. */
export function pollBroadcast(): void {
  const timer = setInterval(() => void ask(timer), PERIOD);
}
