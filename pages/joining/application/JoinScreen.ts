import { companyKey, entryParam } from '../../../app/entry';
import { needCountries } from '../../../app/login/countries';
import { leaveEntryPage, openEntryPage, visitorLogin } from '../../../app/login/otherLogins';
import { isMultilingual } from '../../../app/multilingual';
import type { Page } from '../../../app/Screen';
import { endLoginKeepingPicks, endVisit, session } from '../../../app/session';
import { back } from '../../../app/views';
import { textOnForm } from '../../../records/defines';
import type { Envelope } from '../../../records/envelope';
import type { JoinApplication } from '../../../records/joinApplication';
import { addPicture } from '../../../services/device/pictures';
import { photos } from '../../../services/documents/photos';
import {
  bottomButton,
  busy,
  dialog,
  html,
  icon,
  navbar,
  nothing,
  oneAtATime,
  type TemplateResult,
  texts,
  toast,
} from '../../../services/ui';
import { initWxConfig } from '../../../services/weixin/sdk';
import { Captcha } from '../proof/Captcha';
import { ApplicationScreen } from './ApplicationScreen';
import { type JoinForm, newForm, type Picture, type Problem } from './joinForm';
import { apply, loadQuestions } from './joinRequests';

const t = texts('pages', 'joinScreen');

const PICTURE_PATH = 'mf/uploadImage';
const PICTURE_FOLDER = 'potentialAgent';
/** In seconds. */
const CAPTCHA_LIFETIME = 300;

/** What has been typed and not been sent, by `placeOf`: it outlasts a visit, and the end of a visitor's login. */
const unsent = new Map<string, JoinForm>();

/** By supplier and user. All who come without an account are one. */
const placeOf = (alias: string): string => {
  const { context, isVisitor, isTourist } = session;
  return [alias, isVisitor || isTourist ? undefined : context?.userId].join();
};

interface Strip {
  /** The kind of pictures; absent where they are not told apart. */
  commentName?: string;
  hint?: string;
  required?: boolean;
}

/** Lets a company that wants to buy from a supplier apply to him, logged in or not. */
export abstract class JoinScreen extends ApplicationScreen {
  protected form!: JoinForm;
  protected captcha!: Captcha;
  protected alias = '';
  /** The rows that may stay empty show, too. */
  protected isWhole = false;

  /** The first thing that keeps the application from being sent. */
  protected abstract problem(): Problem | undefined;
  protected abstract application(): JoinApplication;
  protected abstract requiredRows(): TemplateResult;
  protected abstract optionalRows(): TemplateResult;
  protected abstract pictureRows(): TemplateResult;
  protected abstract refused: (reply: Envelope) => void;

  /** A user without a login acts as a visitor of the supplier. */
  async preprocess(content: HTMLElement, url: string, next: (content: HTMLElement) => void) {
    const query = new URLSearchParams(url.split('?')[1]);
    // A visitor may have come back without the supplier's key in the address.
    this.alias = query.get('alias') || query.get('comKey') || companyKey() || session.context?.alias || this.alias;
    const isStranger = !session.token;
    if (isStranger && !this.alias) toast(t('链接中没有企业信息！'), 'tips');
    else if (!isStranger || (await visitorLogin(this.alias))) {
      const data = await busy(this.read());
      this.data = data ?? this.data;
      if (data) next(content);
      else if (isStranger) endVisit();
    }
  }

  protected read() {
    return loadQuestions(this.alias, false);
  }

  protected known(_page: Page): Parameters<typeof newForm>[0] {
    return {};
  }

  override pageInit(page: Page) {
    const place = placeOf(this.alias);
    const left = unsent.get(place);
    this.form = left ?? newForm(this.known(page));
    unsent.set(place, this.form);
    const { corpName, contact, countryCode, mobile, ...others } = this.form.values;
    const further = [...Object.values(others), ...Object.values(this.form.defines), ...this.form.pictures];
    // Somebody else may have left it: nothing of it is sent unseen. After the end of his login, a user goes on as he was.
    this.isWhole = page.query.isWhole ?? (!!left && further.some(Boolean));
    this.isChecked = false;
    this.captcha?.stop();
    this.captcha = new Captcha({ purpose: 'agentjoin', lifetime: CAPTCHA_LIFETIME, changed: () => this.update() });
    void initWxConfig();
    needCountries(() => this.update());
  }

  beforeRemove(page: Page) {
    if (page === this.page) this.captcha.stop();
  }

