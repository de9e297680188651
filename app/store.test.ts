/*
 * Runs the store against in-memory fakes of local storage and the cookie jar, made anew for each
 * test. Clearing a map or raising the full flag plays the loss or refusal of one place, and the
 * test then looks at what answers instead.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { store } from './store';

let cookies: Map<string, string>;
let kept: Map<string, string>;
let isFull: boolean;

beforeEach(() => {
  cookies = new Map();
  kept = new Map();
  isFull = false;
  vi.stubGlobal('location', { protocol: 'https:' });
  vi.stubGlobal('localStorage', {
    getItem: (key: string) => kept.get(key) ?? null,
    removeItem: (key: string) => kept.delete(key),
    setItem(key: string, value: string) {
      if (isFull) throw new Error('QuotaExceededError');
      kept.set(key, value);
    },
  });
  vi.stubGlobal('document', {
    get cookie() {
      return [...cookies].map((pair) => pair.join('=')).join('; ');
    },
    set cookie(text: string) {
      // The name ends at the first equals sign. A text without an expiry right after the value
      // matches nothing, and the setter throws.
      const [, name, value, expires] = /^(.+?)=(.*?); expires=(.*?);/.exec(text)!;
      // Some browsers keep a cookie until the second is over in which it expires.
      if (Date.parse(expires!) <= Date.now() - 1000) cookies.delete(name!);
      else if (name!.length + value!.length <= 4096) cookies.set(name!, value!);
    },
  });
});

afterEach(() => vi.unstubAllGlobals());

test('a value survives the loss of local storage, in the form that older versions read', () => {
  store.set('userName', '王 a;');
  expect(cookies.get('userName')).toBe('%u738B%20a%3B');
  kept.clear();
  expect(store.get('userName')).toBe('王 a;');
  // The stored name ends in this one, so a bare text search would find it.
  expect(store.get('Name')).toBeNull();
  store.remove('userName');
  expect(store.get('userName')).toBeNull();
});

test('a full storage does not answer with the value before', () => {
  store.set('qztoken', 'first');
  isFull = true;
  store.set('qztoken', 'second');
  expect(store.get('qztoken')).toBe('second');
});

test('a cookie that can’t hold a value does not answer with the one before', () => {
  store.set('loginContext', 'first');
  // 6000 characters, over the 4096 that the fake takes for name and value together.
  store.set('loginContext', 'second'.repeat(1000));
  kept.clear();
  expect(store.get('loginContext')).toBeNull();
});
