// Measures what a user waits for, with the processor slowed down four times, and prints it beside the budget.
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
const median = (values) => values.sort((one, other) => one - other)[Math.floor(values.length / 2)];

const server = await startServer({ root: dist });
const browser = await chromium.launch({
  executablePath,
  args: ['--no-sandbox', '--disable-gpu', '--disable-quic', '--disable-background-networking', '--disable-sync'],
});

/** A phone whose client has never been opened, with its processor slowed down. */
async function phone() {
  const context = await browser.newContext({ viewport: { width: 390, height: 844 }, hasTouch: true, isMobile: true });
  await context.addInitScript(() => localStorage.setItem('systemUsed', 'true'));
  const page = await context.newPage();
  const session = await context.newCDPSession(page);
  await session.send('Emulation.setCPUThrottlingRate', { rate: SLOWDOWN });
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

async function start() {
  const page = await phone();
  const bytes = [];
  page.on('response', (response) => {
    if (/\.(js|css)$/.test(new URL(response.url()).pathname))
      bytes.push(response.body().then((body) => gzipSync(body).length));
  });
  await page.goto(server.url, { waitUntil: 'commit' });
  const login = await untilPainted(page, '#mylogin', true);
  const size = (await Promise.all(bytes)).reduce((sum, value) => sum + value, 0) / 1024;

  await page.fill('[name=key]', 'dealer');
  await page.fill('[name=password]', '123456');
  const home = untilPainted(page, '.tab-active .page-current .product-card');
  await page.evaluate(() => document.querySelector('.login-button').click());
  const result = { size, login, home: await home };
  await page.context().close();
  return result;
}

const runs = [];
for (let run = 0; run < RUNS; run += 1) runs.push(await start());
const figure = (name) => median(runs.map((run) => run[name]));

const rows = [
  ['compressed scripts and styles until the login screen', figure('size'), 'KB', 130],
  ['start until the login screen shows', figure('login'), 'ms', 450],
  ['login until the home tab shows its products', figure('home'), 'ms', undefined],
];
for (const [name, value, unit, budget] of rows) {
  console.log(
    `${name.padEnd(54)} ${value.toFixed(value < 20 ? 1 : 0).padStart(6)} ${unit}${budget ? `   (budget ${budget})` : ''}`,
  );
}
await browser.close();
await server.close();
process.exit(rows.some(([, value, , budget]) => budget && value > budget) ? 1 : 0);
