import { busy, ignoreSecondTap, leaveToast, nothing, render, watchLayers } from '../services/ui';
import { letDrawOff, slideIn, slideOff } from '../services/ui/slide';
import { controllerOf, loadPage } from './pageLoader';
import type { Page, PageQuery } from './Screen';
import { isLoggedIn, session } from './session';
import { staysOpen } from './shell/backRule';

/** The pages of a tab: the last one is on screen, the others lie below it as they were left. */
export interface View {
  element: HTMLElement;
  pages: Page[];
  /** Settles when the pages lie still; absent while they do. */
  slide?: Promise<void>;
  /** Where a user gets who leaves the only page. */
  leaveLast: () => Promise<void>;
}

interface OpenOptions {
  /** The page becomes the only one of its view. */
  alone?: boolean;
  /** The page takes the place of the one shown now. */
  replace?: boolean;
}

let mainView: View | undefined;
/** The callers that wait for what a page hands back. */
const askers = new Map<Page, (result?: PageQuery) => void>();
/** Counts what the user has asked for: a page that arrives after his next wish stays away. */
let wishes = 0;
const waiting: (() => void)[] = [];
/** How many pages are on their way. */
let coming = 0;

export const isPageComing = (): boolean => coming > 0;

/** Told about every page that comes into view, before it moves. */
export const onPageShown: ((page: Page) => void)[] = [];

/** The uppermost page of a view. */
export const pageOf = (view?: View): Page | undefined => view?.pages.at(-1);

export const currentPage = (): Page | undefined => pageOf(mainView);

/** Covers the screen while the user waits for something. Nothing comes of it when he has left the page by then. */
export async function waitHere<Result>(work: Promise<Result>, text?: string): Promise<Result | undefined> {
  const page = currentPage();
  const result = await busy(work, text);
  return currentPage() === page ? result : undefined;
}

/** How many pages lie on top of each other in the main view. */
export const depth = (): number => mainView?.pages.length ?? 0;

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
  for (const page of view.pages.splice(0)) letGo(page);
  view.element.remove();
}

/** Pages slide one after the other. */
function slide(view: View, movement: Promise<unknown>): Promise<void> {
  view.slide = movement.then(() => {
    view.slide = undefined;
  });
  return view.slide;
}

/** Tells the pages of a view which of them is on screen. */
function arrange({ pages }: View): void {
  for (const [index, { container }] of pages.entries()) {
    const above = pages.length - 1 - index;
    container.classList.toggle('page-current', above === 0);
    container.classList.toggle('page-deep', above > 1);
    container.ariaHidden = above === 0 ? null : 'true';
  }
}

/** The page that was asked for last: settled once it has come, or stays away. */
let latest: Promise<Page | undefined> | undefined;

/** Shows a page in the main view. Answers with this showing, unless the page stays away. */
function show(url: string, query?: PageQuery, options?: OpenOptions): Promise<Page | undefined> {
  latest = bring(url, query, options);
  return latest;
}

async function bring(url: string, query?: PageQuery, { alone, replace }: OpenOptions = {}): Promise<Page | undefined> {
  const view = mainView;
  if (!view) return undefined;
  wishes += 1;
  const wish = wishes;
  const isCovered = watchLayers();
  coming += 1;
  const container = await loadPage(url).finally(() => {
    coming -= 1;
  });
  if (!container) return undefined;
  await view.slide;
  if (wish !== wishes || isCovered()) {
    console.debug(`${url} stays away:`, wish === wishes ? 'something lies open' : 'the user has gone elsewhere');
    return undefined;
  }

  const below = currentPage();
  const page: Page = {
    name: container.dataset.page ?? '',
    url,
    query: { ...Object.fromEntries(new URLSearchParams(url.split('?')[1])), ...query },
    container,
    fromPage: below,
  };
  const gone = view.pages.splice(alone ? 0 : depth() - (replace ? 1 : 0));
  view.pages.push(page);
  view.element.append(container);
  arrange(view);
  begin(page);
  if (below) endTyping(below);
  arrive(page, page.query);
  for (const each of gone) letGo(each);
  if (below && gone.length === 0) void slide(view, slideIn(container, below.container));
  if (view.pages.length > 1) letFingerLeave(view, page);
  return page;
}

/** The way back in a page's bar, where it has one. */
const arrowOf = ({ container }: Page) => container.querySelector<HTMLElement>('.navbar-link.back');

/** Leaves the page on screen as a tap on its way back does. */
export function tapBack(): void {
  const page = currentPage();
  const arrow = page && arrowOf(page);
  if (arrow) arrow.click();
  else void back();
}

/** A finger may draw a page with a way back off the one below it. */
function letFingerLeave(view: View, page: Page): void {
  const { container } = page;
  // Meanwhile it may have been left otherwise, or another page may have come on top.
  const mayLeave = () => pageOf(view) === page && !view.slide && !staysOpen(page.name) && arrowOf(page);
  const below = () => (mayLeave() ? view.pages.at(-2)?.container : undefined);
  letDrawOff(container, below, async (under, isFar) => {
    if (isFar) {
      tapBack();
      await new Promise((resolve) => setTimeout(resolve));
    }
    // It may have kept its user.
    if (below()) void slide(view, slideIn(container, under));
  });
}

/**
 * Opens a page in the main view. The query goes by reference: it may hold live values.
 * Answers whether the page opened.
 */
export async function open(url: string, query?: PageQuery, options: OpenOptions = {}): Promise<boolean> {
  return (await show(url, query, options)) !== undefined;
}

/** Opens a page in place of this one, which the user has done with: it is left even when the other can't be had. */
export async function replaceWith(url: string, query?: PageQuery): Promise<void> {
  const page = currentPage();
  if (!(await open(url, query, { replace: true })) && page === currentPage()) await back();
}

