import { busy, leaveToast } from '../services/ui';
import { framework } from '../services/ui/framework';
import { controllerOf, loadPage } from './pageLoader';
import type { Page, PageQuery } from './Screen';

export type View = ReturnType<typeof framework.views.create>;

interface OpenOptions {
  /** The page becomes the only one of its view. */
  alone?: boolean;
  /** The page takes the place of the one shown now. */
  replace?: boolean;
}

/** Open pages by the address under which the router knows them: one for each showing. */
const showings = new Map<string, Page>();
let lastShowing = 0;
const newest = () => `/showing/${lastShowing}`;

/** Every slide has ended by then. */
const SLIDE = 500;

let mainView: View | undefined;
let left: Page | undefined;
let handedBack: PageQuery | undefined;
/** Who waits for what a page hands back, by the page's address. */
const askers = new Map<string, (result?: PageQuery) => void>();
/** Counts what the user has asked for: a page that arrives after his next wish stays away. */
let wishes = 0;
const waiting: (() => void)[] = [];

/** Told about every page that comes into view, before it moves. */
export const onPageShown: ((page: Page) => void)[] = [];

const showingOf = (element: HTMLElement): Page | undefined => showings.get(element.dataset.showing ?? '');

/** The uppermost page of a view. */
export const pageOf = (view?: View): Page | undefined => showings.get(view?.router.history.at(-1) ?? '');

export const currentPage = (): Page | undefined => pageOf(mainView);

/** Covers the screen while the user waits for something. Nothing comes of it when he has left the page by then. */
export async function waitHere<Result>(work: Promise<Result>): Promise<Result | undefined> {
  const page = currentPage();
  const result = await busy(work);
  return currentPage() === page ? result : undefined;
}

/** How many pages lie on top of each other in the main view. */
export const depth = (): number => mainView?.router.history.length ?? 0;

export function createView(element: HTMLElement): View {
  return framework.views.create(element, {
    loadInitialPage: false,
    // Serves new pages, and those deep in the history, which come back as they were left.
    routes: [{ path: '/showing/:id', async: ({ to, resolve }) => resolve({ el: showings.get(to.url)?.container }) }],
  });
}

/** The main view is the one whose pages are on screen. */
export function setMainView(view: View): void {
  if (view !== mainView) wishes += 1;
  mainView = view;
}

/** The main view shows again what the user had left in it, before he looked at a page of another one. */
export function comeBack(fromPage?: Page): void {
  const page = currentPage();
  if (!page) return;
  page.fromPage = fromPage;
  arrive(page, {});
}

/** Lets go of a view with all its pages. */
export function closeView(view: View): void {
  for (const address of view.router.history) letGo(address);
  view.el.remove();
  // Its last slide may still be ending.
  setTimeout(() => view.destroy(), SLIDE);
}

/** The router ignores what is asked of it while pages slide. */
async function pagesAtRest(view: View): Promise<void> {
  if (view.router.allowPageChange) return;
  await Promise.race([
    new Promise<void>((resolve) => view.router.once('routeChanged', () => resolve())),
    new Promise((resolve) => setTimeout(resolve, SLIDE)),
  ]);
  // The browser must see the last slide end, or it takes the next one for the same and never ends it.
  view.el.getBoundingClientRect();
  view.router.allowPageChange = true;
}

/** Shows a page in the main view. Answers with the address of this showing, unless the page stays away. */
async function show(url: string, query?: PageQuery, options: OpenOptions = {}): Promise<string | undefined> {
  const view = mainView;
  if (!view) return undefined;
  wishes += 1;
  const wish = wishes;
  const container = await loadPage(url);
  if (!container) return undefined;
  await pagesAtRest(view);
  if (view !== mainView || wish !== wishes) return undefined;

  lastShowing += 1;
  const address = newest();
  container.dataset.showing = address;
  showings.set(address, {
    name: container.dataset.page ?? '',
    url,
    query: { ...Object.fromEntries(new URLSearchParams(url.split('?')[1])), ...query },
    container,
    fromPage: currentPage(),
  });
  view.router.navigate(address, {
    animate: !options.alone && !options.replace,
    reloadAll: options.alone,
    reloadCurrent: options.replace,
  });
  return address;
}

/** A double tap asks again for the page that slides in. */
const slidesIn = (url: string): boolean => !mainView?.router.allowPageChange && currentPage()?.url === url;

