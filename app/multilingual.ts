import { busy, setTexts, updateLayers } from '../services/ui';
import { rest } from './rest';
import { router } from './router';
import { session } from './session';
import { settings, translateSettings } from './settings';
import { store } from './store';

type ResourceTable = Record<string, string | null | undefined>;

const LANGUAGES = [
  { value: 'zh-cn', text: '简体中文' },
  { value: 'zh-tw', text: '繁体中文' },
  { value: 'en-us', text: 'English' },
  { value: 'id-id', text: 'Indonesian' },
];

const RELOAD_PERIOD = 300_000;

/** Texts by language and resource key, as the server sends them. */
let resources: Record<string, ResourceTable> | undefined;

/** The client's own translations. Chinese stands in the sources. */
const ownTables: Record<string, () => Promise<{ default: ResourceTable }>> = {
  'zh-tw': () => import('../resources/texts/zh-tw.json'),
  'en-us': () => import('../resources/texts/en-us.json'),
  'id-id': () => import('../resources/texts/id-id.json'),
};

let ownTexts: ResourceTable = {};

export const isMultilingual = (): boolean => settings.runtime.isOpenMultilingual === true;

export function getLangCode(): string {
  if (!session.lang && !store.get('langCode')) store.set('langCode', navigator.language.toLowerCase());
  return (session.lang || store.get('langCode') || 'zh-cn').toLowerCase();
}

/** The whole package, absent until it has been loaded. */
export const allTexts = () => resources;

export const getLocaleResource = (): ResourceTable | undefined => resources?.[getLangCode()];

/** The text of a resource key in the current language; a key without a text shows as itself. */
export function getLocaleMessage(key?: string | null, ...slots: (string | number)[]): string {
  let text = getLocaleResource()?.[key ?? ''] ?? key ?? '';
  for (const [index, value] of slots.entries()) text = text.replaceAll(`{${index}}`, String(value));
  return text.replace(/\{\{:[a-z]+\}\}/gi, 'No Value');
}

export async function loadTexts(): Promise<void> {
  if (!isMultilingual()) return;
  const reply = await rest.getJSON<Record<string, ResourceTable>>({
    url: router.HTTP_COMMON_GETRESOURCES,
    params: { packageName: 'dodevidaveru' },
    error: () => {},
  });
  if (reply?.code === 200 && reply.data) resources = reply.data;
}

/** Tells the server which language this user reads. */
export async function changeLanguage(): Promise<void> {
  await rest.getJSON({ url: 'm/Langs/changeLanguage', params: { langCode: getLangCode() }, error: () => {} });
}

/** The server's wording goes first. What it leaves empty has none. */
const wording = (key: string): string | undefined =>
  getLocaleResource()?.[key] ? getLocaleMessage(key) : (ownTexts[key] ?? undefined);

async function loadOwnTexts(): Promise<void> {
  const [keys, own] = await Promise.all([import('../resources/texts/keys.json'), ownTables[getLangCode()]?.()]);
  ownTexts = own?.default ?? {};
  setTexts(getLangCode(), keys.default, wording);
}

/** Brings the texts before anything is drawn. The server's own may come later. */
export async function startTexts(): Promise<void> {
  if (!isMultilingual()) return;
  document.documentElement.lang = getLangCode();
  // For the pages that have no start of their own.
  if (!store.get('langCode')) store.set('langCode', getLangCode());
  document.body.classList.toggle('multilingual', getLangCode() === 'en-us');
  void loadTexts().then(updateLayers);
  // Without them the client speaks Chinese.
  await busy(loadOwnTexts().catch(() => {}));
  translateSettings();
  void changeLanguage();
  setInterval(loadTexts, RELOAD_PERIOD);
}

export const languages = () => (settings.runtime.env === 'q9x' ? LANGUAGES.slice(0, 3) : LANGUAGES);

/** Keeps the choice and starts the client again in the new language. */
export function chooseLanguage(code: string): void {
  if (code === session.lang) return;
  store.set('langCode', code);
  store.setCookie('langCode', code, 30);
  session.lang = code;
  location.reload();
}
