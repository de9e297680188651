import { isPhone, needCountries } from '../../../app/login/countries';
import { publish } from '../../../app/pageLoader';
import { session } from '../../../app/session';
import { dialCode, phoneField } from '../../../services/business/phoneField';
import { texts } from '../../../services/ui';
import { ChangeAddressScreen } from './ChangeAddressScreen';
import type { Address } from './proofRequests';

const t = texts('pages', 'changePhone');

export class ChangePhoneController extends ChangeAddressScreen {
  protected readonly kind = 'phone';

  pageInit() {
    const { mobile = '', countryCode, mobileValid } = session.context ?? {};
    this.begin({ value: mobile, countryCode: dialCode({ countryCode, mobile }) }, !!mobile && !!mobileValid);
    needCountries();
  }

  protected get title() {
    return t('验证手机号码');
  }

  protected get mayChange() {
    return t('您可以修改手机号了');
  }

  protected addressProblem(): string {
    const { value, countryCode } = this.typed;
    if (!value) return t('请输入手机号');
    // The server knows a number that has been verified, though its country may be missing.
    return this.isVerified || isPhone(value, countryCode) ? '' : t('请输入正确格式的手机号');
  }

  protected recordOf({ value, countryCode }: Address) {
    return { mobile: value, countryCode, mobileValid: true };
  }

  protected addressField() {
    return phoneField({
      label: t('手机号'),
      name: 'phone',
      required: true,
      placeholder: t('请输入手机号码'),
      mobile: this.typed.value,
      countryCode: this.typed.countryCode,
      readOnly: this.isVerified,
      changed: ({ mobile, countryCode }) => this.type({ value: mobile, countryCode }),
    });
  }
}
publish({ ChangePhoneController });
