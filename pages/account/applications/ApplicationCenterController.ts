/*
 * Lists the menu entries that the tenant has placed on this page and opens the one that is tapped.
 * Entries already in the session are shown at once. Otherwise read has the menus loaded and then
 * filters the same session field, so both ways lead through applications to the list that view
 * draws.
 */
import { publish } from '../../../app/pageLoader';
import type { Page } from '../../../app/Screen';
import { session } from '../../../app/session';
import { loadDefineMenus } from '../../../app/tenant';
import type { DefinedMenu } from '../../../records/session';
import { openApplication } from '../../../services/device/openLink';
import { LoadedScreen } from '../../../services/screens/LoadedScreen';
import { empty, html, icon, navbar, oneAtATime, texts } from '../../../services/ui';

const t = texts('pages', 'applicationCenter');

/** The applications that the tenant has placed here. */
const applications = (): DefinedMenu[] =>
  (session.context?.defineMenus ?? []).filter(({ location }) => location === 'ApplicationCenterPage');

export class ApplicationCenterController extends LoadedScreen<DefinedMenu[]> {
  private open = oneAtATime(openApplication);

  /** They come with the login, unless a link leads here at once. */
  override pageInit(page: Page) {
    const known = applications();
    // An empty list is handed on as undefined, because here it may just mean that the menus
    // haven't been loaded yet.
    super.pageInit(page, known.length > 0 ? known : undefined);
  }

  protected async read() {
    // The result only tells whether the loading worked. A failure gives undefined, not an empty
    // list, which would be shown as a tenant without applications.
    return (await loadDefineMenus()) ? applications() : undefined;
  }

  private list(menus: DefinedMenu[]) {
    const row = (application: DefinedMenu) => html`
      <button class="cell" @click=${() => this.open(application)}>
        ${icon('app-window')}<span class="cell-text">${application.title}</span>${icon('chevron-right')}
      </button>`;
    return html`
      <section class="card">
        <h2 class="card-title">${t('全部应用')}</h2>
        ${menus.length > 0 ? menus.map(row) : empty({ icon: icon('layout-grid'), text: t('暂无应用') })}
      </section>`;
  }

  view() {
    return html`
      ${navbar({ title: t('我的应用') })}
      <div class="page-content">${this.content((menus) => this.list(menus))}</div>`;
  }
}
publish({ ApplicationCenterController });
