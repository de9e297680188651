import { option } from '../../../app/options';
import { publish } from '../../../app/pageLoader';
import { Screen } from '../../../app/Screen';
import { orderingFor, ownAgentId } from '../../../app/session';
import { ask, back, currentPage } from '../../../app/views';
import type { AgentInvoice } from '../../../records/agentInvoice';
import { sortDefault } from '../../../services/business/lists';
import {
  confirm,
  empty,
  html,
  icon,
  keptRecord,
  loadFailed,
  manageLink,
  navbar,
  nothing,
  once,
  searchBar,
  skeletonRows,
  texts,
  toast,
  when,
} from '../../../services/ui';
import { deleteInvoice, fetchInvoices, makeDefaultInvoice } from './invoiceRequests';
import { orderInvoice, shownInvoice } from './invoiceTexts';

const t = texts('pages', 'invoiceList');

/** What a customer has printed on his invoices: kept here, and chosen from for an order. */
export class InvoiceListPageController extends Screen {
  /** Absent until they are there. */
  private invoices?: AgentInvoice[];
  private hasFailed = false;
  private isManaging = false;
  private keyword = '';

  pageInit() {
    this.invoices = undefined;
    this.isManaging = false;
    this.keyword = '';
    void this.load();
  }

  private get agentId() {
    return this.page.query.agentId || ownAgentId();
  }

  private get isForOrder(): boolean {
    return this.page.query.isSelectModel === 'true';
  }

  private async load() {
    const { page } = this;
    this.hasFailed = false;
    this.update();
    const invoices = await fetchInvoices(this.agentId);
    if (page !== this.page) return;
    this.invoices = sortDefault(invoices) ?? this.invoices;
    this.hasFailed = !this.invoices;
    this.update();
  }

  private toggle = () => {
    this.isManaging = !this.isManaging;
    this.update();
  };

  private async edit(invoice?: AgentInvoice) {
    const { page, agentId } = this;
    if (invoice) await ask('pages/invoice.html', { invoice });
    else await ask(`pages/invoice.html${agentId ? `?agentId=${agentId}` : ''}`);
    if (page !== currentPage()) return;
    this.isManaging = false;
    await this.load();
  }

  private choose(invoice: AgentInvoice) {
    if (this.isForOrder) void back({ invoiceData: orderInvoice(invoice) });
    else void this.edit(invoice);
  }

  private makeDefault = once(async ({ id, isDefault }: AgentInvoice) => {
    if (!isDefault && (await makeDefaultInvoice(id))) await this.load();
  });

  private remove = once(async ({ id }: AgentInvoice) => {
    const buttons = { title: t('提示信息'), cancel: t('我再想想'), ok: t('立即删除') };
    if (!(await confirm(t('是否确定要删除该发票信息'), buttons)) || !(await deleteInvoice(id))) return;
    toast(t('删除成功'), 'success');
    await this.load();
  });

  view() {
    const mayManage = option('ALLOWMODIFYINVOICE');
    const typed = (text: string) => {
      this.keyword = text;
      this.update();
    };
    return html`
      ${navbar({
        title: t('发票列表'),
        note: orderingFor(),
        right: mayManage ? manageLink(this.isManaging, this.toggle) : nothing,
      })}
      ${searchBar({ value: this.keyword, typed })}
      <div class="page-content">${this.list()}</div>
      ${when(
        mayManage,
        () => html`
          <div class="bottom-bar">
            <button class="button wide" @click=${() => this.edit()}>${t('新建发票')}</button>
          </div>`,
      )}`;
  }

  private list() {
    const { invoices, keyword } = this;
    if (this.hasFailed) return loadFailed(() => this.load());
    if (!invoices) return skeletonRows();
    const rows = invoices.map((invoice) => ({ invoice, ...shownInvoice(invoice) }));
    const found = rows.filter(({ invoice, name, type, notes }) =>
      [name, type, invoice.isDefault ? t('默认') : '', ...notes].some((text) => text.includes(keyword)),
    );
    if (found.length > 0) return found.map((row) => this.row(row));
    return empty({ icon: icon('receipt-text'), text: t('啊哦，您还没有相关的发票信息～') });
  }

  private row({ invoice, name, type, notes }: ReturnType<typeof shownInvoice> & { invoice: AgentInvoice }) {
    const isDefault = !!invoice.isDefault;
    return keptRecord({
      text: html`
        <b>${name}</b> ${when(type, () => html`<span class="cell-note">${type}</span>`)}
        <span class="cell-note pick-note">
          ${when(isDefault, () => html`<span class="tag">${t('默认')}</span>`)} ${notes.join(' · ')}
        </span>`,
      isMarked: this.isForOrder && !this.isManaging && invoice.id === Number(this.page.query.invoiceId),
      choose: this.isManaging ? undefined : () => this.choose(invoice),
      tools: this.isManaging
        ? {
            isDefault,
            makeDefault: () => void this.makeDefault(invoice),
            edit: () => void this.edit(invoice),
            remove: () => void this.remove(invoice),
          }
        : undefined,
    });
  }
}
publish({ InvoiceListPageController });
