/*
 * Shows the login form as a popup layer and turns what is typed there into a login. Form events
 * run refresh, which copies the fields into the instance and then redraws the layer from it, so
 * the other methods work on the instance and not on the DOM. Submitting reads the fields once
 * more, builds an account by password or by code and hands it to execLogin(). The footer leads to
 * the demo, tourist and joining flows instead. Until installLoginPopup() has run, the shared
 * loginPopup object opens nothing.
 */
import { linkIn } from '../../records/patterns';
import type { LoginAccount } from '../../records/session';
import {
  CodeCountdown,
  chooseFromWheel,
  createRef,
  fieldText,
  html,
  icon,
  type Layer,
  live,
  menuAt,
  nothing,
  oneAtATime,
  openLayer,
  ref,
  type TemplateResult,
  texts,
  toast,
  topLayer,
  typedDigits,
} from '../../services/ui';
import { plainCode, plainMobile } from '../../services/ui/typedNumber';
import { device } from '../device';
import { getUDID } from '../deviceId';
import { entryParam, passOnEntry } from '../entry';
import { chooseLanguage, isMultilingual, languages } from '../multilingual';
import { session } from '../session';
import { settings } from '../settings';
import { chooseCountry, needCountries, usualCode, validMobile, withoutDialCode } from './countries';
import { chooseDemoAccount } from './demoAccounts';
import { loginPopup } from './gate';
import { execLogin } from './login';
import { forgetName, rememberedNames } from './names';
import { demoLogin, forgetPwdFunc, joinPage, openEntryPage, touristLogin } from './otherLogins';
import { sendLoginCode } from './secondFactor';

const t = texts('app', 'loginPopup');

class LoginPopup {
  private layer?: Layer;
  private byCode = false;
  /**
   * The newest remembered name, taken when the instance is made and not at each opening. Closing
   * leaves it, the mobile number and the mode as they are.
   */
  private name = rememberedNames().at(-1) ?? '';
  private password = '';
  private passwordShown = false;
  private mobile = '';
  private code = '';
  private namesShown = false;
  /**
   * The arrow function puts off the lookup of refresh, a field that is assigned further down and
   * is still undefined here.
   */
  private readonly countdown = new CodeCountdown(60, () => this.refresh());
  private readonly form = createRef<HTMLFormElement>();

  isOpen = (): boolean => this.layer !== undefined;

  isTop = (): boolean => this.layer !== undefined && topLayer() === this.layer;

  open = (): void => {
    if (this.layer) return;
    this.layer = openLayer('popup', () => this.view(), {
      isGround: true,
      closed: () => {
        this.layer = undefined;
        // After a logout they have to be typed again.
        this.password = '';
        this.passwordShown = false;
        this.code = '';
      },
    });
    // Until the list arrives, usualCode() answers 86. The callback then redraws the button and
    // keeps what was typed meanwhile.
    if (isMultilingual()) needCountries(this.refresh);
  };

  close = (): void => this.layer?.close();

  update(): void {
    this.layer?.update();
  }

  private view(): TemplateResult {
    // Input and change events bubble up to the form from whichever rows are shown. Buttons inside
    // it need type="button", or a click would submit; the login button has no type and so does.
    return html`
      <div class="popup login">
        ${isMultilingual() ? this.languageField() : nothing}
        <header class="login-head">
          <img src="img/login.svg" alt="" />
          ${settings.isMl ? html`<h1>${t('欢迎你')}</h1><p>${t('登录')}</p>` : html`<h1>${document.title}</h1>`}
        </header>
        <form
          id="mylogin"
          class="login-form"
          novalidate
          @input=${this.refresh}
          @compositionend=${this.refresh}
          @change=${this.refresh}
          @submit=${this.submit}
          ${ref(this.form)}
        >
          ${this.byCode ? this.codeRows() : this.passwordRows()}
          <div class="login-links">
            <button type="button" class="link" @click=${this.switchMode}>${this.byCode ? t('密码登录') : t('验证码登录')}</button>
            <button type="button" class="link soft" @click=${() => forgetPwdFunc()}>${t('忘记密码')}</button>
          </div>
          <button class="button wide login-button">${t('登 录')}</button>
        </form>
        <footer class="login-entries">${this.entries()}</footer>
      </div>`;
  }

  private languageField(): TemplateResult {
    const list = languages();
    const choose = async () => {
      const code = await chooseFromWheel({ items: list, value: session.lang });
      if (code) chooseLanguage(code);
    };
    return html`
      <button class="login-language" @click=${choose}>
        ${icon('globe')}${list.find((language) => language.value === session.lang)?.text ?? 'Select Language'}
      </button>`;
  }

