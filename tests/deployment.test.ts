/*
 * Checks how the client is configured, built and started from its finished files. The settings and
 * build tests work on temporary folders alone. Two browser tests take settings through a file into
 * a build, then load the result from a plain file server or straight from the disk, with a
 * business server answering its requests; the last one looks at a page that the server renders.
 * The helpers register their own clean-up with onTestFinished, so they have to be called while a
 * test is running.
 */
import { spawnSync } from 'node:child_process';
import { once } from 'node:events';
import fs from 'node:fs';
import { mkdir, mkdtemp, readdir, readFile, rm, symlink, writeFile } from 'node:fs/promises';
import { syncBuiltinESMExports } from 'node:module';
import type { AddressInfo } from 'node:net';
import { tmpdir } from 'node:os';
import { basename, dirname, join, resolve } from 'node:path';
import { serve } from '@hono/node-server';
import { serveStatic } from '@hono/node-server/serve-static';
import { Hono } from 'hono';
import { proxy } from 'hono/proxy';
import type { Page } from 'playwright-core';
import { expect, onTestFinished, test } from 'vitest';
import type { GivenSettings } from '../app/settings';
import { startServer } from '../server/startServer';
// @ts-expect-error a plain script
import { build, takePlace } from '../tools/build.mjs';
// @ts-expect-error a plain script
import { readSettings } from '../tools/settings.mjs';
import { current, logIn, newPhone, open, openClient, PATIENCE, tap } from './client';

/** Settings as a deployment has them, in a file. Answers its address in a folder of its own. */
async function writeSettings(settings: object): Promise<string> {
  // Callers take this folder through dirname() and put builds and links beside the settings, so
  // the recursive removal clears those too.
  const folder = await mkdtemp(join(tmpdir(), 'delivered-'));
  onTestFinished(() => rm(folder, { recursive: true }));
  const file = join(folder, 'settings.json');
  await writeFile(file, JSON.stringify(settings));
  return file;
}

/** Builds the client as it is delivered. Answers the folder of its files. */
async function deliver(settings: GivenSettings, options: object): Promise<string> {
  const file = await writeSettings(settings);
  // The output lies beside the settings file and goes away with its folder, so nothing has to be
  // cleaned up here.
  const outdir = join(dirname(file), 'client');
  await build({ ...options, outdir, deployment: await readSettings(file) });
  return outdir;
}

/** Serves a folder's files, the index page at the addresses that need it, and passes on what is asked of the server. */
async function serveFiles(root: string, business: string): Promise<string> {
  const app = new Hono();
  app.get('/', serveStatic({ root, path: 'index.html' }));
  app.use(serveStatic({ root }));
  // Only the origin is exchanged, so path and query reach the business server unchanged: /m/a?b=1
  // here becomes /m/a?b=1 there. Passing the request along keeps its method, headers and body.
  app.all('/m/*', ({ req }) => proxy(req.url.replace(new URL(req.url).origin, business), req));
  const server = serve({ fetch: app.fetch, port: 0 });
  onTestFinished(() => void server.close());
  // Port 0 lets the system choose a free port, which server.address() can tell only once the
  // server is listening.
  await once(server, 'listening');
  return `http://localhost:${(server.address() as AddressInfo).port}`;
}

async function startBusiness() {
  const server = await startServer();
  onTestFinished(() => server.close());
  return server;
}

async function newPage(): Promise<Page> {
  const phone = await newPhone();
  const page = await phone.newPage();
  page.setDefaultTimeout(PATIENCE);
  const errors: Error[] = [];
  page.on('pageerror', (error) => errors.push(error));
  // Uncaught errors in the page are gathered during the whole test and compared after the phone is
  // closed, so a test can fail here although its own steps passed.
  onTestFinished(async () => {
    await phone.close();
    expect(errors).toEqual([]);
  });
  return page;
}

async function seeOrders(page: Page) {
  await open(page, 'pages/ordersList.html');
  await current(page).locator('.document').first().waitFor();
  // Browsers give the body a margin of 8px by default, so 0px shows that the client's style sheet
  // was found and applied, not just its scripts.
  expect(await page.evaluate(() => getComputedStyle(document.body).margin)).toBe('0px');
}

test.each([
  ['a wrong name', { servceUrl: 'https://order.example' }, '"servceUrl"'],
  ['a value of another kind', { runtime: { serverType: 'FORMAL', isDev: 'true' } }, '"isDev": "true"'],
  ['an address that ends with a "/"', { serviceUrl: 'https://order.example/' }, '"serviceUrl"'],
])('settings with %s are refused, and the line is named', async (_, settings, line) => {
  // Each expected text is the fragment that the error must quote: for isDev it includes the value,
  // since the name is right and the text 'true' is what is refused in place of a boolean.
  await expect(readSettings(await writeSettings(settings))).rejects.toThrow(line);
});

test('a build that fails leaves the earlier one as it was, and nothing beside it', async () => {
  const folder = dirname(await writeSettings({}));
  const outdir = join(folder, 'client');
  await mkdir(outdir);
  await writeFile(join(outdir, 'index.html'), 'earlier');
  // The pages come last, and no page can hold such a number.
  await expect(build({ production: true, outdir, deployment: { runtime: 1n } })).rejects.toThrow('BigInt');
  // The recursive listing would also reveal a half-written folder beside the client. JSON can't
  // represent the BigInt 1n, which is what makes the build fail.
  expect((await readdir(folder, { recursive: true })).sort()).toEqual(['client', 'client/index.html', 'settings.json']);
});

