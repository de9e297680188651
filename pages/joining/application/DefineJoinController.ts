/*
 * Collects an application in which the business licence has a picture strip of its own and can be
 * read by the server. The camera button beside the company name uploads a photograph, puts it
 * among the form's pictures and then copies what was read into the same form that the rows show.
 * Checking and building the application are left to the licensed variants in `joinForm`; sending,
 * the captcha and unsent forms are handled by `JoinScreen`.
 */
import { publish } from '../../../app/pageLoader';
import type { Envelope } from '../../../records/envelope';
import { addPhoto } from '../../../services/device/pictures';
import { dialog, html, icon, oneAtATime, showError, texts, when } from '../../../services/ui';
import { JoinScreen } from './JoinScreen';
import { licensedApplicationOf, licensedProblemOf } from './joinForm';
import { readLicence } from './joinRequests';
import { validityOf, valuesFrom } from './licence';

const t = texts('pages', 'defineJoin');

/**
 * Marks the licence among the form's pictures. The camera and the strip share it, so a photograph
 * from either shows in the same place.
 */
const LICENCE = 'businessLicence';

/** The supplier's own field, if he has one of this name, that tells how long the licence is valid. */
const VALIDITY = 'define2';

/** The application of a supplier who wants to see papers. A photograph of the licence fills most of it in. */
export class DefineJoinController extends JoinScreen {
  protected refused = (reply: Envelope) => {
    if (reply.code !== 999) showError(reply);
    else {
      // Not awaited, so `submit` renews the captcha at once, while the message is still open.
      void dialog({
        kind: 'error',
        title: t('提交失败'),
        text: reply.message,
        closable: true,
        buttons: [{ text: t('我知道了'), value: true, strong: true }],
      });
    }
  };

  protected problem() {
    const { form, lacksDefined } = this;
    return licensedProblemOf({ form, captcha: this.captcha.text, lacksDefined });
  }

  /**
   * Runs only after `problem` has found nothing, as `submit` asks in that order.
   */
  protected application() {
    return licensedApplicationOf(this.form, this.circumstances, this.data!.options.CorpType);
  }

  /**
   * Form and page are taken before the first wait, so that a late answer fills the form that was
   * photographed for.
   */
  private readonly photographLicence = oneAtATime(async () => {
    const { form, page } = this;
    const picture = await addPhoto('mf/uploadImage', 'potentialAgent');
    if (!picture) {
      // Does nothing while there is still a login; otherwise a visitor is let in again with what
      // he had typed.
      await this.resume(page);
      return;
    }
    // A new photograph replaces all earlier licences, also those added through the strip, and
    // leaves the other kinds alone.
    const others = form.pictures.filter(({ commentName }) => commentName !== LICENCE);
    form.pictures = [...others, { ...picture, commentName: LICENCE }];
    // The picture shows before the reading begins, and it stays if nothing can be read.
    this.update();
    const licence = await readLicence(picture.cUrl ?? '');
    if (!licence) return;
    const validity = validityOf(licence);
    // Without a validity on the licence, one that was typed stays.
    if (validity) form.defines[VALIDITY] = validity;
    // What was read overwrites what was typed in the same rows. It goes in directly, not through
    // `set`, and the redraw below covers it together with the validity.
    Object.assign(form.values, valuesFrom(licence, this.data!.options.CorpType));
    this.update();
  });

  /**
   * The mobile number is a plain row of at most 11 digits here, without the country code that
   * `contactRows` offers.
   */
  protected requiredRows() {
    const camera = html`
      <button type="button" class="field-camera" aria-label=${t('拍摄营业执照')} @click=${this.photographLicence}>
        ${icon('camera')}
      </button>`;
    return html`
      ${this.text('mobile', t('手机号码'), { required: true, placeholder: t('请输入手机号码'), keyboard: 'integer', maxLength: 11 })}
      ${this.text('corpName', t('企业名称'), { required: true, placeholder: t('请输入企业名称'), long: true, beside: camera })}
      ${this.text('contact', t('联系人'), { required: true, placeholder: t('请输入联系人') })}
      ${this.text('taxNo', t('税号'), { required: true, placeholder: t('请输入税号'), keyboard: 'code' })} ${this.region(true)}
      ${this.text('registerAddress', t('详细地址'), { required: true, placeholder: t('街道/小区/房间号'), long: true })}`;
  }

  /**
   * Unlike in `companyRows`, the capital takes whole numbers only.
   */
  protected optionalRows() {
    return html`
      ${this.text('legalRepresent', t('法人代表'))} ${this.choice('corpType', t('企业类型'), 'CorpType')}
      ${this.text('creditCode', t('统一社会信用代码'), { keyboard: 'code' })} ${this.founding()}
      ${this.text('registerFund', t('注册资本'), { placeholder: t('请输入(万)'), keyboard: 'integer', maxLength: 8 })}
      ${this.text('staffCount', t('员工人数'), { keyboard: 'integer', maxLength: 8 })}
      ${this.choice('businessType', t('经营模式'), 'BusinessType')}
      ${this.choice('turnover', t('年营业额'), 'TurnoverType')} ${this.text('businessScope', t('经营范围'), { long: true })}`;
  }

  /**
   * The licence shows from the start, since it is required. The last strip also gets pictures that
   * carry no kind.
   */
  protected pictureRows() {
    return html`
      ${this.pictureStrip(t('营业执照'), { commentName: LICENCE, hint: t('请上传营业执照'), required: true })}
      ${when(
        this.isWhole,
        () => html`
          ${this.pictureStrip(t('店头照'), { commentName: 'shopImage' })} ${this.pictureStrip(t('经营许可证'), { commentName: 'license' })}
          ${this.pictureStrip(t('其他'), { commentName: 'other' })}`,
      )}`;
  }
}
publish({ DefineJoinController });
