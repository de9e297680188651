import { rest } from '../../../app/rest';
import { format, router } from '../../../app/router';
import { showError } from '../../../services/ui';
import { submit } from '../proof/proofRequests';

/** What a newcomer tells about himself. */
export interface Newcomer {
  userName: string;
  password: string;
  passwordConfirm: string;
  email: string;
  fullName: string;
  mobile: string;
}

export interface NewCompany {
  name: string;
  alias: string;
  partner: string;
}

/** Asks for a check code. The reply's `data` tells whether it is on its way to the mobile number or e-mail address. */
export const sendCode = (account: string, captcha: string, refused: () => void) =>
  rest.postData<boolean>({
    url: format(router.HTTP_REGISTER_SENDVALIDCODE, account),
    params: { data: captcha },
    error: (reply) => {
      showError(reply);
      refused();
    },
  });

/** Answers with the code by which the server knows that the account is the newcomer's. */
export async function checkCode(account: string, code: string): Promise<string | undefined> {
  const reply = await rest.postData<string>({
    url: format(router.HTTP_REGISTER_CHECKNUMBER, account),
    params: { data: code },
    showPreloader: true,
  });
  return reply?.data;
}

/** Answers as `submit` does. */
export const register = (key: string, randomCode: string, user: Newcomer, corp: NewCompany) =>
  submit(router.HTTP_REGISTER_CHECKACCOUNT, { randomCode, key, password: user.password, user, corp });
