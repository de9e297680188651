import { getUDID } from '../../../app/deviceId';
import { isAndroid } from '../../../app/host';
import { withoutDialCode } from '../../../app/login/countries';
import { toLogin } from '../../../app/login/gate';
import { execLogin } from '../../../app/login/login';
import { publish } from '../../../app/pageLoader';
import { Screen } from '../../../app/Screen';
import { isLoggedIn } from '../../../app/session';
import { settings } from '../../../app/settings';
import { back, open } from '../../../app/views';
import { dialog, html, icon, navbar, oneAtATime, openLayer, textField, texts, toast, when } from '../../../services/ui';
import { plainMobile, plainSigns, withoutBlanks } from '../../../services/ui/typedNumber';
import { PasswordInput } from '../password/PasswordInput';
import { Captcha } from '../proof/Captcha';
import { CheckCode } from '../proof/CheckCode';
import { checkCode, type Newcomer, register, sendCode } from './registrationRequests';

const t = texts('pages', 'registerNew');

/** How long a newcomer waits before he may have another code, in seconds. */
const PATIENCE = 120;

const isMobile = (account: string) => /^\d{11}$/.test(account);
const isEmail = (account: string) => /.@./.test(account);

const noDetails = { userName: '', name: '', alias: '', partner: '', email: '', fullName: '', mobile: '' };

type Details = typeof noDetails;

/** Where this phone gets the app. */
function appPage(): string | undefined {
  if (isAndroid()) return settings.appPages?.android;
  return /iphone|ipad/i.test(navigator.userAgent) ? settings.appPages?.ios : undefined;
}

/** Registers a company with its first user, who first shows that his number or e-mail address is his. */
export class RegisterNewController extends Screen {
  private account = '';
  private captcha!: Captcha;
  private code!: CheckCode;
  /** Says that the account is the newcomer's. */
  private randomCode = '';
  private details: Details = noDetails;
  private password!: PasswordInput;
  private repeated!: PasswordInput;
  /** An answer got lost: the company may be registered. */
  private mayBeDone = false;

  pageInit() {
    const changed = () => this.update();
    this.code?.reset();
    this.account = '';
    this.captcha = new Captcha({ purpose: 'register', changed });
    const words = { wait: t('{0}s后重试') };
    this.code = new CheckCode({ patience: PATIENCE, words, send: () => this.send(), changed });
    this.randomCode = '';
    this.password = new PasswordInput(changed);
    this.repeated = new PasswordInput(changed);
    this.mayBeDone = false;
  }

  private async send(): Promise<boolean> {
    if (!this.captcha.text) {
      toast(t('请输入验证码'), 'tips');
      return false;
    }
    const reply = await sendCode(this.account, this.captcha.text, this.captcha.renew);
    if (reply?.data) toast(t('验证码已发送！'), 'success');
    return !!reply;
  }

  private readonly check = oneAtATime(async () => {
    const { account, page } = this;
    const randomCode = await checkCode(account, this.code.text);
    if (!randomCode || page !== this.page) return;
    this.randomCode = randomCode;
    this.code.reset();
    this.details = {
      ...noDetails,
      userName: account,
      mobile: isMobile(account) ? account : '',
      email: isMobile(account) ? '' : account,
    };
    this.update();
  });

  private readonly register = oneAtATime(async () => {
    const { name, alias, partner, ...person } = this.details;
    const [password, passwordConfirm] = [this.password.text, this.repeated.text];
    if (password !== passwordConfirm) {
      toast(t('两次密码输入不同'), 'error');
      return;
    }
    const user: Newcomer = { ...person, mobile: plainMobile(person.mobile), password, passwordConfirm };
    const problem = await register(this.account, this.randomCode, user, { name, alias, partner });
    if (problem === undefined) await this.welcome(user);
    else if (!problem) this.mayBeDone = true;
    else if (!this.mayBeDone) toast(problem, 'error');
    else if (await this.offerLogin(problem)) await this.logIn(user);
  });

  private offerLogin = (problem: string) =>
    dialog({
      kind: 'warning',
      title: t('您可能已经注册成功'),
      text: t('上次提交没有收到答复，请先用填写的账号和密码登录。'),
      note: problem,
      buttons: [
        { text: t('取消'), value: false },
        { text: t('去登录'), value: true, strong: true },
      ],
    });

  private logIn = ({ userName, password }: Newcomer) =>
    execLogin({ key: userName, password, clientType: 2, deviceId: getUDID() });

