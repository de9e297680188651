import { html, icon, type TemplateResult, textField, texts, toast } from '../../../services/ui';

const t = texts('pages', 'passwordInput');

interface PasswordRow {
  label: string;
  name: string;
  placeholder?: string;
  /** A new password, that the phone may suggest and keep. */
  isNew: boolean;
}

/** A password as it is typed: as dots, unless its eye is open. */
export class PasswordInput {
  text = '';
  private isShown = false;

  /** `read` takes what a keyboard has slipped in out of a new password. One that exists is taken as it is typed. */
  constructor(
    private readonly changed: () => void,
    private readonly read: (typed: string) => string = (typed) => typed,
  ) {}

  private toggle = (): void => {
    this.isShown = !this.isShown;
    this.changed();
  };

  field({ isNew, ...row }: PasswordRow): TemplateResult {
    return textField({
      ...row,
      required: true,
      value: this.text,
      secret: !this.isShown,
      autocomplete: isNew ? 'new-password' : 'current-password',
      beside: html`
        <button
          type="button"
          class="password-eye"
          aria-label=${t('显示密码')}
          aria-pressed=${this.isShown ? 'true' : 'false'}
          @click=${this.toggle}
        >
          ${this.isShown ? icon('eye') : icon('eye-off')}
        </button>`,
      changed: (text) => {
        this.text = this.read(text);
        if (this.text !== text) toast(t('密码中的空格、竖线和中文字符已去掉'), 'tips');
        this.changed();
      },
    });
  }
}
