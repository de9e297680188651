/*
 * Lists the SKUs that can be returned, page by page and by keyword, and lets the user enter a
 * quantity for each delivery of a SKU in a side panel. What is entered gathers in a map keyed by
 * delivery line, which takes precedence over the quantities already in the return. The return that
 * was passed in stays the basis until the bottom button merges the map into it, has it recomputed
 * and hands the result back to the page that asked. The SKU list, the marks for chosen goods and
 * the panel's starting values read from these same two sources.
 */
import { publish } from '../../../../app/pageLoader';
import { fetchPage } from '../../../../app/query';
import { readUnmasked } from '../../../../app/readUnmasked';
import { router } from '../../../../app/router';
import { type Page, Screen } from '../../../../app/Screen';
import { back, currentPage } from '../../../../app/views';
import type { ReturnableLine, ReturnableSku, SaleReturn, SaleReturnDetail } from '../../../../records/saleReturn';
import { specText } from '../../../../services/goods/goodsLine';
import {
  inCurrencyOf,
  masked,
  perUnit,
  price,
  suppliersShown,
  unitPriceText,
} from '../../../../services/goods/productView';
import { documentBelow, UnsavedForm } from '../../../../services/screens/UnsavedForm';
import {
  bottomButton,
  busy,
  empty,
  html,
  icon,
  type ListPage,
  navbar,
  oneAtATime,
  openSidePanel,
  PagedList,
  pagedContent,
  pagedRows,
  pickCell,
  searchBar,
  stepper,
  texts,
  toast,
} from '../../../../services/ui';
import { recompute } from '../form/draft';
import { leftOf, type PickedLine, quantitiesIn, takePicked, withSaved } from '../form/lines';

const t = texts('pages', 'chooseReturn');

/** Goods that were delivered longer ago are not taken back. */
const limitdays = 180;

/** As many rows as a phone shows, and a few more. */
const pageSize = () => (screen.height < 900 ? 10 : Math.ceil(screen.height / 65));

/** What a customer has received lately, to pick what he gives back of it. */
export class ChooseReturnController extends Screen {
  /**
   * The return as the asking page passed it, or an empty one. It serves as the fallback for
   * quantities that haven't been entered here.
   */
  private saleReturn!: SaleReturn;
  /** What it held when it was saved. */
  private saved: SaleReturnDetail[] = [];
  /** What has been entered here, by the delivery's line. */
  private picked = new Map<number, PickedLine>();
  /**
   * Keeps the picks under a key made from the page, the seller and the quantities of the return,
   * so that pageInit() can take them up again.
   */
  private readonly unsaved = new UnsavedForm<typeof this.picked>();
  private keyword = '';
  private list = new PagedList<ReturnableSku>(
    (page) => this.fetchPage(page),
    () => this.update(),
    ({ iSKUId }) => iSKUId,
  );

  /**
   * The return has to be set first, because the seller and the quantities that make up the key are
   * read from it. The search comes last, since its requests use the seller and its results are
   * filtered by the saved lines.
   */
  pageInit(page: Page) {
    const { query } = page;
    this.saleReturn = query.saleReturnInitData ?? { oSaleReturnDetails: [], oSaleReturnPrices: [] };
    this.saved = query.saved ?? [];
    // Picks that were kept for this key win over an empty start. The map itself is handed to
    // typed(), and the panel later adds to that same map instead of replacing it.
    this.picked = this.unsaved.open(documentBelow(page, this.seller, quantitiesIn(this.saleReturn))) ?? new Map();
    this.unsaved.typed(this.picked);
    this.search('');
  }

  beforeRemove(page: Page) {
    // A page other than the one this controller shows now must not close the form that belongs to
    // the current one.
    if (page === this.page) this.unsaved.close();
  }

  private search(keyword: string) {
    // Set before the restart, because fetchPage() reads the keyword from here when it builds its
    // request.
    this.keyword = keyword;
    void this.list.restart();
  }

