/*
 * Lets the user write a new return or change a stored one, from the first read to the save.
 * pageInit either takes up unsaved work or has load read the return and its definitions; both ways
 * end in begin, which builds the draft and the head and goods parts that draw and edit it. The
 * callback given to the draft notes the state as unsaved and redraws the screen. Saving keeps a
 * fixed order: check the input, let the server work out the rebates where needed, convert, ask
 * whether the stored return may become this one, send, leave.
 */
import { option } from '../../../../app/options';
import { publish } from '../../../../app/pageLoader';
import { readUnmasked } from '../../../../app/readUnmasked';
import { router } from '../../../../app/router';
import { type Page, Screen } from '../../../../app/Screen';
import { isStaff, orderingFor, pricesHidden, session, sideInUse, tradeInUse } from '../../../../app/session';
import { settings } from '../../../../app/settings';
import { leave } from '../../../../app/views';
import type { Attachment } from '../../../../records/attachment';
import type { OrderDefinitions } from '../../../../records/defines';
import { numberIn } from '../../../../records/quantityPair';
import type { SaleReturn, SaleReturnDetail } from '../../../../records/saleReturn';
import { filesRow } from '../../../../services/documents/filesRow';
import { remarkField } from '../../../../services/documents/memos';
import { totalRow } from '../../../../services/documents/orderParts';
import { readDefinitions } from '../../../../services/documents/readDefinitions';
import { StoredDocument } from '../../../../services/documents/StoredDocument';
import { storedKinds } from '../../../../services/documents/storedKinds';
import { UnsavedDocument } from '../../../../services/documents/UnsavedDocument';
import { inCurrencyOf, masked } from '../../../../services/goods/productView';
import { totalBar } from '../../../../services/goods/totalBar';
import {
  html,
  ignoreSecondTap,
  loadFailed,
  navbar,
  oneAtATime,
  showProblem,
  skeletonRows,
  texts,
  toast,
  when,
} from '../../../../services/ui';
import { mayHaveRebates } from './amounts';
import { type DefineRules, withDefines } from './defines';
import { ReturnDraft, recompute } from './draft';
import { openReturn, removeLines } from './lines';
import { ReturnGoods } from './ReturnGoods';
import { ReturnHead } from './ReturnHead';
import { ReturnSubmission } from './ReturnSubmission';
import { amountsOf, problemOf, toSave } from './saving';
import { firstSeller, organisationFields } from './sellers';

const t = texts('pages', 'newReturnOrder');

/**
 * Kept together because begin sets up the whole form from these three, whether they come from the
 * server or from unsaved work.
 */
interface Written {
  saleReturn: SaleReturn;
  /** The lines that the server knows of it. */
  saved: SaleReturnDetail[];
  definitions: OrderDefinitions;
}

/** Goods that are given back: a new return, or one that the supplier hasn't looked at yet. */
export class NewReturnOrderController extends Screen {
  private draft!: ReturnDraft;
  private readonly unsaved = new UnsavedDocument<Written>();
  private readonly stored = new StoredDocument(storedKinds.saleReturn);
  private state: 'loading' | 'failed' | 'open' = 'loading';
  /** The user has tried to save it without. */
  private lacksReason = false;
  private rules!: DefineRules;
  private head!: ReturnHead;
  private goods!: ReturnGoods;
  private submission!: ReturnSubmission;

  /**
   * The first redraw comes from load, before begin has made a draft, hence the optional access in
   * spite of the field's type.
   */
  override update() {
    inCurrencyOf(this.draft?.saleReturn, () => super.update());
  }

  private get isNew(): boolean {
    return this.page.query.type !== 'edit';
  }

  private get hasRebates(): boolean {
    return settings.runtime.env !== 'q9x';
  }

  pageInit() {
    // A stored return passes false here; load asks for its unsaved version later, once there is an
    // answer from the server to begin from.
    const unsaved = this.unsaved.open(this.isNew && tradeInUse());
    if (unsaved) {
      this.begin(unsaved);
      return;
    }
    // Taking up unsaved work returns before this line, so the submission that the controller
    // already holds then stays in place.
    this.submission = new ReturnSubmission();
    void this.load();
  }

  beforeRemove(page: Page) {
    // The removal of another page must not close the unsaved work of the one that is shown now.
    if (page === this.page) this.unsaved.close();
  }

