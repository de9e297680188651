// Measures what a user waits for, with the processor slowed down four times, and prints it beside the budget.
// A plain page is measured in every run, too: on a slower machine, or in a slower hour, the processor's share of each
// budget grows with it.
// What stands under "on a phone's network" is measured with 100 ms to the server and back, and 10 Mbit/s.
import { gzipSync } from 'node:zlib';
import { installPackages, requireChromium } from './setup.mjs';

installPackages();
const executablePath = requireChromium();
const { build, buildServer, dist } = await import('./build.mjs');
await Promise.all([build({ production: true }), buildServer()]);
const { startServer } = await import('../dist-server/startServer.mjs');
const { chromium } = await import('playwright-core');

const RUNS = 7;
const SLOWDOWN = 4;
const NETWORK = { offline: false, latency: 100, downloadThroughput: 1_250_000, uploadThroughput: 1_250_000 };
/** Until nothing moves or loads any more. */
const SETTLED = 2000;
/** Milliseconds that the plain page took when the budgets were set. */
const PLAIN = 285;
const median = (values) => values.sort((one, other) => one - other)[Math.floor(values.length / 2)];

const server = await startServer({ root: dist });
for (const notice of server.world.notices.notices) notice.isPopup = false;
server.world.cart.lines = Array.from({ length: 250 }, (_, index) => ({
  id: index + 1,
  agentId: 2001,
  bizProductId: 1101433 + index,
  saleOrgId: 110,
  iSKUId: (1433 + index) * 100 + 1,
  iQuantity: 12,
}));
const browser = await chromium.launch({
  executablePath,
  args: ['--disable-gpu', '--disable-quic', '--disable-background-networking', '--disable-sync'],
});

/** A phone with its processor slowed down, whose client has never been opened, or is known by its login only. */
async function phone({ storageState, network } = {}) {
  const screen = { viewport: { width: 390, height: 844 }, hasTouch: true, isMobile: true };
  const context = await browser.newContext({ ...screen, storageState });
  await context.addInitScript(() => localStorage.setItem('systemUsed', 'true'));
  const page = await context.newPage();
  const session = await context.newCDPSession(page);
  await session.send('Emulation.setCPUThrottlingRate', { rate: SLOWDOWN });
  if (network) await session.send('Network.emulateNetworkConditions', network);
  return page;
}

/** Milliseconds from now, or from the start of the page, until an element has been painted. */
const untilPainted = (page, selector, fromStart = false) =>
  page.evaluate(
    ([target, sinceStart]) =>
      new Promise((resolve) => {
        const begun = sinceStart ? 0 : performance.now();
        const look = () => {
          if (document.querySelector(target)) requestAnimationFrame(() => resolve(performance.now() - begun));
          else requestAnimationFrame(look);
        };
        look();
      }),
    [selector, fromStart],
  );

/** Milliseconds until a tap has been painted; a first frame is waited for, so that it counts whole. */
const tap = (page, button, painted) =>
  page.evaluate(
    ([target, awaited]) =>
      new Promise((resolve) => {
        requestAnimationFrame(() => {
          const begun = performance.now();
          document.querySelector(target).click();
          const look = () => {
            if (!awaited) resolve(performance.now() - begun);
            else if (document.querySelector(awaited)) requestAnimationFrame(() => resolve(performance.now() - begun));
            else requestAnimationFrame(look);
          };
          look();
        });
      }),
    [button, painted],
  );

/** How long the browser takes for a page without a client: a long list that is written, laid out and painted. */
async function plainPage() {
  const page = await phone();
  await page.setContent('<main></main>');
  const time = await page.evaluate(
    () =>
      new Promise((resolve) => {
        requestAnimationFrame(() => {
          const begun = performance.now();
          const row = (index) =>
            `<p style="display: flex"><b>${index}</b><span>纯米大吟酿 720ml</span><i>￥128.00</i></p>`;
          document.querySelector('main').innerHTML = Array.from({ length: 400 }, (_, index) => row(index)).join('');
          requestAnimationFrame(() => setTimeout(() => resolve(performance.now() - begun)));
        });
      }),
  );
  await page.context().close();
  return time;
}

