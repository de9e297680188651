/*
 * Runs the patterns against sample texts: most get a list to accept and one to refuse, the
 * brackets pattern must yield its amount, and the global ones must strip characters.
 */
import { expect, test } from 'vitest';
import { regs } from './patterns';

const { password } = regs;

test.each([
  [regs.phone, ['13800138000', '19912345678'], ['12800138000', '1380013800', '138-0013800', '138001380001']],
  [regs.email, ['li.wei_1@mail-a.com.cn', 'a@b.c'], ['li wei@mail.com', 'a@b', '@mail.com']],
  [regs.signlessInt, ['0', '7', '120'], ['', '007', '-1', '1.5']],
  [regs.url, ['https://shop.example/a?b=1', '扫码 http://s.cn/x'], ['shop.example', 'ftp://shop.example']],
  [
    regs.telePhone,
    ['010-62345678', '07552345678', '2345678-123', '13912345678', '18812345678'],
    ['12345678', '010-1234567', '62345678-', '12812345678'],
  ],
  [regs.taxNo, ['91110000600007156X'], ['9111000060000', '91110000-600007156X']],
  [password.LOW, ['123456'], ['12345', '1'.repeat(21)]],
  [password.MEDIUM, ['abc12345', '_1234567', '!2345678'], ['12345678', 'abcdefgh', '!!!!!!!!', '(abc1234']],
  [password.HIGH, ['abc123!?', 'a1-bcdef'], ['abc12345', 'abcdefg!', 'ab1!']],
])('%s', (pattern, accepted, refused) => {
  // Only misjudged samples survive the filter, so a failure names them. A global pattern has no
  // place in the table: `test` would carry its `lastIndex` into the next text.
  expect(accepted.filter((text) => !pattern.test(text))).toEqual([]);
  expect(refused.filter((text) => pattern.test(text))).toEqual([]);
});

test('an amount is found in brackets of either width', () => {
  expect(regs.brackets.exec('预付款(1200.50)')?.[1]).toBe('1200.50');
  expect(regs.brackets.exec('返利（30）')?.[1]).toBe('30');
  expect(regs.brackets.exec('返利（无）')).toBeNull();
});

test('Chinese characters and signs are taken out of a password', () => {
  // CHINA already takes the full-width comma (U+FF0C) along with 密 and 码, which leaves the curly
  // quotes, the ellipsis and the dash to CHINACHAT.
  expect('密a码，1“2”…—!'.replace(password.CHINA, '').replace(password.CHINACHAT, '')).toBe('a12!');
});
