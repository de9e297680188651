import { publish } from '../../../../app/pageLoader';
import { rest } from '../../../../app/rest';
import { router } from '../../../../app/router';
import { Screen } from '../../../../app/Screen';
import { orderingFor } from '../../../../app/session';
import { back, currentPage } from '../../../../app/views';
import type { OrderDefinitions } from '../../../../records/defines';
import type { SaleReturn } from '../../../../records/saleReturn';
import { actionBar } from '../../../../services/documents/actionBar';
import { infoRow, moreRow } from '../../../../services/documents/orderParts';
import { html, loadFailed, navbar, nothing, showError, skeletonRows, texts, when } from '../../../../services/ui';
import { OpenedReturn } from './openedReturn';
import { ReturnActions } from './ReturnActions';
import { ReturnLogistics } from './ReturnLogistics';
import { returnButtons } from './returnButtons';
import { definedRow, returnAmounts, returnGoods, returnHead, returnPapers } from './returnView';

const t = texts('pages', 'orderCancelInfo');

/** Goods that a customer gives back, for him and for his supplier. */
export class OrderCancelInfoController extends Screen {
  opened!: OpenedReturn;
  private state: 'loading' | 'failed' | 'open' = 'loading';
  private isUnfolded = false;
  private folded = new Set<string>();
  private logistics!: ReturnLogistics;
  private actions!: ReturnActions;

  pageInit() {
    this.isUnfolded = false;
    this.folded = new Set();
    this.logistics = new ReturnLogistics(() => this.update());
    this.actions = new ReturnActions(this);
    void this.load();
  }

  private async load() {
    const { page } = this;
    this.state = 'loading';
    this.update();
    await this.reload();
    if (page !== this.page || this.state !== 'loading') return;
    this.state = 'failed';
    this.update();
  }

  async reload() {
    const { page } = this;
    const { oid, fromCorp } = page.query;
    const [found, definitions] = await Promise.all([
      rest.getJSON<SaleReturn | null>({
        url: router.HTTP_SALERETURN_GETSALERETURNBYSALERETURNNO,
        params: { cSaleReturnNo: oid },
        isAwaited: true,
        error: showError,
      }),
      rest.getJSON<Partial<OrderDefinitions> | null>({
        url: router.HTTP_SALERETURN_DEFINES,
        isAwaited: true,
        error: showError,
      }),
    ]);
    if (!found?.data || !definitions || page !== this.page) return;
    const { header = [], body = [] } = definitions.data ?? {};
    this.opened = new OpenedReturn(found.data, found.oldData?.data ?? found.data, { header, body }, fromCorp);
    this.state = 'open';
    this.update();
    void this.logistics.load(found.data);
  }

  leave() {
    if (currentPage() === this.page) void back();
  }

  view() {
    const { state } = this;
    const content = () => {
      if (state === 'failed') return loadFailed(() => this.load());
      return state === 'open' ? this.saleReturn() : skeletonRows();
    };
    return html`
      ${navbar({ title: t('退货单详情'), note: orderingFor() })}
      <div class="page-content">${content()}</div>
      ${when(state === 'open', () => this.bar())}`;
  }

  private saleReturn() {
    const { opened, folded } = this;
    const { saleReturn } = opened;
    const fold = (key: string) => {
      if (!folded.delete(key)) folded.add(key);
      this.update();
    };
    return html`
      ${returnHead(saleReturn)} ${this.information()} ${returnGoods(opened, { folded, fold })}
      ${returnPapers(saleReturn)} ${returnAmounts(opened)}`;
  }

  private information() {
    const { opened, isUnfolded, logistics } = this;
    const { saleReturn, realReturn, isCorpUser, hasSource } = opened;
    const { cReceiver, cReceiveMobile, cReceiveAddress, cReceiveZipCode, merchant } = saleReturn;
    const toggle = () => {
      this.isUnfolded = !isUnfolded;
      this.update();
    };
    return html`
      <section class="card">
        ${infoRow(html`<b>${cReceiver}</b> <span class="order-aside">${cReceiveMobile}</span>`, [
          [cReceiveAddress, cReceiveZipCode].filter(Boolean).join(' '),
        ])}
        ${when(isCorpUser && merchant?.name, () => infoRow(merchant!.name!, []))}
        ${when(isUnfolded, () => [
          infoRow(hasSource ? t('已发货退货') : t('无来源退货'), []),
          logistics.view(realReturn),
          definedRow(opened),
        ])}
        ${moreRow(isUnfolded, toggle)}
      </section>`;
  }

  private bar() {
    if (this.page.query.nobutton === 'true') return nothing;
    const { opened, actions } = this;
    const buttons = returnButtons(opened.saleReturn.cSaleReturnStatus, opened.side, opened.rights);
    return actionBar(
      buttons.map((button) => ({ ...button, disabled: button.kind === actions.running })),
      actions.run,
    );
  }
}
publish({ OrderCancelInfoController });
