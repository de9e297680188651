import { once } from 'node:events';
import { readFile } from 'node:fs/promises';
import type { AddressInfo } from 'node:net';
import { join } from 'node:path';
import { fileURLToPath } from 'node:url';
import { type HttpBindings, serve } from '@hono/node-server';
import { serveStatic } from '@hono/node-server/serve-static';
import { Hono } from 'hono';
import { compress } from 'hono/compress';
import { etag } from 'hono/etag';
import type { Settings } from '../app/settings';
import { answerFor } from './answer';
import { createWorld, type World } from './world';

interface ServerOptions {
  /** 0 or none takes a free one. */
  port?: number;
  /** The folder of the client's built files. */
  root?: string;
  /** Written into the index page for the client. */
  settings?: Partial<Settings>;
}

export interface RunningServer {
  url: string;
  world: World;
  close(): Promise<void>;
}

const built = fileURLToPath(new URL('../dist', import.meta.url));

/** Addresses at which people enter the client. Its own requests for the pages of these names get the pages. */
const ENTRIES = [
  '/',
  '/index.html',
  '/tplogin',
  '/qellogin',
  '/pages/paymentTips.html',
  '/pages/mobilePaySuccess.html',
];

/** Serves the client and the business endpoints on one origin, with a fresh world. */
export async function startServer({
  port = 0,
  root = built,
  settings = {},
}: ServerOptions = {}): Promise<RunningServer> {
  const world = createWorld();

  async function indexPage(): Promise<string> {
    const page = await readFile(join(root, 'index.html'), 'utf8');
    const written = JSON.stringify(settings).replaceAll('<', '\\u003c');
    return page.replace(/(id="settings">)\{\}/, (_, tag) => tag + written);
  }

  const app = new Hono<{ Bindings: HttpBindings }>();
  app.use(compress());
  app.use(answerFor(world));
  app.use(etag());
  app.use(async (c, next) => {
    c.header('Cache-Control', 'no-cache');
    await next();
  });
  for (const entry of ENTRIES) {
    app.get(entry, async (c, next) => {
      const isPageRequest = entry.startsWith('/pages/') && !c.req.header('accept')?.includes('text/html');
      return isPageRequest ? next() : c.html(await indexPage());
    });
  }
  app.use(serveStatic({ root }));

  const server = serve({ fetch: app.fetch, port, serverOptions: { maxHeaderSize: 64 * 1024 } });
  await once(server, 'listening');
  return {
    url: `http://localhost:${(server.address() as AddressInfo).port}`,
    world,
    async close() {
      server.close();
      if ('closeAllConnections' in server) server.closeAllConnections();
      await once(server, 'close');
    },
  };
}
