/*
 * Covers the three decisions about a framed page: with which address it is opened, whose messages
 * count as its answers, and to which origin it may be written.
 */
import { expect, test } from 'vitest';
import { frameAddress, isAnswer, receiverOf } from './frameMessages';

// The second case has a query already, so the size is joined with "&". In the third the query goes
// behind the "#", where it belongs to the route.
test.each([
  ['https://pay.example/a', undefined, 'https://pay.example/a?size=M'],
  ['https://pay.example/a?x=1', 'env=weixin', 'https://pay.example/a?x=1&size=M&env=weixin'],
  ['https://pay.example/#/form', undefined, 'https://pay.example/#/form?size=M'],
])('%s with %s is opened as %s', (address, wechatParams, expected) => {
  expect(frameAddress(address, wechatParams)).toBe(expected);
});

/**
 * Windows are compared by identity alone, so an empty object will do, and another empty object
 * stands for a different window.
 */
const framed = {} as Window;
/**
 * Both have a path, and one a query, to show that only their origins matter.
 */
const ours = { server: 'https://server.example/api', client: 'https://client.example/index.html?a=1' };
const remote = 'https://pay.example:8443/a?x=1';
/**
 * A file address has the origin "null", as a string, so a message from "null" counts for this
 * address but not for the remote one.
 */
const local = 'file:///app/pages/form.html';

test.each<[boolean, string, MessageEventSource | null, string, string]>([
  [true, 'the page itself', framed, 'https://pay.example:8443', remote],
  [true, 'a page of the server, to which the payment led', framed, 'https://server.example', remote],
  [true, 'a page of the client', framed, 'https://client.example', remote],
  [true, 'a page on the phone', framed, 'null', local],
  [true, 'a page of the server after one on the phone', framed, 'https://server.example', local],
  [false, 'another site in the same frame', framed, 'https://elsewhere.example', remote],
  [false, 'another port', framed, 'https://pay.example', remote],
  [false, 'another window of the same site', {} as Window, 'https://pay.example:8443', remote],
  [false, 'a window that is gone', null, 'https://pay.example:8443', remote],
  [false, 'a document without an origin', framed, 'null', remote],
])('an answer counts: %s, from %s', (counts, _, source, origin, address) => {
  expect(isAnswer({ source, origin }, { window: framed, address }, ours)).toBe(counts);
});

test('what the page is told stays with its origin', () => {
  expect(receiverOf(remote, false)).toBe('https://pay.example:8443');
  // A form on the phone leads on to the payment service, which must not be told.
  expect([receiverOf(local, true), receiverOf(local, false)]).toEqual(['*', undefined]);
});