  private async load() {
    const { page } = this;
    this.state = 'loading';
    this.update();
    const [sent, definitions] = await Promise.all([this.read(), readDefinitions(router.HTTP_SALERETURN_DEFINES)]);
    // The controller may have moved on to another page during the two reads. Going on would
    // replace that page's draft with the return of the old one.
    if (page !== this.page) return;
    if (sent && definitions) {
      const saleReturn = openReturn(sent);
      // For a stored return this may yield an earlier unsaved version, which brings its own saved
      // lines and definitions. It isn't marked as worked out below, so that saving can still ask
      // the server for its amounts.
      const left = this.isNew ? undefined : this.unsaved.begin(sent);
      this.begin(left ?? { saleReturn, saved: this.isNew ? [] : saleReturn.oSaleReturnDetails, definitions });
      if (!left) this.draft.setWorkedOut();
    } else this.state = 'failed';
    this.update();
  }

  private async read(): Promise<SaleReturn | null | undefined> {
    const { query } = this.page;
    const saleReturn = this.isNew
      ? await this.readNew()
      : await this.stored.read<SaleReturn>(router.HTTP_SALERETURN_GETSALERETURNBYSALERETURNNO, {
          cSaleReturnNo: query.cSaleReturnNo,
        });
    // An empty answer passes through unchanged, and load turns it into the failed state.
    return saleReturn && { ...saleReturn, cOrderNo: saleReturn.cOrderNo || query.oid };
  }

  /**
   * Finds out for which seller and organisation to ask for a blank return. The first seller is
   * looked up only if there is a choice of sellers, no order to start from and no manager's
   * relation that names one.
   */
  private async readNew(): Promise<SaleReturn | null | undefined> {
    const { oid = '', bizId } = this.page.query;
    const { isShowOrgs, isMultBiz } = session.context ?? {};
    const hasSellers = isShowOrgs || (isMultBiz && !isStaff());
    const isOpen = hasSellers && !oid;
    // A manager orders for a customer of one seller: the return is for that one.
    const relation = session.isAgentOrder ? session.insteadAgent : undefined;
    const first = isOpen && !relation ? await firstSeller() : {};
    // A lookup without result ends in the failed state. The empty object of the other cases passes
    // and leaves seller and organisation undefined.
    if (!first) return undefined;
    const { seller, organisation } = first;
    // Later entries win: with bizId 12 in the query and a relation for seller 7, the request
    // carries 7. Spreading false or undefined adds nothing, so without sellers or a relation
    // neither key is sent.
    const wanted = {
      ...(hasSellers && { bizId: bizId || seller?.id }),
      ...(isOpen && { salesOrgId: organisation?.id ?? relation?.orgId }),
      ...(relation && { bizId: relation.bizId }),
    };
    const blank = await readUnmasked<SaleReturn>(router.HTTP_SALERETURN_GETNEWSALERETURN, { cOrderNo: oid, ...wanted });
    // The blank's own seller number and source type go before the ones worked out here.
    // Number(undefined) is NaN, which the || turns into undefined, so an unknown seller isn't kept
    // as NaN.
    return (
      blank && {
        ...blank,
        bizId: blank.bizId ?? (Number(wanted.bizId) || undefined),
        cSaleReturnSourceType: blank.cSaleReturnSourceType ?? 'DELIVERYEND',
        ...(seller && { bizName: seller.name, merchant: { name: seller.name, bizType: seller.bizType } }),
        ...(organisation && organisationFields(organisation)),
      }
    );
  }

  private begin({ saleReturn, saved, definitions }: Written) {
    // The callback refers to the constant that is being assigned, so the constructor must not call
    // it itself. Once a later begin has replaced the draft, edits of the old one no longer
    // overwrite the unsaved work.
    const draft = new ReturnDraft(saleReturn, saved, () => {
      if (draft === this.draft) this.unsaved.typed({ saleReturn: draft.saleReturn, saved, definitions });
      this.update();
    });
    this.draft = draft;
    this.state = 'open';
    this.lacksReason = false;
    this.rules = {
      ...definitions,
      side: sideInUse(),
      hasStocks: !!option('OPENSTOCK'),
    };
    // Head and goods hold on to the draft and rules they are given, so both have to be made anew
    // with each draft.
    this.head = new ReturnHead(draft, this.rules);
    this.goods = new ReturnGoods(draft, this.rules, this.hasRebates, () => this.update());
  }

