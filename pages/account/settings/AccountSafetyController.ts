/*
 * Draws the settings screen and carries out what is tapped on it. Opening it resets its state and
 * loads the receipt templates and the message binding where they apply; their parts appear once
 * the answers are there. Email and phone come from the session, which is brought up to date after
 * a visit to the pages that verify them. The choice of template and of pictures is kept on the
 * device, and repeated taps switch the developer mode.
 */
import { entryParam } from '../../../app/entry';
import { isQelApp, isWeiXin, shell } from '../../../app/host';
import { logOutHere } from '../../../app/login/login';
import { outLogin } from '../../../app/login/otherLogins';
import { publish } from '../../../app/pageLoader';
import { rest } from '../../../app/rest';
import { router } from '../../../app/router';
import { type Page, Screen } from '../../../app/Screen';
import { changeUser, session } from '../../../app/session';
import { settings } from '../../../app/settings';
import { store } from '../../../app/store';
import { ask, currentPage, open } from '../../../app/views';
import type { LoginContext } from '../../../records/session';
import { canPrint, fetchTemplates } from '../../../services/printing/printDeliveries';
import { type ReceiptTemplate, templateInUse } from '../../../services/printing/printJobs';
import {
  confirm,
  html,
  icon,
  navbar,
  oneAtATime,
  readAgain,
  switchField,
  type TemplateResult,
  texts,
  toast,
  when,
} from '../../../services/ui';
import { fetchBinding, unbind, wxBindUser } from '../../../services/weixin/binding';
import { officialAccount } from '../../../services/weixin/entry';

const t = texts('pages', 'accountSafety');

/** Taps are counted anew so long after the screen has opened. */
const FIRST_TAPS = 5000;

/** On these pages the user verifies a number or an address. */
const PROOFS = ['changePhonePage', 'changeEmailPage'];

/** How safe the account is, and what this device keeps and shows. */
export class AccountSafetyController extends Screen {
  /**
   * Absent until loaded, and the row for choosing a template is drawn only then.
   */
  private templates?: ReceiptTemplate[];
  private template?: ReceiptTemplate;
  /** Whether messages come through the official account, once that is known. */
  private binding?: { isBound: boolean; text: string };
  /**
   * Disables the binding button while a change is under way.
   */
  private isBinding = false;
  private taps = 0;
  /**
   * Kept so that the next pageInit can stop it.
   */
  private recount?: ReturnType<typeof setTimeout>;
  /** What the user has verified is read again, one reading after the other. */
  private proofs = Promise.resolve();
  private leave = oneAtATime(outLogin);

  pageInit() {
    this.templates = undefined;
    this.binding = undefined;
    this.isBinding = false;
    this.taps = 0;
    // A timer left from an earlier opening would otherwise wipe the taps counted since.
    clearTimeout(this.recount);
    this.recount = setTimeout(() => {
      this.taps = 0;
    }, FIRST_TAPS);
    if (canPrint()) void this.loadTemplates();
    // The binding is asked for only inside WeChat, with a wid in the entry address and a known
    // openId. Elsewhere its button stays away.
    if (isWeiXin() && entryParam('wid') && officialAccount().openId) void this.loadBinding();
  }

  /** A number or an address may have been verified meanwhile, also where the answer got lost. */
  afterFromPageBack({ fromPage }: Page) {
    this.update();
    // Only a return from one of the PROOFS pages causes a reading. Storing the longer chain in
    // proofs lets prove wait for its end.
    if (PROOFS.includes(fromPage?.name ?? '')) this.proofs = this.proofs.then(() => this.loadProofs());
  }

  private async loadProofs() {
    // A failure stays silent: without a reply all fields below are undefined and the session keeps
    // what it had.
    const reply = await rest.getJSON<LoginContext | null>({ url: router.HTTP_AGENT_GETUSERINFO, error: () => {} });
    const { mobile, mobileValid, countryCode, email, emailValid } = reply?.data ?? {};
    // Only a verified number is taken over. The countryCode is added only if there is one, so that
    // an absent one doesn't overwrite the session's.
    if (mobile && mobileValid) changeUser({ mobile, mobileValid, ...(countryCode && { countryCode }) });
    if (email && emailValid) changeUser({ email, emailValid });
    this.update();
  }

  /** Nobody proves an old number again while a new one may hold. */
  private prove = async (url: string, valid: 'emailValid' | 'mobileValid') => {
    // A tap right after coming back must wait for the reading, or valid would tell the old state.
    // The user may leave during the wait, so the page is compared before another one opens.
    await readAgain(this.proofs);
    if (this.page === currentPage()) await open(url, { valid: !!session.context?.[valid] });
  };

  private async loadTemplates() {
    const templates = await fetchTemplates();
    if (!templates) return;
    this.templates = templates;
    // The storage holds just a templatecode. Without a shell there is none, and templateInUse gets
    // undefined.
    this.template = templateInUse(templates, shell()?.storage.getItem('currentTpl'));
    this.update();
  }

  private async loadBinding() {
    const isBound = await fetchBinding();
    // Undefined means that the state isn't known, and no button is drawn. False is a real answer
    // and offers to bind.
    if (isBound === undefined) return;
    this.binding = { isBound, text: isBound ? t('解除公众号绑定消息') : t('建立公众号绑定消息') };
    this.update();
  }

