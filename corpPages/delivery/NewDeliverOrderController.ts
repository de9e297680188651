/*
 * Lets a manager write a new delivery from an order or change a stored one, and sends it. The
 * delivery is read with its field definitions and wrapped in one priced editor, which the head,
 * the lines and the totals share; its changes are noted as unsaved work and repaint the screen.
 * Work that was left unfinished takes the place of a fresh read. Saving waits for the price to
 * settle, checks the draft, sends it, and then opens the list of deliveries or leaves the page.
 */
import { unitOption } from '../../app/options';
import { publish } from '../../app/pageLoader';
import { readUnmasked } from '../../app/readUnmasked';
import { router } from '../../app/router';
import type { Page } from '../../app/Screen';
import { ownRights } from '../../app/session';
import { currentPage, leave, open } from '../../app/views';
import type { OrderDefinitions } from '../../records/defines';
import type { Delivery } from '../../records/delivery';
import { DocumentScreen } from '../../services/documents/DocumentScreen';
import { filesRow } from '../../services/documents/filesRow';
import { remarkField } from '../../services/documents/memos';
import { PricedDocument } from '../../services/documents/PricedDocument';
import { readDefinitions } from '../../services/documents/readDefinitions';
import { StoredDocument } from '../../services/documents/StoredDocument';
import { storedKinds } from '../../services/documents/storedKinds';
import { UnsavedDocument } from '../../services/documents/UnsavedDocument';
import { bottomButton, busy, html, navbar, oneAtATime, showProblem, texts, when } from '../../services/ui';
import { DeliveryHead } from './DeliveryHead';
import { DeliveryLines } from './DeliveryLines';
import { DeliverySubmission, hasLostRebates } from './DeliverySubmission';
import { DeliveryTotals } from './DeliveryTotals';
import { rebateProblems } from './deliveryAmounts';
import { defineProblems } from './deliveryDefines';
import { type DeliveryEditor, openDelivery, toSend } from './deliveryDraft';

const t = texts('corpPages', 'newDeliverOrder');

/** The delivery being written, and the parts of the screen on which that is done. */
interface Writing {
  /**
   * Shared by the head, the lines and the totals, so a change made in one of them is seen by the
   * others.
   */
  editor: DeliveryEditor;
  /**
   * Kept after the fields are drawn, because saving checks the draft against them again.
   */
  definitions: OrderDefinitions;
  head: DeliveryHead;
  lines: DeliveryLines;
  totals: DeliveryTotals;
  /**
   * Works on both ends: it gives the editor its pricing function and later sends the finished
   * draft.
   */
  submission: DeliverySubmission;
}

/** What is left of an order is sent, or a delivery that nobody has audited yet is changed. */
export class NewDeliverOrderController extends DocumentScreen<Writing> {
  private readonly unsaved = new UnsavedDocument<Writing>();
  private readonly stored = new StoredDocument(storedKinds.delivery);

  private get isNew(): boolean {
    // An order number decides, even if the address names a delivery as well.
    return !!this.page.query.orderNo;
  }

  async preprocess(content: HTMLElement, url: string, next: (content: HTMLElement) => void) {
    const address = new URLSearchParams(url.split('?')[1]);
    // Without either number there is nothing to load, so `next` isn't called. An address without a
    // query gives an empty set of parameters here, not an error.
    if (address.get('orderNo') || address.get('deliveryNo')) next(content);
  }

  override pageInit() {
    this.document = this.unsaved.open(this.page.url);
    // Restored work is shown without another read, but its price may still be outstanding, so the
    // editor is asked to settle in the background.
    if (this.document) void this.document.editor.settled();
    else super.pageInit();
  }

  beforeRemove(page: Page) {
    if (page === this.page) this.unsaved.close();
  }

  protected async read() {
    const { orderNo, deliveryNo } = this.page.query;
    const delivery = await (this.isNew
      ? readUnmasked<Delivery>(router.HTTP_DELIVERY_CREATE, { cOrderNo: orderNo }, this.refused)
      : this.stored.read<Delivery>(router.HTTP_DELIVERY_LOAD, { cDeliveryNo: deliveryNo }, this.refused));
    // The empty result is passed on as it came, so that whoever called can still tell null from
    // undefined.
    if (!delivery) return delivery;
    const definitions = await readDefinitions(router.HTTP_DELIVERY_GETDELIVERYDEFINES, delivery.bizId);
    if (!definitions) return undefined;
    // Asked only for a stored delivery, once it has been loaded. For a new one, `pageInit` has
    // already looked under the page's address.
    const left = this.isNew ? undefined : this.unsaved.begin(delivery);
    void left?.editor.settled();
    // What was left behind goes before the delivery just loaded; a new editor is made only if
    // there is nothing.
    return left ?? this.begin(delivery, definitions);
  }

