import { ask } from '../../../app/views';
import type { Attachment } from '../../../records/attachment';

/** Lets the user add files to a document that is being written, and take them away. The list itself is changed. */
export async function editAttachments(papers: Attachment[], orderType: string): Promise<Attachment[]> {
  await ask('pages/attachmentManage.html', { papers, orderType });
  return papers;
}
