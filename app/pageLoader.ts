import { confirm, dialog, showError, texts, toast, uncovered } from '../services/ui';
import { companyKey } from './entry';
import { absolute, cacheFiles, fetchFile } from './files';
import { rest } from './rest';
import { router } from './router';
import type { PageController } from './Screen';
import { onLoginEnd, session } from './session';
import { settings } from './settings';
import { inTime } from './utils';

const t = texts('app', 'pageLoader');

type ControllerClass = new () => PageController;

/** The screen classes by name, as tenant scripts know them. */
export const controllerClasses: Record<string, ControllerClass | undefined> = {};

/** Called by every controller's script: makes its class known to the loader. */
export function publish(classes: Record<string, ControllerClass>): void {
  Object.assign(controllerClasses, classes);
}

/** One controller for each page address, query included. */
const controllers = new Map<string, PageController>();

export const controllerOf = (url: string): PageController | undefined => controllers.get(url);

/** The controller that draws a page, and all the files that it takes. */
interface PageEntry {
  name: string;
  controller: string;
  /** Only other screens open it: its query may hold an address, markup, a record or a request. */
  isInner?: true;
  scripts: string[];
  styles: string[];
}

/** The build writes into the index page what it knows of every page, so that nothing has to be found out step by step. */
const pages = new Map<string, PageEntry>(
  Object.entries(JSON.parse(document.getElementById('pages')?.textContent || '{}')),
);

const fileOf = (url: string): string => url.split('?')[0]!;

/** Only the client's own pages are ever opened. */
export const isOwnPage = (url: string): boolean => /^(pages|pages\/newPages|corpPages)\/[\w-]+\.html(\?|$)/.test(url);

/** The own pages to which a link may lead that anybody can write. */
export const isPublicPage = (url: string): boolean => isOwnPage(url) && !pages.get(fileOf(url))?.isInner;

const styles = new Map<string, Promise<void>>();

function loadStyle(address: string): Promise<void> {
  const known = styles.get(address);
  if (known) return known;
  const link = document.createElement('link');
  const loading = new Promise<void>((resolve, reject) => {
    link.onload = () => resolve();
    link.onerror = () => {
      link.remove();
      styles.delete(address);
      reject(new Error(`${address} failed`));
    };
  });
  Object.assign(link, { rel: 'stylesheet', href: absolute(address) });
  document.head.append(link);
  styles.set(address, loading);
  return loading;
}

async function loadFiles({ scripts, styles }: PageEntry): Promise<void> {
  await cacheFiles([...scripts, ...styles]);
  await Promise.all([...scripts.map((address) => import(absolute(address))), ...styles.map(loadStyle)]);
}

/** Whether a tenant's script may come from there. */
export function mayExtend(address: URL): boolean {
  if (address.origin === new URL(settings.serviceUrl).origin) return true;
  // What is no whole address stands for the server itself, and does no harm.
  const allowed = settings.runtime.extendScriptOrigins?.map((given) => new URL(given, settings.serviceUrl).origin);
  return address.protocol === 'https:' && allowed?.includes(address.origin) === true;
}

/** What tenants' scripts have added to our classes. */
const added: { prototype: Record<string, unknown>; member: string }[] = [];

/**
 * Lets the tenant's own script for this page, when one is registered and may be run, extend the page's class.
 * Answers false when it could not be had.
 */
async function extendPage(
  file: string,
  { controller }: PageEntry,
  loaded: Promise<unknown>,
  refused: typeof showError,
): Promise<boolean> {
  const { token } = session;
  const reply = await rest.getJSON<{ extApiUrl?: string }[]>({
    url: router.HTTP_BASE_EXTAPIREGISTER,
    params: { rotues: file, alias: companyKey() || undefined },
    error: refused,
  });
  const registered = Array.isArray(reply?.data) ? reply.data[0]?.extApiUrl : undefined;
  if (!registered) return reply !== undefined;
  try {
    const address = new URL(registered, settings.serviceUrl);
    if (!mayExtend(address)) return true;
    // A redirect would lead around the test of the origin.
    const response = await fetch(address, { redirect: 'error' });
    if (!response.ok) {
      console.warn(`扩展脚本加载失败:${response.status}`);
      return false;
    }
    const [script] = await Promise.all([response.text(), loaded]);
    // Meanwhile another tenant's user may work here.
    if (token && token !== session.token) return false;
    const members = new Function(script)() as Record<string, unknown> | undefined;
    const prototype = controllerClasses[controller]!.prototype;
    for (const [name, value] of Object.entries(members ?? {})) {
      const member = `${name}_Extend`;
      prototype[member] = value;
      added.push({ prototype, member });
    }
    return true;
  } catch (failure) {
    console.warn(`扩展脚本异常：url: [${registered}] control:[${controller}]`, failure);
    return false;
  }
}

