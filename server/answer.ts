import { setTimeout as wait } from 'node:timers/promises';
import type { HttpBindings } from '@hono/node-server';
import { RESPONSE_ALREADY_SENT } from '@hono/node-server/utils/response';
import type { Context, MiddlewareHandler } from 'hono';
import { whoAsks } from './asker';
import { type Endpoint, type Fields, Refusal, refuse } from './endpoints';
import { tellChanges } from './tenant/bulletins';
import { endpoints, type World } from './world';

type Request = Context<{ Bindings: HttpBindings }>;

/** An endpoint that knows a request when it sees one, and the slots' values in it. */
function recognise(endpoint: Endpoint) {
  const [path = '', fixedQuery] = endpoint.path.split('?');
  const pathSlots = [...path.matchAll(/\{(\d)\}/g)].map(([, number]) => Number(number));
  const querySlots = [...new URLSearchParams(fixedQuery)].filter(([, value]) => /^\{\d\}$/.test(value));
  const pattern = new RegExp(`^/${path.replace(/\{\d\}/g, '([^/]+)')}$`);
  return {
    endpoint,
    rank: pathSlots.length,
    slotsOf(method: string, url: URL): string[] | undefined {
      const found = method === endpoint.method && pattern.exec(url.pathname);
      if (!found) return;
      const slots: string[] = [];
      for (const [index, number] of pathSlots.entries()) slots[number] = decodeURIComponent(found[index + 1]!);
      for (const [name, slot] of querySlots) slots[Number(slot[1])] = url.searchParams.get(name) ?? '';
      return slots;
    },
  };
}

// A path that names its last word is meant before one that has a slot there.
const recognisers = endpoints.map(recognise).sort((one, other) => one.rank - other.rank);

/** Lists that take their query as `querySchema`. All others take it as the body itself, or by another name. */
const WRAPPED_LISTS = /^\/m\/\w+Srv\/get(\w+Schema|AllOrders)$/;

const isForm = (c: Request): boolean =>
  /^(multipart\/form-data|application\/x-www-form-urlencoded)/.test(c.req.header('content-type') ?? '');

async function readBody(c: Request): Promise<Fields> {
  if (isForm(c)) return c.req.parseBody();
  const text = await c.req.text();
  // On its way to the true server a raw "&" is cut out.
  if (text.includes('&')) throw refuse('数据不合法！', 998);
  try {
    return text ? JSON.parse(text) : {};
  } catch {
    throw refuse('数据不合法！', 998);
  }
}

async function reply(world: World, c: Request): Promise<Response | undefined> {
  const url = new URL(c.req.url);
  const body = c.req.method === 'POST' ? await readBody(c) : {};
  const method = c.req.header('_method') ?? (body._method as string) ?? c.req.method;
  for (const { endpoint, slotsOf } of recognisers) {
    const slots = slotsOf(method, url);
    if (!slots) continue;

    const fault = world.faults.get(endpoint.path);
    if (fault?.delay) await wait(fault.delay, undefined, { ref: false });
    if (fault?.silent) {
      c.env.outgoing.destroy();
      return RESPONSE_ALREADY_SENT;
    }
    if (typeof fault?.answer === 'string') return c.text(fault.answer);
    if (fault?.answer) return c.json(fault.answer);

    const query = Object.fromEntries(url.searchParams);
    // Forms and plain links carry the token themselves.
    const token = query.token ?? (isForm(c) ? body.token : undefined);
    const authorization = c.req.header('authorization') ?? `Bearer ${token}`;
    const asker = whoAsks(world, authorization, c.req.header('SignIn'), query);
    if (!asker && !endpoint.isOpen) throw refuse('登录已失效，请重新登录', 900);
    if (WRAPPED_LISTS.test(url.pathname) && !body.querySchema) throw refuse('无效的查询条件：querySchema', 996);
    // Some things happen by themselves, such as the arrival of money.
    tellChanges(world);
    const data = await endpoint.answer({ world, asker, query, body, origin: url.origin }, ...slots);
    tellChanges(world, asker);
    return data instanceof Response ? data : c.json({ code: 200, data: data === undefined ? '' : data });
  }
  if (!/^\/(m|mf|statistic|temp)\//.test(url.pathname)) return;
  world.report(`Nobody answers ${method} ${url.pathname}`);
  throw refuse('该功能暂未开放，敬请期待', 404);
}

/** Answers the requests to the business server and leaves all others alone. */
export const answerFor =
  (world: World): MiddlewareHandler<{ Bindings: HttpBindings }> =>
  async (c, next) => {
    try {
      const response = await reply(world, c);
      return response ?? (await next());
    } catch (error) {
      if (error instanceof Refusal) return c.json(error.reply);
      throw error;
    }
  };
