/*
 * The general application: it takes its rows from `ApplicationScreen` and its course from
 * `JoinScreen`, and adds what is known of the applicant beforehand.
 */
import { isPhone } from '../../../app/login/countries';
import { publish } from '../../../app/pageLoader';
import type { Page } from '../../../app/Screen';
import { session } from '../../../app/session';
import { dialCode } from '../../../services/business/phoneField';
import { html, showError, texts, when } from '../../../services/ui';
import { JoinScreen } from './JoinScreen';
import { applicationOf, problemOf } from './joinForm';

const t = texts('pages', 'join');

export class JoinController extends JoinScreen {
  protected refused = showError;

  /**
   * Used only when no unsent form is left. A country code in `query.data` wins over the one in the
   * query itself, and that over the session's.
   */
  protected override known({ query }: Page) {
    const known = { countryCode: query.countryCode || session.context?.countryCode, ...query.data };
    return { ...known, countryCode: dialCode(known) };
  }

  protected problem() {
    const { form, lacksDefined } = this;
    return problemOf({ form, captcha: this.captcha.text, lacksDefined, isPhone });
  }

  protected application() {
    return applicationOf(this.form, this.circumstances);
  }

  protected requiredRows() {
    return this.contactRows();
  }

  protected optionalRows() {
    return this.companyRows();
  }

  /**
   * Without a kind, the strip shows all pictures of the form and adds new ones unmarked.
   */
  protected pictureRows() {
    return html`${when(this.isWhole, () => this.pictureStrip(t('附件'), { hint: t('建议上传营业执照') }))}`;
  }
}
publish({ JoinController });
