import { expect, test } from 'vitest';
import { backAction, type ScreenState } from './backRule';

const home: ScreenState = { locked: false, layer: 'none', loggedIn: true, page: 'home', isDeep: false };

test.each<[string, Partial<ScreenState>, string]>([
  ['an upload runs', { locked: true, layer: 'other' }, 'nothing'],
  ['a dialog is open', { layer: 'other' }, 'closeLayer'],
  ['the login popup stands over a living login', { layer: 'login' }, 'closeLayer'],
  ['the login popup stands over nothing', { layer: 'login', loggedIn: false }, 'leave'],
  ['a tab home', {}, 'leave'],
  ['a list that is a tab home elsewhere', { page: 'orderListManage', isDeep: true }, 'back'],
  ['the cart tab', { page: 'scart' }, 'back'],
  ['registration', { page: 'RegisterNew', loggedIn: false }, 'backToLogin'],
  ['an order being edited', { page: 'EditOrderDetail' }, 'nothing'],
  ['any other page', { page: 'productDetail' }, 'back'],
])('%s', (_, state, action) => {
  expect(backAction({ ...home, ...state })).toBe(action);
});
