/*
 * Shows one return of goods and carries out what its buttons ask for. `read` fetches the return
 * together with the definitions of the tenant's own fields and wraps both in an `OpenedReturn`,
 * which also settles the user's side and rights. `view` draws that record through
 * `ReturnSections`, and `bar` offers the buttons that status, side and rights allow. A tap on one
 * goes to `run`, which sends the matching request or opens the matching page.
 */
import { publish } from '../../../../app/pageLoader';
import { unmasked } from '../../../../app/reply';
import { rest } from '../../../../app/rest';
import { router } from '../../../../app/router';
import { ownAgentId } from '../../../../app/session';
import { ask, open } from '../../../../app/views';
import type { SaleReturn } from '../../../../records/saleReturn';
import type { Unmasked } from '../../../../records/shown';
import { actionBar } from '../../../../services/documents/actionBar';
import { amountsText } from '../../../../services/documents/amountsText';
import { chooseOwnStock } from '../../../../services/documents/chooseOwnStock';
import { DocumentScreen } from '../../../../services/documents/DocumentScreen';
import { documentOwner } from '../../../../services/documents/orderParts';
import { readDefinitions } from '../../../../services/documents/readDefinitions';
import { storedKinds } from '../../../../services/documents/storedKinds';
import { html, navbar, oneAtATime, texts, when } from '../../../../services/ui';
import { OpenedReturn } from './openedReturn';
import { ReturnSections } from './ReturnSections';
import { type ReturnAction, returnButtons } from './returnButtons';
import { returnHead } from './returnView';

const t = texts('pages', 'orderCancelInfo');

/**
 * Both values come from `realReturn`, which has the true prices; in the shown return they may be
 * masked. Only approving and confirming receipt pass them along.
 */
const agreed = ({ realReturn }: OpenedReturn) => [
  realReturn.fPayMoney,
  amountsText(storedKinds.saleReturn, realReturn),
];

/** Goods that a customer gives back, for him and for his supplier. */
export class OrderCancelInfoController extends DocumentScreen<OpenedReturn> {
  private sections!: ReturnSections;

  protected override get record() {
    return this.document?.saleReturn;
  }

  /**
   * `read` and `view` both use the sections, so these must exist before the base class starts its
   * own work.
   */
  override pageInit() {
    this.sections = new ReturnSections(() => this.update());
    super.pageInit();
  }

  /**
   * Answers undefined when one of the two requests brought nothing, and null when the server
   * replied but had no such return. The base class gets the two cases apart, so keep them
   * distinct.
   */
  protected async read() {
    const { oid, fromCorp } = this.page.query;
    const [found, definitions] = await Promise.all([
      rest.getJSON<SaleReturn | null>({
        url: router.HTTP_SALERETURN_GETSALERETURNBYSALERETURNNO,
        params: { cSaleReturnNo: oid },
        isAwaited: true,
        error: this.refused,
      }),
      readDefinitions(router.HTTP_SALERETURN_DEFINES),
    ]);
    if (!found || !definitions) return undefined;
    if (!found.data) return null;
    // Not awaited: the return can be drawn before the carrier has answered, and the sections ask
    // for a redraw when it has.
    this.sections.follow(found.data);
    return new OpenedReturn(found.data, unmasked(found)!, definitions, fromCorp);
  }

  /**
   * The document is read at the tap, so after a reload the actions work on the new record. The
   * non-null assertion holds because the buttons are drawn only once a document is there.
   */
  private readonly run = oneAtATime(async (kind: ReturnAction) => {
    const { saleReturn, realReturn } = this.document!;
    // `bizId` goes into an address below; the default keeps the word "undefined" out of it.
    const { cSaleReturnNo, bizId = '' } = saleReturn;
    const params = { cSaleReturnNo };
    // Typed as a full record, so a new `ReturnAction` without an entry here does not compile.
    const actions: Record<ReturnAction, () => unknown> = {
      reject: () =>
        this.reject((opposeMemo) => ({ url: router.HTTP_SALERETURN_OPPOSE, params: { ...params, opposeMemo } })),
      check: () =>
        this.act({
          url: router.HTTP_SALERETURN_APPROVE,
          params: { ...params, feedbackMemo: '' },
          done: t('审批成功'),
          agreed,
        }),
      edit: () => open(`pages/newReturnOrder.html?type=edit&cSaleReturnNo=${cSaleReturnNo}`, {}, { replace: true }),
      delete: () =>
        this.act({
          question: t('是否确定要删除此条退货单信息？'),
          url: router.HTTP_SALERETURN_DEL,
          params,
          done: t('删除成功'),
        }),
      confirmBack: () => this.act({ url: router.HTTP_SALERETURN_CONFIRMBACK, params, done: t('回退成功') }),
      logistics: async () => {
        const address = `pages/addLogisticsInfo.html?type=saleReturn&cSaleReturnNo=${cSaleReturnNo}&bizId=${bizId}`;
        // What is entered there is written into the return.
        await ask(address, { orderDetail: realReturn satisfies Unmasked });
        // `follow` drops the old tracking before it first waits, so the update below draws the new
        // waybill without the old one's whereabouts.
        this.sections.follow(realReturn);
        this.update();
      },
      return: () => this.sendBack(saleReturn),
      confirm: () => this.act({ url: router.HTTP_SALERETURN_CONFIRM, params, done: t('确认收货成功'), agreed }),
    };
    await actions[kind]();
  });

  /** The goods leave. A customer with a stock of his own says from where. */
  private async sendBack({ cSaleReturnNo, agent, oAgent }: SaleReturn) {
    // The first id that is not null or undefined counts; the user's own agent is asked for only
    // when the return names none.
    const stock = await chooseOwnStock(agent ?? oAgent?.id ?? ownAgentId() ?? 0);
    // Without a choice nothing is sent, and the return stays as it is.
    if (!stock) return;
    await this.act({ url: router.HTTP_SALERETURN_BACK, params: { cSaleReturnNo, ...stock }, done: t('退货成功') });
  }

  view() {
    const { document, sections } = this;
    return html`
      ${navbar({ title: t('退货单详情'), note: documentOwner(document?.saleReturn.oAgent) })}
      <div class="page-content">
        ${this.content((opened) => html`${returnHead(opened.saleReturn)} ${sections.view(opened)}`)}
      </div>
      ${when(document && this.page.query.nobutton !== 'true', () => this.bar(document!))}`;
  }

  /**
   * The side here is the one from which the user deals with the return, which `fromCorp` can turn
   * from company into customer.
   */
  private bar({ saleReturn, side, rights }: OpenedReturn) {
    return actionBar(returnButtons(saleReturn.cSaleReturnStatus, side, rights), this.run);
  }
}
publish({ OrderCancelInfoController });
