/*
 * Registers a new supplier in three steps. A code goes to a number or address that no account uses
 * yet; redeeming it puts a random code into `proven`; the final form must bring that random code
 * along with the same number or address. Only then are the company, its first account and its
 * tourist account added to the world.
 */
import { randomUUID } from 'node:crypto';
import { router } from '../../app/router';
import { type Endpoint, open, refuse } from '../endpoints';
import { newAccount, touristOf } from './accounts';
import { checkCaptcha } from './captchas';
import { redeemCode, sendCode } from './codes';
import { newCompany } from './company';
import { findByName } from './session';

interface Typed {
  data: string;
}

interface Registration {
  randomCode: string;
  key: string;
  password: string;
  user: { userName: string; email: string; fullName: string; mobile: string };
  corp: { name: string; alias: string; partner?: string };
}

export const seed = () => ({
  /** Numbers and addresses that newcomers have shown to be theirs, by the code that says so. */
  proven: new Map<string, string>(),
});

export const endpoints: Endpoint[] = [
  open.post<Typed>(router.HTTP_REGISTER_SENDVALIDCODE, (call, account) => {
    checkCaptcha(call, 'register', call.body.data);
    if (findByName(call.world, account).length > 0) throw refuse('该账号已注册，请直接登录');
    sendCode(call.world, account);
    return true;
  }),

  open.post<Typed>(router.HTTP_REGISTER_CHECKNUMBER, ({ world, body }, account) => {
    redeemCode(world, account, body.data);
    const randomCode = randomUUID();
    world.registration.proven.set(randomCode, account);
    return randomCode;
  }),

  open.post<Registration>(router.HTTP_REGISTER_CHECKACCOUNT, ({ world, body }) => {
    const { randomCode, key, password, user, corp } = body;
    const { companies } = world.company;
    if (world.registration.proven.get(randomCode) !== key) throw refuse('验证已失效，请重新验证');
    if (password.length < 6) throw refuse('密码至少6位');
    // The first character must be a letter: `a1` passes, `1a` doesn't.
    if (!/^[a-z][a-z\d]*$/i.test(corp.alias)) throw refuse('英文名称只能由字母和数字组成');
    if (companies.some(({ alias }) => alias === corp.alias)) throw refuse('该英文名称已被使用');
    if (findByName(world, user.userName).length > 0) throw refuse('该登录账号已被使用');
    // Used up only once every check has passed, so a refused form can be corrected and sent again
    // with the same code.
    world.registration.proven.delete(randomCode);

    const company = newCompany(companies, corp.alias, corp.name);
    companies.push(company);
    const { userName: cUserName, email, fullName, mobile } = user;
    // Only what the code was sent to counts as confirmed: if `key` is the e-mail address, a
    // different mobile stays unconfirmed.
    const person = { cUserName, fullName, email, mobile, emailValid: key === email, mobileValid: key === mobile };
    // Taken before either account is added: with 3005 as the highest id, the new ones get 3006 and
    // 3007. There must be an account already, as `Math.max` of nothing is -Infinity.
    const lastId = Math.max(...world.accounts.map((account) => Number(account.user.userId)));
    world.accounts.push(
      { ...newAccount(lastId + 1, company, undefined, person), password },
      touristOf(lastId + 2, company),
    );
  }),

  open.get('provider/agreement/{0}', (_call, kind) => {
    const title = kind === 'privacy' ? '隐私权声明' : '服务条款';
    const page = `<!doctype html><meta charset="utf-8"><meta name="viewport" content="width=device-width"><h1>${title}</h1>
<p>本服务由平台运营方提供。注册即表示您同意依照约定使用本服务，并授权我们为完成订货而处理您填写的信息。</p>`;
    return new Response(page, { headers: { 'content-type': 'text/html' } });
  }),
];
