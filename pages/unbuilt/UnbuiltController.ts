/*
 * Shows a page that says it is under construction, titled like the menu item that led to it, with
 * the user's full name and a button to log out. It has no way back, so that button is the way out
 * that the page itself offers.
 */
import { outLogin } from '../../app/login/otherLogins';
import { publish } from '../../app/pageLoader';
import { Screen } from '../../app/Screen';
import { session } from '../../app/session';
import { agentMenus, corpMenus } from '../../app/shell/tabMenus';
import { empty, html, icon, navbar, once, texts } from '../../services/ui';

const t = texts('pages', 'unbuilt');

/** Stands in for the tabs whose screens are still to come. */
export class UnbuiltController extends Screen {
  private leave = once(outLogin);

  view() {
    // The agent's menus come first, so their item wins if both have the same url. Without a match
    // the title stays empty.
    const menu = [...agentMenus(), ...corpMenus()].find((item) => item.url === this.page.url);
    const action = html`<button class="button soft" @click=${this.leave}>${t('退出登录')}</button>`;
    return html`
      ${navbar({ title: menu?.name ?? '', back: false })}
      <div class="page-content">
        ${empty({ icon: icon('hammer'), text: t('该页面正在建设中'), note: session.context?.fullName, action })}
      </div>`;
  }
}
publish({ UnbuiltController });
