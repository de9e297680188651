import { rest } from '../../app/rest';
import { router } from '../../app/router';
import { settings } from '../../app/settings';

/** Whether dealers keep their own data here: some suppliers keep it in another system. */
export async function mayMaintain(): Promise<boolean> {
  const reply = await rest.getJSON<{ cantmaintance?: boolean } | null>({ url: router.HTTP_AGENT_GETAGENTEVNINFO });
  return !!reply && !reply.data?.cantmaintance && settings.runtime.env !== 'q9x';
}