  /** Browsers and password managers fill in both fields, and tell of one of them, or of none. */
  private read(): void {
    // The form still tells of the focus that it loses while it leaves the screen.
    if (!this.layer) return;
    const fields = this.form.value!.elements as unknown as Partial<Record<string, HTMLInputElement>>;
    const { key, password, tel, validCode } = fields;
    // Only the rows of the current mode are in the form, so the values of the other mode stay
    // untouched and are back after a switch.
    if (key && password) {
      this.name = key.value;
      this.password = password.value;
    }
    if (tel && validCode) {
      // The callback can drop the dial code from a text with a plus sign, because the country
      // travels separately as countryCode. A text without a plus it returns unchanged.
      this.mobile = typedDigits(tel, (text) => withoutDialCode(text, this.countryCode()));
      this.code = typedDigits(validCode);
    }
  }

  private refresh = (): void => {
    // Reading comes first: a redraw from older state would put back values that the user has
    // already changed.
    this.read();
    this.update();
  };

  private passwordRows(): TemplateResult {
    const names = rememberedNames();
    // live() compares with the value in the DOM instead of the last one rendered, so emptying or
    // choosing a name also replaces text that the user or the browser has put there.
    return html`
      <div class="login-row">
        ${icon('user-round')}
        <input
          name="key"
          autocomplete="username"
          autocapitalize="off"
          autocorrect="off"
          placeholder=${t('账户/手机号/邮箱')}
          .value=${live(this.name)}
        />
        ${this.nameButton(names)}
      </div>
      ${this.namesShown ? html`<ul class="login-names">${names.map((name) => this.rememberedName(name))}</ul>` : nothing}
      <div class="login-row">
        ${icon('lock')}
        <input
          name="password"
          autocomplete="current-password"
          autocapitalize="off"
          autocorrect="off"
          type=${this.passwordShown ? 'text' : 'password'}
          placeholder=${t('请输入密码')}
          .value=${live(this.password)}
        />
        ${
          this.password
            ? html`
                <button type="button" class="login-tool" aria-label=${t('显示密码')} @click=${this.togglePassword}>
                  ${this.passwordShown ? icon('eye') : icon('eye-off')}
                </button>`
            : nothing
        }
      </div>`;
  }

  /** Opens the remembered names; with none to choose from, it empties the form. */
  private nameButton(names: string[]): TemplateResult | typeof nothing {
    // An open list keeps its toggle even with a single name left, so it can still be closed. Of
    // two names, forgetting one leaves the list open; forgetting the other closes it.
    if (names.length > 1 || this.namesShown) {
      const toggle = () => {
        this.namesShown = !this.namesShown;
        this.update();
      };
      return html`
        <button type="button" class="login-tool" aria-label=${t('历史账号')} aria-expanded=${this.namesShown} @click=${toggle}>
          ${this.namesShown ? icon('chevron-up') : icon('chevron-down')}
        </button>`;
    }
    const clear = () => {
      this.name = '';
      this.password = '';
      this.update();
    };
    return this.name
      ? html`<button type="button" class="login-tool" aria-label=${t('清空')} @click=${clear}>${icon('x')}</button>`
      : nothing;
  }

  private rememberedName(name: string): TemplateResult {
    const choose = () => {
      this.name = name;
      // A password typed for another name must not be sent with this one.
      this.password = '';
      this.namesShown = false;
      this.update();
    };
    const forget = () => {
      forgetName(name);
      if (rememberedNames().length === 0) this.namesShown = false;
      this.update();
    };
    return html`
      <li>
        <button type="button" class="login-name" @click=${choose}>${name}</button>
        <button type="button" class="login-tool" aria-label=${t('删除')} @click=${forget}>${icon('x')}</button>
      </li>`;
  }

  private codeRows(): TemplateResult {
    return html`
      <div class="login-row">
        ${icon('smartphone')}
        ${
          isMultilingual()
            ? html`<button type="button" class="login-country" @click=${this.chooseCountry}>+${usualCode()}</button>`
            : nothing
        }
        <input
          name="tel"
          type="tel"
          autocomplete="tel"
          placeholder=${t('手机号')}
          ${fieldText(this.mobile)}
          @change=${this.checkMobile}
        />
      </div>
      <div class="login-row">
        ${icon('shield-check')}
        <input
          name="validCode"
          type="tel"
          inputmode="numeric"
          autocomplete="one-time-code"
          placeholder=${t('请输入验证码')}
          ${fieldText(this.code)}
        />
        <button type="button" class="link" ?disabled=${this.countdown.locked} @click=${this.sendCode}>${this.countdown.text}</button>
      </div>`;
  }

  private entries(): TemplateResult {
    if (entryParam('comKey')) {
      return html`
        <button class="link" @click=${this.join}>${t('申请加盟')}</button>
        <button class="link" @click=${oneAtATime(() => touristLogin(entryParam('comKey')))}>${t('随便看看')}</button>`;
    }
    const hidden = settings.runtime.env === 'q9x' && isMultilingual();
    return html`${hidden ? nothing : html`<button class="link" @click=${this.tryDemo}>${t('立即体验')}</button>`}`;
  }

