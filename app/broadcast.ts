import { dialog, html, type Layer, nothing, texts } from '../services/ui';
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

let shown = false;

const dismissedId = () => shell()?.storage.getItem('broadId') ?? session.broadId;

function dismiss(id: string): void {
  if (shell()) shell()!.storage.setItem('broadId', id);
  else session.broadId = id;
}

const link = ({ outhref }: Broadcast, layer: () => Layer) => {
  const follow = () => {
    layer().close();
    device.openWebView(outhref!);
  };
  return html`${outhref ? html`<button class="link" @click=${follow}>${t('请访问：')}${outhref}</button>` : nothing}`;
};

async function ask(timer: ReturnType<typeof setInterval>): Promise<void> {
  const reply = await rest.getJSON<{ broadCast?: Broadcast } | null>({
    url: router.HTTP_BROADCAST_GETBROADCAST,
    error: ({ message }) => console.warn(message),
  });
  const broadcast = reply?.data?.broadCast;
  if (!broadcast || shown || !currentPage() || String(broadcast.id) === dismissedId()) return;
  shown = true;
  const known = await dialog({
    title: broadcast.title,
    text: broadcast.content,
    content: (layer) => link(broadcast, layer),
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
