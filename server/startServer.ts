import { once } from 'node:events';
import { readFile } from 'node:fs/promises';
import type { AddressInfo } from 'node:net';
import { join } from 'node:path';
import { setTimeout as wait } from 'node:timers/promises';
import { fileURLToPath } from 'node:url';
import { type HttpBindings, serve } from '@hono/node-server';
import { serveStatic } from '@hono/node-server/serve-static';
import { Hono, type MiddlewareHandler } from 'hono';
import { compress } from 'hono/compress';
import { etag } from 'hono/etag';
import type { GivenSettings } from '../app/settings';
import { answerFor } from './answer';
import { project } from './project';
import { render } from './render';
import { createWorld, type World } from './world';

interface ServerOptions {
  /** 0 or none takes a free one. */
  port?: number;
  /** The folder of the client's built files. */
  root?: string;
  /** Written into the index page for the client. */
  settings?: GivenSettings;
}

export interface RunningServer {
  url: string;
  world: World;
  close(): Promise<void>;
}

const built = fileURLToPath(new URL('dist', project));

/** Where people enter the client. */
const ENTRIES = ['/', '/index.html', '/tplogin', '/qellogin', '/pages/paymentTips.html'];

/** The built index page with what the server has to say in it. */
async function indexPage(root: string, settings: GivenSettings, { theme, page }: World['tenant']): Promise<string> {
  const template = await readFile(join(root, 'index.ejs'), 'utf8');
  const written = JSON.stringify(settings).replaceAll('<', '\\u003c');
  return render(
    template.replace(/(id="settings">)[^<]*/, (_, tag) => tag + written),
    { theme: theme && { ...theme, url: theme.isAvailable && theme.url }, ...page },
  );
}

/** A request and its answer take their time, each another one. */
const onTheWay: MiddlewareHandler = async (_, next) => {
  const travel = () => wait(25 + Math.random() * 150);
  await travel();
  await next();
  await travel();
};

/** Serves the client and the business endpoints on one origin, with a fresh world. */
export async function startServer({
  port = 0,
  root = built,
  settings = {},
}: ServerOptions = {}): Promise<RunningServer> {
  const world = createWorld();
  const app = new Hono<{ Bindings: HttpBindings }>();
  app.use(compress());
  if (process.env.LATE) app.use('/m/*', onTheWay);
  app.use(answerFor(world));
  app.use(etag());
  app.use(async (c, next) => {
    // The names of these files tell their content.
    c.header('Cache-Control', c.req.path.startsWith('/parts/') ? 'public, max-age=31536000, immutable' : 'no-cache');
    await next();
  });
  app.on('GET', ENTRIES, async (c) => c.html(await indexPage(root, settings, world.tenant)));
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