  private switchMode = (): void => {
    this.byCode = !this.byCode;
    this.update();
  };

  private togglePassword = (): void => {
    this.passwordShown = !this.passwordShown;
    this.update();
  };

  private chooseCountry = async (): Promise<void> => {
    // The returned code isn't needed: chooseCountry() marks the choice as default in the session's
    // list, where usualCode() finds it at the redraw.
    await chooseCountry();
    this.update();
  };

  private countryCode(): string | undefined {
    return isMultilingual() ? usualCode() : undefined;
  }

  private checkMobile = (): void => {
    if (isMultilingual() && this.mobile && !validMobile(this.mobile).value) toast(t('请输入正确的手机号'), 'tips');
  };

  private sendCode = (): Promise<void> =>
    this.countdown.run(async () => {
      // An empty number is refused in either case. One that fails the rule is refused only in the
      // multilingual case; otherwise it still goes to the server.
      const { value, message } = validMobile(this.mobile);
      // Only a user who sees the number's country can put it right.
      if (!value && (isMultilingual() || !this.mobile)) {
        toast(message!, 'tips');
        return false;
      }
      const sent = await sendLoginCode(this.mobile, this.countryCode());
      if (sent) toast(t('验证码发送成功!'), 'success');
      return sent;
    });

  /** The account as typed, or nothing when a field is missing. */
  private account(): LoginAccount | undefined {
    const common = { clientType: 2, deviceId: getUDID() } as const;
    // Both modes reduce to a key and a secret, so one test covers them. The name is trimmed, the
    // password is taken exactly as typed.
    const [key, secret] = this.byCode
      ? [this.mobile, this.code]
      : [plainCode(plainMobile(this.name.trim())), this.password];
    if (!key || !secret) {
      // Names the first gap: in code mode an empty number asks for the number, even if the code is
      // missing too.
      const missing = this.byCode ? (key ? t('验证码') : t('手机号')) : key ? t('密码') : t('用户名');
      toast(t('请输入{0}', missing), 'tips');
      return undefined;
    }
    // The number serves as key as well, and execLogin() later remembers that key as a login name.
    return this.byCode
      ? { ...common, key, mobile: key, validCode: secret, countryCode: this.countryCode() }
      : { ...common, key, password: secret };
  }

  private logIn = oneAtATime(async () => {
    const account = this.account();
    if (account) await execLogin(account);
  });

  private submit = (event: Event): void => {
    event.preventDefault();
    // A password manager may have filled the fields without an event, so the state can lag behind
    // the DOM until here.
    this.read();
    void this.logIn();
  };

  private tryDemo = async (): Promise<void> => {
    const key = await chooseDemoAccount();
    if (key) await demoLogin(key);
  };

  private join = async (event: Event): Promise<void> => {
    const alias = entryParam('comKey');
    if (session.isSingleBiz) {
      // The false overrides the noback: true that openEntryPage() sets by default.
      await openEntryPage(`pages/join.html?alias=${encodeURIComponent(alias)}`, { noback: false });
      return;
    }
    const choice = await menuAt(event.target as Element, [t('有商家邀请码'), t('无商家邀请码')]);
    if (choice === 0) await this.scanInvitation();
    else if (choice === 1) await openEntryPage(`${joinPage()}?${passOnEntry({ form: 'home', alias })}`);
  };

  private async scanInvitation(): Promise<void> {
    if (!device.scan) {
      toast(t('请在App或微信公众号中使用该功能！'), 'tips');
      return;
    }
    const link = linkIn((await device.scan()) ?? '');
    if (!link) return;
    const { searchParams, href } = link;
    // Passes on the link's parameters without the empty ones, after form=home. A link with
    // ?_redirect=join&alias=ab&x= gives form=home&_redirect=join&alias=ab.
    const query = new URLSearchParams([['form', 'home'], ...[...searchParams].filter(([, value]) => value)]);
    // Two values of _redirect lead to entry pages. Other links go to the device, by openLink only
    // when the setting is on and a token exists.
    if (searchParams.get('_redirect') === 'join') await openEntryPage(`${joinPage()}?${query}`);
    else if (searchParams.get('_redirect') === 'wxScan') await openEntryPage(`pages/wxScan.html?${query}`);
    else if (settings.runtime.addLinkParams && session.token) await device.openLink({ url: href, openType: 3 });
    else device.openWebView(href);
  }
}

export function installLoginPopup(): void {
  // These members are arrow functions bound to the instance, so they work after being taken off
  // it. A plain method such as update() would lose its this.
  const { open, close, isOpen, isTop } = new LoginPopup();
  // The object is filled in place, because the modules that import it hold a reference to that
  // same object.
  Object.assign(loginPopup, { open, close, isOpen, isTop });
}
