/*
 * Fetches a page of applicants, newest first, and deletes applicants or customers. Both deletions
 * go through remove, which lets the server ask a question back before it carries them out.
 */
import { fetchPage } from '../../app/query';
import { rest } from '../../app/rest';
import { format, router } from '../../app/router';
import type { Applicant } from '../../records/joinApplication';
import type { Customer } from '../../services/business/customers';
import type { FilterValues } from '../../services/filters/filterForm';
import { confirm, showError, texts } from '../../services/ui';
import { applicantConditions } from './customerConditions';

const t = texts('corpPages', 'customerRequests');

export const fetchApplicants = (filter: FilterValues, page: number, pageSize: number) =>
  fetchPage<Applicant>({
    url: router.HTTP_AGENT_GETPOTENTIALAGENTS,
    conditions: applicantConditions(filter),
    body: { sorts: [{ name: 'createTime', order: 'desc' }] },
    page,
    pageSize,
  });

/** Answers whether the record is gone. The server may want to be asked again, at the second address. */
async function remove(url: string, urlWhenSure: string): Promise<boolean> {
  // Set by the error callback below: code 987 is a question for the user and not a failure, so its
  // message is kept for the dialog instead of being shown as an error.
  let question: string | undefined;
  const reply = await rest.postData({
    url,
    params: { _method: 'DELETE' },
    error(refusal) {
      if (refusal.code === 987) question = refusal.message;
      else showError(refusal);
    },
  });
  if (reply) return true;
  // False covers both a refusal and a user who says no. After a yes the second address serves for
  // both arguments, so a further question would repeat that same request.
  return (
    question !== undefined && (await confirm(question, { title: t('提示信息') })) && remove(urlWhenSure, urlWhenSure)
  );
}

export function removeCustomer({ agentRelationId }: Customer): Promise<boolean> {
  const url = format(router.HTTP_AGENT_DELAGENTS, agentRelationId);
  // The parameter is added with &, so the formatted address must already have a query.
  return remove(url, `${url}&isVerify=false`);
}

export function removeApplicant({ id }: Applicant): Promise<boolean> {
  const url = format(router.HTTP_AGENT_DELPOTENTIALAGENT, id);
  return remove(url, url);
}