  private begin(delivery: Delivery, definitions: OrderDefinitions): Writing {
    const hasFreight = !!unitOption(delivery.bizId, 'OPENFREIGHT');
    const submission = new DeliverySubmission(delivery);
    const update = () => this.update();
    const editor: DeliveryEditor = new PricedDocument(
      openDelivery(delivery, definitions, hasFreight),
      submission.price,
      () => {
        // The editor can report before its writing has become the document, or after another has
        // taken its place. Only the current one may be noted as unsaved work.
        if (this.document?.editor === editor) this.unsaved.typed(this.document);
        this.update();
      },
    );
    // Without a total, no rebate seems to be of use.
    if (delivery.fTotalMoney === undefined) editor.change('quantities');
    // The totals get no `update`, as they change nothing but the editor, which repaints through
    // its own callback.
    return {
      editor,
      definitions,
      head: new DeliveryHead(editor, definitions, update),
      lines: new DeliveryLines(editor, definitions, update),
      totals: new DeliveryTotals(editor),
      submission,
    };
  }

  private readonly save = oneAtATime(async () => {
    const { page, isNew } = this;
    const { editor, definitions, lines, submission } = this.document!;
    // Kept to compare with the draft after the price has settled, which may have lowered the
    // rebates the manager saw.
    const seen = editor.document;
    if (!(await busy(editor.settled()))) return;
    // Read anew, because taking over a price makes another draft object; `seen` may be out of date
    // by now.
    const draft = editor.document;
    // He has been told, and reads them first.
    if (hasLostRebates(seen, draft)) return;
    // A rebate that was typed within its limit can exceed it later, for instance when fewer goods
    // are sent, so the limits are checked again here.
    const problems = [...rebateProblems(draft), ...defineProblems(draft.delivery, definitions)];
    if (problems.length > 0) {
      lines.check();
      showProblem(problems.join('<br/>'), page.container, 'error');
      return;
    }
    // The order matters: the stored delivery is asked first, and a refusal there means that
    // nothing is sent. If sending fails, the page stays open with the draft.
    if (!(await this.stored.mayBecome(toSend(draft))) || !(await submission.send(draft))) return;
    // An address of its own: the list from which the manager has come stays as he left it.
    const deliveries = 'corpPages/orderListManage.html?selectedOrderType=deliveryOrder&defaultNav=all';
    // The list is opened only after a new delivery, only if the manager is still on this page, and
    // only if he may see that list. In other cases, or if it doesn't open, the page is simply
    // left.
    const isListed = isNew && page === currentPage() && !!ownRights().deliveryOrderList;
    if (!isListed || !(await open(deliveries, undefined, { replace: true }))) await leave(page);
  });

  view() {
    return html`
      ${navbar({ title: this.isNew ? t('新增发货单') : t('编辑发货单') })}
      <div class="page-content">
        ${this.content(
          (writing) => html`
            ${writing.head.view()} ${writing.lines.view()} ${this.papers(writing.editor)} ${writing.totals.view()}`,
        )}
      </div>
      ${when(this.document, () => bottomButton(t('确定'), this.save))}`;
  }

  private papers(editor: DeliveryEditor) {
    const { oAttachments = [], oShippingMemo } = editor.document.delivery;
    const setMemo = (cRemark: string) =>
      editor.edit(({ delivery }) => {
        // Built as a new object, so that the memo's other values are kept and a delivery without a
        // memo gets one.
        delivery.oShippingMemo = { ...delivery.oShippingMemo, cRemark };
      });
    return html`
      <section class="card">
        ${filesRow(oAttachments, 'delivery', (files) =>
          editor.edit(({ delivery }) => {
            delivery.oAttachments = files;
          }),
        )}
        ${remarkField({ text: oShippingMemo?.cRemark ?? '', changed: setMemo, isWide: true })}
      </section>`;
  }
}
publish({ NewDeliverOrderController });