/** How long a user waits for a tenant's script, and for the page itself. */
const PATIENCE = { script: 8000, page: 15_000 };

/** The look-ups by login and page file. */
const lookUps = new Map<string, Promise<boolean>>();

onLoginEnd(() => {
  lookUps.clear();
  for (const { prototype, member } of added.splice(0)) delete prototype[member];
});

/** Looks for the tenant's script once in a login, and again when that has failed. */
function lookUp(...[file, ...page]: Parameters<typeof extendPage>): Promise<boolean> {
  const key = `${session.token} ${file}`;
  const known = lookUps.get(key);
  if (known) return known;
  const looking = inTime(extendPage(file, ...page), PATIENCE.script).catch(() => false);
  lookUps.set(key, looking);
  void looking.then((found) => found || lookUps.delete(key));
  return looking;
}

/** Asks at once for everything that a page is made of. Fails when a file doesn't come. */
async function fetchPage(file: string, page: PageEntry, refused = showError): Promise<void> {
  const loaded = loadFiles(page);
  await Promise.all([loaded, lookUp(file, page, loaded, refused)]);
}

/** Fetches only the files of a page: others create its controller, or look for the tenant's script once it is needed. */
export async function loadPageFiles(url: string): Promise<void> {
  const page = pages.get(fileOf(url));
  if (page) await loadFiles(page).catch((failure) => console.warn(`${url} failed`, failure));
}

/** Makes everything ready for a page that may be opened soon. The user is told of a refusal only when he opens it. */
export function preparePage(url: string): void {
  const page = pages.get(fileOf(url));
  if (page) fetchPage(fileOf(url), page, () => {}).catch((failure) => console.warn(`${url} isn't prepared`, failure));
}

/** A line at the top says that a page is on its way, if that takes long. Answers what takes it away. */
function showLoading(): () => void {
  const line = document.createElement('div');
  line.className = 'page-loading';
  document.body.append(line);
  return () => line.remove();
}

/** One question stands for all the pages that don't come while it is open. */
let question: Promise<boolean | undefined> | undefined;

/** Tells why a page's files didn't come, once that is found out. Answers whether to try again. */
async function explainFailure({ scripts }: PageEntry, found: () => void): Promise<boolean> {
  const answer = await inTime(fetchFile(scripts[0]!), PATIENCE.script).catch(() => undefined);
  found();
  if (!answer) {
    const buttons = [
      { text: t('取消'), value: false },
      { text: t('点击重试'), value: true, strong: true },
    ];
    question ??= uncovered(
      dialog({ kind: 'error', title: t('提示信息'), text: settings.runtime.netError, buttons }),
    ).finally(() => {
      question = undefined;
    });
    return (await question) === true;
  }
  if (answer.ok) toast(t('页面加载失败，请稍后再试'), 'error');
  // The files of an earlier version may be gone.
  else if (await uncovered(confirm(t('系统已更新，请重新打开')))) location.reload();
  return false;
}

function createController(url: string, { controller }: PageEntry): PageController | undefined {
  const Controller = controllerClasses[controller];
  if (!Controller) return undefined;
  const created = new Controller();
  controllers.set(url, created);
  return created;
}

/** Counts the pages that have been asked for: of several that didn't come, only the last is tried again. */
let loads = 0;

/** Loads a page and its controller. Answers with the page's element if it may be shown. */
export async function loadPage(url: string): Promise<HTMLElement | undefined> {
  const file = fileOf(url);
  const page = pages.get(file);
  if (!page) {
    console.warn(`There is no page ${url}`);
    toast(t('页面不存在'), 'tips');
    return undefined;
  }
  loads += 1;
  const load = loads;
  const endLoading = showLoading();
  try {
    await inTime(fetchPage(file, page), PATIENCE.page);
  } catch (failure) {
    console.warn(`${file} failed`, failure);
    return (await explainFailure(page, endLoading)) && load === loads ? loadPage(url) : undefined;
  } finally {
    endLoading();
  }
  const controller = controllers.get(url) ?? createController(url, page);
  if (!controller) {
    toast(t('页面加载失败，请稍后再试'), 'error');
    return undefined;
  }
  const content = document.createElement('div');
  content.className = 'page';
  Object.assign(content.dataset, { page: page.name, controller: page.controller });
  if (!controller.preprocess) return content;
  let prepared: HTMLElement | undefined;
  await controller.preprocess(content, url, (element) => {
    prepared = element;
  });
  return prepared;
}
