import type { LoginAccount, LoginContext, LoginResult } from '../../records/session';
import { closeLayers, dialog, showError, texts, toast } from '../../services/ui';
import { doLogin } from '../afterLogin';
import { getUDID } from '../deviceId';
import { shell } from '../host';
import { rest } from '../rest';
import { router } from '../router';
import { closeEntry, commitLogin, eraseLogin, session } from '../session';
import { clearUrlCache } from '../urlCache';
import { chooseAccount } from './accountChooser';
import { loginPopup, toLogin } from './gate';
import { rememberName } from './names';
import { askSecondFactor } from './secondFactor';

const t = texts('app', 'login');

/** Further steps after a login by password or code; other modules add theirs. */
export const onPasswordLogin: (() => void)[] = [];

/** Registers this phone for push messages. */
async function registerDevice(): Promise<void> {
  const native = shell();
  if (!native) return;
  const cDeviceId = native.push.clientId();
  if (!cDeviceId) {
    native.ui.toast(t('未获得推送权限!'));
    return;
  }
  session.cDeviceId = cDeviceId;
  await rest.postData({
    url: router.HTTP_AGENT_SAVEMOBILEDEVICE,
    params: { cDeviceId, cDeviceType: native.device.os.toUpperCase() },
    error: showError,
  });
}

/** Erases whatever login there is and leaves the user at the login popup. */
export function logOutHere(): void {
  eraseLogin();
  toLogin();
}

/** Whether a reply logs somebody in. Says so if it doesn't. */
export function isLogin(result?: LoginResult | null): result is LoginResult {
  if (result?.detail?.[0]) return true;
  toast(t('登录未返回有效数据'), 'tips');
  return false;
}

/** Logs a user in by a code that is sent to his phone. */
export async function dualAuthentication(user: LoginContext, isPartner = false): Promise<void> {
  const validCode = await askSecondFactor(user);
  eraseLogin();
  if (!validCode) return;
  const account: LoginAccount = {
    userId: user.userId,
    key: user.mobile,
    validCode,
    clientType: 2,
    countryCode: user.countryCode,
    deviceId: getUDID(),
  };
  await execLogin(account, undefined, isPartner);
}

/**
 * Logs in by password, SMS code or, with a path of its own, from a partner's site.
 * Nothing is kept before the person has chosen an account and passed the second factor.
 */
export async function execLogin(
  account: LoginAccount,
  partnerPath?: string,
  isPartner = partnerPath !== undefined,
): Promise<void> {
  clearUrlCache();
  const reply = await rest.postData<LoginResult | null>({
    url: partnerPath ?? router.HTTP_AGENT_LOGIN,
    params: account,
    showPreloader: true,
    error: ({ message }) => {
      toast(message, 'error');
      logOutHere();
    },
    netError: (address) =>
      void dialog({
        kind: 'error',
        title: t('发生网络错误！'),
        text: t('错误URL：{0}', address),
        buttons: [{ text: t('知道了'), value: true, strong: true }],
      }),
  });
  if (!reply) return;
  const result = reply.data;
  if (!isLogin(result)) return;
  const user = result.detail[0]!;
  if (result.needNextLogin) {
    if (!loginPopup.isOpen()) loginPopup.open();
    const chosen = await chooseAccount(result.detail);
    if (!chosen) return;
    const { userId } = chosen;
    await execLogin(
      { ...account, userId, randomCode: result.randomCode },
      partnerPath && `${partnerPath}&userId=${encodeURIComponent(userId)}`,
    );
    return;
  }
  if (user.hasAuthentication) {
    await dualAuthentication(user, isPartner);
    return;
  }
  commitLogin(result);
  if (!isPartner) closeEntry();
  if (account.key) rememberName(account.key);
  closeLayers('dialog');
  const opened = doLogin();
  for (const step of onPasswordLogin) step();
  void registerDevice();
  await opened;
}
