import { option } from '../../../app/options';
import { regs } from '../../../records/patterns';
import { texts } from '../../../services/ui/texts';

const t = texts('pages', 'passwordRule');

export interface PasswordRule {
  tip: string;
  allows: (password: string) => boolean;
}

/** How good a new password has to be, as the tenant asks for it. */
export function passwordRule(level: unknown = option('PASSWORDLEVEL')): PasswordRule {
  const { LOW, MEDIUM, HIGH } = regs.password;
  if (level === 'HIGH') {
    return { tip: t('密码长度8-20个字符，必须包含字母数字特殊符号'), allows: (password) => HIGH.test(password) };
  }
  if (level === 'MEDIUM') {
    return {
      tip: t('密码长度8-20个字符，至少包含字母数字特殊符号中任意两种'),
      allows: (password) => password.length >= 8 && password.length <= 20 && MEDIUM.test(password),
    };
  }
  return { tip: t('密码长度至少6个字符，最多20个字符'), allows: (password) => LOW.test(password) };
}

/** A password without what a Chinese keyboard may have slipped into it. */
export const plainPassword = (typed: string): string =>
  typed.replace(regs.password.CHINA, '').replace(regs.password.CHINACHAT, '').replace(/[| ]/g, '');