/**
 * Opens a page in the main view. The query goes by reference: it may hold live values.
 * Answers whether the page opened.
 */
export async function open(url: string, query?: PageQuery, options: OpenOptions = {}): Promise<boolean> {
  if (slidesIn(url) && !options.alone && !options.replace) return true;
  return (await show(url, query, options)) !== undefined;
}

function answer(address: string | undefined, result?: PageQuery): void {
  if (address === undefined) return;
  askers.get(address)?.(result);
  askers.delete(address);
}

/**
 * Opens a page on which the user chooses or enters something, and answers with what it hands back:
 * nothing when he leaves it another way.
 */
export async function ask<Result extends PageQuery>(url: string, query?: PageQuery): Promise<Result | undefined> {
  const showing = slidesIn(url) ? undefined : await show(url, query);
  if (!showing) return undefined;
  return new Promise((resolve) => askers.set(showing, resolve as (result?: PageQuery) => void));
}

/** Goes back one page and hands it a result, if there is one. */
export async function back(result?: PageQuery): Promise<void> {
  const view = mainView;
  if (!view) return;
  wishes += 1;
  await pagesAtRest(view);
  if (depth() < 2) return;
  handedBack = result;
  view.router.back();
}

/**
 * Goes back from a page on which something has been done. Who has left it himself meanwhile finds it on the screen that
 * he sees now.
 */
export async function leave(page: Page): Promise<void> {
  if (page === currentPage()) await back();
  else comeBack(page);
}

/** Goes back past the page below, in whose place this one answers. */
export async function backPast(result?: PageQuery): Promise<void> {
  const view = mainView;
  if (!view) return;
  wishes += 1;
  await pagesAtRest(view);
  const [below, top] = view.router.history.slice(-2);
  if (!below || !top || depth() < 3) return;
  const asker = askers.get(below);
  askers.delete(below);
  answer(top);
  if (asker) askers.set(top, asker);
  view.router.history.splice(-2, 1);
  showings.get(below)?.container.remove();
  letGo(below);
  await back(result);
}

// The way back in every page's bar.
document.addEventListener('click', ({ target }) => {
  if ((target as Element).closest('.navbar-link.back')) void back();
});

/** Settles once the main view shows a page. */
export function mainViewReady(): Promise<void> {
  return currentPage() ? Promise.resolve() : new Promise((resolve) => waiting.push(resolve));
}

function controllerFor(page: Page) {
  const controller = controllerOf(page.url);
  if (controller) controller.page = page;
  return controller;
}

/** A page comes into view: the first time, or again. */
function arrive(page: Page, query: PageQuery): void {
  for (const tell of onPageShown) tell(page);
  controllerFor(page)?.afterFromPageBack?.({ ...page, query });
}

framework.on('pageInit', ({ el }) => {
  const page = showingOf(el);
  const controller = page && controllerFor(page);
  if (!controller) return;
  controller.pageInit?.(page);
  controller.update?.();
  controller.pageInit_Extend?.(page);
});

framework.on('pageBeforeOut', ({ el }) => {
  left = showingOf(el);
  leaveToast();
  // Fields tell what was typed when they are left.
  if (el.contains(document.activeElement)) (document.activeElement as HTMLElement).blur();
});

framework.on('pageBeforeIn', ({ el, from }) => {
  const page = showingOf(el);
  if (!page) return;
  if (from === 'previous') page.fromPage = left;
  // A result belongs to this return only; the page keeps the query it was opened with.
  arrive(page, from === 'previous' ? (handedBack ?? {}) : page.query);
  if (from === 'previous') answer(left?.container.dataset.showing, handedBack);
  handedBack = undefined;
  for (const resolve of waiting.splice(0)) resolve();
});

function letGo(address: string): void {
  const page = showings.get(address);
  if (!page) return;
  showings.delete(address);
  answer(address);
  controllerOf(page.url)?.beforeRemove?.(page);
}

/** Lets go of every page that no view's history holds any more. A page on its way in is not there yet. */
framework.on('pageBeforeRemove', () => {
  const held = new Set([newest(), ...(framework.views as unknown as View[]).flatMap((view) => view.router.history)]);
  for (const address of showings.keys()) if (!held.has(address)) letGo(address);
});
