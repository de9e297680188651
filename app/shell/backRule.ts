/** What the back key finds on the screen. */
export interface ScreenState {
  /** An upload runs. */
  locked: boolean;
  /** Something lies over the pages. */
  layer: 'none' | 'login' | 'other';
  loggedIn: boolean;
  page: string;
  /** The page lies on others. */
  isDeep: boolean;
}

export type BackAction = 'nothing' | 'closeLayer' | 'leave' | 'backToLogin' | 'back';

const TAB_HOMES = [
  'home',
  'category',
  'cart',
  'user',
  'indexManage',
  'orderListManage',
  'receipt',
  'customer',
  'productManage',
];

/** Pages that newcomers reach from the login. Others look at them, too. */
const ENTRY_PAGES = ['ForgetPwd', 'clientJoinPage', 'RegisterNew', 'defineJoinPage'];

/** An order being edited is left by its own buttons only. */
export const staysOpen = (page: string): boolean => page === 'EditOrderDetail';

/** The first rule that applies ends the handling. */
export function backAction({ locked, layer, loggedIn, page, isDeep }: ScreenState): BackAction {
  if (locked) return 'nothing';
  if (layer === 'other') return 'closeLayer';
  // Without a login there is nothing under the login popup to go back to.
  if (layer === 'login') return loggedIn ? 'closeLayer' : 'leave';
  if (TAB_HOMES.includes(page) && !isDeep) return 'leave';
  if (ENTRY_PAGES.includes(page) && !loggedIn) return 'backToLogin';
  return staysOpen(page) ? 'nothing' : 'back';
}