  /** A return goes to one seller. */
  private get seller() {
    // Without a seller this is an empty object, so spreading it into the parameters adds no bizId
    // at all.
    return this.saleReturn.bizId ? { bizId: this.saleReturn.bizId } : {};
  }

  private async fetchPage(page: number): Promise<ListPage<ReturnableSku> | undefined> {
    const found = await fetchPage<ReturnableSku>({
      url: router.HTTP_SALERETURN_GETSALERETURNPRODUCTLIST,
      page,
      pageSize: pageSize(),
      params: { limitdays, cProductCodeOrName: this.keyword, ...(suppliersShown() && this.seller) },
    });
    // A SKU with nothing left still stays in the list when the saved return has lines of it, so
    // that those can be changed. If 10 rows arrive and 3 drop out here, rows has 7 and received
    // still has the 10.
    const rows = found?.rows.filter((sku) => leftOf(sku) > 0 || this.savedOf(sku).length > 0) ?? [];
    return found && { ...found, rows, received: found.rows };
  }

  private savedOf(sku: ReturnableSku): SaleReturnDetail[] {
    return this.saved.filter(({ iSKUId }) => iSKUId === sku.iSKUId);
  }

  /**
   * A quantity entered here wins even when it is an empty string, since ?? passes on only null and
   * undefined. A field that held 5 in the return and was emptied in the panel therefore reads as
   * '' and not as 5.
   */
  private quantityOf(deliveryLine: number): string {
    const line = this.saleReturn.oSaleReturnDetails.find(({ iDeliveryDetailId }) => iDeliveryDetailId === deliveryLine);
    return this.picked.get(deliveryLine)?.quantity ?? String(line?.fReturnQuantity ?? '');
  }

  private isChosen({ iSKUId }: ReturnableSku): boolean {
    // Lines of the return and lines picked here both count, as either may hold deliveries that the
    // other lacks. The quantity is then asked of quantityOf(), so a line of the return that was
    // emptied here no longer marks its SKU.
    const sources = [
      ...this.saleReturn.oSaleReturnDetails.map((line) => [line.iSKUId, line.iDeliveryDetailId] as const),
      ...[...this.picked].map(([id, { line }]) => [line.iSKUId, id] as const),
    ];
    return sources.some(([sku, id]) => sku === iSKUId && !!id && this.quantityOf(id) !== '');
  }

  private readonly openSku = oneAtATime(async (sku: ReturnableSku) => {
    // Asks for the deliveries in a single page of up to 999, as the panel shows them together and
    // doesn't load more.
    const params = { limitdays, pageIndex: 1, pageSize: 999, iSkuId: sku.iSKUId, ...this.seller };
    const found = await busy(
      readUnmasked<{ deliverys?: ReturnableLine[] }>(router.HTTP_SALERETURN_GETDELIVERYBYPRODUCT, params),
    );
    // Stops when there is no answer, or when the user has moved to another page during the
    // request, so that the panel doesn't open over that page. A null answer goes on and counts as
    // no deliveries.
    if (found === undefined || currentPage() !== this.page) return;
    const lines = withSaved(found?.deliverys ?? [], this.savedOf(sku));
    if (lines.length === 0) toast(t('该商品暂无可退数量了！'), 'tips');
    else this.enterQuantities(sku, lines);
  });

