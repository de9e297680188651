import { chooseCountry, silentCode, usualCode, withoutDialCode } from '../../app/login/countries';
import { html, icon, type TemplateResult, textField, texts } from '../ui';

const t = texts('services', 'phoneField');

export interface Phone {
  /** With or without its "+". */
  countryCode?: string | null;
  mobile: string;
}

type FieldOptions = Parameters<typeof textField>[0];

interface PhoneFieldOptions
  extends Phone,
    Partial<Pick<FieldOptions, 'label' | 'name' | 'placeholder' | 'required' | 'isChecked' | 'isWrong' | 'readOnly'>> {
  /** Its country code comes without "+". */
  changed: (phone: { countryCode: string; mobile: string }) => void;
}

/** Without "+". A stored number that names no country is one of the supplier's; a new one begins with the country chosen last. */
export const dialCode = ({ countryCode, mobile }: { countryCode?: string | null; mobile?: string | null }): string =>
  countryCode?.replace('+', '') || (mobile ? silentCode() : usualCode());

/** A phone number with the country that it belongs to. */
export function phoneField({ mobile, changed, ...options }: PhoneFieldOptions): TemplateResult {
  const countryCode = dialCode({ ...options, mobile });
  const choose = async () => {
    const chosen = await chooseCountry(countryCode);
    if (chosen) changed({ countryCode: chosen, mobile: withoutDialCode(mobile, chosen) });
  };
  const shownCode = `+${countryCode}`;
  return textField({
    label: t('联系电话'),
    ...options,
    value: options.readOnly && mobile ? `${shownCode} ${mobile}` : mobile,
    keyboard: 'tel',
    beside: html`
      <button type="button" class="dial-code" aria-label=${t('国家或地区{0}', shownCode)} @click=${choose}>
        ${shownCode}${icon('chevron-down')}
      </button>`,
    plain: (text) => withoutDialCode(text, countryCode),
    changed: (text) => changed({ countryCode, mobile: text }),
  });
}