  /** A newcomer who came by a link gets the app, if there is one for his device. All others go on here. */
  private async welcome(user: Newcomer) {
    const app = this.page.query.noback ? appPage() : undefined;
    const openApp = () => window.open(app, '_blank', 'noopener');
    // Browsers may hold back a window that nobody has tapped for.
    const ways = () => html`
      <div class="dialog-buttons">
        <button class="dialog-button" @click=${() => layer.close()}>${t('去登录')}</button>
        <button class="dialog-button strong" @click=${openApp}>${t('下载App')}</button>
      </div>`;
    const tell = () => {
      if (!app) return t('{0}s后自动登录', left);
      return left ? t('{0}后自动跳转到App下载中心', left) : t('如果下载页没有打开，请点击“下载App”');
    };
    let left = 3;
    const layer = openLayer(
      'dialog',
      () => html`
        <div class="dialog">
          <div class="dialog-body">
            ${icon('check', 'dialog-icon success')}
            <h2 class="dialog-title">${t('恭喜您注册成功！')}</h2>
            <p class="dialog-text">${tell()}</p>
          </div>
          ${when(!left, ways)}
        </div>`,
      {
        fixed: true,
        // The newcomer is registered, whatever has kept him out.
        closed: () => isLoggedIn() || toLogin(),
      },
    );
    for (; left > 1; layer.update()) {
      await new Promise((resolve) => setTimeout(resolve, 1000));
      left -= 1;
    }
    if (!app) {
      await this.logIn(user);
      layer.close();
      return;
    }
    openApp();
    left = 0;
    layer.update();
  }

  private leave = () => {
    if (!isLoggedIn()) toLogin();
    void back();
  };

  view() {
    return html`
      ${navbar({
        title: this.randomCode ? t('设置账户信息') : t('注册'),
        back: this.page.query.noback ? false : this.leave,
      })}
      <div class="page-content">${this.randomCode ? this.detailsStep() : this.accountStep()}</div>`;
  }

  private accountStep() {
    const { account, captcha, code } = this;
    const isAccount = isMobile(account) || isEmail(account);
    return html`
      <section class="card">
        ${textField({
          label: t('账号'),
          name: 'account',
          required: true,
          placeholder: t('请输入手机号或邮箱'),
          keyboard: 'code',
          autocomplete: 'username',
          value: account,
          plain: (text) => withoutDialCode(plainSigns(text)),
          changed: (text) => {
            this.account = withoutBlanks(plainSigns(text));
            this.update();
          },
        })}
        ${captcha.field()} ${code.field({ placeholder: t('请输入验证码'), mayNotSend: !isAccount })}
      </section>
      <div class="form-button">
        <button class="button wide" ?disabled=${!isAccount || !code.text} @click=${this.check}>${t('下一步')}</button>
      </div>
      <p class="form-note">
        ${t('点击下一步代表您已阅读并同意')}
        <button class="text-link reach" @click=${() => open('pages/serviceTerms.html')}>${t('Dovrik服务条款')}</button>
      </p>`;
  }

  private detailsStep() {
    const { account, details, password, repeated } = this;
    const { partner, ...required } = details;
    const isFilled = [...Object.values(required), password.text, repeated.text].every((text) => text.trim());
    const row = (name: keyof Details, label: string, placeholder: string, keyboard?: 'tel' | 'email') =>
      textField({
        label,
        name,
        placeholder,
        keyboard,
        long: name === 'name',
        value: details[name],
        required: name !== 'partner',
        readOnly: name === 'userName' || name === (isMobile(account) ? 'mobile' : 'email'),
        changed: (text) => {
          this.details = { ...this.details, [name]: text };
          this.update();
        },
      });
    const hint = t('请输入密码');
    return html`
      <section class="card">
        ${row('userName', t('登录账号'), t('请输入账号'))}
        ${password.field({ label: t('登录密码'), name: 'password', placeholder: hint, isNew: true })}
        ${repeated.field({ label: t('再次确认'), name: 'passwordConfirm', placeholder: hint, isNew: true })}
      </section>
      <section class="card">
        ${row('name', t('公司名称'), t('请输入公司名称'))} ${row('alias', t('英文名称'), t('请输入英文名称'))}
        ${row('partner', t('Harvane伙伴'), t('请输入Harvane伙伴'))}
      </section>
      <section class="card">
        ${row('fullName', t('联系人'), t('请输入联系人'))} ${row('mobile', t('手机号'), t('请输入手机号'), 'tel')}
        ${row('email', t('邮箱'), t('请输入邮箱'), 'email')}
      </section>
      <div class="form-button">
        <button class="button wide" ?disabled=${!isFilled} @click=${this.register}>${t('确认')}</button>
      </div>`;
  }
}
publish({ RegisterNewController });
