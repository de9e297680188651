/*
 * Leads a user through three steps, finding the account, proving that it is his and setting a new
 * password, with one step drawn at a time. What the page was opened with decides the first step:
 * an account with a randomCode goes straight to the password, one without it to the proof, and no
 * account to the search. The account and the reset code are kept in fields that the later steps
 * rely on. Answers to the search and to the code check are dropped if the page has changed
 * meanwhile.
 */
import { chooseAccount } from '../../../app/login/accountChooser';
import { isPhone, needCountries } from '../../../app/login/countries';
import { toLogin } from '../../../app/login/gate';
import { logOutHere } from '../../../app/login/login';
import { leaveEntryPage } from '../../../app/login/otherLogins';
import { publish } from '../../../app/pageLoader';
import { type Page, Screen } from '../../../app/Screen';
import type { LoginContext } from '../../../records/session';
import { dialCode, phoneField } from '../../../services/business/phoneField';
import { dialog, html, navbar, oneAtATime, shownField, textField, texts, toast } from '../../../services/ui';
import { plainMobile } from '../../../services/ui/typedNumber';
import { Captcha } from '../proof/Captcha';
import { CheckCode } from '../proof/CheckCode';
import { mayHold } from './mayHold';
import { PasswordInput } from './PasswordInput';
import { passwordRule, plainPassword } from './passwordRule';
import { byAccount, byMobile, findAccounts, type Recovery } from './recoveryRequests';

const t = texts('pages', 'forgetPwd');

/** How long a user waits before he may have another code, in seconds. */
const PATIENCE = 75;

type Account = LoginContext & { randomCode?: string };

/** Lets a user who can't log in set a new password: he names his account, shows that it is his, and sets it. */
export class ForgetPwdController extends Screen {
  /**
   * The proof step needs account, and the password step needs resetCode as well; both are set
   * before the step moves on.
   */
  private step: 'account' | 'proof' | 'password' = 'account';
  private recovery!: Recovery;
  private captcha!: Captcha;
  private code!: CheckCode;
  private byPhone = false;
  private name = '';
  private phone = { countryCode: '', mobile: '' };
  private account?: Account;
  /** Lets the password of the account be set. */
  private resetCode = '';
  private password!: PasswordInput;
  private repeated!: PasswordInput;
  /** An answer got lost: the password may be set. */
  private mayBeSet = false;

  /**
   * Also run again by explain, so whatever a step fills in has to be set anew here.
   */
  pageInit({ query }: Page) {
    const { detail, user } = query as { detail?: Account[]; user?: Account };
    const changed = () => this.update();
    // The former CheckCode is reset before a new one replaces it; on the first run there is none.
    this.code?.reset();
    // A list in detail selects byMobile for sending, checking and saving alike. Only its first
    // account is used, and an empty list gives none, so the search step comes up.
    this.recovery = Array.isArray(detail) ? byMobile : byAccount;
    this.captcha = new Captcha({ purpose: this.recovery.purpose, changed });
    this.code = new CheckCode({ patience: PATIENCE, send: () => this.send(), changed });
    this.password = new PasswordInput(changed, plainPassword);
    this.repeated = new PasswordInput(changed, plainPassword);
    this.byPhone = false;
    this.name = '';
    this.phone = { countryCode: dialCode({}), mobile: '' };
    this.account = Array.isArray(detail) ? detail[0] : user;
    this.resetCode = this.account?.randomCode ?? '';
    this.mayBeSet = false;
    if (!this.account) this.step = 'account';
    else this.step = this.resetCode ? 'password' : 'proof';
    needCountries(changed);
  }

  private switchWay = () => {
    this.byPhone = !this.byPhone;
    this.update();
  };

  private readonly findAccount = oneAtATime(async () => {
    const { byPhone, phone, captcha, page } = this;
    const name = byPhone ? phone.mobile : plainMobile(this.name.trim());
    if (!name) toast(byPhone ? t('请输入手机号') : t('请输入账户/邮箱'), 'tips');
    else if (!captcha.text) toast(t('请输入验证码'), 'tips');
    else {
      // New numbers may be in use before the rules know them: the server decides.
      if (byPhone && !isPhone(name, phone.countryCode)) toast(t('请输入正确的电话号码'), 'tips');
      const accounts = await findAccounts(name, captcha.text, byPhone ? phone.countryCode : undefined, captcha.renew);
      // The page was noted before the wait: if another has been opened meanwhile, this answer must
      // not touch its state. Without a list of accounts the user stays on this step.
      if (!accounts || page !== this.page) return;
      if (accounts.length === 0) toast(t('账号不存在'), 'tips');
      // A single match is taken as it is, several are put to the user. With no match, or when he
      // chooses nothing, account is undefined and the step stays.
      const account = accounts.length > 1 ? await chooseAccount(accounts) : accounts[0];
      if (account) {
        this.account = account;
        this.step = 'proof';
      }
      // The proof step shows this same captcha, so the user types a new one there.
      captcha.renew();
    }
  });

  /**
   * CheckCode gets this as its send and learns from the result whether a code went out. Without a
   * captcha text the result is false and no request is made.
   */
  private async send(): Promise<boolean> {
    if (!this.captcha.text) {
      toast(t('请输入图片验证码'), 'tips');
      return false;
    }
    const sent = await this.recovery.send(this.account!, this.captcha.text, this.captcha.renew);
    if (sent) toast(t('发送成功!'), 'success');
    return sent;
  }

