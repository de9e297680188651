import { publish } from '../../app/pageLoader';
import { rest } from '../../app/rest';
import { router } from '../../app/router';
import { Screen } from '../../app/Screen';
import type { Corporation } from '../../records/corporation';
import { html, loadFailed, navbar, showError, shownField, skeletonRows, texts, when } from '../../services/ui';

const t = texts('corpPages', 'companyInfo');

/** What the company says about itself. */
export class CompanyInfoController extends Screen {
  private company?: Corporation;
  private hasFailed = false;

  pageInit() {
    this.company = undefined;
    void this.load();
  }

  private async load() {
    const { page } = this;
    this.hasFailed = false;
    this.update();
    const reply = await rest.getJSON<Corporation>({
      url: router.HTTP_AGENT_GETCORPRATION,
      error: showError,
      isAwaited: true,
    });
    if (page !== this.page) return;
    this.company = reply?.data;
    this.hasFailed = !reply;
    this.update();
  }

  view() {
    const { company, hasFailed } = this;
    const waiting = () => (hasFailed ? loadFailed(() => this.load()) : skeletonRows());
    return html`
      ${navbar({ title: t('公司信息') })}
      <div class="page-content">${company ? fields(company) : waiting()}</div>`;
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