  protected get circumstances() {
    const { form, alias } = this;
    const { fields } = this.data!;
    const operable = fields.filter(({ isOperable }) => isOperable);
    const { bizId = '' } = this.page.query;
    return {
      captcha: this.captcha.text,
      defined:
        fields.length > 0
          ? operable.map((field) => ({ name: field.name, value: textOnForm(field, form.defines) }))
          : undefined,
      alias,
      bizId: String(bizId) || (alias === companyKey() ? entryParam('bizId') : ''),
      isMultilingual: isMultilingual(),
    };
  }

  private readonly submit = oneAtATime(async () => {
    const { page, form } = this;
    const problem = this.problem();
    // What was known before may stand in a row that doesn't show yet.
    if (problem?.field === 'contactEmail') this.isWhole = true;
    if (!this.mayGo(problem)) return;
    const refused = (reply: Envelope) => {
      this.refused(reply);
      this.captcha.renew();
    };
    if (!(await apply(this.application(), refused))) {
      await this.resume(page);
      return;
    }
    for (const [place, left] of unsent) if (left === form) unsent.delete(place);
    await dialog({
      kind: 'success',
      title: t('信息提交成功！'),
      text: t('您好，您已经申请了该公司，等待审核中，可以在申请后的30个工作日后再次申请！'),
      buttons: [{ text: t('知道了'), value: true, strong: true }],
    });
    endLoginKeepingPicks();
    await leaveEntryPage();
  });

  /** A visitor whose login has ended meanwhile goes on with another one, where he was. */
  protected async resume({ url, query }: Page) {
    if (session.token || !this.alias) return;
    // Whoever had an account goes on without it.
    unsent.set(placeOf(this.alias), this.form);
    if (await openEntryPage(url, { ...query, isWhole: this.isWhole })) toast(t('请重新输入验证码后提交'), 'tips');
  }

  /** A user who came from the login goes back there. */
  private leave = () => {
    if (this.page.query.from !== 'home') void leaveEntryPage();
    void back();
  };

  protected readonly addPicture = oneAtATime(async (commentName?: string) => {
    const { form, page } = this;
    const picture = await addPicture(PICTURE_PATH, PICTURE_FOLDER);
    if (!picture) {
      await this.resume(page);
      return;
    }
    form.pictures.push({ ...picture, commentName });
    this.update();
  });

  private readonly removePicture = (removed: Picture) => {
    const { form } = this;
    form.pictures = form.pictures.filter((picture) => picture !== removed);
    this.update();
  };

  protected pictureStrip(title: string, { commentName, hint, required }: Strip = {}): TemplateResult {
    const { form } = this;
    // Some may come from the other form, which has other kinds, or none.
    const shown = form.pictures.filter((picture) => !commentName || (picture.commentName ?? 'other') === commentName);
    const addressOf = ({ cUrl = '' }: Picture) => cUrl;
    return html`
      <section class="card">
        <h2 class="card-title ${required ? 'required' : ''}">${title}</h2>
        ${photos({
          addresses: shown.map(addressOf),
          all: form.pictures.map(addressOf),
          edit: {
            add: () => this.addPicture(commentName),
            addLabel: t('上传{0}', title),
            remove: (index) => this.removePicture(shown[index]!),
            hint: hint ? html`<p class="cell-note">${hint}</p>` : undefined,
          },
        })}
      </section>`;
  }

  protected override async chooseRegion() {
    const { page } = this;
    const isChosen = await super.chooseRegion();
    if (!isChosen) await this.resume(page);
    return isChosen;
  }

  private showAll = () => {
    this.isWhole = true;
    this.update();
  };

  view() {
    const { isWhole } = this;
    return html`
      ${navbar({ title: t('申请加盟'), back: this.page.query.noback ? false : this.leave })}
      <div class="page-content">
        <p class="form-intro">${t('请填写以下信息，我们将尽快与您联系！')}</p>
        <section class="card">${this.requiredRows()} ${this.definedRows(true)}</section>
        ${isWhole ? html`<section class="card">${this.optionalRows()} ${this.definedRows(false)}</section>` : nothing}
        ${this.pictureRows()}
        <section class="card">${this.captcha.field(this.isChecked)}</section>
        ${
          isWhole
            ? nothing
            : html`
                <section class="card">
                  <button class="cell" @click=${this.showAll}>
                    <span class="cell-text">${t('填写更多信息，让我们了解更多...')}</span>${icon('chevron-down')}
                  </button>
                </section>`
        }
      </div>
      ${bottomButton(t('立即申请'), this.submit)}`;
  }
}
