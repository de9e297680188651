import type { LoginContext } from '../../records/session';

type Owner = Pick<LoginContext, 'mobile' | 'mobileValid' | 'email' | 'emailValid'>;

export type Proof = 'phone' | 'email';

/**
 * What a user can verify to show that another account is his, too.
 * Nothing where both have the same number or e-mail address, verified on both sides.
 */
export function accountProofs(user: Owner, account: Owner): Proof[] {
  const { mobile, mobileValid, email, emailValid } = account;
  const sharesPhone = mobile && mobile === user.mobile && mobileValid && user.mobileValid;
  const sharesEmail = email && email === user.email && emailValid && user.emailValid;
  if (sharesPhone || sharesEmail) return [];
  if (!mobileValid && (mobile || !email)) return ['phone'];
  if (!emailValid && email) return ['email'];
  return [...(email ? (['email'] as const) : []), ...(mobile ? (['phone'] as const) : [])];
}
