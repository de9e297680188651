import { getUDID } from '../../../app/deviceId';
import { getUrl } from '../../../app/rest';
import { format, router } from '../../../app/router';
import { session } from '../../../app/session';
import { html, type TemplateResult, textField, texts } from '../../../services/ui';
import { plainSigns } from '../../../services/ui/typedNumber';

const t = texts('pages', 'captcha');

type Purpose = 'agentjoin' | 'register' | 'forgotpassword' | 'changepassword' | 'verifyuser';

interface CaptchaOptions {
  purpose: Purpose;
  /** In seconds: a picture that nobody has read by then gives way to another. */
  lifetime?: number;
  changed: () => void;
}

/** A picture whose letters a person has to type before the server does anything for him. */
export class Captcha {
  text = '';
  private address = '';
  private hasFailed = false;
  private readonly timer?: ReturnType<typeof setInterval>;

  constructor(private readonly options: CaptchaOptions) {
    this.load();
    const { lifetime } = options;
    if (lifetime) this.timer = setInterval(() => this.text || this.renew(), lifetime * 1000);
  }

  /** To be called when its form is gone. */
  stop(): void {
    clearInterval(this.timer);
  }

  private load(): void {
    const path = format(router.HTTP_COMMON_CAPTCHA, getUDID() ?? '', this.options.purpose);
    this.address = getUrl(path, { token: session.token ?? undefined, _t: Math.random() });
    this.hasFailed = false;
  }

  /** Shows another picture: what was read from the last one is worth nothing. */
  renew = (): void => {
    this.text = '';
    this.load();
    this.options.changed();
  };

  private fail = (): void => {
    this.hasFailed = true;
    this.options.changed();
  };

  /** `isChecked`: the user has tried to go on. */
  field(isChecked = false): TemplateResult {
    return textField({
      required: true,
      isChecked,
      label: t('验证码'),
      name: 'captcha',
      keyboard: 'code',
      placeholder: t('请输入验证码'),
      value: this.text,
      beside: html`
        <button type="button" class="captcha" aria-label=${t('换一张验证码')} @click=${this.renew}>
          ${this.hasFailed ? html`<span>${t('重新加载')}</span>` : html`<img src=${this.address} alt="" @error=${this.fail} />`}
        </button>`,
      changed: (text) => {
        this.text = plainSigns(text).trim();
        this.options.changed();
      },
    });
  }
}
