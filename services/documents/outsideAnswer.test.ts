/*
 * Feeds answerOf plain objects, JSON text and twice-encoded JSON, and expects the words inside,
 * the message, or an empty string.
 */
import { expect, test } from 'vitest';
import { answerOf } from './outsideAnswer';

const answer = JSON.stringify({ code: 200, data: '已受理' });

test.each([
  [{ data: '已受理', message: 'ok' }, '已受理'],
  [{ data: '', message: '库存已锁定' }, '库存已锁定'],
  [{ data: answer }, '已受理'],
  [{ data: JSON.stringify(answer) }, '已受理'],
  [{ data: '20261223' }, '20261223'],
  [{ data: null }, ''],
])('%j says %j', (reply, text) => expect(answerOf(reply)).toBe(text));
