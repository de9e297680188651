import type { LoginContext } from '../../records/session';
import { askCode, maskMobile, showError, texts } from '../../services/ui';
import { rest } from '../rest';
import { format, router } from '../router';

const t = texts('app', 'secondFactor');

/** Sends a check code for a login. Answers whether it is on its way. */
export async function sendLoginCode(mobile: string, countryCode = ''): Promise<boolean> {
  const reply = await rest.postData({
    url: format(router.HTTP_AGENT_LOGINSENDMSGCODE, mobile, 'login', countryCode),
    error: showError,
  });
  return reply?.code === 200;
}

/** Asks for the code sent to the user's phone; nothing when he gives up. */
export function askSecondFactor({ mobile = '', countryCode }: LoginContext): Promise<string | undefined> {
  return askCode({
    title: t('短信验证'),
    label: t('手机号码'),
    value: maskMobile(mobile),
    hint: t('请输入验证码'),
    send: () => sendLoginCode(mobile, countryCode),
  });
}
