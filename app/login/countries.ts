import type { MobileCountry } from '../../records/session';
import { texts, toast } from '../../services/ui';
import { rest } from '../rest';
import { router } from '../router';
import { session } from '../session';

const t = texts('app', 'countries');

export async function loadMobileCountry(onLoaded?: () => void): Promise<void> {
  const reply = await rest.getJSON<MobileCountry[] | null>({
    url: router.HTTP_BASE_GETMOBILECOUNTRY,
    error: ({ message }) => toast(message, 'tips'),
  });
  if (reply?.code !== 200) return;
  session.countryCodes = reply.data ?? [];
  onLoaded?.();
}

/** Tests a mobile number by the rule of the chosen country, when there is one. */
export function validMobile(mobile?: string): { value: boolean; message: string | null } {
  if (!mobile) return { value: false, message: t('请输入手机号码') };
  const pattern = session.countryCodes?.find((country) => country.isDefault)?.pattern;
  if (pattern && !new RegExp(pattern).test(mobile)) return { value: false, message: t('请输入正确的电话号码') };
  return { value: true, message: null };
}
