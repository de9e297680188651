import { settings } from '../settings';
import { leaveFor } from '../shell/leave';

/** The login popup, as the flows below it know it. */
export const loginPopup = { open: () => {}, close: () => {}, isOpen: () => false, isTop: () => false };

/** Where a user without a login goes: to the popup, or to the deployment's own login page. */
export function toLogin(): void {
  if (settings.defineRouters?.login) leaveFor(settings.defineRouters.login);
  else loginPopup.open();
}
