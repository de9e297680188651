import { rest } from '../../../app/rest';
import { router } from '../../../app/router';
import { actsForCompany } from '../../../app/session';
import type { ReceivingNote } from '../../../records/receivingNote';
import { showError, texts, toast } from '../../../services/ui';

const t = texts('pages', 'auditNote');

/** Whether the user's side is the one that audits a note. */
export const mayAudit = ({ isShowCorpReceiveConfirmBtn, isShowAgentReceiveConfirmBtn }: ReceivingNote): boolean =>
  !!(actsForCompany() ? isShowCorpReceiveConfirmBtn : isShowAgentReceiveConfirmBtn);

/** Answers whether the server has taken it. */
export async function auditNote({ receiveNoteNo }: ReceivingNote): Promise<boolean> {
  const reply = await rest.postData({
    url: router.HTTP_SIGNIN_CHECK,
    params: { receivingNoteNos: [receiveNoteNo] },
    showPreloader: true,
    error: showError,
  });
  if (reply) toast(t('审核成功'), 'success');
  return !!reply;
}
