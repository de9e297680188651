import {
  type Browser,
  type BrowserContext,
  type BrowserContextOptions,
  chromium,
  type Locator,
  type Page,
  type Request,
  type Route,
} from 'playwright-core';
import { afterAll, expect, inject, onTestFinished } from 'vitest';
import type { GivenSettings } from '../app/settings';
import type { LoginContext } from '../records/session';
import { startServer } from '../server/startServer';
import type { World } from '../server/world';
import type { PrintJob, Sink } from '../services/printing/localPrint';

/** How long a journey waits for something, in milliseconds. CI may be busy. */
export const PATIENCE = process.env.CI ? 20_000 : 8000;

let browser: Promise<Browser> | undefined;

afterAll(async () => (await browser)?.close());

/**
 * Its user looks at what has come up before he taps or presses the back key, however busy the machine. Quick are a tap on
 * the touch screen itself and the second one of two: they begin before he has seen what the last one did. What he was told
 * before is no answer to his tap.
 */
function useHand() {
  const GLANCE = 250;
  let begun = { last: 0, now: 0 };
  const begin = ({ timeStamp }: Event) => {
    begun = { last: begun.now, now: timeStamp };
    for (const message of document.querySelectorAll('.toast')) message.classList.add('old');
  };
  const stamp = (event: Event) => {
    const { detail, pointerType } = event as PointerEvent;
    const isQuick = detail > 1 || pointerType === 'touch';
    Object.defineProperty(event, 'timeStamp', { value: isQuick ? begun.last + GLANCE : Number.POSITIVE_INFINITY });
  };
  for (const type of ['pointerdown', 'backEvent']) addEventListener(type, begin, true);
  for (const type of ['click', 'backEvent']) addEventListener(type, stamp, true);
}

/** A phone of its own, with nothing stored. */
export async function newPhone(options: BrowserContextOptions = {}): Promise<BrowserContext> {
  browser ??= chromium.launch({
    executablePath: inject('chromium'),
    args: [
      '--disable-gpu',
      '--disable-quic',
      '--disable-background-networking',
      '--disable-sync',
      // As the shell has it for the pages of its package.
      '--allow-file-access-from-files',
    ],
  });
  const phone = await (await browser).newContext({
    viewport: { width: 390, height: 844 },
    hasTouch: true,
    isMobile: true,
    locale: 'zh-CN',
    reducedMotion: 'reduce',
    ...options,
  });
  await phone.addInitScript(useHand);
  // Requests tell of their failure only while somebody listens.
  phone.on('requestfailed', () => {});
  return phone;
}

/** The welcome slides have been seen on it. */
export const isUsed = () => localStorage.setItem('systemUsed', 'true');

interface ClientOptions {
  /** What follows the server's address. */
  path?: string;
  settings?: GivenSettings;
  /** Logs this user in before the journey begins. */
  user?: string;
  /** Changes the server's world before the client starts. */
  prepare?: (world: World) => void;
  /** Lets the supplier's notices pop up over the home screen. */
  notices?: boolean;
  /** The first start of a new device, with its welcome slides. */
  newDevice?: boolean;
  context?: BrowserContextOptions;
  /** Answers requests for extension scripts. */
  route?: (route: Route) => Promise<void>;
  /** The journey moves the time itself. */
  clock?: boolean;
}

export interface Client {
  page: Page;
  /** What the server holds. */
  world: World;
  url: string;
  /** What has gone wrong in the page: by the end a journey must have taken out what it has brought about. */
  errors: string[];
}

/** What goes wrong in a page from now on, also what costs its user nothing: `console.assert` tells that. */
export function errorsIn(page: Page): string[] {
  const errors: string[] = [];
  page.on('pageerror', (error) => errors.push(String(error.stack)));
  page.on('console', (message) => message.type() === 'assert' && errors.push(message.text()));
  return errors;
}

/** Starts a server with fresh data and opens the client on it, on a phone's screen. */
export async function openClient(options: ClientOptions = {}): Promise<Client> {
  const server = await startServer({ root: inject('client'), settings: options.settings });
  if (!options.notices) for (const notice of server.world.notices.notices) notice.isPopup = false;
  options.prepare?.(server.world);
  const context = await newPhone(options.context);
  const page = await context.newPage();
  page.setDefaultTimeout(PATIENCE);
  const errors = errorsIn(page);
  onTestFinished(async () => {
    // A request may still be under way.
    await page.unrouteAll({ behavior: 'ignoreErrors' });
    await context.close();
    await server.close();
    expect(errors).toEqual([]);
  });
  if (!options.newDevice) await context.addInitScript(isUsed);
  if (options.route) await page.route('**/extension.js', options.route);
  if (options.clock) await page.clock.install();
  await page.goto(server.url + (options.path ?? '/'));
  const client = { page, world: server.world, url: server.url, errors };
  if (options.user) await logIn(client, options.user);
  return client;
}

export async function logIn({ page }: Pick<Client, 'page'>, name: string, password = '123456'): Promise<void> {
  await page.fill('[name=key]', name);
  await page.fill('[name=password]', password);
  await page.click('.login-button');
  await page.waitForSelector('.tab-active > .page-current', { state: 'attached' });
  await page.waitForSelector('#mylogin', { state: 'detached' });
}

