/*
 * Lets the user choose a warehouse for a line of a return, then saves the whole return. Two copies
 * are held: one with its prices masked where the session asks for that, for the screen, and the
 * one that was loaded, for sending. chooseStock writes a choice into both, and save posts the
 * loaded one once the stored document has agreed to it.
 */
import { publish } from '../../app/pageLoader';
import { maskPrices } from '../../app/reply';
import { rest } from '../../app/rest';
import { router } from '../../app/router';
import { session } from '../../app/session';
import { leave } from '../../app/views';
import { OpenedReturn } from '../../pages/orders/returns/detail/openedReturn';
import { ReturnSections } from '../../pages/orders/returns/detail/ReturnSections';
import type { SaleReturn, SaleReturnDetail } from '../../records/saleReturn';
import { DocumentScreen } from '../../services/documents/DocumentScreen';
import { lineFields } from '../../services/documents/lineDetails';
import { documentOwner } from '../../services/documents/orderParts';
import { StoredDocument } from '../../services/documents/StoredDocument';
import { storedKinds } from '../../services/documents/storedKinds';
import { chooseEntry } from '../../services/pickers/smartSelect/chooseEntry';
import { bottomButton, html, navbar, oneAtATime, showError, texts, toast, when } from '../../services/ui';

const t = texts('corpPages', 'editReturnOrder');

/** Into which warehouses the goods of a return go. */
export class EditReturnOrderController extends DocumentScreen<OpenedReturn> {
  private sections!: ReturnSections;
  private readonly stored = new StoredDocument(storedKinds.saleReturn);

  override pageInit() {
    // view draws through sections, which has no value before this line, so it is set before the
    // base class starts the page.
    this.sections = new ReturnSections(() => this.update());
    super.pageInit();
  }

  protected async read() {
    const { cSaleReturnNo } = this.page.query;
    const url = router.HTTP_SALERETURN_GETSALERETURNBYSALERETURNNO;
    const saleReturn = await this.stored.read<SaleReturn>(url, { cSaleReturnNo }, this.refused);
    // Masking works on a clone, so that saleReturn keeps the real prices for save. If the loaded
    // record itself were masked, the masked prices would be sent back.
    const shown = maskPrices(structuredClone(saleReturn), session.hidePrice);
    return saleReturn && new OpenedReturn(shown!, saleReturn, { header: [], body: [] });
  }

  /**
   * The line must be an object out of the shown return, because its place is looked up by
   * identity: a copy of it would give index -1, and there would be no line to write to in the
   * return that is sent.
   */
  private readonly chooseStock = oneAtATime(async (line: SaleReturnDetail) => {
    const { saleReturn, realReturn } = this.document!;
    const stock = await chooseEntry({
      pageTitle: t('选择仓库'),
      serverUrl: router.HTTP_DELIVERY_STOCKLIST,
      method: 'POST',
      httpParams: { stockOrgId: line.stockOrgId },
      fieldName: 'name',
      selectValue: line.iStockId ?? undefined,
    });
    // Without a choice the line keeps the warehouse it had.
    if (!stock) return;
    // The one is shown, the other sent: their lines are the same.
    const index = saleReturn.oSaleReturnDetails.indexOf(line);
    for (const one of [line, realReturn.oSaleReturnDetails[index]!]) {
      one.iStockId = Number(stock.value);
      one.stockVo = { cName: stock.name };
    }
    this.update();
  });

  private readonly save = oneAtATime(async () => {
    const { page } = this;
    const saleReturn = this.document!.realReturn;
    if (!(await this.stored.mayBecome(saleReturn))) return;
    const reply = await rest.postData({
      url: router.HTTP_SALERETURN_MODIFY,
      params: { saleReturn },
      showPreloader: true,
      error: showError,
    });
    // On another code, or no reply, the page stays open with the choices still in it, so the user
    // can try again.
    if (reply?.code !== 200) return;
    toast(t('保存成功'), 'success');
    await leave(page);
  });

  view() {
    // A warehouse chosen on this page is in stockVo and so wins over the one in oStock. An empty
    // name is passed over like a missing one.
    const stock = (line: SaleReturnDetail) =>
      lineFields(line.stockVo?.cName || line.oStock?.cName || t('未选仓库'), () => this.chooseStock(line));
    return html`
      ${navbar({ title: t('修改退货单'), note: documentOwner(this.document?.saleReturn.oAgent) })}
      <div class="page-content">${this.content((opened) => this.sections.view(opened, stock))}</div>
      ${when(this.document, () => bottomButton(t('确定'), this.save))}`;
  }
}
publish({ EditReturnOrderController });
