import { CodeCountdown } from './countdown';
import { dialog } from './dialog';
import { html } from './html';
import { texts } from './texts';
import { toast } from './toast';
import { typedDigits } from './typing';

const t = texts('services', 'askCode');

/** How long a user waits before he may have another code, in seconds. */
const PATIENCE = 75;

export const maskMobile = (mobile: string): string =>
  mobile.length < 7 ? mobile : `${mobile.slice(0, 3)}****${mobile.slice(-4)}`;

interface CodeOptions {
  title: string;
  /** What the code is for: stands over its field. */
  label: string;
  value: string;
  /** Told to who goes on without a code. */
  hint: string;
  /** Sends a code, and answers whether it is on its way. Absent where that has been done already. */
  send?: () => Promise<boolean>;
  /** The dialog stays open when it answers false. */
  check?: (code: string) => Promise<boolean>;
  ok?: string;
  cancel?: string;
}

/** Asks for a code that was sent to the user's phone; nothing when he gives up. */
export async function askCode(options: CodeOptions): Promise<string | undefined> {
  const { title, label, value, hint, send, check, ok = t('确定'), cancel = t('取消') } = options;
  let code = '';
  let draw = () => {};
  const countdown = new CodeCountdown(PATIENCE, () => draw());
  const sendOne = async () => {
    if (countdown.sending) toast(t('验证码发送中...'), 'tips');
    await countdown.run(async () => {
      const isSent = await send!();
      if (isSent) toast(t('发送成功!'), 'success');
      return isSent;
    });
  };
  const read = ({ target }: Event) => {
    code = typedDigits(target as HTMLInputElement);
  };
  const isRight = async () => {
    if (!code) toast(hint, 'tips');
    return code !== '' && (!check || check(code));
  };
  const confirmed = await dialog({
    title,
    content: (layer) => {
      draw = () => layer().update();
      const sender = () => html`
        <button class="link" ?disabled=${countdown.locked && !countdown.sending} @click=${sendOne}>${countdown.text}</button>`;
      return html`
        <div class="code-dialog">
          <p class="code-dialog-for"><span>${label}</span><b>${value}</b></p>
          <div class="code-dialog-field">
            <input
              type="tel"
              inputmode="numeric"
              autocomplete="one-time-code"
              maxlength="8"
              aria-label=${t('验证码')}
              placeholder=${t('请输入验证码')}
              @input=${read}
              @compositionend=${read}
            />
            ${send ? sender() : ''}
          </div>
        </div>`;
    },
    buttons: [
      { text: cancel, value: false },
      { text: ok, value: true, strong: true, check: isRight },
    ],
  });
  countdown.stop();
  return confirmed ? code : undefined;
}