  /** The rebates of other goods are others: the server works them out, and the user sees what comes back now. */
  private async isWorkedOut(): Promise<boolean> {
    // True lets save go on; false stops it, either because there is no usable reply or because the
    // user has to look at changed amounts first.
    const { draft, hasRebates } = this;
    const { saleReturn } = draft;
    if (draft.isWorkedOut || !hasRebates || !mayHaveRebates(saleReturn)) return true;
    // Goods of which nothing comes back keep their rebates: their quantity may be raised again.
    const none = saleReturn.oSaleReturnDetails.filter(({ fReturnQuantity }) => numberIn(fReturnQuantity) === 0);
    // The lines are left out of the request only: the result below is built from the full return,
    // so they stay in the form.
    const reply = await recompute(removeLines(saleReturn, new Set(none.map(({ idkey }) => idkey))));
    if (!reply || draft !== this.draft) return false;
    // Its lines may lack what the user has written, or count a return whose answer got lost.
    const blocks = new Map(reply.oSaleReturnPrices.map((block) => [block.cVoucherNo, block]));
    // Only the price blocks come from the reply, matched by voucher number and laid over the
    // present ones. A block that the reply lacks stays as it was.
    const computed: SaleReturn = {
      ...saleReturn,
      oSaleReturnPrices: saleReturn.oSaleReturnPrices.map((block) => ({ ...block, ...blocks.get(block.cVoucherNo) })),
    };
    // Joins the totals into one text for comparing. If two of them go from 100 and 90 to 100 and
    // 85, '100,90' and '100,85' differ, and the user has to tap again.
    const amounts = (one: SaleReturn) => Object.values(amountsOf(one, hasRebates).total).join();
    draft.take(computed);
    // Without visible prices there is nothing to check, so changed amounts don't hold up the save.
    if (pricesHidden() || amounts(computed) === amounts(saleReturn)) return true;
    toast(t('退货金额已重新计算，请核对后再提交'), 'tips');
    ignoreSecondTap();
    return false;
  }

  private readonly save = oneAtATime(async () => {
    const { page, submission } = this;
    const { saleReturn } = this.draft;
    const problem = problemOf(saleReturn, !!session.context?.isShowOrgs);
    // The reason is asked for only when nothing else is wrong, and one of nothing but spaces
    // counts as missing.
    this.lacksReason = !problem && !saleReturn.cReasonMark?.trim();
    if (problem || this.lacksReason) {
      this.update();
      showProblem(problem ?? t('请输入退货理由'), page.container);
      return;
    }
    if (!(await this.isWorkedOut())) return;
    // The draft is read again because isWorkedOut may have put new amounts into it; the constant
    // from before the wait would still hold the old ones.
    const written = toSave(withDefines(this.draft.saleReturn, this.rules), this.hasRebates);
    // Nothing is sent without consent to the change, and the page is left only after a successful
    // send. Otherwise the form stays open with what was written.
    if (!(await this.stored.mayBecome(written)) || !(await submission.send(written))) return;
    await leave(page);
  });

  view() {
    // Head and goods exist from begin on, so the form and the lower bar are drawn in the open
    // state alone.
    const { state } = this;
    const content = () => {
      if (state === 'failed') return loadFailed(() => this.load());
      return state === 'open' ? this.form() : skeletonRows();
    };
    return html`
      ${navbar({ title: this.isNew ? t('新增退货单') : t('修改退货单'), note: orderingFor() })}
      <div class="page-content">${content()}</div>
      ${when(state === 'open', () => this.goods.bar() ?? this.bar())}`;
  }

  private form() {
    return html`${this.head.view()} ${this.goods.view()} ${this.papers()} ${this.totals()}`;
  }

  private papers() {
    const { draft } = this;
    const { oAttachments = [], cReasonMark = '' } = draft.saleReturn;
    // Both setters build on the return that the draft hands them, not on the one drawn here, so
    // that one edit doesn't undo another made since.
    const setFiles = (files: Attachment[]) => draft.edit((saleReturn) => ({ ...saleReturn, oAttachments: files }));
    const changed = (text: string) => draft.edit((saleReturn) => ({ ...saleReturn, cReasonMark: text }));
    return html`
      <section class="card">
        ${filesRow(oAttachments, 'saleReturn', setFiles)}
        ${remarkField({ label: t('退货原因'), text: cReasonMark, changed, required: true, missing: this.lacksReason })}
      </section>`;
  }

  private totals() {
    const { saleReturn } = this.draft;
    const { total } = amountsOf(saleReturn, this.hasRebates);
    const hasSource = saleReturn.cSaleReturnSourceType !== 'NONE';
    return html`
      <dl class="card order-totals">
        ${when(hasSource && this.hasRebates, () => [
          totalRow(t('整单返利'), '-', masked(total.fRebateToOrderMoney)),
          totalRow(t('抵现返利'), '-', masked(total.fRebateToCashMoney)),
        ])}
        ${totalRow(t('合计金额'), '', masked(total.fTotalMoney))}
      </dl>`;
  }

  private bar() {
    const { saleReturn } = this.draft;
    const { total } = amountsOf(saleReturn, this.hasRebates);
    // The source changes only the label: the amount is the one to be paid back in both cases.
    const hasSource = saleReturn.cSaleReturnSourceType !== 'NONE';
    return totalBar({
      label: hasSource ? t('实退金额:') : t('合计金额:'),
      amount: total.fPayMoney,
      button: { text: t('确定'), tapped: this.save },
    });
  }
}
publish({ NewReturnOrderController });