/** Pages that begin anew when the user comes back to them. */
const outdated = new WeakSet<Page>();

/** What has been done on this page changes the one below it, which begins anew. */
export function renewBelow(page: Page): void {
  const pages = mainView?.pages ?? [];
  const below = pages[pages.indexOf(page) - 1];
  if (below) outdated.add(below);
}

function answer(page: Page, result?: PageQuery): void {
  askers.get(page)?.(result);
  askers.delete(page);
}

/**
 * Opens a page on which the user chooses or enters something, and answers with what it hands back:
 * nothing when he leaves it another way.
 */
export async function ask<Result extends PageQuery>(url: string, query?: PageQuery): Promise<Result | undefined> {
  const page = await show(url, query);
  if (!page) return undefined;
  return new Promise((resolve) => askers.set(page, resolve as (result?: PageQuery) => void));
}

/** Goes back one page and hands it a result, if there is one. */
export async function back(result?: PageQuery): Promise<void> {
  const view = mainView;
  if (!view) return;
  wishes += 1;
  await view.slide;
  // Of two that ask at once one is heard.
  if (view.slide) return;
  if (view.pages.length < 2) {
    await view.leaveLast();
    return;
  }
  const left = view.pages.pop()!;
  left.container.classList.remove('page-current');
  const page = pageOf(view)!;
  arrange(view);
  endTyping(left);
  page.fromPage = left;
  // Its controller has served another page of the same address since, and holds what was entered there.
  const controller = controllerOf(page.url)!;
  const isTakenOver = controller.page !== page && !controller.servesAll;
  if (outdated.delete(page) || isTakenOver) begin(page);
  // A result belongs to this return only; the page keeps the query it was opened with.
  arrive(page, result ?? {});
  // What the result was meant for is gone then.
  answer(left, isTakenOver ? undefined : result);
  await slide(view, slideOff(left.container, page.container));
  letGo(left);
}

/**
 * Goes back from a page on which something has been done. A user who has left it himself meanwhile finds the change on
 * the screen that he sees now.
 */
export async function leave(page: Page, result?: PageQuery): Promise<void> {
  const isHere = page === currentPage();
  // He has asked for another page, which is on its way: only if that one stays away he goes back.
  if (isHere && coming > 0) await latest;
  if (page === currentPage()) await back(result);
  else if (isHere) outdated.add(page);
  else comeBack(page);
}

/** Goes back past the page below, in whose place this one answers. */
export async function backPast(result?: PageQuery): Promise<void> {
  const view = mainView;
  if (!view) return;
  wishes += 1;
  await view.slide;
  const [below, top] = view.pages.slice(-2);
  if (!below || !top || view.pages.length < 3) return;
  const asker = askers.get(below);
  askers.delete(below);
  answer(top);
  if (asker) askers.set(top, asker);
  view.pages.splice(-2, 1);
  letGo(below);
  await back(result);
}

// The way back in every page's bar, unless the page goes back itself.
document.addEventListener('click', ({ target, defaultPrevented }) => {
  if (!defaultPrevented && (target as Element).closest('.navbar-link.back')) void back();
});

/** Before a login, pages open that need none, and a visitor fills in a form. */
const isReady = (): boolean => currentPage() !== undefined && isLoggedIn() && !session.isVisitor;

/** Settles once the main view shows a page of somebody who is logged in. */
export function mainViewReady(): Promise<void> {
  return isReady() ? Promise.resolve() : new Promise((resolve) => waiting.push(resolve));
}

function controllerFor(page: Page) {
  const controller = controllerOf(page.url);
  if (controller) controller.page = page;
  return controller;
}

function begin(page: Page): void {
  ignoreSecondTap();
  const controller = controllerFor(page);
  controller?.pageInit?.(page);
  controller?.update?.();
  if (controller?.pageInit_Extend)
    whenFilled(page, () => controller.page === page && controller.pageInit_Extend?.(page));
}

/** What waits for a page to be filled. A page that begins anew waits anew. */
const watches = new WeakMap<Page, MutationObserver>();

/** Goes on once a page shows its data: nothing that stands for it, and no offer to load it again. */
function whenFilled(page: Page, goOn: () => void): void {
  const look = () => {
    if (page.container.querySelector('.skeleton, [aria-busy=true], .load-again')) return;
    watch.disconnect();
    goOn();
  };
  const watch = new MutationObserver(look);
  watches.get(page)?.disconnect();
  watches.set(page, watch);
  watch.observe(page.container, { childList: true, subtree: true });
  look();
}

/** Begins a page on screen anew. */
export function showAnew(page: Page): void {
  begin(page);
  arrive(page, page.query);
}

/** A page comes into view: the first time, or again. */
function arrive(page: Page, query: PageQuery): void {
  ignoreSecondTap();
  for (const tell of onPageShown) tell(page);
  const lastServed = controllerOf(page.url)?.page;
  const controller = controllerFor(page);
  // What has come in for this page meanwhile was drawn on another one of its address.
  if (controller?.servesAll && lastServed !== page) controller.update?.();
  controller?.afterFromPageBack?.({ ...page, query });
  if (isReady()) for (const resolve of waiting.splice(0)) resolve();
}

/** Fields tell what was typed when they are left. */
function endTyping({ container }: Page): void {
  leaveToast();
  if (container.contains(document.activeElement)) (document.activeElement as HTMLElement).blur();
}

function letGo(page: Page): void {
  answer(page);
  page.container.remove();
  controllerOf(page.url)?.beforeRemove?.(page);
  // The controller stays, and keeps its last page.
  watches.get(page)?.disconnect();
  render(nothing, page.container);
}
