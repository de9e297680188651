/*
 * Shows one receiving note with its lines and photos, and offers auditing, deleting or editing
 * while its status is NOTCONFIRM. read fetches the note by the oid in the page's query, and
 * DocumentScreen holds it as document. view draws from that and passes the allowed buttons to
 * actionBar, which hands the chosen kind to run. run works on the note as it was when the button
 * was pressed.
 */
import { outsideAddress } from '../../../app/device';
import { publish } from '../../../app/pageLoader';
import { rest } from '../../../app/rest';
import { format, router } from '../../../app/router';
import { isStaff, orderingFor } from '../../../app/session';
import { open } from '../../../app/views';
import type { ReceivingNote, ReceivingNoteLine } from '../../../records/receivingNote';
import { type ActionButton, actionBar } from '../../../services/documents/actionBar';
import { amountsText } from '../../../services/documents/amountsText';
import { DocumentScreen } from '../../../services/documents/DocumentScreen';
import { documentHead, infoRow } from '../../../services/documents/orderParts';
import { photos } from '../../../services/documents/photos';
import { storedKinds } from '../../../services/documents/storedKinds';
import { goodsLine } from '../../../services/goods/goodsLine';
import { html, navbar, oneAtATime, texts, when } from '../../../services/ui';
import { auditNote, mayAudit } from './auditNote';
import { quantityOf, storedPhotos } from './receivingLines';

const t = texts('pages', 'signInInfo');

/**
 * In lower case and with the dot, as the comparison in note expects.
 */
const PICTURES = ['.jpg', '.jpeg', '.png', '.gif', '.bmp'];

/**
 * The text of the note's amounts, which stands for what the user has seen when he agrees to an
 * audit.
 */
const agreedTo = (note: ReceivingNote) => amountsText(storedKinds.receivingNote, note);

type NoteAction = 'audit' | 'remove' | 'edit';

/** What was signed for, and what can be done about it until it is audited. */
export class SignInInfoController extends DocumentScreen<ReceivingNote> {
  protected async read() {
    const reply = await rest.getJSON<ReceivingNote | null>({
      url: format(router.HTTP_SIGNIN_DETAIL, this.page.query.oid),
      isAwaited: true,
      error: this.refused,
    });
    // Keeps two cases apart: a request without a reply passes its empty reply on, while a reply
    // without data becomes null.
    return reply && (reply.data ?? null);
  }

  /**
   * Needs a loaded document, which holds because view draws the action bar only when there is one.
   * Page and note are taken before any waiting.
   */
  private readonly run = oneAtATime(async (action: NoteAction) => {
    const { page } = this;
    const note = this.document!;
    const { receiveNoteNo = '' } = note;
    const actions: Record<NoteAction, () => unknown> = {
      audit: async () => {
        // The note is first checked against what was read, by its amounts; if that check fails, no
        // audit is sent. The page taken at the start goes to follow, as another may be open by
        // then.
        if (await this.isStillAsRead(agreedTo)) await this.follow(await auditNote(note), page);
      },
      remove: () =>
        this.act({
          url: format(router.HTTP_SIGNIN_DEL, receiveNoteNo),
          params: { _method: 'DELETE' },
          question: t('是否确定要删除此条签收单信息？'),
          done: t('删除成功'),
        }),
      // Opens the editing page in place of this one. It passes receiveNoteNo and no deliveryNo,
      // which makes that page read the stored note instead of starting a new one.
      edit: () => open(`pages/reviceOrder.html?receiveNoteNo=${receiveNoteNo}`, {}, { replace: true }),
    };
    await actions[action]();
  });

  /**
   * The rules for the buttons: none once the status is other than NOTCONFIRM; auditing if mayAudit
   * allows it; deleting and editing for users who aren't staff. A staff member who may not audit
   * gets an empty list.
   */
  private buttons(note: ReceivingNote): ActionButton<NoteAction>[] {
    if (note.statusCode !== 'NOTCONFIRM') return [];
    return [
      ...(mayAudit(note) ? [{ kind: 'audit' as const, text: t('审核'), strong: true }] : []),
      ...(isStaff()
        ? []
        : [
            { kind: 'remove' as const, text: t('删除') },
            { kind: 'edit' as const, text: t('修改') },
          ]),
    ];
  }

  view() {
    const { document } = this;
    return html`
      ${navbar({ title: t('签收详情'), note: orderingFor() })}
      <div class="page-content">${this.content((note) => this.note(note))}</div>
      ${when(document, () => actionBar(this.buttons(document!), this.run))}`;
  }

  private note(note: ReceivingNote) {
    const { receiveNoteNo = '', receivingNoteDetails: lines = [] } = note;
    // Attachments can be other files than pictures, so they are chosen by extension: '.JPG' passes
    // after lowering its case, '.pdf' and a missing extension don't. If none is left, the photo
    // section isn't drawn.
    const pictures = storedPhotos(note)
      .filter(({ extName = '' }) => PICTURES.includes(extName.toLowerCase()))
      .map(({ url = '' }) => outsideAddress(url) ?? '');
    return html`
      <section class="card">
        ${documentHead({
          state: note.statusName ?? '',
          ending: note.statusCode === 'NOTCONFIRM' ? undefined : 'done',
          number: receiveNoteNo,
          note: t('签收时间：{0}', note.createDate ?? ''),
        })}
        ${infoRow(t('商家: {0}', note.bizName ?? ''), [])}
      </section>
      <section class="card">
        <h2 class="card-title">${t('货品清单（{0}）', lines.length)}</h2>
        ${lines.map((line) => this.line(line))}
      </section>
      ${when(
        pictures.length > 0,
        () =>
          html`<section class="card"><h2 class="card-title">${t('到货照片')}</h2>${photos({ addresses: pictures })}</section>`,
      )}`;
  }

  private line(line: ReceivingNoteLine) {
    const { sendQuantity, productUnitName = '', productAuxUnitName = '' } = line;
    const { main, aux } = quantityOf(line);
    // Left out when the auxiliary quantity is missing, zero or no number. With main 24, aux 2 and
    // units 个 and 箱, the line reads ×24个(2箱).
    const inAuxUnits = Number(aux) ? `(${aux}${productAuxUnitName})` : '';
    return html`
      <article class="line-entry">
        ${goodsLine({
          name: line.productName,
          picture: line.productImgUrl,
          specification: line.specDescription,
          quantity: html`
            <div class="goods-note">
              ${t('已签收/发货数:')}${main}/${sendQuantity}(${productUnitName})
            </div>
            <div>×${main}${productUnitName}${inAuxUnits}</div>
            ${when(line.stockId, () => html`<div class="goods-note">${t('仓库:')}${line.stockName}</div>`)}`,
        })}
      </article>`;
  }
}
publish({ SignInInfoController });
