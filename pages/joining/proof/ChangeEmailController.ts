import { publish } from '../../../app/pageLoader';
import { rest } from '../../../app/rest';
import { router } from '../../../app/router';
import type { Page } from '../../../app/Screen';
import { session } from '../../../app/session';
import type { LoginContext } from '../../../records/session';
import { html, loadFailed, navbar, skeletonRows, textField, texts } from '../../../services/ui';
import { ChangeAddressScreen } from './ChangeAddressScreen';
import type { Address } from './proofRequests';

const t = texts('pages', 'changeEmail');

export class ChangeEmailController extends ChangeAddressScreen {
  protected readonly kind = 'email';
  protected override patience = 10;
  private state: 'loading' | 'failed' | 'ready' = 'ready';

  pageInit({ query }: Page) {
    this.begin({ value: session.context?.email ?? '' }, false);
    this.state = 'ready';
    if (String(query.valid) !== 'false') void this.loadVerified();
  }

  /** The server knows which address is verified. */
  private async loadVerified() {
    const { page } = this;
    this.state = 'loading';
    this.update();
    const reply = await rest.getJSON<LoginContext | null>({ url: router.HTTP_AGENT_GETUSERINFO });
    if (page !== this.page) return;
    this.state = reply ? 'ready' : 'failed';
    this.typed = { value: reply?.data?.email ?? '' };
    this.isVerified = this.typed.value !== '';
    this.update();
  }

  protected get title() {
    return t('验证邮箱');
  }

  protected get mayChange() {
    return t('您可以修改邮箱了');
  }

  protected addressProblem(): string {
    return this.typed.value ? '' : t('请输入邮箱');
  }

  protected recordOf({ value }: Address) {
    return { email: value, emailValid: true };
  }

  protected addressField() {
    return textField({
      label: t('邮箱'),
      name: 'email',
      required: true,
      placeholder: t('请输入邮箱地址'),
      value: this.typed.value,
      keyboard: 'email',
      autocomplete: 'email',
      readOnly: this.isVerified,
      changed: (value) => this.type({ value }),
    });
  }

  override view() {
    if (this.state === 'ready') return super.view();
    return html`
      ${navbar({ title: this.title })}
      <div class="page-content">
        ${this.state === 'failed' ? loadFailed(() => this.loadVerified()) : skeletonRows(3)}
      </div>`;
  }
}
publish({ ChangeEmailsController: ChangeEmailController });