/** The page has all that it has asked for, and for a moment has asked for nothing more. Prices wait for 300 ms. */
export async function comesToRest(page: Page, moment = 500): Promise<void> {
  let last: Request | undefined;
  const isAtRest = async () => {
    const asked = await page.requests();
    const before = last;
    const hasAll = asked.every((request) => request.existingResponse() || request.failure());
    last = hasAll ? asked.at(-1) : undefined;
    return !!last && last === before;
  };
  await expect.poll(isAtRest, { interval: moment, message: 'the page still waits for an answer' }).toBe(true);
}

/** The server ends all logins. The page learns of it from what it asks next, not from what was on its way. */
export async function endLogins({ page, world }: Pick<Client, 'page' | 'world'>): Promise<void> {
  await comesToRest(page);
  world.session.logins.clear();
}

/** Somebody else on a phone of his own, at the same server. */
export async function join({ url }: Client, user: string): Promise<Page> {
  const phone = await newPhone();
  onTestFinished(() => phone.close());
  await phone.addInitScript(isUsed);
  const page = await phone.newPage();
  page.setDefaultTimeout(PATIENCE);
  await page.goto(url);
  await logIn({ page }, user);
  return page;
}

/** The names that the client publishes, as far as journeys use them. */
export interface ClientWindow extends Window {
  vn: {
    cache: { get(key: string): unknown; set(key: string, value: unknown): void };
    confirm(message: string, title?: string): void;
    mult: { AllLocaleResource?: object };
    native: { localPrint(job: PrintJob): void };
    print: { printData(job: PrintJob, send: Sink): Promise<void> };
    rest: {
      appContext: { autData: unknown; corpAutData: unknown; context: LoginContext };
      checkTourist(): boolean;
      loadAuths(): Promise<unknown>;
      outLogin(): Promise<void>;
      reloadShoppingCartCount(): Promise<unknown>;
      switchAccent(userId: number | string): Promise<void>;
    };
  };
  myApp: {
    open(url: string, query?: object, options?: object): Promise<boolean>;
    back(result?: object): Promise<void>;
    demoShow(options: object): { open(): { showClientEx(): void } };
  };
  DovrikApp: { pages: Record<string, { prototype: object } | undefined> };
}

/** Runs in the page, with the client's published names. */
export const inClient = <Result, Argument = undefined>(
  page: Page,
  run: (client: ClientWindow, argument: Argument) => Result | Promise<Result>,
  argument?: Argument,
): Promise<Result> => page.evaluate(`(${run})(window, ${JSON.stringify(argument) ?? 'undefined'})`) as Promise<Result>;

/** Settles once the client opens a page, or says that there is none of that name. */
export const opens = (page: Page, address: string): Promise<unknown> =>
  Promise.any([
    page.waitForRequest((request) => !!request.postData()?.includes(address)),
    page.waitForEvent('console', (message) => message.text().includes(address)),
  ]);

/** What the user has been told since his last tap. */
export const toast = (page: Page) => page.locator('.toast:not(.old)');

/** The page on screen. */
export const current = (page: Page) => page.locator('.view.tab-active > .page-current');

/**
 * The server does what the next request to this path asks, but its answer never arrives. The path is one of the
 * endpoint table, or a part that tells it apart.
 */
export const loseAnswer = (page: Page, path: string) =>
  page.route(
    `**/${path.split('?')[0]!.replace(/\{\d\}/g, '*')}*`,
    async (route) => {
      await route.fetch();
      await route.abort();
    },
    { times: 1 },
  );

/** Holds back the next request to an endpoint, or to a matching address, until the journey lets it go. */
export async function hold(page: Page, path: string | RegExp) {
  const address = typeof path === 'string' ? `**/${path.split('?')[0]}?*` : path;
  let release = () => {};
  const released = new Promise<void>((resolve) => {
    release = resolve;
  });
  await page.route(address, (route) => released.then(() => route.continue()), { times: 1 });
  return { asked: page.waitForRequest(address), release };
}

/**
 * A Chinese keyboard writes what it composes into the field, one text after the other, until its user has chosen a word.
 * Who chooses none takes the letters as they stand by going on to another field.
 */
export async function compose(page: Page, steps: string[], chosen?: string): Promise<void> {
  const keyboard = await page.context().newCDPSession(page);
  for (const text of steps) {
    await keyboard.send('Input.imeSetComposition', { text, selectionStart: text.length, selectionEnd: text.length });
  }
  if (chosen !== undefined) await keyboard.send('Input.insertText', { text: chosen });
}

/** Opens a page of the client. */
export const open = (page: Page, address: string, query?: object): Promise<boolean> =>
  inClient(page, ({ myApp }, given) => myApp.open(given.address, given.query), { address, query });

const press = (place: Locator, name: string | RegExp) =>
  place.getByRole('button', { name, exact: typeof name === 'string' }).click();

/** Presses a button of the page in view. A string is its exact name. */
export const tap = (page: Page, name: string | RegExp) => press(current(page), name);

/** Presses a button of the question that lies open over the page. */
export const answer = (page: Page, name: string | RegExp) => press(page.locator('.open .dialog'), name);

/** Says yes to a question. */
export async function agree(page: Page) {
  await answer(page, '确定');
  await page.locator('.dialog').waitFor({ state: 'detached' });
}

/** Waits until the shop of the customer for whom a manager orders stands. The screen is covered meanwhile. */
export async function shopOpens(page: Page) {
  await page.locator('[data-view=view-4]', { hasText: '购物车' }).waitFor();
  await page.locator('.busy').waitFor({ state: 'detached' });
}
