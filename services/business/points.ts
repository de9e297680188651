import { option } from '../../app/options';
import { rest } from '../../app/rest';
import { format, router } from '../../app/router';
import type { Numeric } from '../../records/decimal';
import { showError } from '../ui';

/** How the user is told that there is no answer: unless he waits for it, only of refusals. */
export interface Asking {
  isAwaited?: boolean;
  error?: () => void;
}

/** Whether a customer's points are worth something with his supplier; nothing when the server didn't say. */
export async function hasPoints(agentId: Numeric, asking: Asking = {}): Promise<boolean | undefined> {
  const isForDirect = ['BOTH', 'USEORDER'].includes(String(option('OPENDIRECTRELATIONMEMBER')));
  const isForOthers = !!option('OPENINDIRECTRELATIONMEMBER');
  if (!isForDirect && !isForOthers) return false;
  const url = format(router.HTTP_AGENT_DIRECTRELATIONEXIST, agentId);
  const related = await rest.getJSON<boolean>({ url, error: showError, ...asking });
  if (related?.code !== 200) return undefined;
  return related.data ? isForDirect : isForOthers;
}
