import { closeLayers, html, icon, nothing, render, setCount, texts, toast } from '../../services/ui';
import { testCorpAut } from '../corpRights';
import type { PageQuery } from '../Screen';
import { onLoginEnd, session } from '../session';
import { settings } from '../settings';
import { closeView, comeBack, currentPage, depth, onPageShown, open, pageOf, setMainView, type View } from '../views';
import { leaveFor } from './leave';
import { agentMenus, corpMenus, type TabMenu } from './tabMenus';

const t = texts('app', 'tabs');

const container = document.createElement('div');
container.id = 'qzContentViews';
container.className = 'views';

let menus: TabMenu[] = [];
let active: TabMenu | undefined;
/** Shown while there is a login, under the first page of each tab. */
let barShown = false;

const appElement = (): HTMLElement => document.getElementById('app')!;

const cartIcon = (menu: TabMenu) =>
  menu.url.startsWith('pages/scart.html') ? html`<count-badge of="cart"></count-badge>` : nothing;

function drawBar(): void {
  render(
    html`
      <nav id="homeNavBar" class="tabbar ${barShown && depth() < 2 ? '' : 'below'}">
        ${(barShown ? menus : []).map(
          (menu) => html`
            <button
              class="tabbar-link ${menu === active ? 'active' : ''}"
              data-view=${menu.viewId}
              aria-current=${menu === active ? 'page' : nothing}
              @click=${() => tapTab(menu)}
            >
              <span class="tabbar-icon">${icon(menu.icon)}${cartIcon(menu)}</span>
              <span>${menu.name}</span>
            </button>`,
        )}
      </nav>`,
    container,
  );
}

onPageShown.push((page) => {
  page.container.classList.toggle('tab-home', barShown && depth() < 2);
  drawBar();
});

/** The tabs that have been opened. */
const views = new Map<TabMenu, View>();

const elementOf = ({ viewId }: TabMenu): HTMLElement => container.querySelector(`#${viewId}`)!;

function addTab({ viewId }: TabMenu): void {
  const element = document.createElement('div');
  element.id = viewId;
  element.className = 'view tab';
  // Tenant scripts change the tab this way.
  element.addEventListener('show', () => void showTab(viewId));
  container.prepend(element);
}

/** Lets go of the pages of a tab: it begins anew when it is shown next. */
function emptyTab(menu: TabMenu): void {
  const view = views.get(menu);
  if (!view) return;
  views.delete(menu);
  closeView(view);
  addTab(menu);
}

/** The other tabs show what no longer holds. */
export function emptyOtherTabs(): void {
  for (const menu of menus) if (menu !== active) emptyTab(menu);
}

/** Puts the tabs of one side on the screen, with nothing in them yet. */
export function initApp(forCompany: boolean): void {
  if (!container.isConnected) appElement().prepend(container);
  for (const menu of menus) {
    emptyTab(menu);
    elementOf(menu).remove();
  }
  menus = forCompany ? corpMenus() : agentMenus();
  active = undefined;
  for (const menu of menus) addTab(menu);
  activate(menus[0]!);
}

function activate(menu: TabMenu): void {
  // Only the first page of a tab waits for the user to come back.
  if (active && active !== menu && depth() > 1) emptyTab(active);
  active = menu;
  for (const each of menus) elementOf(each).classList.toggle('tab-active', each === menu);
  if (!views.has(menu)) views.set(menu, { element: elementOf(menu), pages: [], leaveLast: () => showOwnPage(menu) });
  setMainView(views.get(menu)!);
  drawBar();
}

/** An address may have led to another page, which stands alone in the tab. Without the tab bar it keeps its user. */
async function showOwnPage(menu: TabMenu): Promise<void> {
  const page = currentPage();
  if (barShown && page && page.url !== menu.url) await showTab(refusal(menu) ? firstTab() : menu.viewId);
}

/** Where a deployment has a page of its own in place of a tab. */
const outsidePage = ({ url }: TabMenu) => settings.defineRouters?.pages?.find(({ path }) => path === url)?.router;

/** Shows a tab and begins its history anew. */
export async function showTab(viewId: string, query?: PageQuery): Promise<void> {
  const menu = menus.find((item) => item.viewId === viewId);
  if (!menu) return;
  const outside = outsidePage(menu);
  if (outside) {
    leaveFor(outside);
    return;
  }
  activate(menu);
  await open(menu.url, query, { alone: true });
}

/** The tab whose page has this address, if there is one. */
export const tabOf = (url: string): string | undefined => menus.find((menu) => menu.url.includes(url))?.viewId;

export const tabPages = (): string[] => menus.map((menu) => menu.url);

/** Why the user may not open a tab; nothing when he may. */
function refusal(menu: TabMenu): string | undefined {
  const { autData, corpAutData } = session;
  if (menu.auth) {
    if (corpAutData === null) return undefined;
    const right = testCorpAut(menu.auth, corpAutData);
    // The dashboard opens all the same and says itself what it may not show.
    return right.state || right.isDashboard ? undefined : right.errMessage;
  }
  if (typeof autData !== 'object' || autData === null || !menu.url.startsWith('pages/')) return undefined;
  const isClosed = autData.agentProductMenu
    ? menu.viewId === 'view-1' && !autData.agentIndex
    : menu.viewId !== 'view-5';
  return isClosed ? t('您没有该权限!') : undefined;
}

/** Why the user may not open this tab; nothing when he may. */
export function tabRefusal(viewId: string): string | undefined {
  const menu = menus.find((item) => item.viewId === viewId);
  return menu && refusal(menu);
}

/** The first tab that the user may open. */
export const firstTab = (): string => (menus.find((menu) => !refusal(menu)) ?? menus[0]!).viewId;

/** The first that doesn't lead out of the client, if possible one that the user may open. */
export function firstOwnTab(): string {
  const own = menus.filter((menu) => !outsidePage(menu));
  return (own.find((menu) => !refusal(menu)) ?? own[0])?.viewId ?? firstTab();
}

/** A tab comes back as it was left. A second tap begins it anew, at the top. */
function tapTab(menu: TabMenu): void {
  const message = refusal(menu);
  const left = currentPage();
  if (message) toast(message, 'tips');
  else if (menu === active || menu.beginsAnew || !pageOf(views.get(menu))) void showTab(menu.viewId);
  else {
    activate(menu);
    comeBack(left);
  }
}

export function showTabbar(shown: boolean): void {
  barShown = shown;
  drawBar();
}

// Nothing of a login stays on the screen.
onLoginEnd(() => {
  closeLayers();
  barShown = false;
  setCount('cart', 0);
  setCount('messages', 0);
  if (container.isConnected) initApp(false);
});
