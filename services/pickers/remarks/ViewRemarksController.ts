/*
 * Shows the product lines of an order or a delivery with their remarks, and lets them be edited on
 * the page whose address says so. The editor starts from lines that the opener passes, overlaid
 * with texts left unsaved; the reading page loads its lines from the server. Typing changes the
 * line objects themselves, and saving checks these and hands all of them back to the opener,
 * without sending anything to the server.
 */
import { publish } from '../../../app/pageLoader';
import { rest } from '../../../app/rest';
import { router } from '../../../app/router';
import type { Page, PageQuery } from '../../../app/Screen';
import { session } from '../../../app/session';
import { back } from '../../../app/views';
import { LoadedScreen } from '../../screens/LoadedScreen';
import { UnsavedChanges } from '../../screens/UnsavedChanges';
import { documentBelow } from '../../screens/UnsavedForm';
import { empty, html, icon, navbar, productPicture, showProblem, textArea, texts, when } from '../../ui';
import { type DocumentLine, isTooLong, REMARK_LENGTH, type RemarkLine, toRemark, toRemarkLines } from './remarkLines';

const t = texts('services', 'viewRemarks');

/** Answers nothing when the server refused or didn't answer. */
async function loadLines({ cOrderNo, cDeliveryNo }: PageQuery): Promise<RemarkLine[] | undefined> {
  // A delivery number goes before an order number when both are given. The two kinds of reply keep
  // their lines and remarks in different fields.
  if (cDeliveryNo) {
    const reply = await rest.getJSON<{ oDeliveryDetails?: DocumentLine[] } | null>({
      url: router.HTTP_DELIVERY_LOAD,
      params: { cDeliveryNo },
      isAwaited: true,
    });
    // A reply without lines becomes an empty list, while a missing reply stays undefined; the
    // screen can thus tell an empty document from a failure.
    return reply && toRemarkLines(reply.data?.oDeliveryDetails, 'cRemark');
  }
  const reply = await rest.getJSON<{ oOrderDetails?: DocumentLine[] } | null>({
    url: router.HTTP_ORDER_GETDETAILFLOW,
    params: { cOrderNo },
    isAwaited: true,
  });
  return reply && toRemarkLines(reply.data?.oOrderDetails);
}

/** The remarks on the lines of a document: written on one of its two pages, read on the other. */
export class ViewRemarksController extends LoadedScreen<RemarkLine[]> {
  /**
   * Set by the first attempt to save. Until then a remark that is too long is not marked.
   */
  private checked = false;
  /** By the keys of their lines. */
  private readonly unsaved = new UnsavedChanges<Record<string, string>>();

  /**
   * Decides where the lines come from, whether remarks are fields or plain text, and whether there
   * is a button to save.
   */
  private isEditor = () => this.page.url.startsWith('pages/addRemarks');

  override pageInit(page: Page) {
    const { orderInfo, skus } = page.query;
    this.checked = false;
    const left = this.unsaved.open(documentBelow(page));
    const written = (skus as RemarkLine[]) ?? toRemarkLines(orderInfo?.oOrderDetails);
    // Each line is copied, so typing doesn't reach into the opener's objects. A text left unsaved
    // wins even when it is empty, because `??` passes over only null and undefined: a remark that
    // was cleared stays cleared.
    const lines = written.map((line) => ({ ...line, cMemo: left?.[line.idKey!] ?? line.cMemo }));
    super.pageInit(page, this.isEditor() ? lines : undefined);
  }

  beforeRemove(page: Page) {
    // Only the removal of this controller's own page ends the keeping of typed texts.
    if (page === this.page) this.unsaved.close();
  }

  protected read() {
    return loadLines(this.page.query);
  }

  private save() {
    const { data: lines = [] } = this;
    if (lines.length === 0) return;
    this.checked = true;
    this.update();
    // One remark that is too long holds back all of them; `checked` is set before this, so the
    // fields concerned are marked at the same time.
    if (lines.some(isTooLong)) {
      showProblem(t('商品备注不允许超过255字!'), this.page.container);
      return;
    }
    // Lines without a remark go back as well, with an empty `val`, so the opener can see that a
    // remark was removed.
    void back({ remark: lines.map(toRemark) });
  }

  view() {
    return html`
      ${navbar({ title: t('商品备注') })}
      <div class="page-content">${this.content((lines) => this.list(lines))}</div>
      ${when(
        this.isEditor(),
        () => html`
          <div class="bottom-bar">
            <button class="button wide" ?disabled=${!this.data?.length} @click=${() => this.save()}>${t('保存备注')}</button>
          </div>`,
      )}`;
  }

  private list(lines: RemarkLine[]) {
    if (lines.length === 0) return empty({ icon: icon('message-square-text'), text: t('暂无商品') });
    return html`<div class="card">${lines.map((line) => this.line(line))}</div>`;
  }

  private line(line: RemarkLine) {
    return html`
      <div class="remark-line">
        ${when(session.showImage, () => productPicture(line.url))}
        <div class="remark-text">
          <p>${line.cProductName}</p>
          <p class="remark-spec">${line.cSpecDescription}</p>
          ${this.isEditor() ? this.remarkField(line) : when(line.cMemo, () => html`<p class="remark">${line.cMemo}</p>`)}
        </div>
      </div>`;
  }

  private remarkField(line: RemarkLine) {
    // The text is written into the line that `save` will read. It is kept as unsaved only for a
    // line with a key, since `pageInit` finds it again by that key.
    const changed = (text: string) => {
      line.cMemo = text;
      if (line.idKey) this.unsaved.typed({ [line.idKey]: text });
    };
    return html`
      <div class="field remark-field ${this.checked && isTooLong(line) ? 'missing' : ''}">
        ${textArea({
          value: line.cMemo ?? '',
          label: t('备注'),
          placeholder: t('写下您对商品的特殊要求(255字以内） '),
          maxLength: REMARK_LENGTH,
          tooLong: t('最多只能输入255个字'),
          changed,
        })}
      </div>`;
  }
}
publish({ ViewRemarksController });
