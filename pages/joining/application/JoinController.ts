import { isPhone } from '../../../app/login/countries';
import { publish } from '../../../app/pageLoader';
import type { Page } from '../../../app/Screen';
import { session } from '../../../app/session';
import { dialCode, phoneField } from '../../../services/business/phoneField';
import { html, showError, texts, when } from '../../../services/ui';
import { JoinScreen } from './JoinScreen';
import { applicationOf, problemOf } from './joinForm';

const t = texts('pages', 'join');

export class JoinController extends JoinScreen {
  protected refused = showError;

  protected override known({ query }: Page) {
    const countryCode = dialCode(query.countryCode || session.context?.countryCode);
    return { countryCode, ...query.data };
  }

  protected problem(lacksDefined: boolean) {
    return problemOf({ form: this.form, captcha: this.captcha.text, lacksDefined, isPhone });
  }

  protected application() {
    return applicationOf(this.form, this.circumstances);
  }

  protected requiredRows() {
    const { mobile, countryCode } = this.form.values;
    return html`
      ${this.text('corpName', t('企业名称'), { required: true, placeholder: t('请输入企业名称'), long: true })}
      ${this.text('contact', t('联系人'), { required: true, placeholder: t('请输入联系人') })}
      ${phoneField({
        ...this.row('mobile', t('手机号码'), true),
        placeholder: t('请输入手机号码'),
        mobile,
        countryCode,
        changed: (phone) => this.set(phone),
      })}`;
  }

  protected optionalRows() {
    return html`
      ${this.text('legalRepresent', t('法人代表'))} ${this.text('contactPosition', t('联系人职务'))}
      ${this.text('contactEmail', t('联系人邮箱'), { keyboard: 'email' })}
      ${this.choice('corpType', t('企业类型'), 'CorpType')} ${this.text('creditCode', t('统一社会信用代码'), { keyboard: 'code' })}
      ${this.text('taxNo', t('税号'), { keyboard: 'code' })} ${this.founding()}
      ${this.text('registerFund', t('注册资本'), { placeholder: t('请输入(万)'), keyboard: 'decimal', decimals: 6 })}
      ${this.region()}
      ${this.text('registerAddress', t('详细地址'), { placeholder: t('街道/小区/房间号'), long: true })}
      ${this.text('staffCount', t('员工人数'), { keyboard: 'integer', maxLength: 8 })}
      ${this.choice('businessType', t('经营模式'), 'BusinessType')}
      ${this.choice('turnover', t('年营业额'), 'TurnoverType')} ${this.text('businessScope', t('经营范围'), { long: true })}`;
  }

  protected pictureRows() {
    return html`${when(this.isWhole, () => this.pictureStrip(t('附件'), undefined, t('建议上传营业执照')))}`;
  }
}
publish({ JoinController });
