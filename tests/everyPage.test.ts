/*
 * Opens each address of the `pages` table in a 360 px wide browser against a server started here,
 * and fails with a list of faults per page. A plain test first compares the table with the
 * addresses read from the sources. Each visit then enters a page, leaves it, enters again while
 * the server's answers are cut off, loads again and compares the text with the first time. Visits
 * run concurrently on one world: users log in once through a shared promise, and a tab returns to
 * `freeTabs` only after a visit without faults.
 */
import { setTimeout as wait } from 'node:timers/promises';
import type { BrowserContext, Page, Request } from 'playwright-core';
import { afterAll, beforeAll, expect, inject, test } from 'vitest';
import { type RunningServer, startServer } from '../server/startServer';
import { testClient } from '../server/testClient';
// @ts-expect-error a plain script
import { readScreens } from '../tools/screens.mjs';
import { errorsIn, inClient, isUsed, logIn, newPhone, open, PATIENCE } from './client';
import { lookOver } from './lookOver';
import { openedByOthers, pages, type Visit } from './pages';

let server: RunningServer;

beforeAll(async () => {
  server = await startServer({ root: inject('client') });
  for (const notice of server.world.notices.notices) notice.isPopup = false;
});

afterAll(() => server.close());

/** The pages that the sources hold, by address, each with its name on screen. */
const { pages: screens } = await readScreens(['pages', 'corpPages', 'services']);
/**
 * The keys lose `.html` so that they compare with those of `pages`. The values are what
 * `data-page` must say once the page is open.
 */
const built = new Map<string, string>([...screens].map(([address, { name }]) => [address.replace('.html', ''), name]));

test('every page has its line', () => {
  const missing = [...built.keys()].filter((address) => !(address in pages) && !openedByOthers.includes(address));
  const lines = missing.map((address) => `  '${address}': { user: 'dealer' },`);
  expect(missing, `Add to tests/pages.ts, with a query where the page needs a record:\n${lines.join('\n')}\n`).toEqual(
    [],
  );
  // The other direction: a line whose page is gone fails too, so the table and the sources hold
  // the same addresses.
  const gone = [...Object.keys(pages), ...openedByOthers].filter((address) => !built.has(address));
  expect(gone, 'Take out of tests/pages.ts what no longer exists').toEqual([]);
});

/** Each user's phone, and its tabs that are free for the next page. */
const phones = new Map<string, Promise<BrowserContext>>();
const freeTabs = new Map<string, Page[]>();

async function logInOnPhone(user: string): Promise<BrowserContext> {
  const phone = await newPhone({ viewport: { width: 360, height: 640 } });
  await phone.addInitScript(isUsed);
  const page = await phone.newPage();
  await page.goto(server.url);
  await logIn({ page }, user);
  return phone;
}

/**
 * A free tab is reused as its last visit left it, after `leave`. A new one must finish its start
 * first, because `visit` counts requests.
 */
async function takeTab(user: string): Promise<Page> {
  const free = freeTabs.get(user)?.pop();
  if (free) return free;
  // The promise is stored before it is awaited, so concurrent tests of one user share a single
  // login. If that login fails, it fails for each of them.
  if (!phones.has(user)) phones.set(user, logInOnPhone(user));
  const page = await (await phones.get(user)!).newPage();
  await page.goto(server.url);
  await page.waitForSelector('.tab-active > .page-current', { state: 'attached' });
  // What the start still asks for is none of the next page's requests.
  await page.waitForLoadState('networkidle');
  // Set only now, so that the first load still has Playwright's longer default.
  page.setDefaultTimeout(PATIENCE);
  return page;
}

const SCREEN = '.view.tab-active > .page-current';
const screenOf = (page: Page) => page.locator(SCREEN);

const nameOf = (page: Page) => screenOf(page).getAttribute('data-page');
const textOf = async (page: Page) => (await screenOf(page).textContent())!.replace(/\s+/g, ' ');

/** Opens or leaves a page. Answers whether another one shows now. */
async function turn(page: Page, move: () => Promise<unknown>): Promise<boolean> {
  // The element itself is remembered, not its name, so a second copy of the same page also counts
  // as another one.
  const before = await screenOf(page).elementHandle();
  // Only a strict `false` ends it here; a move that answers nothing is judged by the screen.
  if ((await move()) === false) return false;
  const other = page.waitForFunction(
    ([selector, left]) => {
      const shown = document.querySelector(selector);
      return shown && shown !== left;
    },
    [SCREEN, before] as const,
    { timeout: PATIENCE },
  );
  return other.then(
    () => true,
    () => false,
  );
}

/** Something moves into its place, or out of the way. */
const isMoving = (page: Page) =>
  page.evaluate(() =>
    document
      .getAnimations()
      .some(({ playState, effect }) => playState === 'running' && effect?.getTiming().iterations === 1),
  );

/** Waits until the screen has what it shows. Answers false when it goes on waiting. */
async function atRest(page: Page): Promise<boolean> {
  // Rest means two equal texts in a row, 120 ms apart, with nothing loading or moving at either
  // look. Reading "A", "AB", "AB" answers true at the third. A look that finds a sign of loading
  // resets `before`, so the count starts over.
  let before: string | undefined;
  for (const start = Date.now(); Date.now() - start < PATIENCE; await wait(120)) {
    const shown = await textOf(page);
    // Under a list the next page may be on its way.
    const signs = `${SCREEN} .skeleton, ${SCREEN} :not(more-rows) > .spinner, .busy`;
    const isLoading = (await page.locator(signs).count()) > 0;
    const isWaiting = isLoading || (await isMoving(page));
    if (shown === before && !isWaiting) return true;
    before = isWaiting ? undefined : shown;
  }
  return false;
}

