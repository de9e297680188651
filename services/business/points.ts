import { option } from '../../app/options';
import { rest } from '../../app/rest';
import { format, router } from '../../app/router';
import type { Numeric } from '../../records/decimal';
import { showError } from '../ui';

/** Whether a customer's points are worth something with his supplier. */
export async function hasPoints(agentId: Numeric): Promise<boolean> {
  const url = format(router.HTTP_AGENT_DIRECTRELATIONEXIST, agentId);
  const related = await rest.getJSON<boolean>({ url, error: showError });
  if (related?.code !== 200) return false;
  return related.data
    ? ['BOTH', 'USEORDER'].includes(String(option('OPENDIRECTRELATIONMEMBER')))
    : !!option('OPENINDIRECTRELATIONMEMBER');
}