  private readonly checkCode = oneAtATime(async () => {
    const { page, code } = this;
    if (!code.text) {
      toast(t('请输入验证码'), 'tips');
      return;
    }
    const resetCode = await this.recovery.check(this.account!, code.text);
    if (!resetCode || page !== this.page) return;
    // The check answers with more than a yes: save has to hand this code back together with the
    // password.
    this.resetCode = resetCode;
    this.step = 'password';
    code.reset();
    this.update();
  });

  private readonly save = oneAtATime(async () => {
    const password = this.password.text;
    if (!password) toast(t('请输入新密码'), 'tips');
    else if (password !== this.repeated.text) toast(t('两次输入不一致！'), 'error');
    else if (!passwordRule().allows(password)) toast(t('请输入符合规则的新密码'), 'tips');
    else {
      const { outcome, refusal } = await this.recovery.save(this.account!, this.resetCode, password);
      // Read before this attempt is added, so explain hears only of earlier ones. If the first
      // save is 'unsure' and brings a refusal, explain gets false; a refusal of the second gets
      // true and shows mayHold instead of the plain failure.
      const { mayBeSet } = this;
      this.mayBeSet ||= outcome === 'unsure';
      if (outcome === 'done') await this.finish();
      else if (refusal) await this.explain(refusal.message, mayBeSet);
    }
  });

  private async finish() {
    await dialog({
      kind: 'success',
      title: t('找回密码成功！'),
      text: t('请牢牢记住您设置的新密码哦！'),
      buttons: [{ text: t('去登录'), value: true, strong: true }],
    });
    toLogin();
  }

  private async explain(problem = '', mayBeSet = false) {
    const answer = await dialog<'again' | 'login'>({
      ...(mayBeSet ? mayHold(problem) : { kind: 'error', title: t('找回密码失败～'), text: problem }),
      closable: true,
      buttons: [
        { text: t('重新找回'), value: 'again' },
        { text: t('去登陆'), value: 'login', strong: true },
      ],
    });
    // Closing the dialog gives neither answer and leaves the step and the typed passwords as they
    // are.
    if (answer === 'login') logOutHere();
    else if (answer === 'again') {
      // The code that came with an expired password may be what has failed.
      const { detail } = this.page.query;
      // Without user in the query, an account that came that way is dropped and the search starts
      // over; a detail list is taken up again from its first account.
      this.pageInit({ ...this.page, query: { detail } });
      this.update();
    }
  }

  view() {
    // These are functions rather than ready templates, so that only the current step is built:
    // proofStep would fail without an account.
    const steps = {
      account: () => this.accountStep(),
      proof: () => this.proofStep(),
      password: () => this.passwordStep(),
    };
    return html`
      ${navbar({ title: t('修改密码'), back: () => void leaveEntryPage() })}
      <div class="page-content">${steps[this.step]()}</div>`;
  }

  private accountStep() {
    const { byPhone, phone, captcha } = this;
    const isFilled = (byPhone ? phone.mobile : this.name.trim()) && captcha.text;
    const name = () =>
      textField({
        label: t('账号'),
        name: 'account',
        required: true,
        placeholder: t('请输入账号/邮箱'),
        keyboard: 'code',
        autocomplete: 'username',
        value: this.name,
        changed: (text) => {
          this.name = text;
          this.update();
        },
      });
    const mobile = () =>
      phoneField({
        label: t('手机号'),
        name: 'mobile',
        required: true,
        placeholder: t('请输入手机号'),
        ...phone,
        changed: (typed) => {
          this.phone = typed;
          this.update();
        },
      });
    return html`
      <section class="card">${byPhone ? mobile() : name()} ${captcha.field()}</section>
      <button class="link form-link" @click=${this.switchWay}>${byPhone ? t('账户找回密码') : t('手机号找回密码')}</button>
      <div class="form-button">
        <button class="button wide" ?disabled=${!isFilled} @click=${this.findAccount}>${t('下一步')}</button>
      </div>`;
  }

  private proofStep() {
    // With byAccount, a phone that isn't valid and an email that is, the email is shown; if
    // neither is valid, the phone row appears.
    const { mobile = '', email = '', mobileValid, emailValid } = this.account!;
    // A first password is replaced by phone only.
    const byEmail = this.recovery === byAccount && !mobileValid && emailValid;
    return html`
      <h2 class="form-heading">${t('验证身份方式')}</h2>
      <section class="card">
        ${byEmail ? shownField(t('邮箱'), email) : shownField(t('手机号'), mobile)}
        ${this.captcha.field()} ${this.code.field()}
      </section>
      <div class="form-button"><button class="button wide" @click=${this.checkCode}>${t('下一步')}</button></div>`;
  }

  private passwordStep() {
    const { password, repeated } = this;
    return html`
      <section class="card">
        ${password.field({ label: t('新密码'), name: 'newPwd', placeholder: t('请输入新密码'), isNew: true })}
        ${repeated.field({ label: t('确认新密码'), name: 'renewPwd', placeholder: t('请确认新密码'), isNew: true })}
      </section>
      <p class="form-note">${passwordRule().tip}</p>
      <div class="form-button"><button class="button wide" @click=${this.save}>${t('完成')}</button></div>`;
  }
}
publish({ ForgetPwdController });
