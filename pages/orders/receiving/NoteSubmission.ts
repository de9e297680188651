import { rest } from '../../../app/rest';
import { router } from '../../../app/router';
import type { ReceivingNote } from '../../../records/receivingNote';
import { OneTimePost } from '../../../services/documents/OneTimePost';
import { busy, showError, texts, toast } from '../../../services/ui';
import { isTaken, toSave } from './receivingLines';

const t = texts('pages', 'noteSubmission');

/** What of a delivery can still be signed for. */
const fetchNewNote = (deliveryNo: string) =>
  rest.getJSON<ReceivingNote | null>({
    url: router.HTTP_SIGNIN_GETNEWRECEIVE,
    params: { deliveryNo },
    isAwaited: true,
    error: showError,
  });

/** The way of a receiving note to the server. Goods are never signed for twice. */
export class NoteSubmission {
  private readonly post = new OneTimePost();
  /** The new note that it has sent. */
  private sent?: ReceivingNote;

  /** Answers whether the server has the note. Either way the user has been told. */
  async send(note: ReceivingNote, deliveryNo: string): Promise<boolean> {
    if (this.post.mayBeDone) {
      const left = await busy(fetchNewNote(deliveryNo), t('正在确认签收单是否已保存'));
      if (!left) return false;
      if (isTaken(this.sent!, left.data?.receivingNoteDetails ?? [])) {
        toast(t('刚才的签收单已保存！'), 'success');
        return true;
      }
    }
    if (!note.receiveNoteNo) this.sent = note;
    const params = { receivingNote: toSave(note) };
    const reply = note.receiveNoteNo
      ? await rest.postData({ url: router.HTTP_SIGNIN_UPDATE, params, showPreloader: true, error: showError })
      : await this.post.send(router.HTTP_SIGNIN_SAVE, params);
    if (reply) toast(t('签收成功！'), 'success');
    return !!reply;
  }
}
