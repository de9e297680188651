/*
 * Checks how text fields treat input that arrives in unusual ways: composed by an input method,
 * filled in by the browser without events, or pasted with invisible marks. The tests type into the
 * login, registration and password pages, then read the field's value, or log in to prove that the
 * cleaned value was the one sent. The pattern is to leave a field alone while somebody composes
 * and to clean it when he ends or leaves it.
 */
import type { Page } from 'playwright-core';
import { expect, test } from 'vitest';
import { router } from '../app/router';
import { compose, current, hold, inClient, openClient } from './client';

/**
 * The form goes away only when the login has succeeded, so waiting for that is the check itself.
 */
const enter = async (page: Page) => {
  await page.click('.login-button');
  await page.waitForSelector('#mylogin', { state: 'detached' });
};

test('what a Chinese keyboard composes is left alone, and has lost its thin blanks by the end', async () => {
  // No user is given, so the client stays logged out and shows its login form. The script added
  // next works from the following navigation on, and for the later ones in this test too.
  const { page, url } = await openClient();
  // Older iPhones don't say that somebody composes.
  await page.addInitScript(() => Reflect.deleteProperty(InputEvent.prototype, 'isComposing'));
  await page.goto(`${url}/?_redirect=regist`);
  for (const name of ['account', 'captcha']) {
    const field = current(page).locator(`[name=${name}]`);
    expect(await field.getAttribute('autocapitalize')).toBe('off');
    await field.focus();
    await compose(page, ['n\u2006h', 'n\u2006ha', 'n\u2006hab']);
    // The thin blank U+2006 is still there, as rewriting the value now would disturb the
    // composition.
    expect(await field.inputValue()).toBe('n\u2006hab');
    await compose(page, [], 'nhab');
    expect(await field.inputValue()).toBe('nhab');
  }
  const account = current(page).locator('[name=account]');
  // The caret goes to the front, so that the text is composed before what is already there.
  await account.press('Home');
  await compose(page, ['x\u2006y']);
  // The key that ends composing leads nowhere.
  await account.evaluate((field) =>
    field.dispatchEvent(new KeyboardEvent('keydown', { key: 'Enter', keyCode: 229, bubbles: true })),
  );
  await compose(page, [], 'x\u2006y');
  await page.keyboard.type('z');
  // The z lands between y and n, so removing the blank has left the caret in place. Had it jumped
  // to the end, the value would read xynhabz.
  expect(await account.inputValue()).toBe('xyznhab');

  // A wide letter in the midst is put right once he has done with the field.
  await page.goto(`${url}/?_redirect=forgetPwd`);
  const name = current(page).locator('[name=account]');
  await name.fill('-2001');
  await name.press('Home');
  // This raises an input event without any key, as a wide letter from an input method would. The
  // caret is in front of -2001, and the letter stays wide until the blur.
  await page.keyboard.insertText('Ｅ');
  await page.keyboard.type('ab');
  expect(await name.inputValue()).toBe('Ｅab-2001');
  await name.blur();
  expect(await name.inputValue()).toBe('Eab-2001');

  // He goes on to the next field without having chosen a word.
  await page.goto(url);
  await page.focus('[name=key]');
  await compose(page, ['deal\u2006er']);
  // The composition is still open when the focus moves on. The login succeeds only if the blank in
  // the name is gone by then.
  await page.click('[name=password]');
  await page.keyboard.type('123456');
  await enter(page);
});

