import { orgFunction } from '../records/organisation';
import { showError } from '../services/ui/toast';
import { cache } from './cache';
import { rest } from './rest';
import { router } from './router';
import { session } from './session';

/** An organisation of the supplier. */
export interface Organisation {
  id: number;
  name: string;
  orgFunctions?: { value: number }[] | null;
}

const isUserOf = (modes: number[], types: number[]): boolean => {
  const { bizMode = 0, userType = 0 } = session.context ?? {};
  return modes.includes(bizMode) && types.includes(userType);
};

/** Whether the user sees several organisations, and looks at one of them at a time. */
export const seesOrganisations = (): boolean => isUserOf([3, 4], [1, 3]);

/** Whether others sell through the user's company. */
export const runsChannel = (): boolean => isUserOf([2, 4], [1, 3]);

/** Whether the user works for one business unit among several, which goes by its own name. */
export const worksForUnit = (): boolean => isUserOf([2, 4], [9, 10]);

/** Many screens begin with them, and they seldom change. */
const KEPT = 10 * 60_000;

/** The organisations that sell, for who sees several; none when they could not be loaded, which the user is told. */
export async function fetchSalesOrganisations(): Promise<Organisation[]> {
  if (!seesOrganisations()) return [];
  const kept = cache.get('salesOrganisations');
  if (kept && Date.now() - kept.readAt < KEPT) return kept.organisations;
  const url = router.HTTP_ORGINAZATION_GETORGINAZATIONS;
  const reply = await rest.getJSON<Organisation[] | null>({ url, error: showError });
  if (!reply) return [];
  const organisations = (reply.data ?? []).filter(({ orgFunctions }) =>
    orgFunctions?.some(({ value }) => value === orgFunction.sales),
  );
  cache.set('salesOrganisations', { organisations, readAt: Date.now() });
  return organisations;
}
