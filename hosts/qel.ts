/*
 * Backs the bridge that a page calls with one Android phone: scans, speech and downloads go to it,
 * while stored values go to localStorage under a prefix.
 */
import type { QelBridge } from '../records/chatApps';
import { createPhone } from './phone';

/** The script that the Qel host gives to the pages which it shows. */
const phone = createPhone('Android');

const keyOf = (key: string) => `qel:${key}`;

window.HvQelBridge = {
  scanQRCode: async () => (await phone.scan()).text,
  speechToText: () => phone.listen(),
  voiceToText: () => phone.listen(),
  downloadFile: async ({ url }) => {
    const { status } = await phone.files.download(url, url.split('/').at(-1)!);
    if (status !== 200) throw { code: status, message: 'The file is not there' };
  },
  // localStorage answers null for an unknown key; the page gets undefined instead.
  getStorage: async ({ key }) => ({ data: { data: localStorage.getItem(keyOf(key)) ?? undefined } }),
  setStorage: async ({ key, data }) => localStorage.setItem(keyOf(key), data),
} satisfies QelBridge;
