import type { Envelope } from '../records/envelope';
import type { Asker } from './asker';
import type { World } from './world';

export type Fields = Record<string, unknown>;

/** What anyone may ask, logged in or not. */
export interface OpenCall<Body = Fields> {
  world: World;
  asker?: Asker;
  query: Partial<Record<string, string>>;
  /** Where the server was reached. */
  origin: string;
  body: Body;
}

export interface Call<Body = Fields> extends OpenCall<Body> {
  asker: Asker;
}

/** PUT and DELETE arrive as a POST whose body names them in `_method`. */
type Method = 'GET' | 'POST' | 'PUT' | 'DELETE';

export interface Endpoint {
  method: Method;
  /** As in the endpoint table, or a path that has no constant. */
  path: string;
  isOpen: boolean;
  /** Its result is the reply's `data`; a `Response` is sent as it is. */
  answer(call: OpenCall<unknown>, ...slots: string[]): unknown;
}

const forUsers =
  (method: Method) =>
  <Body = Fields>(path: string, answer: (call: Call<Body>, ...slots: string[]) => unknown): Endpoint => ({
    method,
    path,
    isOpen: false,
    answer: answer as Endpoint['answer'],
  });

const forAnyone =
  (method: Method) =>
  <Body = Fields>(path: string, answer: (call: OpenCall<Body>, ...slots: string[]) => unknown): Endpoint => ({
    method,
    path,
    isOpen: true,
    answer: answer as Endpoint['answer'],
  });

export const get = forUsers('GET');
export const post = forUsers('POST');
export const put = forUsers('PUT');
export const del = forUsers('DELETE');

/** Endpoints that answer without a login, too. */
export const open = { get: forAnyone('GET'), post: forAnyone('POST') };

export class Refusal extends Error {
  constructor(readonly reply: Envelope) {
    super(reply.message);
  }
}

/** `throw refuse('库存不足')` ends a request with code 999 and this message. */
export const refuse = (message: string, code = 999, data?: unknown): Refusal => new Refusal({ code, message, data });
