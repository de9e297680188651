import { rest } from '../../../app/rest';
import { format, router } from '../../../app/router';
import type { ReceivingNote } from '../../../records/receivingNote';
import { OneTimePost } from '../../../services/documents/OneTimePost';
import { busy, dialog, showError, texts, toast } from '../../../services/ui';
import { isTaken, toSave, withStoredIds } from './receivingLines';

const t = texts('pages', 'noteSubmission');

/** What of a delivery can still be signed for. */
const fetchNewNote = (deliveryNo: string) =>
  rest.getJSON<ReceivingNote | null>({
    url: router.HTTP_SIGNIN_GETNEWRECEIVE,
    params: { deliveryNo },
    isAwaited: true,
    error: showError,
  });

const fetchNote = (noteNo: string) =>
  rest.getJSON<ReceivingNote>({ url: format(router.HTTP_SIGNIN_DETAIL, noteNo), isAwaited: true, error: showError });

/** The way of a receiving note to the server. Goods are never signed for twice. */
export class NoteSubmission {
  private readonly post = new OneTimePost();
  /** The new note that it has sent. */
  private sent?: ReceivingNote;

  /** Answers whether the user is done with it: he has been told how it went. */
  async send(note: ReceivingNote, deliveryNo: string): Promise<boolean> {
    if (note.receiveNoteNo) return this.update(note, note.receiveNoteNo);
    if (this.post.mayBeDone) {
      const left = await busy(fetchNewNote(deliveryNo), t('正在确认签收单是否已保存'));
      if (!left) return false;
      const isSaved = isTaken(this.sent!, left.data?.receivingNoteDetails ?? []);
      if (isSaved !== false) {
        await this.tellTaken(note, isSaved);
        return true;
      }
    }
    this.sent = note;
    return this.save(router.HTTP_SIGNIN_SAVE, note);
  }

  private async update(note: ReceivingNote, noteNo: string): Promise<boolean> {
    const { post } = this;
    if (!post.mayBeDone) return this.save(router.HTTP_SIGNIN_UPDATE, note);
    // What was new in it may be there by now.
    const stored = await busy(fetchNote(noteNo));
    if (!stored?.data) return false;
    const isSaved = await this.save(router.HTTP_SIGNIN_UPDATE, withStoredIds(note, stored.data));
    // A refusal says nothing of what was sent before.
    post.mayBeDone = true;
    return isSaved;
  }

  private async save(url: string, note: ReceivingNote): Promise<boolean> {
    const reply = await this.post.send(url, { receivingNote: toSave(note) });
    if (reply) toast(t('签收成功！'), 'success');
    return !!reply;
  }

  /** `isSaved`: nothing when that can't be known. */
  private async tellTaken(note: ReceivingNote, isSaved?: boolean): Promise<void> {
    if (isSaved && JSON.stringify(toSave(note)) === JSON.stringify(toSave(this.sent!))) {
      toast(t('刚才的签收单已保存！'), 'success');
      return;
    }
    await dialog({
      kind: 'warning',
      title: t('提示信息'),
      text: isSaved
        ? t('刚才的签收单已保存，其中没有您之后的修改。请在发货单的签收记录中修改。')
        : t('该发货单另有签收，无法确认刚才的签收单是否已保存。请在发货单的签收记录中查看。'),
      buttons: [{ text: t('知道了'), value: true, strong: true }],
    });
  }
}
