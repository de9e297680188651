/*
 * Opens the side panel with the manager's accounts, company pages, settings and the tenant's
 * menus. The other accounts are loaded apart from the opening and the menus after it, and either
 * redraws the panel when it arrives. Each row closes the panel before it leads on.
 */
import { device } from '../../app/device';
import { isOwnPage } from '../../app/pageLoader';
import { session } from '../../app/session';
import { loadDefineMenus } from '../../app/tenant';
import { open } from '../../app/views';
import { regs } from '../../records/patterns';
import type { DefinedMenu, LoginContext } from '../../records/session';
import { fetchOtherAccounts, switchAccount } from '../../services/business/switchAccount';
import {
  avatar,
  html,
  icon,
  type Layer,
  menuGrid,
  openSidePanel,
  type TemplateResult,
  texts,
  toast,
  when,
} from '../../services/ui';

const t = texts('corpPages', 'managerPanel');

/** So many of the tenant's menus are in sight at first: a row. */
const ROW = 3;

/**
 * Read from the session at each call, since loading can replace the menus there. A tenant without
 * this group gets an empty list, and the block is left out.
 */
const menusOfPanel = (): DefinedMenu[] =>
  session.context?.defineMenus?.find(({ code }) => code === 'mobileAccountManage')?.children ?? [];

/**
 * The checks go from the special to the general: an outside link goes to the device, a page of the
 * app's own is opened, and whatever is left gets a message.
 */
function follow(menu: DefinedMenu): void {
  const { url, isOutUrl } = menu;
  if (!url) toast(t('无可跳转地址，请补充'), 'tips');
  else if (isOutUrl) void device.openLink(menu);
  else if (isOwnPage(url)) void open(url);
  else toast(t('暂不支持该类型菜单'), 'tips');
}

/** What is the manager's own: his accounts, his company, the settings, and what the tenant has added. */
export class ManagerPanel {
  private accounts: LoginContext[] = [];
  /** While it is open. */
  private layer?: Layer;

  /** Asked for before he opens the panel, so that nothing moves there unless they come late. */
  async loadAccounts(): Promise<void> {
    // A failed request keeps the accounts known so far, so the row for switching doesn't vanish.
    this.accounts = (await fetchOtherAccounts()) ?? this.accounts;
    this.layer?.update();
  }

  open(): void {
    // Starts with the menus already in the session, so that the panel needn't wait for the request
    // at the end of this method.
    let menus = menusOfPanel();
    let isUnfolded = false;
    // panel is declared further down. That works because it is read only when something is tapped,
    // so nothing here may use it while the content is first being drawn.
    const leaveFor = (go: () => void) => () => {
      panel.close();
      go();
    };
    const row = (sign: TemplateResult, name: string, go: () => void) => html`
      <button class="cell panel-row" @click=${leaveFor(go)}>
        ${sign}<span class="cell-text">${name}</span>${icon('chevron-right')}
      </button>`;
    const unfold = () => {
      isUnfolded = !isUnfolded;
      panel.update();
    };
    const menuBlock = () => html`
      <div class="panel-menus">
      ${menuGrid(
        menus.slice(0, isUnfolded ? undefined : ROW).map((menu) => ({
          name: menu.name,
          picture: regs.url.test(menu.imgClass ?? '') ? menu.imgClass : undefined,
          tapped: leaveFor(() => follow(menu)),
        })),
      )}
      ${when(
        menus.length > ROW,
        () => html`
          <button class="link soft panel-unfold" aria-expanded=${isUnfolded ? 'true' : 'false'} @click=${unfold}>
            ${isUnfolded ? t('收起') : t('更多')}${icon(isUnfolded ? 'chevron-up' : 'chevron-down')}
          </button>`,
      )}
      </div>`;
    const panel: Layer = openSidePanel({
      side: 'left',
      title: html`<span class="panel-person">${avatar(session.context?.userAvatar)}${session.context?.fullName}</span>`,
      content: () => html`
        <nav class="card">
          ${when(this.accounts.length > 0, () =>
            row(icon('repeat'), t('切换账号'), () => void switchAccount(this.accounts)),
          )}
          ${row(icon('building-2'), t('公司信息'), () => void open('corpPages/companyInfo.html'))}
          ${row(icon('landmark'), t('银行账号'), () => void open('corpPages/bankInfo.html'))}
          ${row(icon('settings'), t('设置'), () => void open('pages/accountSafety.html'))}
        </nav>
        ${when(menus.length > 0, menuBlock)}`,
      closed: () => {
        // Lets go of the closed panel, so that accounts arriving later don't try to redraw it.
        this.layer = undefined;
      },
    });
    this.layer = panel;
    void loadDefineMenus().then((hasLoaded) => {
      if (!hasLoaded) return;
      menus = menusOfPanel();
      panel.update();
    });
  }
}
