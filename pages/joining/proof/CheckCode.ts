import { CodeCountdown, html, type TemplateResult, textField, texts } from '../../../services/ui';

const t = texts('pages', 'checkCode');

interface CheckCodeOptions {
  /** How long the user waits before he may have another one, in seconds. */
  patience: number;
  /** Sends a code, and answers whether it is on its way. */
  send: () => Promise<boolean>;
  changed: () => void;
  words?: ConstructorParameters<typeof CodeCountdown>[2];
}

/** The code that is sent to a number or an address, to show that it belongs to the user. */
export class CheckCode {
  text = '';
  private readonly countdown: CodeCountdown;

  constructor(private readonly options: CheckCodeOptions) {
    this.countdown = new CodeCountdown(options.patience, options.changed, options.words);
  }

  /** Another one may be sent at once. */
  reset(): void {
    this.countdown.stop();
    this.text = '';
  }

  field(row: { placeholder?: string; mayNotSend?: boolean } = {}): TemplateResult {
    const { countdown, options } = this;
    return textField({
      required: true,
      label: t('校验码'),
      name: 'validCode',
      placeholder: t('请输入校验码'),
      ...row,
      value: this.text,
      keyboard: 'integer',
      autocomplete: 'one-time-code',
      beside: html`
        <button
          type="button"
          class="link"
          ?disabled=${row.mayNotSend || countdown.locked}
          @click=${() => countdown.run(options.send)}
        >
          ${countdown.text}
        </button>`,
      changed: (text) => {
        this.text = text;
        options.changed();
      },
    });
  }
}
