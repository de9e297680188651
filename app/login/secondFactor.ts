import type { LoginContext } from '../../records/session';
import { CodeCountdown, dialog, html, showError, texts, toast } from '../../services/ui';
import { rest } from '../rest';
import { format, router } from '../router';

const t = texts('app', 'secondFactor');

const maskMobile = (mobile: string): string =>
  mobile.length < 7 ? mobile : `${mobile.slice(0, 3)}****${mobile.slice(-4)}`;

/** Sends a check code for a login. Answers whether it is on its way. */
export async function sendLoginCode(mobile: string, countryCode = ''): Promise<boolean> {
  const reply = await rest.postData({
    url: format(
      router.HTTP_AGENT_LOGINSENDMSGCODE,
      encodeURIComponent(mobile),
      'login',
      encodeURIComponent(countryCode),
    ),
    error: showError,
  });
  return reply?.code === 200;
}

/** Asks for the code sent to the user's phone; nothing when he gives up. */
export async function askSecondFactor(user: LoginContext): Promise<string | undefined> {
  const mobile = user.mobile ?? '';
  let code = '';
  let draw = () => {};
  const countdown = new CodeCountdown(75, () => draw());
  const send = () =>
    countdown.run(async () => {
      const sent = await sendLoginCode(mobile, user.countryCode);
      if (sent) toast(t('发送成功!'), 'success');
      return sent;
    });
  const check = () => {
    if (!code) toast(t('请输入验证码'), 'tips');
    return code !== '';
  };
  const confirmed = await dialog({
    title: t('短信验证'),
    content: (layer) => {
      draw = () => layer().update();
      return html`
        <div class="second-factor">
          <p class="second-factor-mobile"><span>${t('手机号码')}</span><b>${maskMobile(mobile)}</b></p>
          <div class="second-factor-code">
            <input
              type="tel"
              inputmode="numeric"
              autocomplete="one-time-code"
              maxlength="8"
              placeholder=${t('请输入验证码')}
              @input=${(event: Event) => {
                code = (event.target as HTMLInputElement).value.trim();
              }}
            />
            <button class="link" ?disabled=${countdown.locked} @click=${send}>${countdown.text}</button>
          </div>
        </div>`;
    },
    buttons: [
      { text: t('取消'), value: false },
      { text: t('确定'), value: true, strong: true, check },
    ],
  });
  countdown.stop();
  return confirmed ? code : undefined;
}
