import { shell } from '../../app/host';
import { settings } from '../../app/settings';
import { parseJson } from '../../app/utils';
import { mainViewReady, open } from '../../app/views';
import type { NativeShell, PushMessage } from '../../records/nativeShell';
import { texts, toast } from '../ui';
import { messagePage } from './messagePages';
import { showNotice } from './notice';

const t = texts('services', 'push');

const SOUND = 'img/audio/audioTips.mp3';
const SOUND_PERIOD = 4000;

/** What the server writes into a push message. */
interface Message {
  type: string;
  no: string;
  title?: string;
  content?: string;
}

let lastSound = 0;

/** Several messages at once ring once. */
export function playAudio(): void {
  if (Date.now() - lastSound < SOUND_PERIOD) return;
  lastSound = Date.now();
  new Audio(SOUND).play().catch((failure) => console.warn('No sound', failure));
}

let opening: Promise<unknown> = Promise.resolve();

/** What messages open waits for the first screen, and for one another. */
function whenReady(step: () => unknown): void {
  opening = opening.then(mainViewReady).then(step).catch(console.error);
}

const read = (message: string | object) =>
  (typeof message === 'string' ? parseJson(message) : message) as Message | undefined;

function openMessage(text: string | object): void {
  const message = read(text);
  if (!message?.type) return;
  shell()?.ui.toast(t('跳转中...'));
  const page = messagePage(message.type, message.no);
  whenReady(() => (page ? open(page) : toast(t('暂不支持该类型消息查看,未来版本会支持'), 'tips')));
}

/** Opens the message centre once there is a screen. */
export const checkMainViewPushMsg = (): void => whenReady(() => open('pages/messageCenter.html'));

/** How many notices the user has not dealt with; a third message goes to the message centre only. */
let notices = 0;

function notify({ content, payload }: PushMessage, native: NativeShell): void {
  const message = read(payload);
  if (!message) return;
  if (notices >= 2) {
    notices = 0;
    if (settings.runtime.playAudio) playAudio();
    native.ui.toast(t('更多消息请前往消息中心查看'));
    return;
  }
  notices += 1;
  showNotice({
    title: message.title ?? '',
    text: message.content ?? '',
    tapped: () => openMessage(content),
    closed: () => {
      notices = Math.max(0, notices - 1);
    },
  });
}

/** An iPhone shows what has arrived; other phones have done so themselves and go on to the document. */
export function listenForMessages(native: NativeShell): void {
  const isIos = native.device.os.toUpperCase() === 'IOS';
  native.on('push', (message) => {
    native.badge.set(notices);
    if (isIos) {
      notify(message, native);
      return;
    }
    if (settings.runtime.playAudio) playAudio();
    openMessage(message.payload);
  });
  native.on('pushTapped', () => {
    if (!isIos) return;
    checkMainViewPushMsg();
    native.push.clear();
  });
}
