/*
 * Shows the two agreements as rows, and a tap on one opens it in a frame. The address comes from
 * the settings, and the version and the language of the session travel in its query.
 */
import { publish } from '../../../app/pageLoader';
import { Screen } from '../../../app/Screen';
import { session } from '../../../app/session';
import { settings } from '../../../app/settings';
import { frames } from '../../../services/device/frames';
import { html, icon, navbar, texts, toast } from '../../../services/ui';

const t = texts('pages', 'serviceTerms');

/** The languages in which the agreements are published. */
const LOCALES: Partial<Record<string, string>> = { 'en-us': 'en', 'zh-tw': 'tw' };

/** Leads to what users of the client agree to. */
export class ServiceTermsController extends Screen {
  private show(kind: 'terms' | 'privacy', title: string) {
    const address = settings.agreements?.[kind];
    // An agreement without an address, or settings without agreements at all, ends in a short
    // notice and opens no frame.
    if (!address) {
      toast(settings.runtime.noport, 'tips');
      return;
    }
    // A session in 'en-us' asks for locale=en and one in 'zh-tw' for locale=tw. A language missing
    // from LOCALES falls back to cn.
    const query = `ver=0419&locale=${LOCALES[session.lang] ?? 'cn'}`;
    frames({ url: `${address}${address.includes('?') ? '&' : '?'}${query}`, title });
  }

  view() {
    const row = (kind: 'terms' | 'privacy', title: string) => html`
      <button class="cell" @click=${() => this.show(kind, title)}>
        <span class="cell-text">${title}</span>${icon('chevron-right')}
      </button>`;
    return html`
      ${navbar({ title: t('服务条款与隐私权声明') })}
      <div class="page-content">
        <section class="card">${row('terms', t('服务条款'))} ${row('privacy', t('隐私权声明'))}</section>
      </div>`;
  }
}
publish({ ServiceTermsController });
