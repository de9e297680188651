import { rest } from '../../app/rest';
import { confirm, showError } from '../ui';

/**
 * Deletes what lies at an address. Answers whether it is gone. The server may ask first: it answers code 987, and
 * wants to be told that the user is sure.
 */
export async function deleteRecord(
  urlOf: (isSure: boolean) => string,
  params: object = { _method: 'DELETE' },
  isSure = false,
): Promise<boolean> {
  let question: string | undefined;
  const reply = await rest.postData({
    url: urlOf(isSure),
    params,
    showPreloader: true,
    error(refusal) {
      if (refusal.code === 987) question = refusal.message;
      else showError(refusal);
    },
  });
  if (reply) return true;
  return question !== undefined && (await confirm(question)) && deleteRecord(urlOf, params, true);
}
