/*
 * Lets the user enter how much of each delivery line has arrived, choose stocks, add photos and
 * submit the result. pageInit takes up the note that unsaved still holds, or loads one: a new note
 * by deliveryNo, otherwise a stored one by receiveNoteNo. Later edits go through set, which
 * replaces the note, hands it to unsaved and redraws. submit checks quantities and stocks before
 * NoteSubmission sends the note. Loading and the photo steps compare their page with this.page
 * after waiting, because another page may be open by then.
 */
import { outsideAddress } from '../../../app/device';
import { isWeiXin } from '../../../app/host';
import { option } from '../../../app/options';
import { publish } from '../../../app/pageLoader';
import { readUnmasked } from '../../../app/readUnmasked';
import { format, router } from '../../../app/router';
import { type Page, Screen } from '../../../app/Screen';
import { orderingFor } from '../../../app/session';
import { leave } from '../../../app/views';
import type { ReceivingNote, ReceivingNoteLine } from '../../../records/receivingNote';
import { addPicture } from '../../../services/device/pictures';
import { FileDeletion } from '../../../services/documents/FileDeletion';
import { photos } from '../../../services/documents/photos';
import { StoredDocument } from '../../../services/documents/StoredDocument';
import { storedKinds } from '../../../services/documents/storedKinds';
import { UnsavedDocument } from '../../../services/documents/UnsavedDocument';
import { goodsLine } from '../../../services/goods/goodsLine';
import { quantityField } from '../../../services/goods/quantityField';
import { totalBar } from '../../../services/goods/totalBar';
import { chooseEntry } from '../../../services/pickers/smartSelect/chooseEntry';
import {
  choiceField,
  DrawnRows,
  empty,
  guard,
  html,
  icon,
  loadFailed,
  navbar,
  oneAtATime,
  showProblem,
  skeletonRows,
  texts,
  toast,
  when,
} from '../../../services/ui';
import { officialAccount } from '../../../services/weixin/entry';
import { NoteSubmission } from './NoteSubmission';
import {
  lacksStock,
  needsStock,
  openLine,
  quantityOf,
  received,
  receivedNothing,
  rulesOf,
  storedPhotos,
  toPhoto,
  totalsOf,
} from './receivingLines';

const t = texts('pages', 'reviceOrder');

/** Says what of a delivery has arrived: all of it, or a part. */
export class ReviceOrderController extends Screen {
  /**
   * Undefined while loading and after a failed load; hasFailed tells the two apart.
   */
  private note?: ReceivingNote;
  private readonly unsaved = new UnsavedDocument<ReceivingNote>();
  private readonly stored = new StoredDocument(storedKinds.receivingNote);
  private hasFailed = false;
  /** The user has tried to send it: what is missing shows. */
  private checked = false;
  /**
   * Remembers what was sent before, so it must last as long as the note that is being edited.
   */
  private submission = new NoteSubmission();
  private readonly deletion = new FileDeletion();
  private drawn!: DrawnRows;

  pageInit() {
    this.checked = false;
    this.drawn = new DrawnRows(() => this.update());
    this.hasFailed = false;
    // A note that is taken up again skips loading and keeps its submission. A new submission here
    // would forget that an earlier try may have reached the server.
    this.note = this.unsaved.open();
    if (this.note) return;
    this.submission = new NoteSubmission();
    void this.load();
  }

  beforeRemove(page: Page) {
    // Closes the unsaved note for the current page alone; the removal of another page must not end
    // this one's editing.
    if (page === this.page) this.unsaved.close();
  }

  private async load() {
    const { page } = this;
    const { deliveryNo, receiveNoteNo = '' } = page.query;
    this.note = undefined;
    this.hasFailed = false;
    this.update();
    // With a deliveryNo the server is asked for what can still be signed for; without one, the
    // stored note is read through stored, which submit asks again later.
    const note = await (deliveryNo
      ? readUnmasked<ReceivingNote>(router.HTTP_SIGNIN_GETNEWRECEIVE, { deliveryNo })
      : this.stored.read<ReceivingNote>(format(router.HTTP_SIGNIN_DETAIL, receiveNoteNo)));
    if (page !== this.page) return;
    // A stored note is registered with unsaved as it was read. If begin returns a note, that one
    // is shown as it stands and isn't prepared a second time.
    const left = note && !deliveryNo ? this.unsaved.begin(note) : undefined;
    this.note = left ?? (note ? this.prepared(note) : undefined);
    this.hasFailed = !note;
    this.update();
  }

