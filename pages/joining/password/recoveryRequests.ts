import { rest } from '../../../app/rest';
import { format, router } from '../../../app/router';
import type { LoginContext } from '../../../records/session';
import { showError } from '../../../services/ui';
import { sendCheckCode } from '../proof/proofRequests';

type Account = LoginContext;

const inCountry = (path: string, countryCode?: string) =>
  countryCode ? `${path}&countryCode=${encodeURIComponent(countryCode)}` : path;

/** The accounts of a name, an e-mail address or a mobile number. */
export async function findAccounts(
  name: string,
  captcha: string,
  countryCode: string | undefined,
  refused: () => void,
): Promise<Account[] | undefined> {
  const reply = await rest.postData<Account[] | null>({
    url: inCountry(format(router.HTTP_AGENT_RELATIONS, name), countryCode),
    params: { data: captcha },
    showPreloader: true,
    error: (reply) => {
      showError(reply);
      refused();
    },
  });
  return reply && (reply.data ?? []);
}

/** How the holder of an account proves himself and sets its password. */
export interface Recovery {
  purpose: 'forgotpassword' | 'changepassword';
  /** Answers whether a check code is on its way. */
  send: (account: Account, captcha: string, refused: () => void) => Promise<boolean>;
  /** Answers with the code that is needed to set a password. */
  check: (account: Account, code: string) => Promise<string | undefined>;
  save: (account: Account, code: string, password: string) => ReturnType<typeof rest.write>;
}

const send = (path: string, { countryCode }: Account, captcha: string, refused: () => void): Promise<boolean> =>
  sendCheckCode(inCountry(path, countryCode), captcha, refused);

const check = async (url: string, code: string): Promise<string | undefined> =>
  (await rest.postData<string>({ url, params: { data: code }, showPreloader: true }))?.data;

const save = (path: string, { countryCode }: Account, params: object) =>
  rest.write({ url: inCountry(path, countryCode), params, showPreloader: true });

/** For a user whose password is forgotten or has expired. */
export const byAccount: Recovery = {
  purpose: 'forgotpassword',
  send: (account, ...rest) => send(format(router.HTTP_FORGET_SENDVALIDCODE, account.userId), account, ...rest),
  check: ({ userId }, code) => check(format(router.HTTP_FORGET_CHECKVALIDCODE, userId), code),
  save: (account, code, data) =>
    save(format(router.HTTP_FORGET_SAVENEWPASSWORD, account.userId, code), account, { data }),
};

/** For a user who still has the password that he was given at first. */
export const byMobile: Recovery = {
  purpose: 'changepassword',
  send: (account, ...rest) => send(format(router.HTTP_FORGET_SENDNEWPHONECODE, account.mobile ?? ''), account, ...rest),
  check: ({ mobile }, code) => check(format(router.HTTP_FORGET_CHECKCOMVALIDCODE, mobile ?? ''), code),
  save: (account, code, newPassword) =>
    save(format(router.HTTP_FORGET_CHANGENEWPASSWORD, account.mobile ?? '', code), account, {
      newPassword,
      userId: account.userId,
    }),
};
