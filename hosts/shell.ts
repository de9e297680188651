/*
 * Builds the native shell that pages call, out of a phone, the browser's storage and a panel. One
 * common object holds what all pages share, and shellFor only adds the views, so a child frame has
 * its own views but the same handlers, network state and wallet. Events start in the panel, pass
 * through tell and reach the handlers that on has collected. A push that is to start the app
 * outlasts the reload in storage, until a handler for it is registered.
 */
import { html } from 'lit-html';
import type { NativeShell, NetworkType, PushMessage, ShellEvents } from '../records/nativeShell';
import { installPanel } from './panel';
import type { Phone } from './phone';
import { createTerminal, noTerminal } from './terminal';
import { closeUppermost, viewsOf } from './views';
import { createWallet } from './wallet';

/**
 * The prefix keeps these entries apart from what pages write to localStorage themselves: uuid is
 * stored as phone:uuid.
 */
const storage: NativeShell['storage'] = {
  getItem: (key) => localStorage.getItem(`phone:${key}`),
  setItem: (key, value) => localStorage.setItem(`phone:${key}`, value),
  removeItem: (key) => localStorage.removeItem(`phone:${key}`),
};

/** One browser is one phone. */
function phoneId(): string {
  // Made once and read back afterwards, so the id outlives reloads. Each of the four pieces is cut
  // from the digits behind "0." of a random hexadecimal fraction, at most eight of them, which
  // makes up to 32 in all.
  const id =
    storage.getItem('uuid') ?? Array.from({ length: 4 }, () => Math.random().toString(16).slice(2, 10)).join('');
  storage.setItem('uuid', id);
  return id;
}

/** On a POS terminal the app has a version of its own, takes cards and prints receipts. */
export function createShell(phone: Phone, isTerminal: boolean): NativeShell {
  const { screen, files, permitted } = phone;
  const handlers: { [Name in keyof ShellEvents]?: ((detail: ShellEvents[Name]) => void)[] } = {};
  const tell = <Name extends keyof ShellEvents>(event: Name, detail: ShellEvents[Name]) => {
    // Handlers run at once, in the order in which they were added; an event without any is
    // dropped.
    for (const handler of handlers[event] ?? []) handler(detail);
  };
  const state = { network: 'wifi' as NetworkType, badge: '0' };
  const wallet = createWallet(phone);
  const uuid = phoneId();
  const vendor = isTerminal ? 'SUNMI' : phone.os === 'iOS' ? 'Apple' : 'HUAWEI';
  const description = { uuid, vendor, model: isTerminal ? 'V2_PRO' : 'Stand-in' };

  const common: Omit<NativeShell, 'views'> = {
    device: { ...description, os: phone.os, details: async () => description },
    runtime: {
      version: isTerminal ? '0.0.1' : '2.6.0',
      appId: 'wx-stand-in',
      quit: () =>
        void screen.show(html`
          <div class="cover full"><button @click=${() => location.reload()}>The app has quit. Start it again</button></div>`),
      openURL: (address) => void window.open(address, '_blank', 'noopener'),
      restart: () => location.reload(),
    },
    push: { clientId: () => `client-${uuid}`, clear: () => console.log('The delivered messages are cleared') },
    storage,
    ui: {
      toast: screen.toast,
      alert: (text) => void screen.confirm(text, '', ['OK']),
      confirm: (text, { title, buttons }) => screen.confirm(text, title, buttons),
      // Unlike a toast, this stays until the caller runs the function that it gets back. The
      // default covers a missing text, and || an empty one.
      wait: (text = '') => screen.show(html`<div class="toast">${text || '…'}</div>`),
    },
    badge: {
      set: (count) => {
        state.badge = String(count);
      },
    },
    statusBar: { setStyle: () => {} },
    network: { type: () => state.network },
    location: { position: phone.position },
    scanner: {
      async start(area, read, formats) {
        permitted();
        // stop may be called while a scan is still open; look then drops what the scan brings.
        let running = true;
        const look = async () => {
          try {
            const { text, format } = await phone.scan();
            // Without formats every code counts. With them a code of another format is passed over
            // silently, and the next tap scans again.
            if (running && (!formats || formats.includes(format))) read(text, format);
          } catch {
            // Nothing is before the camera until the picture is tapped again.
          }
        };
        const light = (on: boolean) => {
          area.style.backgroundColor = on ? '#4a4637' : '';
        };
        // This replaces whatever the area contained.
        area.textContent = 'Tap to hold a code before the camera';
        area.addEventListener('click', look);
        // The first scan opens by itself, without a tap.
        void look();
        return {
          stop() {
            running = false;
            area.removeEventListener('click', look);
            light(false);
          },
          setLight: light,
        };
      },
      readPicture: phone.readPicture,
    },
    camera: { takePicture: () => phone.choosePicture('Take a picture') },
    album: {
      choosePicture: async () => [await phone.choosePicture('Choose a picture')],
      save: async (path) => {
        files.add(`album/${path.split('/').at(-1)}`, files.read(path));
      },
    },
    files: {
      size: async (path) => (await files.read(path)).size,
      compress: files.compress,
      upload: files.upload,
      download: files.download,
    },
    share: {
      services: async () => [
        {
          id: 'weixin',
          description: '微信',
          authenticated: true,
          authorize: async () => {},
          send: async ({ content, pictures = [] }) => {
            await screen.confirm([content, ...pictures].filter(Boolean).join('\n'), 'Sent to a chat', ['OK']);
          },
        },
      ],
    },
    payment: { channels: async () => wallet },
    ...(isTerminal ? createTerminal(phone) : noTerminal),
    speech: { recognize: phone.listen },
    on(event, handler) {
      handlers[event] ??= [];
      handlers[event].push(handler);
      const waiting = event === 'push' && storage.getItem('push');
      if (!waiting) return;
      // Removed before it is told, so that neither a later handler nor the next reload receives it
      // again.
      storage.removeItem('push');
      // The caller can finish its own setting up first; tell then reaches every push handler that
      // has been added by that time.
      setTimeout(() => tell('push', JSON.parse(waiting)));
    },
  };

  installPanel(phone, {
    badge: () => state.badge,
    online: () => state.network !== 'none',
    setOnline(online) {
      // The state changes before the event, which carries no detail: a handler that asks
      // network.type() already gets the new value.
      state.network = online ? 'wifi' : 'none';
      tell('network', undefined);
    },
    pause: () => tell('pause', undefined),
    resume: () => tell('resume', undefined),
    pressBack: () => {
      // Each press closes one child view, the uppermost. Only when none is open do the pages hear
      // of the key.
      if (!closeUppermost()) tell('back', undefined);
    },
    // On iOS the payload is parsed from the content, so a content that isn't JSON throws before
    // any handler is told. Elsewhere the message goes through unchanged.
    push: (message: PushMessage) =>
      tell('push', phone.os === 'iOS' ? { ...message, payload: JSON.parse(message.content) } : message),
    tapPush: (message: PushMessage) => tell('pushTapped', message),
    /** The message waits for the app, which starts now. */
    startWith(message: PushMessage) {
      // Nothing in memory survives the reload, so the message must be stored before it.
      storage.setItem('push', JSON.stringify(message));
      location.reload();
    },
  });

  // viewsOf calls this again for each frame that it opens, which is how children get shells over
  // the same common part.
  const shellFor = (views: NativeShell['views']): NativeShell => ({ ...common, views });
  // The outermost page has no opener, and closing it quits the app.
  return shellFor(viewsOf(window, shellFor, { extras: {}, close: common.runtime.quit }));
}