  /**
   * Makes a note that was read ready for editing: each line is opened for input, with or without
   * auxiliary units, and missing lines become an empty list. Stored photos are marked 'U' and tied
   * to the note's id. Within WeiXin the account's weId is sent along under the name wid, together
   * with openId.
   */
  private prepared(note: ReceivingNote): ReceivingNote {
    const { weId: wid, openId } = officialAccount();
    return {
      ...note,
      ...(isWeiXin() && { wid, openId }),
      receivingNoteDetails: (note.receivingNoteDetails ?? []).map((line) => openLine(line, !!option('OPENAUXUNIT'))),
      attachments: storedPhotos(note).map((photo) => ({ ...photo, actionStatus: 'U', receivingNoteId: note.id })),
    };
  }

  /**
   * Needs a loaded note. It builds a new object instead of changing the old one, so code that
   * waits must read this.note again before it calls this, or it would write back old values.
   */
  private set(values: Partial<ReceivingNote>) {
    this.note = { ...this.note!, ...values };
    this.unsaved.typed(this.note);
    this.update();
  }

  private setLine(changed: ReceivingNoteLine) {
    const { receivingNoteDetails } = this.note!;
    const isChanged = ({ deliveryDetailId }: ReceivingNoteLine) => deliveryDetailId === changed.deliveryDetailId;
    // Lines that didn't change stay the same objects, so the guard in view can skip drawing them
    // again.
    this.set({ receivingNoteDetails: receivingNoteDetails.map((line) => (isChanged(line) ? changed : line)) });
  }

  /** The customer keeps a stock of his own and says where he puts the goods. */
  private choosesStock = () => !!option('OPENSTOCK') && !!this.note?.agentBizId;

  /**
   * Sets the stock of one line. The line is looked up again by deliveryDetailId after the choice,
   * since its quantity may have changed or the note may be gone by then. Choosing nothing leaves
   * the line as it was.
   */
  private readonly chooseStock = oneAtATime(async ({ deliveryDetailId, stockId }: ReceivingNoteLine) => {
    const { note } = this;
    const stock = await chooseEntry({
      pageTitle: t('选择仓库'),
      serverUrl: router.HTTP_SIGNIN_STOCKLIST,
      method: 'POST',
      httpParams: { bizId: note!.agentBizId },
      selectValue: stockId ?? undefined,
    });
    const line = this.note?.receivingNoteDetails.find((one) => one.deliveryDetailId === deliveryDetailId);
    if (!stock || !line) return;
    // The chosen entry brings no stockOrgId, so the old one is dropped rather than left beside a
    // new stock.
    const { stockOrgId, ...rest } = line;
    this.setLine({ ...rest, stockId: Number(stock.value), stockName: stock.name });
  });

  private readonly addPhoto = oneAtATime(async () => {
    const { page } = this;
    const file = await addPicture('mf/uploadAttachments', 'signIn');
    if (!file || page !== this.page) return;
    // Read after the upload, so that edits made in the meantime are kept.
    const { note } = this;
    this.set({ attachments: [...note!.attachments, toPhoto(file, note!)] });
  });

  private readonly removePhoto = oneAtATime(async (index: number) => {
    const { page } = this;
    // The photo itself is held, not its index: the list may have changed once the server has
    // answered, and the index could then point to another photo.
    const photo = this.note!.attachments[index]!;
    const { id } = photo;
    const deletion = { _method: 'DELETE' };
    // A photo with an id is deleted at the server at once, not on submitting, and stays in the
    // note if that fails. One without an id just leaves the note.
    if (id && !(await this.deletion.send(id, format(router.HTTP_SIGNIN_DELATTACHMENT, id), deletion))) return;
    if (page !== this.page) return;
    this.set({ attachments: this.note!.attachments.filter((one) => one !== photo) });
  });

