/*
 * Lists a customer's invoice profiles either to manage them or, if the page was opened with
 * `isSelectModel`, to choose one for an order. In the second case a tap hands the profile back,
 * and leaving without a tap does so only if the order's own profile was changed meanwhile. `edit`
 * collects what this comparison needs in `before` and `saved`.
 */
import { option } from '../../../app/options';
import { publish } from '../../../app/pageLoader';
import { ownAgentId } from '../../../app/session';
import { ask, back } from '../../../app/views';
import type { AgentInvoice } from '../../../records/agentInvoice';
import { defaultTag, KeptRecordsScreen } from '../../../services/screens/KeptRecordsScreen';
import { confirm, html, icon, oneAtATime, readAgain, texts, toast, when } from '../../../services/ui';
import { deleteInvoice, fetchInvoices, makeDefaultInvoice } from './invoiceRequests';
import { orderInvoice, saysTheSame, shownInvoice } from './invoiceTexts';

const t = texts('pages', 'invoiceListPage');

/** What a customer has printed on his invoices: kept here, and chosen from for an order. */
export class InvoiceListPageController extends KeptRecordsScreen<AgentInvoice> {
  /** The order's own profile: as it was before the user opened it here, and as he has saved it. */
  private before?: AgentInvoice;
  /**
   * Stands in for the list's row while the list is being read again.
   */
  private saved?: AgentInvoice;

  override pageInit() {
    this.before = undefined;
    this.saved = undefined;
    super.pageInit();
  }

  protected get mayManage(): boolean {
    return !!option('ALLOWMODIFYINVOICE');
  }

  private get agentId() {
    // An empty id in the address falls back to the user's own as well.
    return this.page.query.agentId || ownAgentId();
  }

  /** Whoever has corrected a profile chooses it as it is now. */
  override afterFromPageBack() {
    // Only the profile page can have changed a row. Without the old rows, `leave` relies on
    // `saved`.
    if (this.page.fromPage?.name === 'invoice') this.data = undefined;
    super.afterFromPageBack();
  }

  protected fetch = () => fetchInvoices(this.agentId);

  private get isForOrder(): boolean {
    return this.page.query.isSelectModel === 'true';
  }

  /**
   * The address holds text, hence `Number`. A missing id becomes NaN, which equals no profile's
   * id.
   */
  private isInUse = ({ id }: AgentInvoice): boolean => this.isForOrder && id === Number(this.page.query.invoiceId);

  /** Without a tap the order keeps its profile, with what has been corrected in it. */
  protected override leave = () => {
    const { before } = this;
    // The list may not have been read again yet.
    const now = this.data ? this.data.find(this.isInUse) : this.saved;
    // If the order's profile was never opened, `before` is missing; if it was deleted, `now` is.
    // Nothing is handed back in either case.
    const isCorrected = before && now && !saysTheSame(before, now);
    void back(isCorrected ? { invoiceData: orderInvoice(now) } : undefined);
  };

  protected async edit(invoice?: AgentInvoice) {
    const { agentId } = this;
    if (!invoice) {
      await ask(`pages/invoice.html${agentId ? `?agentId=${agentId}` : ''}`);
      return;
    }
    const isInUse = this.isInUse(invoice);
    // Keeps the first state over several corrections. If a name goes from A to B and then to C,
    // `leave` compares A with C.
    if (isInUse) this.before ??= invoice;
    const result = await ask<{ invoice?: AgentInvoice }>('pages/invoice.html', { invoice, agentId });
    if (isInUse && result?.invoice) this.saved = result.invoice;
  }

  protected makeDefault = oneAtATime(async ({ id, isDefault }: AgentInvoice) => {
    // The present default isn't sent again.
    if (!isDefault && (await makeDefaultInvoice(id))) await readAgain(this.load());
  });

  protected remove = oneAtATime(async ({ id }: AgentInvoice) => {
    const buttons = { cancel: t('我再想想'), ok: t('立即删除') };
    if (!(await confirm(t('是否确定要删除该发票信息'), buttons))) return;
    if (await deleteInvoice(id)) toast(t('删除成功'), 'success');
    // Read again even if the deletion failed, so that the list shows what the server has.
    await readAgain(this.load());
  });

  protected words() {
    return {
      title: t('发票列表'),
      add: t('新建发票'),
      icon: icon('receipt-text'),
      none: t('啊哦，您还没有相关的发票信息～'),
      notFound: t('没有找到相关发票'),
    };
  }

  protected textsOf(invoice: AgentInvoice) {
    const { name, type, notes } = shownInvoice(invoice);
    return [name, type, ...notes];
  }

  protected row(invoice: AgentInvoice) {
    const { name, type, notes } = shownInvoice(invoice);
    return {
      text: html`
        <b>${name}</b> ${when(type, () => html`<span class="cell-note">${type}</span>`)}
        <span class="cell-note pick-note">${defaultTag(invoice)} ${notes.join(' · ')}</span>`,
      isMarked: this.isInUse(invoice),
      // Hands back the same form as `leave` does, so the order gets one kind of answer.
      choose: () => void (this.isForOrder ? back({ invoiceData: orderInvoice(invoice) }) : this.edit(invoice)),
    };
  }
}
publish({ InvoiceListPageController });
