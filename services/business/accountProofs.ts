import type { LoginContext } from '../../records/session';

type Owner = Pick<LoginContext, 'mobile' | 'mobileValid' | 'email' | 'emailValid'>;

export type Proof = 'phone' | 'email';

/**
 * What a user can verify to show that another account is his, too.
 * Nothing where both have the same number or e-mail address, verified on both sides.
 * Where neither has been verified yet, who acts for his company chooses between the two; others verify the number.
 */
export function accountProofs(user: Owner, account: Owner, forCompany: boolean): Proof[] {
  const { mobile, mobileValid, email, emailValid } = account;
  const sharesPhone = mobile && mobile === user.mobile && mobileValid && user.mobileValid;
  const sharesEmail = email && email === user.email && emailValid && user.emailValid;
  if (sharesPhone || sharesEmail) return [];
  const known: Proof[] = [...(email ? (['email'] as const) : []), ...(mobile ? (['phone'] as const) : [])];
  const unverified = known.filter((proof) => !(proof === 'email' ? emailValid : mobileValid));
  if (known.length === 0 || (unverified.length > 1 && !forCompany)) return ['phone'];
  return unverified.length > 0 ? unverified : known;
}
