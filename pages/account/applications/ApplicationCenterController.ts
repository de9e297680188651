import { publish } from '../../../app/pageLoader';
import { session } from '../../../app/session';
import { loadDefineMenus } from '../../../app/tenant';
import type { DefinedMenu } from '../../../records/session';
import { openApplication } from '../../../services/device/openLink';
import { LoadedScreen } from '../../../services/screens/LoadedScreen';
import { empty, html, icon, navbar, once, texts } from '../../../services/ui';

const t = texts('pages', 'applicationCenter');

/** The applications that the tenant has placed here. */
export class ApplicationCenterController extends LoadedScreen<DefinedMenu[]> {
  private open = once(openApplication);

  protected async read() {
    if (!(await loadDefineMenus())) return undefined;
    return session.context?.defineMenus?.filter(({ location }) => location === 'ApplicationCenterPage');
  }

  private list(applications: DefinedMenu[]) {
    const row = (application: DefinedMenu) => html`
      <button class="cell" @click=${() => this.open(application)}>
        ${icon('app-window')}<span class="cell-text">${application.title}</span>${icon('chevron-right')}
      </button>`;
    return html`
      <section class="card">
        <h2 class="card-title">${t('全部应用')}</h2>
        ${applications.length > 0 ? applications.map(row) : empty({ icon: icon('layout-grid'), text: t('暂无应用') })}
      </section>`;
  }

  view() {
    return html`
      ${navbar({ title: t('我的应用') })}
      <div class="page-content">${this.content((applications) => this.list(applications))}</div>`;
  }
}
publish({ ApplicationCenterController });