/** Milliseconds from opening a page until an element of it has been painted. */
async function opening(page, address, painted) {
  const [time] = await Promise.all([
    untilPainted(page, painted),
    page.evaluate((url) => window.myApp.open(url), address),
  ]);
  return time;
}

const CURRENT = '.tab-active > .page-current';
const PRODUCTS = `${CURRENT} .product-card .product-name`;

/** How often the client has waited for the server before it asked again, from this moment on. */
const trips = (page, since) =>
  page.evaluate((start) => {
    // What comes from the browser's cache has no size.
    const isTrip = ({ startTime, transferSize }) => startTime >= start && transferSize > 0;
    const asked = performance.getEntriesByType('resource').filter(isTrip);
    const depths = new Map();
    for (const entry of asked) {
      const before = asked.filter(({ responseEnd }) => responseEnd > 0 && responseEnd <= entry.startTime);
      depths.set(entry, 1 + Math.max(0, ...before.map((earlier) => depths.get(earlier) ?? 0)));
    }
    return Math.max(0, ...depths.values());
  }, since);

/** The client of a user who has logged in before, on a phone's network: first without its files, then with them. */
async function runOnNetwork(storageState) {
  const page = await phone({ storageState, network: NETWORK });
  await page.goto(server.url, { waitUntil: 'commit' });
  const start = await untilPainted(page, PRODUCTS, true);
  // Nothing has been fetched for this page yet.
  const tapped = await page.evaluate(() => performance.now());
  const list = await tap(page, `${CURRENT} .home-all`, '.page[data-page=products] .product-name');
  const listTrips = await trips(page, tapped);
  await page.waitForTimeout(SETTLED);
  await page.goto(server.url, { waitUntil: 'commit' });
  const restart = await untilPainted(page, PRODUCTS, true);
  await page.context().close();
  return { start, list, listTrips, restart };
}

async function logIn(page) {
  await page.fill('[name=key]', 'dealer');
  await page.fill('[name=password]', '123456');
  return tap(page, '.login-button', PRODUCTS);
}

/** Leaves 200 lines in the cart, all of goods that are in stock: others can't be ordered. */
async function prepareCart() {
  const page = await phone();
  await page.goto(server.url);
  await logIn(page);
  const inStock = await page.evaluate(async () => {
    const { rest, router } = window.vn;
    const { data } = await rest.getJSON({ url: router.HTTP_SHOPPINGCART_GETCARTSWITHGROUPINFO });
    return data.carts.filter(({ oSKU }) => oSKU.productTip === undefined).map(({ id }) => id);
  });
  server.world.cart.lines = server.world.cart.lines.filter(({ id }) => inStock.includes(id)).slice(0, 200);
  await page.context().close();
}

async function onePieceMore(page, row) {
  const taps = [];
  while (taps.length < RUNS) taps.push(await tap(page, `${CURRENT} ${row} .stepper button:last-child`));
  return median(taps);
}

/** The order that has just been written, as the server keeps it once it has been sent. */
function keepOrder() {
  const { orders, draftOrder } = server.world;
  const sent = { cOrderNo: 'XSDD-2001-0200', cStatusCode: 'SUBMITORDER', cNextStatus: 'CONFIRMORDER' };
  if (orders.every(({ cOrderNo }) => cOrderNo !== sent.cOrderNo))
    orders.push({ ...draftOrder.drafts[0].order, ...sent });
  return `pages/orderDetail.html?oid=${sent.cOrderNo}`;
}

/** Opens the quick order with its first 200 products on the screen and 50 of them picked. */
async function fillQuickOrder(page) {
  await tap(page, '[data-view=view-3]', `${CURRENT} .chosen-list`);
  await tap(page, `${CURRENT} .segment:nth-child(2)`, `${CURRENT} .side-links`);
  await page.evaluate(async (current) => {
    const rows = () => document.querySelectorAll(`${current} .quick-rows > .product-row`);
    while (rows().length < 200) {
      document.querySelector(`${current} .page-content`).scrollTop = 1e6;
      await new Promise((resolve) => setTimeout(resolve, 50));
    }
    for (const row of [...rows()].slice(0, 50)) row.querySelector('.product-add').click();
  }, CURRENT);
  await page.waitForTimeout(SETTLED);
}

