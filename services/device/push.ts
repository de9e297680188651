import { shell } from '../../app/host';
import { orderingFor, session } from '../../app/session';
import { settings } from '../../app/settings';
import { parseJson } from '../../app/utils';
import { isPageComing, mainViewReady, open } from '../../app/views';
import type { NativeShell, PushMessage } from '../../records/nativeShell';
import { returnToManager } from '../business/insteadOrder';
import { confirm, isBusy, texts, toast, topLayer } from '../ui';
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

/** How often to look whether the user is free. */
const PERIOD = 300;

/** Settles once the first screen is there, and nothing is asked of the user or under way for him. */
async function userIsFree(): Promise<void> {
  do {
    await new Promise((resolve) => setTimeout(resolve, PERIOD));
    await mainViewReady();
  } while (topLayer() || isBusy() || isPageComing());
}

/** What messages open waits for the user, and for one another. */
function whenReady(step: () => unknown): void {
  opening = opening.then(userIsFree).then(step).catch(console.error);
}

/** In the shop of a customer, a manager would deal with the documents of all others as that customer's. */
async function openPushed(page: string): Promise<void> {
  if (session.isAgentOrder) {
    const isLeaving = await confirm(t('您正在为“{0}”下单，是否返回管理端查看消息？', orderingFor() ?? ''));
    if (!isLeaving) return;
    await returnToManager();
  }
  await open(page);
}

const read = (message: string | object) =>
  (typeof message === 'string' ? parseJson(message) : message) as Message | undefined;

function openMessage(text: string | object): void {
  const message = read(text);
  if (!message?.type) return;
  shell()?.ui.toast(t('跳转中...'));
  const page = messagePage(message.type, message.no);
  // A tourist gives way to whoever logs in.
  const userId = session.isTourist ? undefined : session.context?.userId;
  const isTheirs = () => !userId || String(userId) === String(session.context?.userId);
  whenReady(() => isTheirs() && (page ? openPushed(page) : toast(t('暂不支持该类型消息查看,未来版本会支持'), 'tips')));
}

/** Opens the message centre once there is a screen. */
export const checkMainViewPushMsg = (): void => whenReady(() => openPushed('pages/messageCenter.html'));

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