  private chooseTemplate = async () => {
    // SelectTplsController reads these two names from its query. It answers with an object that
    // holds currentTpl; without an answer everything stays as it is.
    const query = { tpls: this.templates, currentTpl: this.template };
    const chosen = await ask<{ currentTpl: ReceiptTemplate }>('pages/selectTpls.html', query);
    if (!chosen) return;
    this.template = chosen.currentTpl;
    // Only the code is stored, which loadTemplates looks up at the next opening.
    shell()?.storage.setItem('currentTpl', chosen.currentTpl.templatecode);
    this.update();
  };

  /** Whoever declines, or is refused, is not asked again before he comes back to this screen. */
  private changeBinding = async () => {
    const { context } = session;
    if (!this.binding || !context) return;
    // Locked and drawn before the first await, so that a second tap finds the button disabled.
    // Only changed unlocks it afterwards; if that isn't reached, the lock lasts until pageInit.
    this.isBinding = true;
    this.update();
    const changed = (isBound: boolean, text: string) => {
      this.binding = { isBound, text };
      this.isBinding = false;
      this.update();
    };
    // Binding reports its success through the callback, unbinding through its result. Both end in
    // changed, which sets the new state and text together.
    if (!this.binding.isBound) await wxBindUser(context, () => changed(true, t('解除Dovrik公众号绑定消息')));
    else if (await unbind()) {
      changed(false, t('建立Dovrik公众号绑定消息'));
      toast(t('已解除绑定！'), 'success');
    }
  };

  /** Developers see what went wrong in place of the usual texts. */
  private countTap = () => {
    this.taps += 1;
    // The eighth tap switches the mode and starts the count again. Taps from the first five
    // seconds are dropped when the timer fires: after three early ones it still takes eight.
    if (this.taps < 8) return;
    this.taps = 0;
    settings.runtime.isDev = !settings.runtime.isDev;
    toast(settings.runtime.isDev ? t('已开启开发模式！') : t('已关闭开发模式！'), 'tips');
  };

  private showPictures(shown: boolean) {
    // Flipping the switch counts as a tap too, so eight flips also change the developer mode.
    this.countTap();
    // The store keeps the choice on the device, while session.showImage is what the switch is
    // drawn from.
    store.set('showImage', shown);
    session.showImage = shown;
    this.update();
  }

  private clearData = oneAtATime(async () => {
    const question = t('确定要清理缓存数据(包括登录信息，已登录账户以及部分商品数据，并重新登录)？');
    const answers = { ok: t('立即清理'), cancel: t('我再想想') };
    if (await confirm(question, answers)) logOutHere();
  });

  view() {
    // Without a context all of these are undefined, and both rows read as not verified.
    const { email, emailValid, mobile, mobileValid, countryCode } = session.context ?? {};
    const doubtful = html`<span class="tag red">${t('未验证')}</span>`;
    // A countryCode of 86 puts +86 in front. The row uses this text only when mobileValid is set.
    const phone = `${countryCode ? `+${countryCode}` : ''}${mobile}`;
    // A store size of 1536 reads 1.50KB.
    const size = `${(store.size() / 1024).toFixed(2)}KB`;
    // The button is missing only when both conditions hold; either one alone leaves it there.
    const hasLogout = !(isQelApp() && settings.runtime.env === 'q9x');
    return html`
      ${navbar({ title: t('设置') })}
      <div class="page-content">
        <div class="card">
          <div class="cell" @click=${this.countTap}>
            <span>${t('账户安全')}</span><span class="tag red">${t('低')}</span>
            <span class="cell-text cell-note">${t('请设置下列项目保护账号')}</span>
          </div>
          ${row(t('登录密码'), t('低'), () => open('pages/changePwd.html'))}
          ${row(t('邮箱验证'), emailValid ? email : doubtful, () => this.prove('pages/changeEmail.html', 'emailValid'))}
          ${row(t('手机验证'), mobileValid ? phone : doubtful, () => this.prove('pages/changePhone.html', 'mobileValid'))}
        </div>
        <div class="card">
          ${when(this.templates, () => row(t('发货单小票模版'), this.template?.templatename ?? t('未设置默认模版'), this.chooseTemplate))}
          ${switchField(t('列表显示商品图片'), session.showImage, (shown) => this.showPictures(shown))}
        </div>
        <div class="card">
          ${row(t('服务条款&隐私政策'), '', () => open('pages/serviceTerms.html'))}
          ${row(t('清理缓存'), size, this.clearData)} ${row(t('关于'), '', () => open('pages/aboutDovrik.html'))}
        </div>
        ${when(this.binding, () => wideButton(this.binding!.text, this.changeBinding, this.isBinding))}
        ${when(hasLogout, () => wideButton(t('退出当前账号'), this.leave))}
      </div>`;
  }
}
publish({ AccountSafetyController });

/**
 * This and wideButton are constants below the class, ready only when the module has run to its
 * end. Nothing may draw the screen before that.
 */
const row = (name: string, value: string | TemplateResult | undefined, tapped: () => unknown): TemplateResult => html`
  <button class="cell" @click=${tapped}>
    <span class="cell-text">${name}</span><span class="cell-value">${value}</span>${icon('chevron-right')}
  </button>`;

const wideButton = (text: string, tapped: () => unknown, isLocked = false): TemplateResult => html`
  <div class="card"><button class="button soft wide" ?disabled=${isLocked} @click=${tapped}>${text}</button></div>`;