async function run() {
  const plain = await plainPage();
  const page = await phone();
  const sizes = [];
  page.on('response', (response) => {
    if (!/\.(js|css)$/.test(new URL(response.url()).pathname)) return;
    sizes.push(response.body().then((body) => gzipSync(body).length));
  });
  await page.goto(server.url, { waitUntil: 'commit' });
  const login = await untilPainted(page, '#mylogin', true);
  const size = (await Promise.all(sizes)).reduce((sum, value) => sum + value, 0) / 1024;

  const home = await logIn(page);
  await page.waitForTimeout(SETTLED);
  const detail = await tap(page, `${CURRENT} .product-name`, '.page[data-page=productDetail] .price');

  await page.waitForTimeout(SETTLED);
  const cart = await tap(page, '[data-view=view-4]', `${CURRENT} .cart-product`);
  await page.waitForTimeout(SETTLED);
  const piece = await onePieceMore(page, '.cart-product');
  await fillQuickOrder(page);
  const quickPiece = await onePieceMore(page, '.quick-rows');
  await tap(page, '[data-view=view-4]', `${CURRENT} .cart-product`);
  await page.waitForTimeout(SETTLED);
  const order = await tap(page, `${CURRENT} .bottom-bar .button`, '[data-page=EditOrderDetail] .line-entry');
  await page.waitForTimeout(SETTLED);
  const orderPiece = await onePieceMore(page, '.line-entry');
  await page.waitForTimeout(SETTLED);
  const sentOrder = await opening(page, keepOrder(), '[data-page=orderInfo] .line-entry');
  await page.waitForTimeout(SETTLED);
  const orderList = await opening(page, 'pages/ordersList.html', '[data-page=orderLists] .document');
  const storageState = await page.context().storageState();
  await page.context().close();
  return {
    plain,
    size,
    login,
    home,
    detail,
    cart,
    piece,
    quickPiece,
    order,
    orderPiece,
    sentOrder,
    orderList,
    ...(await runOnNetwork(storageState)),
  };
}

await prepareCart();
const runs = [];
while (runs.length < RUNS) runs.push(await run());

/**
 * Each with its budget: first what the processor does, then what takes as long on any machine, such as the way to the
 * server and fixed waits.
 */
const rows = [
  ['compressed scripts and styles until the login screen', 'size', 'KB', 0, 130],
  ['start until the login screen shows', 'login', 'ms', 300, 150],
  ['login until the home tab shows its products', 'home', 'ms'],
  ['tap on a product until its detail shows', 'detail', 'ms'],
  ['tap on a cart of 200 lines until it shows', 'cart', 'ms', 200, 100],
  ['one more piece in that cart', 'piece', 'ms', 3, 5],
  ['one more piece of 50 picked in a quick order of 200', 'quickPiece', 'ms', 3, 5],
  ['tap on settling that cart until the order shows', 'order', 'ms', 200, 250],
  ['one more piece in that order', 'orderPiece', 'ms', 3, 5],
  ['opening an order of 200 lines until it shows', 'sentOrder', 'ms'],
  ['opening the list of orders until it shows', 'orderList', 'ms'],
  ['on a phone’s network: start until home shows its products', 'start', 'ms', 150, 650],
  ['  the same with the files of the last start', 'restart', 'ms', 150, 650],
  ['on a phone’s network: first tap on a list until it shows', 'list', 'ms'],
  ['  trips to the server: the page, and its data', 'listTrips', '', 0, 2],
];
const medianOf = (figure) => median(runs.map((result) => result[figure]));
const pace = medianOf('plain') / PLAIN;
console.log(`This machine takes ${pace.toFixed(2)} times as long as the one on which the budgets were set.`);
let isWithin = true;
for (const [name, figure, unit, work, rest] of rows) {
  const value = medianOf(figure);
  const budget = rest && work * pace + rest;
  const allowed = budget ? `   (budget ${budget.toFixed(budget < 20 ? 1 : 0)})` : '';
  console.log(`${name.padEnd(60)} ${value.toFixed(value < 20 ? 1 : 0).padStart(6)} ${unit}${allowed}`);
  if (budget && value > budget) isWithin = false;
}
await browser.close();
await server.close();
process.exit(isWithin ? 0 : 1);
