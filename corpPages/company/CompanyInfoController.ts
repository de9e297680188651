/*
 * Loads the company's own record and draws it as read-only cards. `read()` answers with the data
 * of the reply, or undefined without a reply, and `view()` passes `fields` to the inherited
 * `content` to draw it. Nothing here changes or saves the record.
 */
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
  // The street gets a name of its own because `address` already means the whole object out here.
  // Missing parts of the place leave no gaps: a country and an area without a city are joined by
  // one space.
  const place = ({ country, city, area, address: street, zipCode }: NonNullable<typeof address>) => html`
    <section class="card">
      ${shownField(t('所在地区'), [country, city, area].filter(Boolean).join(' '))} ${shownField(t('详细地址'), street)}
      ${shownField(t('邮编'), zipCode)}
    </section>`;
  return html`
    <section class="card">
      ${shownField(t('公司名称'), name)} ${shownField(t('纳税人识别号'), taxNo)} ${shownField(t('英文名称'), alias)}
      ${shownField(t('热线电话'), contact)} ${shownField(t('公司邮箱'), email)} ${shownField(t('公司传真'), fax)}
      ${shownField(t('公司网址'), webUrl)}
    </section>
    ${when(address, () => place(address!))}`;
}
