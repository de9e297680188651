import { publish } from '../../../app/pageLoader';
import { Screen } from '../../../app/Screen';
import { session } from '../../../app/session';
import type { DefinedMenu } from '../../../records/session';
import { openApplication } from '../../../services/device/openLink';
import { empty, html, icon, navbar, once, texts } from '../../../services/ui';

const t = texts('pages', 'applicationCenter');

/** The applications that the tenant has placed here. */
export class ApplicationCenterController extends Screen {
  private open = once(openApplication);

  view() {
    const menus = session.context?.defineMenus ?? [];
    const applications = menus.filter(({ location }) => location === 'ApplicationCenterPage');
    const row = (application: DefinedMenu) => html`
      <button class="cell" @click=${() => this.open(application)}>
        ${icon('app-window')}<span class="cell-text">${application.title}</span>${icon('chevron-right')}
      </button>`;
    return html`
      ${navbar({ title: t('我的应用') })}
      <div class="page-content">
        <section class="card">
          <h2 class="card-title">${t('全部应用')}</h2>
          ${applications.length > 0 ? applications.map(row) : empty({ icon: icon('layout-grid'), text: t('暂无应用') })}
        </section>
      </div>`;
  }
}
publish({ ApplicationCenterController });
