/*
 * Lists the receiving notes of one delivery, ten to a page, and lets the user audit them from
 * their cards. pageInit builds the list with its search conditions and starts it; the list calls
 * update to redraw, and view draws its rows through card. After an audit the list is read again.
 */
import { seesOrganisations } from '../../../app/organisations';
import { publish } from '../../../app/pageLoader';
import { equals, fetchPage } from '../../../app/query';
import { router } from '../../../app/router';
import { type Page, Screen } from '../../../app/Screen';
import { orderingFor } from '../../../app/session';
import type { ReceivingNote } from '../../../records/receivingNote';
import { documentPage } from '../../../services/documents/documentPages';
import { documentCard } from '../../../services/documents/list/documentCard';
import { equalsId, given } from '../../../services/documents/list/searching';
import {
  empty,
  html,
  icon,
  navbar,
  oneAtATime,
  PagedList,
  pagedContent,
  pagedRows,
  readAgain,
  texts,
} from '../../../services/ui';
import { auditNote, mayAudit } from './auditNote';

const t = texts('pages', 'signInOrders');

/** What was signed for of one delivery. */
export class SignInOrdersController extends Screen {
  /**
   * Set in pageInit, which has to run before view or a return to the page.
   */
  private list!: PagedList<ReceivingNote>;

  pageInit({ query: { deliveryNo, orgId } }: Page) {
    // The organisation narrows the search just for users who see organisations; for others the
    // delivery number is the sole condition.
    const ofOrganisation = seesOrganisations() ? given([equalsId('orgId', orgId)]) : [];
    const conditions = [equals('deliveryNo', deliveryNo), ...ofOrganisation];
    this.list = new PagedList(
      (page) => fetchPage<ReceivingNote>({ url: router.HTTP_SIGNIN_LISTSCHEMA, page, pageSize: 10, conditions }),
      () => this.update(),
    );
    void this.list.restart();
  }

  /**
   * Coming back from a note's page, where it may have been audited or deleted, goes through the
   * list's comeBack instead of a new start.
   */
  afterFromPageBack() {
    void this.list.comeBack();
  }

  /** Who was refused sees what has become of the note, too. */
  private readonly audit = oneAtATime(async (note: ReceivingNote) => {
    // The result isn't looked at: the list is renewed after this whatever the answer was.
    await auditNote(note);
    await readAgain(this.list.renew());
  });

  /**
   * Expects a receiveNoteNo, which also serves as the row's key and leads to the note's page. Any
   * status but NOTCONFIRM shows as done.
   */
  private readonly card = (note: ReceivingNote) =>
    documentCard({
      number: note.receiveNoteNo!,
      state: note.statusName,
      ending: note.statusCode === 'NOTCONFIRM' ? undefined : 'done',
      facts: [[t('签收时间 : '), note.createDate]],
      page: documentPage('receivingNote', note.receiveNoteNo!),
      buttons: mayAudit(note) ? [{ text: t('审核'), strong: true, press: () => this.audit(note) }] : [],
    });

  view() {
    return html`
      ${navbar({ title: t('签收单'), note: orderingFor() })}
      ${pagedContent({
        list: this.list,
        rows: (notes) => pagedRows(notes, ({ receiveNoteNo }) => receiveNoteNo, this.card),
        empty: empty({ icon: icon('file-text'), text: t('啊哦，您还没有相关的单据信息～') }),
      })}`;
  }
}
publish({ SignInOrdersController });
