import { type Page, Screen } from '../../../app/Screen';
import { html, navbar, oneAtATime, type TemplateResult, texts, toast } from '../../../services/ui';
import { Captcha } from './Captcha';
import { CheckCode } from './CheckCode';
import { type Address, sendProofCode } from './proofRequests';

const t = texts('pages', 'proofScreen');

/** In seconds. */
const CAPTCHA_LIFETIME = 60;

/** Asks a user to show that a number or an e-mail address is his. */
export abstract class ProofScreen extends Screen {
  protected captcha!: Captcha;
  protected code!: CheckCode;
  protected problem = '';

  protected abstract get title(): string;
  protected abstract get address(): Address;
  protected abstract get buttonText(): string;
  protected abstract addressField(): TemplateResult;
  /** What is wrong with the address; nothing when it may be asked for. */
  protected abstract addressProblem(): string;
  /** The form is complete. */
  protected abstract go(): Promise<unknown>;

  /** How long a user waits before he may have another code, in seconds. */
  protected patience = 120;
  protected sendText?: string;

  protected start() {
    this.captcha?.stop();
    this.code?.reset();
    const changed = () => this.update();
    const { patience, sendText } = this;
    this.captcha = new Captcha({ purpose: 'verifyuser', lifetime: CAPTCHA_LIFETIME, changed });
    this.code = new CheckCode({ patience, words: { send: sendText }, send: () => this.send(), changed });
    this.problem = '';
  }

  beforeRemove(page: Page) {
    if (page === this.page) this.captcha.stop();
  }

  private async send(): Promise<boolean> {
    this.problem = this.addressProblem() || (this.captcha.text ? '' : t('请输入验证码'));
    if (this.problem || !(await sendProofCode(this.address, this.captcha.text, this.captcha.renew))) return false;
    toast(t('发送校验码成功'), 'success');
    return true;
  }

  private findProblem(): string {
    if (this.addressProblem()) return this.addressProblem();
    if (!this.captcha.text) return t('请输入验证码');
    return this.code.text ? '' : t('请输入校验码');
  }

  private readonly submit = oneAtATime(async () => {
    this.problem = this.findProblem();
    this.update();
    if (!this.problem) await this.go();
  });

  view() {
    const isFilled = this.address.value && this.captcha.text && this.code.text;
    return html`
      ${navbar({ title: this.title })}
      <div class="page-content">
        <section class="card">
          ${this.addressField()} ${this.captcha.field()} ${this.code.field()}
        </section>
        <p class="form-problem" role="alert">${this.problem}</p>
        <div class="form-button">
          <button class="button wide" ?disabled=${!isFilled} @click=${this.submit}>${this.buttonText}</button>
        </div>
      </div>`;
  }
}
