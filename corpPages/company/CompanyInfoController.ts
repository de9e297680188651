import { publish } from '../../app/pageLoader';
import { rest } from '../../app/rest';
import { router } from '../../app/router';
import type { Corporation } from '../../records/corporation';
import { LoadedScreen } from '../../services/screens/LoadedScreen';
import { html, navbar, showError, shownField, texts, when } from '../../services/ui';

const t = texts('corpPages', 'companyInfo');

/** What the company says about itself. */
export class CompanyInfoController extends LoadedScreen<Corporation> {
  protected async read() {
    const url = router.HTTP_AGENT_GETCORPRATION;
    return (await rest.getJSON<Corporation>({ url, error: showError, isAwaited: true }))?.data;
  }

  view() {
    return html`
      ${navbar({ title: t('公司信息') })}
      <div class="page-content">${this.content(fields)}</div>`;
  }
}
publish({ CompanyInfoController });

function fields({ name, taxNo, alias, contact, email, fax, webUrl, address }: Corporation) {
  const field = (label: string, value = '') => shownField({ label, value });
  const place = ({ country, city, area, address: street, zipCode }: NonNullable<typeof address>) => html`
    <section class="card">
      ${field(t('所在地区'), [country, city, area].filter(Boolean).join(' '))} ${field(t('详细地址'), street)}
      ${field(t('邮编'), zipCode)}
    </section>`;
  return html`
    <section class="card">
      ${field(t('公司名称'), name)} ${field(t('纳税人识别号'), taxNo)} ${field(t('英文名称'), alias)}
      ${field(t('热线电话'), contact)} ${field(t('公司邮箱'), email)} ${field(t('公司传真'), fax)}
      ${field(t('公司网址'), webUrl)}
    </section>
    ${when(address, () => place(address!))}`;
}
