import type { MobileCountry } from '../../records/session';
import { busy, chooseFromWheel, texts, toast } from '../../services/ui';
import { plainMobile } from '../../services/ui/typedNumber';
import { isMultilingual } from '../multilingual';
import { rest } from '../rest';
import { router } from '../router';
import { session } from '../session';

const t = texts('app', 'countries');

/** The server's own default: the mark in its list moves with what users choose. */
let ownCountry: MobileCountry | undefined;

export async function loadMobileCountry(onLoaded?: () => void, isAwaited = false): Promise<void> {
  const before = session.countryCodes;
  const reply = await rest.getJSON<MobileCountry[] | null>({
    url: router.HTTP_BASE_GETMOBILECOUNTRY,
    isAwaited,
    error: ({ message }) => toast(message, 'tips'),
  });
  if (reply?.code !== 200) return;
  ownCountry = reply.data?.find(({ isDefault }) => isDefault);
  // From the list of another reply the user may already have chosen.
  if (session.countryCodes === before) session.countryCodes = reply.data ?? [];
  onLoaded?.();
}

/** To be called by a screen that tests numbers: each country has a rule of its own. */
export function needCountries(onLoaded?: () => void): void {
  if (!session.countryCodes) void loadMobileCountry(onLoaded);
}

/** The country of a dial code, or the usual one: that was chosen last on any screen. */
const countryOf = (code?: string): MobileCountry | undefined =>
  session.countryCodes?.find((country) => (code ? country.code === code : country.isDefault));

/** The dial code for a new number. */
export const usualCode = (): string => countryOf()?.code ?? '86';

/** The dial code of a stored number that names no country. */
export const silentCode = (): string => (isMultilingual() && ownCountry?.code) || '86';

/** Lets the user choose the country of a number, which is the usual one from then on. Answers with its dial code. */
export async function chooseCountry(code?: string): Promise<string | undefined> {
  if (!session.countryCodes) await busy(loadMobileCountry(undefined, true));
  const countries = session.countryCodes ?? [];
  if (countries.length === 0) return undefined;
  const chosen = await chooseFromWheel({
    items: countries.map((country) => ({ value: country, text: `${country.viewName} +${country.code}` })),
    value: countryOf(code) ?? countryOf(),
  });
  if (!chosen) return undefined;
  for (const country of countries) country.isDefault = country === chosen;
  return chosen.code;
}

/** Tests a number by the rule of its country, or of the usual one, when there is one. */
export function isPhone(phone: string, code?: string): boolean {
  const pattern = countryOf(code)?.pattern;
  try {
    return !pattern || new RegExp(pattern).test(phone);
  } catch {
    return true;
  }
}

/** A copied number without the country that stands beside its field. One that names none stays as it is. */
export const withoutDialCode = (text: string, code = '86'): string =>
  text.includes('+') ? plainMobile(text, code, code === '86' ? undefined : (number) => isPhone(number, code)) : text;

export function validMobile(mobile?: string): { value: boolean; message: string | null } {
  if (!mobile) return { value: false, message: t('请输入手机号码') };
  return isPhone(mobile) ? { value: true, message: null } : { value: false, message: t('请输入正确的电话号码') };
}