  private readonly submit = oneAtATime(async () => {
    const { page } = this;
    const note = this.note!;
    // Set before the checks, so that required stock fields show as missing even when submitting
    // stops early.
    this.checked = true;
    this.update();
    if (totalsOf(note.receivingNoteDetails).pieces === 0) {
      toast(t('请输入收货商品数量'), 'tips');
      return;
    }
    if (this.choosesStock() && note.receivingNoteDetails.some(lacksStock)) {
      // Rows are drawn in portions, so the first line without a stock may not be on the page yet.
      // It has to be drawn before showProblem looks through the container.
      this.drawn.reach(note.receivingNoteDetails.findIndex(lacksStock));
      showProblem(t('请补充收货商品仓库信息'), page.container);
      return;
    }
    // Nothing is sent unless mayBecome agrees. send also answers true when it has told the user
    // that an earlier try was saved or may have been; the page is left then, too.
    if (!(await this.stored.mayBecome(note)) || !(await this.submission.send(note, page.query.deliveryNo))) return;
    await leave(page);
  });

  view() {
    const { note } = this;
    const lines = note?.receivingNoteDetails ?? [];
    // The order matters: after a failure the note is undefined as well, so testing for the note
    // first would show the skeleton for good.
    const content = () => {
      if (this.hasFailed) return loadFailed(() => this.load());
      if (!note) return skeletonRows();
      if (lines.length === 0) return empty({ icon: icon('package-check'), text: t('该发货单无可签收的商品！') });
      const drawn = lines.slice(0, this.drawn.count);
      return html`
        ${drawn.map((line) => guard([line, this.checked], () => this.line(line)))} ${this.drawn.more(lines.length)}
        ${this.photos(note)}`;
    };
    return html`
      ${navbar({ title: t('确认收货'), note: orderingFor() ?? t('支持部分收货哦') })}
      <div class="page-content">${content()}</div>
      ${when(lines.length > 0, () => totalBar({ note: this.totals(lines), button: { text: t('提交'), tapped: this.submit } }))}`;
  }

  /**
   * Counts all lines, also those not drawn yet. With 3 lines, 12 pieces and 2 in auxiliary units
   * it gives "3种 12件(销售数量:2)"; the bracket goes when the option is off or the sum is 0.
   */
  private totals(lines: ReceivingNoteLine[]) {
    const { pieces, inAuxUnits } = totalsOf(lines);
    const hasAux = option('OPENAUXUNIT') && inAuxUnits > 0;
    return t('{0}种 {1}件', lines.length, pieces) + (hasAux ? t('(销售数量:{0})', inAuxUnits) : '');
  }

  private line(line: ReceivingNoteLine) {
    const rules = rulesOf(line, !!option('OPENAUXUNIT'));
    const { productName, productCode, specDescription, productImgUrl, productUnitName = '', stockName } = line;
    // Runs when the user leaves the quantity field. An empty quantity becomes a receipt of
    // nothing, while one above the limit stays as typed and the user is told the most he can sign
    // for.
    const left = (problem?: string) => {
      if (problem === 'missing') this.setLine(receivedNothing(line, rules));
      if (problem === 'aboveLimit') toast(t('最多还可签收{0}{1}', line.maxReceiveQuantity, productUnitName), 'tips');
    };
    return html`
      <section class="card">
        <div class="line-entry">
        ${goodsLine({
          name: productName,
          code: specDescription ? undefined : productCode,
          picture: productImgUrl,
          specification: specDescription,
          quantity: html`
            <div class="goods-note">${t('签收数量')}</div>
            ${quantityField({
              rules,
              quantity: quantityOf(line),
              label: t('签收数量 {0}', productName),
              toNothing: true,
              changed: (quantity) => this.setLine(received(line, quantity)),
              left,
            })}`,
        })}
        </div>
        ${when(this.choosesStock(), () =>
          choiceField({
            label: t('仓库'),
            value: (line.stockId && stockName) || '',
            hint: t('请选择'),
            required: needsStock(line),
            isChecked: this.checked,
            choose: () => this.chooseStock(line),
          }),
        )}
      </section>`;
  }

  /**
   * An attachment without an address gives an empty string instead of being left out, so positions
   * match those in attachments, which removePhoto relies on.
   */
  private photos({ attachments }: ReceivingNote) {
    return html`
      <section class="card">
        <h2 class="card-title">${t('到货照片')}</h2>
        ${photos({
          addresses: attachments.map(({ url = '' }) => outsideAddress(url) ?? ''),
          edit: { add: this.addPhoto, addLabel: t('添加照片'), remove: this.removePhoto },
        })}
      </section>`;
  }
}
publish({ ReviceOrderController });
