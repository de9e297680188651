import { showError, texts, toast } from '../services/ui';
import { companyKey } from './entry';
import { rest } from './rest';
import { router } from './router';
import type { PageController } from './Screen';
import { settings } from './settings';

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

const fileOf = (url: string): string => url.split('?')[0]!;

const fragments = new Map<string, Promise<string | undefined>>();

/** Only the client's own pages are ever opened. */
export const isOwnPage = (url: string): boolean => /^(pages|corpPages)\/[\w-]+\.html(\?|$)/.test(url);

function loadFragment(file: string): Promise<string | undefined> {
  const known = fragments.get(file);
  if (known) return known;
  const loading = fetch(file).then(
    (response) => (response.ok ? response.text() : undefined),
    () => undefined,
  );
  fragments.set(file, loading);
  void loading.then((text) => {
    if (text === undefined) fragments.delete(file);
  });
  return loading;
}

function loadStyle(address: string): Promise<void> {
  const loaded = [...document.querySelectorAll<HTMLLinkElement>('link[rel=stylesheet]')];
  if (loaded.some((link) => link.href === address)) return Promise.resolve();
  return new Promise((resolve) => {
    const link = document.createElement('link');
    link.rel = 'stylesheet';
    link.href = address;
    link.onload = () => resolve();
    link.onerror = () => resolve();
    document.head.append(link);
  });
}

function mayExtend(address: URL): boolean {
  if (address.origin === new URL(settings.serviceUrl).origin) return true;
  return address.protocol === 'https:' && (settings.runtime.extendScriptOrigins ?? []).includes(address.origin);
}

/** Lets the tenant's own script for this page, when one is registered and may be run, extend the page's class. */
async function extendPage(file: string, name: string, parts: Promise<void>): Promise<void> {
  const alias = companyKey() || undefined;
  const reply = await rest.getJSON<{ extApiUrl?: string }[]>({
    url: router.HTTP_BASE_EXTAPIREGISTER,
    params: { rotues: file, alias },
    error: showError,
  });
  const registered = Array.isArray(reply?.data) ? reply.data[0]?.extApiUrl : undefined;
  if (!registered) return;
  try {
    const address = new URL(registered, settings.serviceUrl);
    if (!mayExtend(address)) return;
    // A redirect would lead around the test of the origin.
    const response = await fetch(address, { redirect: 'error' });
    if (!response.ok) {
      console.warn(`扩展脚本加载失败:${response.status}`);
      return;
    }
    const members = new Function(await response.text())() as Record<string, unknown> | undefined;
    await parts;
    const extensions = Object.entries(members ?? {}).map(([member, value]) => [`${member}_Extend`, value]);
    Object.assign(controllerClasses[name]!.prototype, Object.fromEntries(extensions));
  } catch (failure) {
    console.warn(`扩展脚本异常：url: [${registered}] control:[${name}]`, failure);
  }
}

/** The page's element as its file holds it: it names the controller, scripts and stylesheets. */
async function readPage(url: string): Promise<HTMLElement | undefined> {
  const file = fileOf(url);
  const text = isOwnPage(url) ? await loadFragment(file) : undefined;
  const base = `<base href="${new URL(file, document.baseURI)}">`;
  return (
    new DOMParser().parseFromString(base + (text ?? ''), 'text/html').querySelector<HTMLElement>('.page') ?? undefined
  );
}

async function loadParts(page: HTMLElement): Promise<void> {
  const scripts = [...page.querySelectorAll('script')].map((script) => import(script.src));
  const styles = [...page.querySelectorAll('link')].map((link) => loadStyle(link.href));
  await Promise.all([...scripts, ...styles]).catch((failure) => console.error(failure));
}

/** Fetches what a page is made of before it is asked for. */
export async function preparePage(url: string): Promise<void> {
  const page = await readPage(url);
  if (page) await loadParts(page);
}

/** Page files whose extension has been looked up before. */
const extended = new Set<string>();

async function createController(name: string, url: string, parts: Promise<void>): Promise<PageController | undefined> {
  const file = fileOf(url);
  const extending = extendPage(file, name, parts);
  // The server is asked for every address, but only the first of a page waits for its answer.
  if (!extended.has(file)) await extending;
  extended.add(file);
  await parts;
  const Controller = controllerClasses[name];
  if (!Controller) return undefined;
  const controller = new Controller();
  controllers.set(url, controller);
  return controller;
}

/** A line at the top says that a page is on its way, if that takes long. */
function showLoading(loading: Promise<unknown>): void {
  const line = document.createElement('div');
  line.className = 'page-loading';
  document.body.append(line);
  const end = () => line.remove();
  loading.then(end, end);
}

async function loadController(page: HTMLElement, url: string): Promise<PageController | undefined> {
  const parts = loadParts(page);
  return controllers.get(url) ?? createController(page.dataset.controller ?? '', url, parts);
}

/** Loads a page and its controller. Answers with the page's element once it may be shown. */
export async function loadPage(url: string): Promise<HTMLElement | undefined> {
  const reading = readPage(url);
  const loading = reading.then((page) => page && loadController(page, url));
  showLoading(loading);
  const [page, controller] = await Promise.all([reading, loading]);
  if (!page || !controller) {
    if (page) toast(t('页面加载失败，请稍后再试'), 'error');
    else toast(t('页面不存在'), 'tips');
    return undefined;
  }
  const content = document.importNode(page, false);
  return new Promise((resolve) => {
    if (controller.preprocess) controller.preprocess(content, url, resolve);
    else resolve(content);
  });
}