test('an earlier build that can’t be renamed is deleted only where a container’s image has brought it', async () => {
  const folder = dirname(await writeSettings({}));
  const [fresh, outdir] = ['fresh', 'client'].map((name) => join(folder, name)) as [string, string];
  // Each folder's index page holds the folder's own name, so reading client/index.html later tells
  // which build is in place.
  for (const build of [fresh, outdir]) {
    await mkdir(build);
    await writeFile(join(build, 'index.html'), basename(build));
  }
  // The real function is kept for renames that should succeed, and is put back when the test ends,
  // whatever its result.
  const { renameSync } = fs;
  onTestFinished(() => {
    fs.renameSync = renameSync;
    syncBuiltinESMExports();
  });
  // The order matters: the EBUSY round must leave both folders as they were, because the EXDEV
  // round still needs the fresh build to move into place.
  for (const [code, left] of [
    ['EBUSY', 'client'],
    ['EXDEV', 'fresh'],
  ]) {
    // Only moving the earlier build away fails. Moving the fresh one to its place still works, so
    // in the EXDEV round client/index.html ends up reading 'fresh'.
    fs.renameSync = (from, to) => {
      if (from === outdir) throw Object.assign(new Error(code), { code });
      renameSync(from, to);
    };
    // Modules that import renameSync by name keep the old function until the exports of the
    // built-in modules are synchronised.
    syncBuiltinESMExports();
    try {
      takePlace(fresh, outdir);
    } catch (failure) {
      // Only EBUSY may come out of takePlace. An EXDEV that escaped would fail here instead of
      // being swallowed by the catch.
      expect(failure).toMatchObject({ code: 'EBUSY' });
    }
    expect(await readFile(join(outdir, 'index.html'), 'utf8')).toBe(left);
  }
});

test('a build that is called through a linked path runs, and says what keeps it from its work', async () => {
  const folder = dirname(await writeSettings({}));
  // Node runs a script under its real path while the argument keeps the linked one, so a script
  // that compares the two has to resolve the link first.
  await symlink(resolve('tools'), join(folder, 'linked'));
  const { status, stderr } = spawnSync(process.execPath, [join(folder, 'linked/build.mjs'), 'missing.json']);
  expect([status, String(stderr)]).toEqual([1, expect.stringContaining('missing.json')]);
});

test('on a plain file server the client starts from its root and from a payment address', async () => {
  const business = await startBusiness();
  // A tenant's own host passes requests on, whatever server the settings name.
  const settings = { serviceUrl: 'https://order.example', runtime: { hideWelCome: true } };
  const root = await deliver(settings, { production: true });
  const url = await serveFiles(root, business.url);
  const page = await newPage();
  await page.goto(url);
  await logIn({ page }, 'dealer');
  await seeOrders(page);
  // This address lies one folder deeper than the root, so relative addresses in the page resolve
  // against /pages/. The order list afterwards shows that the client runs on from there.
  await page.goto(`${url}/pages/mobilePaySuccess.html?outer_trade_no=SK-2001-0010`);
  await current(page).getByText('SK-2001-0010').waitFor();
  await seeOrders(page);
});

test('from the files of the app’s package the client asks the server that its settings name', async () => {
  const business = await startBusiness();
  const { channels } = business.world.provider;
  // The channel gets the same bizId that the payment page's address carries further down, and gets
  // it before the client asks for anything.
  channels.find(({ cyberBank }) => cyberBank.code === 'NewAlipayWap')!.bizId = 11;
  const root = await deliver({ serviceUrl: business.url, runtime: { hideWelCome: true } }, { app: true });
  const page = await newPage();
  // The shell lets its pages ask any server.
  await page.route(`${business.url}/**`, async (route) => {
    // Playwright fetches the answer itself, outside the browser's cross-origin check. The added
    // header then lets the page, which comes from a file address, read it.
    const response = await route.fetch();
    await route.fulfill({ response, headers: { ...response.headers(), 'access-control-allow-origin': '*' } });
  });
  await page.goto(`file://${root}/index.html`);
  await logIn({ page }, 'dealer');
  const picture = current(page).locator('img').first();
  // An image's naturalWidth stays 0 until its data is loaded, and also when loading fails, so
  // polling for more than 0 proves that the picture really arrived.
  await expect.poll(() => picture.evaluate((image: HTMLImageElement) => image.naturalWidth)).toBeGreaterThan(0);
  await seeOrders(page);

  await open(page, 'pages/newpaybill.html?bizId=11');
  await current(page).locator('[name=iAmount]').fill('500');
  await tap(page, '在线支付');
  await current(page).getByText('支付宝网页支付').click();
  await tap(page, '提交');
  await page.frameLocator('#popup-frame').getByRole('button', { name: '确认付款' }).waitFor();
});

test('a server that renders the page names the supplier there, dresses it and watches over it', async () => {
  const { page } = await openClient({
    prepare: ({ tenant }) => {
      // The closing quotation mark would end an HTML attribute if it were written unescaped. The
      // test expects to read back the same address, quotation mark included.
      const url = '/theme/default/red.css?"';
      tenant.theme = { url, isAvailable: true, endTime: '', iCorpId: 1001, cCorpName: '<b>沅禾' };
      tenant.page = { isMl: true, defineMonitoring: '<script>document.title += "，有人看着"</script>' };
    },
  });
  await page.getByRole('heading', { name: '欢迎你' }).waitFor();
  // The name's <b> is shown as text, while the monitoring markup is run as a script that appends
  // to the title: '<b>沅禾' plus '，有人看着'.
  expect(await page.title()).toBe('<b>沅禾，有人看着');
  expect(await page.getAttribute('#dynamic-style', 'href')).toBe('/theme/default/red.css?"');
});