const told = async (page: Page) => (await page.locator('.toast.error, .dialog').allInnerTexts()).join(' ').trim();

/**
 * The button is looked up anew after each click, since closing one dialog can uncover another. The
 * pause gives the layer time to close.
 */
const closeDialogs = (page: Page) =>
  page.evaluate(async () => {
    const button = () => document.querySelector<HTMLElement>('.layer.open .dialog-button:last-child');
    for (let last = button(); last; last = button()) {
      last.click();
      await new Promise((resolve) => setTimeout(resolve, 50));
    }
  });

/** Visits a page as its users do. Answers what is wrong with it. */
async function visit(page: Page, address: string, { query, needsNoAnswer }: Visit): Promise<string[]> {
  // A function is asked only now, so it can pick a record from the world as it stands at the
  // visit.
  const record = typeof query === 'function' ? query(server.world) : query;
  // An object is handed over beside the address; a string becomes its query. For `bill` the string
  // `a=1` gives `bill.html?a=1`, and no record gives `bill.html`.
  const [url, handedOver] =
    typeof record === 'object' ? [`${address}.html`, record] : [`${address}.html${record ? `?${record}` : ''}`, {}];
  const enter = () => turn(page, () => open(page, url, handedOver));
  const leave = () => turn(page, () => inClient(page, ({ myApp }) => myApp.back()));

  // Paths without their query, collected from before the page opens until just before it is left.
  // They tell the page's own requests from others during the second visit.
  const own = new Set<string>();
  const note = (request: Request) => own.add(new URL(request.url()).pathname);
  page.on('request', note);
  // The early returns leave the listener on. That does no harm to later visits, because a tab with
  // faults is not used again.
  if (!(await enter())) return [`does not open: ${(await told(page)) || 'without a word'}`];
  const name = await nameOf(page);
  if (name !== built.get(address)) return [`leads to "${name}": it needs another user or a record (query)`];
  if (!(await atRest(page)))
    return [`is still loading after ${PATIENCE / 1000} seconds: does server/ answer all that it asks?`];
  const refusal = await told(page);
  if (refusal) return [`is refused: "${refusal}". It needs a record (query), or server/ an endpoint`];
  // Taken before `lookOver` scrolls, or rows that were added by scrolling would count as missing
  // at the second visit.
  const first = await textOf(page);
  if (process.env.PICTURES) await page.screenshot({ path: `${process.env.PICTURES}/${name}.png` });
  // It scrolls, and lists go on under the finger.
  const faults = await lookOver(page);
  page.off('request', note);
  await leave();

  let unanswered = 0;
  // Other pages may be fetched ahead meanwhile, with their scripts.
  const isAsked = ({ pathname }: URL) => pathname.startsWith('/m/') && !pathname.includes('/extapiregister/');
  await page.route(isAsked, (route) => {
    // The page below may still ask for something, too.
    if (own.has(new URL(route.request().url()).pathname)) unanswered += 1;
    return route.abort();
  });
  const opened = await enter();
  const rests = await atRest(page);
  // Read before the dialogs are closed, since their text is the page's explanation for not
  // opening.
  const says = await told(page);
  await closeDialogs(page);
  // From here the server answers again, which the retry button and the repeated `enter` below rely
  // on.
  await page.unroute(isAsked);
  const again = screenOf(page).getByText(/^(重新加载|点击重试)$/);
  // On a busy machine the last failure may take its time.
  if (unanswered > 0 && !needsNoAnswer)
    await again
      .first()
      .waitFor({ timeout: 2000 })
      .catch(() => {});
  // A page that stays shut is accepted if it said why. Otherwise a retry button must be there,
  // unless no own request was cut off or the row has `needsNoAnswer`; even then the page must come
  // to rest.
  if (!opened || (await nameOf(page)) !== name) {
    if (!says) faults.push('does not open without an answer from the server, and does not say why');
    await enter();
  } else if (await again.count()) await again.first().click();
  else if (!rests) faults.push('waits for ever when the server does not answer: draw loadFailed(() => this.load())');
  else if (unanswered > 0 && !needsNoAnswer) {
    faults.push('does not offer to load again when the server did not answer: draw loadFailed(() => this.load())');
  }
  if (faults.length > 0) return faults;
  await atRest(page);
  let second = await textOf(page);
  // Half is the limit: after 400 characters at first, 199 are a fault and 200 are not.
  const showsLess = () => second.length < first.length / 2;
  // What several requests bring comes bit by bit.
  for (const start = Date.now(); showsLess() && Date.now() - start < PATIENCE; await wait(120)) {
    second = await textOf(page);
  }
  if (showsLess()) faults.push(`shows less at the second visit:\n${second}\ninstead of\n${first}`);
  // Puts the tab back on the page below, where the next visit starts.
  await leave();
  return faults;
}

test.concurrent.each(Object.entries(pages))('%s', async (address, row) => {
  const page = await takeTab(row.user);
  // Runs through the test client as the same user, and must succeed before the page is opened.
  if (row.before) {
    const client = testClient(server.url);
    await client.login(row.user);
    const { code, message } = await row.before(client);
    expect(code, `What must happen before ${address} is refused: ${message}`).toBe(200);
  }
  const errors = errorsIn(page);
  // `errors` is spread after the visit has ended, so what was added to it meanwhile is included.
  const faults = [...(await visit(page, address, row)), ...errors];
  if (faults.length > 0)
    throw new Error(`${address}.html, for "${row.user}", 360 px wide:\n- ${faults.join('\n- ')}\n`);
  freeTabs.set(row.user, [...(freeTabs.get(row.user) ?? []), page]);
});
