import { equals } from '../../../app/query';
import { router } from '../../../app/router';
import { session } from '../../../app/session';
import { type PickRow, personBadge } from '../../ui';

/** One who sells for the supplier. */
export interface Salesman {
  id: number;
  fullName?: string;
  mobile?: string;
  countryCode?: string;
  email?: string;
}

/** Users of a business unit see its salesmen only. */
export function isOfUnit(): boolean {
  const { userType, isBiz } = session.context ?? {};
  return userType === 9 || userType === 10 || isBiz === true;
}

export const salesmenUrl = (): string =>
  isOfUnit() ? router.HTTP_AGENT_GETBIZRATIONCONTACT : router.HTTP_AGENT_GETCORPRATIONCONTACT;

/** The condition for those who still work there. */
export const active = equals('activate', true);

export function salesmanRow({ id, fullName = '', mobile, countryCode, email }: Salesman): Omit<PickRow, 'key'> {
  const number = countryCode && mobile ? `+${countryCode} ${mobile}` : mobile;
  return {
    name: fullName,
    note: [number, email].filter(Boolean).join(' | '),
    picture: personBadge([...fullName].at(-1) ?? '', id, 6),
  };
}
