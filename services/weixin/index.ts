import { onLogin } from '../../app/afterLogin';
import { isWeiXin } from '../../app/host';
import { onPasswordLogin } from '../../app/login/login';
import { isLoggedIn, session } from '../../app/session';
import { onThemeChange } from '../../app/shell/themes';
import { onPageShown } from '../../app/views';
import { bindUserOpenId, checkBinding } from './binding';
import { enterFromWeixin } from './entry';
import { execWxTask } from './messageTask';
import { initWxConfig, prepareVisit } from './sdk';

/** What the client does besides inside WeChat. Answers false when the page is left again at once. */
export function startWeixin(): boolean {
  if (!isWeiXin()) return true;
  onThemeChange.push(() => void prepareVisit());
  onLogin.push(() => {
    void initWxConfig();
    checkBinding();
  });
  onPasswordLogin.push(() => void bindUserOpenId());
  // The first page after the login is there: a message may lead on from it.
  onPageShown.push(({ name }) => {
    // Tries again if it failed at the login.
    if (name === 'home') void initWxConfig();
    if (isLoggedIn() && !session.isAutoRedirect) void execWxTask();
  });
  return enterFromWeixin();
}