test('a code by SMS is not touched while it is composed, though the countdown draws its field anew', async () => {
  const { page } = await openClient({ clock: true });
  await page.getByText('验证码登录').click();
  await page.fill('[name=tel]', '13800000001');
  await page.getByText('获取验证码').click();
  await page.getByText('60秒后获取').waitFor();
  await page.focus('[name=validCode]');
  await compose(page, ['１２']);
  // The clock is moved on by hand in the middle of composing, and the wait for the next count
  // proves that the countdown was drawn before the next digit comes.
  await page.clock.runFor(2000);
  await page.getByText('59秒后获取').waitFor();
  await compose(page, ['１２３']);
  expect(await page.inputValue('[name=validCode]')).toBe('１２３');
  await compose(page, [], '１２３');
  expect(await page.inputValue('[name=validCode]')).toBe('123');

  // Safari ends composing only after the tap that has left the field.
  await page.locator('[name=validCode]').evaluate((field: HTMLInputElement) => {
    // All of this happens in one go and without a compositionend, so the blur alone has to turn
    // the wide digits into 45.
    field.dispatchEvent(new CompositionEvent('compositionstart', { bubbles: true }));
    field.value = '４５';
    field.dispatchEvent(new InputEvent('input', { bubbles: true, isComposing: true }));
    field.blur();
  });
  expect(await page.inputValue('[name=validCode]')).toBe('45');
});

test('a login is taken from its fields, whatever the browser tells of filling them in', async () => {
  // Runs in the browser. Setting a value by script raises no event, so the form hears only of the
  // fields named here, and of none when the list is empty.
  const fillIn = (names: string[]) => {
    const fields = document.querySelectorAll<HTMLInputElement>('#mylogin input');
    for (const field of fields) field.value = field.name === 'key' ? 'dealer' : '123456';
    for (const name of names) {
      document.querySelector(`[name=${name}]`)!.dispatchEvent(new Event('change', { bubbles: true }));
    }
  };
  const { page } = await openClient();
  await page.waitForSelector('#mylogin');
  await page.evaluate(fillIn, ['password']);
  await enter(page);

  const client = await openClient({ settings: { runtime: { isOpenMultilingual: true } } });
  // The list of countries is held back until the fields are filled, so its answer arrives at a
  // form with values the client hasn't been told of. They must survive that and still log in.
  const countries = await hold(client.page, router.HTTP_BASE_GETMOBILECOUNTRY);
  await client.page.reload();
  await countries.asked;
  await client.page.evaluate(fillIn, []);
  // Listening starts before the release, or a quick answer could slip by.
  const answered = client.page.waitForResponse(/mobilecountry/);
  countries.release();
  await answered;
  await enter(client.page);
});

test('a password that was still being composed when its user logged in is gone after he has logged out', async () => {
  const { page } = await openClient({ context: { reducedMotion: 'no-preference' } });
  await page.fill('[name=key]', 'dealer');
  await page.fill('[name=password]', '12345');
  await page.getByLabel('显示密码').click();
  await page.press('[name=password]', 'End');
  await compose(page, ['6']);
  // Submits without a key or a change of focus, so the composition of the last digit is still open
  // at that moment. Unlike submit(), it raises the submit event that the form's handler needs.
  await page.locator('#mylogin').evaluate((form: HTMLFormElement) => form.requestSubmit());
  await page.waitForSelector('#mylogin', { state: 'detached' });
  await inClient(page, ({ vn }) => vn.rest.outLogin());
  await page.waitForSelector('#mylogin');
  // The field shown after logging out must not hold the password, not even what the open
  // composition had added.
  expect(await page.inputValue('[name=password]')).toBe('');
});

test('a copied name loses the marks that nobody sees, and keeps those that join an emoji', async () => {
  const { page } = await openClient();
  // The zero-width space in front goes, while the zero-width joiners inside the family stay;
  // without them it would fall apart into three people.
  await page.fill('[name=key]', '\u200b👨‍👩‍👧');
  expect(await page.inputValue('[name=key]')).toBe('👨‍👩‍👧');
  // A byte order mark, two direction marks and a soft hyphen surround and split the name; the
  // login succeeds once just dealer is left.
  await page.fill('[name=key]', '\ufeff\u2068dea\u00adler\u2069');
  await page.fill('[name=password]', '123456');
  await enter(page);
});
