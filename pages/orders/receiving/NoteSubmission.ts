import { rest } from '../../../app/rest';
import { router } from '../../../app/router';
import type { ReceivingNote } from '../../../records/receivingNote';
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
  /** A new note whose answer got lost: the server may have it. */
  private inDoubt?: ReceivingNote;

  /** Answers whether the server has the note. Either way the user has been told. */
  async send(note: ReceivingNote, deliveryNo: string): Promise<boolean> {
    if (this.inDoubt) {
      const left = await busy(fetchNewNote(deliveryNo), t('正在确认签收单是否已保存'));
      if (!left) return false;
      if (isTaken(this.inDoubt, left.data?.receivingNoteDetails ?? [])) {
        toast(t('刚才的签收单已保存！'), 'success');
        return true;
      }
      this.inDoubt = undefined;
    }
    const reply = await rest.postData({
      url: note.receiveNoteNo ? router.HTTP_SIGNIN_UPDATE : router.HTTP_SIGNIN_SAVE,
      params: { receivingNote: toSave(note) },
      showPreloader: true,
      error: showError,
      netError: () => {
        if (!note.receiveNoteNo) this.inDoubt = note;
      },
    });
    if (reply) toast(t('签收成功！'), 'success');
    return !!reply;
  }
}