  /** Shows the deliveries of a SKU, each with a field for what is given back of it. */
  private enterQuantities(sku: ReturnableSku, lines: ReturnableLine[]) {
    // A working copy for the panel: cancelling leaves the picks untouched, and take() alone writes
    // them.
    const entered = new Map(lines.map(({ id }) => [id, this.quantityOf(id)]));
    const enter = (line: ReturnableLine, text: string) => {
      const most = leftOf(line);
      // Too large a number is cut to what is left: with 8 left, typing 12 shows the message and
      // leaves 8. An empty text counts as 0 in this comparison and is stored as it is.
      if (Number(text) > most) toast(t('最大输入值为{0}', most), 'tips');
      entered.set(line.id, Number(text) > most ? String(most) : text);
      panel.update();
    };
    const take = () => {
      // Stores each line of the panel, also those with an empty quantity. That is what lets an
      // emptied field override the quantity that the return still holds.
      for (const line of lines) this.picked.set(line.id, { line, quantity: entered.get(line.id)! });
      panel.close();
      this.update();
    };
    const row = (line: ReturnableLine) => {
      const unit = line.oSKU?.oProduct?.oUnit;
      // The unit name on the delivery line comes first, then that of the product, and with neither
      // the quantities stand alone.
      const unitName = line.cProductUnitName ?? unit?.cName ?? '';
      return html`
        <section class="card return-source">
          <b>${line.cDeliveryNo}</b>
          <span class="cell-note">
            ${t('已发货:{0}', `${line.iSendQuantity}${unitName}`)} ${t('已退货:{0}', `${line.fSaleReturnQuantity ?? 0}${unitName}`)}
          </span>
          <span class="goods-unit-price">${t('成交价:')}${price(masked(unitPriceText(line.fTransactionPrice)))}${perUnit(unitName)}</span>
          <div class="return-quantity">
            <span>${t('可退货{0}', `${leftOf(line)}${unitName}`)}</span>
            ${stepper({
              value: entered.get(line.id)!,
              unit,
              min: 0,
              max: leftOf(line),
              label: line.cDeliveryNo,
              changed: (text) => enter(line, text),
              refused: () => {
                toast(t('请输入大于0的数字'), 'tips');
                enter(line, '');
              },
            })}
          </div>
        </section>`;
    };
    const panel = openSidePanel({
      title: sku.cProductName,
      content: () => html`
        <p class="return-sku">${[sku.cProductCode, specText(sku.cSpecDescription)].filter(Boolean).join(' ')}</p>
        ${inCurrencyOf(this.saleReturn, () => lines.map(row))}`,
      buttons: () => html`
        <button class="button soft" @click=${() => panel.close()}>${t('取消')}</button>
        <button class="button" @click=${take}>${t('确定')}</button>`,
    });
  }

  private readonly submit = oneAtATime(async () => {
    const { page } = this;
    // Merges the picks into the return and waits for the recomputed result. Without one the user
    // stays here with the picks intact.
    const chosen = await recompute(takePicked(this.saleReturn, [...this.picked.values()]));
    if (!chosen || currentPage() !== page) return;
    // Closed only once there is a result to hand back, so that a failed recomputation doesn't cost
    // the user what was entered.
    this.unsaved.close();
    await back({ chooseReturnOrders: chosen });
  });

  view() {
    const row = (sku: ReturnableSku) => {
      const isChosen = this.isChosen(sku);
      const mark = isChosen ? html`<span class="tag">${t('已选')}</span>` : '';
      return pickCell(
        {
          key: sku.iSKUId,
          name: html`${sku.cProductName} ${mark}`,
          note: [sku.cProductCode, specText(sku.cSpecDescription)].filter(Boolean).join(' '),
          chosen: isChosen,
        },
        () => this.openSku(sku),
      );
    };
    return html`
      ${navbar({ title: t('选择退货商品') })}
      ${searchBar({ value: this.keyword, entered: (text) => this.search(text) })}
      ${pagedContent({
        list: this.list,
        rows: (rows) => html`
          <div class="card">${pagedRows(
            rows,
            ({ iSKUId }) => iSKUId,
            (sku) => row(sku),
          )}</div>`,
        empty: empty({ icon: icon('package-open'), text: t('啊哦，您还没有相关的可退商品信息～') }),
      })}
      ${bottomButton(t('确定'), this.submit)}`;
  }
}
publish({ ChooseReturnController });
