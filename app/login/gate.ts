import { settings } from '../settings';
import { leaveFor } from '../shell/leave';
import { currentPage } from '../views';

/** The login popup, as the flows below it know it. */
export const loginPopup = { open: () => {}, close: () => {}, isOpen: () => false, isTop: () => false };

/** Browsers keep the client as it was left. Who steps back from the login page would find nothing on it. */
function returnIfEmpty({ persisted }: PageTransitionEvent): void {
  if (persisted && !currentPage() && !loginPopup.isOpen()) toLogin(true);
}

/** Where a user without a login goes: to the popup, or to the deployment's own login page. `isEmpty`: from no page at all. */
export function toLogin(isEmpty = false): void {
  if (settings.defineRouters?.login) {
    addEventListener('pageshow', returnIfEmpty);
    leaveFor(settings.defineRouters.login, isEmpty);
  } else loginPopup.open();
}
