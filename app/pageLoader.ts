import { texts, toast } from '../services/ui';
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

/** The tenant's own script for this page, when one is registered and may be run. */
async function fetchExtension(url: string): Promise<string | undefined> {
  const alias = companyKey() || undefined;
  const reply = await rest.getJSON<{ extApiUrl?: string }[]>({
    url: router.HTTP_BASE_EXTAPIREGISTER,
    params: { rotues: url.split('?')[0], alias },
    error: ({ message }) => toast(message, 'error'),
  });
  const registered = Array.isArray(reply?.data) ? reply.data[0]?.extApiUrl : undefined;
  if (!registered) return undefined;
  const address = new URL(registered, settings.serviceUrl);
  if (!mayExtend(address)) return undefined;
  // A redirect would lead around the test of the origin.
  const response = await fetch(address, { redirect: 'error' }).catch(() => undefined);
  if (response?.ok) return response.text();
  console.warn(`扩展脚本加载失败:${response?.status ?? ''}`);
  return undefined;
}

/** What the script returns joins the class, each member under its name and "_Extend". */
function extendClass(Controller: ControllerClass, script: string): void {
  try {
    const members = new Function(script)() as Record<string, unknown> | undefined;
    for (const [member, value] of Object.entries(members ?? {})) {
      (Controller.prototype as Record<string, unknown>)[`${member}_Extend`] = value;
    }
  } catch (failure) {
    console.warn(`扩展脚本异常：control:[${Controller.name}]`, failure);
  }
}

/** The page's element as its file holds it: it names the controller, scripts and stylesheets. */
async function readPage(url: string): Promise<HTMLElement | undefined> {
  const file = url.split('?')[0]!;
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

async function createController(name: string, url: string, parts: Promise<void>): Promise<PageController | undefined> {
  const extension = await fetchExtension(url);
  await parts;
  const Controller = controllerClasses[name];
  if (!Controller) return undefined;
  if (extension) extendClass(Controller, extension);
  const controller = new Controller();
  controllers.set(url, controller);
  return controller;
}

/** Loads a page and its controller. Answers with the page's element once it may be shown. */
export async function loadPage(url: string): Promise<HTMLElement | undefined> {
  const page = await readPage(url);
  if (!page) {
    toast(t('页面不存在'), 'tips');
    return undefined;
  }
  const parts = loadParts(page);
  const controller = controllers.get(url) ?? (await createController(page.dataset.controller ?? '', url, parts));
  if (!controller) {
    toast(t('页面加载失败，请稍后再试'), 'error');
    return undefined;
  }
  const content = document.importNode(page, false);
  return new Promise((resolve) => {
    if (controller.preprocess) controller.preprocess(content, url, resolve);
    else resolve(content);
  });
}
