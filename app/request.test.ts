/*
 * Checks how the sender's session turns into the sign-in header, the authorization and the query
 * of an address, and how host and body are chosen. The senders build on one another by spreading,
 * from nobody to a manager ordering for a customer, so a field changed in an early one reaches the
 * later ones.
 */
import { describe, expect, test } from 'vitest';
import { requestAddress, requestBase, requestBody, requestHeaders, type Sender, signIn } from './request';

const nobody: Sender = {
  token: null,
  userId: null,
  corpUser: null,
  isAgentOrder: false,
  iAgentId: null,
  deviceCode: 'd1',
  lang: 'zh-cn',
};
const dealer: Sender = {
  ...nobody,
  token: 'T',
  userId: 5,
  corpUser: false,
  relationId: 77,
  context: { userId: 5, fullName: '周雨桐', parameter: { org: '元禾' } },
};
/**
 * The dealer's relation and context are taken out again, so whatever a manager's request names
 * comes from his own role.
 */
const manager: Sender = { ...dealer, corpUser: true, relationId: undefined, context: undefined };
/**
 * Relation 31 can only come from `insteadAgent`, since the sender's own `relationId` is undefined
 * here.
 */
const onBehalf: Sender = {
  ...manager,
  isAgentOrder: true,
  iAgentId: 9,
  insteadAgent: { agentId: 9, agentRelationId: 31 },
};

describe('what a request tells about its sender', () => {
  test.each<[string, Sender, object, string | undefined]>([
    ['nobody', nobody, { terminal: 2 }, undefined],
    ['a member who may still have to join', { ...nobody, veskToken: 'V' }, { terminal: 2 }, 'VESK V'],
    [
      'a dealer',
      dealer,
      {
        terminal: 0,
        fullName: encodeURIComponent('周雨桐'),
        representAgent: false,
        relationId: 77,
        parameter: { org: '元禾' },
      },
      'Bearer T',
    ],
    ['a manager', manager, { terminal: 1, fullName: '', representAgent: false }, 'Bearer T'],
    [
      'a manager who orders for a customer',
      { ...onBehalf, zpk_token: 'T' },
      { terminal: 0, fullName: '', representAgent: true, representId: 9, relationId: 31 },
      'ZPK T',
    ],
  ])('%s', (_, sender, fields, authorization) => {
    const headers = requestHeaders(sender);
    expect(headers.SignIn).toMatch(/^[ -~]+$/);
    // Fields that are undefined vanish in the JSON text, so the expected records leave them out.
    // `fullName` stays percent-encoded even after parsing.
    expect(JSON.parse(headers.SignIn!)).toEqual({ language: 'zh-cn', clientType: 2, deviceId: 'd1', ...fields });
    expect(headers.authorization).toBe(authorization);
    // The address test below compares whole text, so the order of these keys matters.
    expect(Object.keys(signIn(sender)).slice(0, 4)).toEqual(['language', 'terminal', 'clientType', 'deviceId']);
  });
});

test('an address names the sender first, then the parameters, all encoded', () => {
  // `fullName` and `parameter` go in the header only and are missing here.
  const identity = 'userId=5&language=zh-cn&terminal=0&clientType=2&deviceId=d1&representAgent=false&relationId=77';
  // Empty and undefined parameters are dropped, but null is sent as the text "null".
  expect(
    requestAddress('https://s', 'm/a', dealer, { keyword: 'A&B 酒', empty: '', none: null, absent: undefined }),
  ).toBe(`https://s/m/a?${identity}&keyword=A%26B%20%E9%85%92&none=null`);
  // The path already has a "?", so the sender is joined with "&". `iAgentId` appears because this
  // sender orders for a customer.
  expect(requestAddress('https://s', 'm/a?isChange=1', { ...onBehalf, iCorpId: 3 })).toMatch(
    /^https:\/\/s\/m\/a\?isChange=1&userId=5&corpId=3&iAgentId=9&language=/,
  );
  // An absolute path ignores the base, and a null `userId` is left out, so the query starts with
  // the language.
  expect(requestAddress('https://s', 'https://other/x', nobody)).toMatch(/^https:\/\/other\/x\?language=/);
});

test.each([
  ['https://s.cn/shop', 'https://s.cn/index.html', false, 'https://s.cn/shop'],
  ['https://s.cn', 'https://mirror.cn/index.html?a=/b/', false, 'https://mirror.cn'],
  ['https://s.cn', 'https://mirror.cn/shop/', false, 'https://mirror.cn/shop'],
  ['https://s.cn?proxy=1', 'https://mirror.cn/', false, 'https://mirror.cn?proxy=1'],
  ['https://s.cn', 'https://mirror.cn/', true, 'https://s.cn'],
])('requests of %s, asked from %s, go to %#', (serviceUrl, page, insideHost, base) => {
  // The page's folder replaces the service address only if the hosts differ and the page isn't
  // inside a host app. The folder is cut from the path alone, so the slashes in "?a=/b/" don't
  // count, and the service address keeps its own query.
  expect(requestBase(serviceUrl, new URL(page), insideHost)).toBe(base);
});

test('a body keeps every "&" and sends none', () => {
  const body = requestBody({ remark: 'A&B' });
  expect(body).not.toContain('&');
  expect(JSON.parse(body)).toEqual({ remark: 'A&B' });
  expect(requestBody()).toBe('');
});
