import { publish } from '../../../app/pageLoader';
import { Screen } from '../../../app/Screen';
import { orderingFor, ownAgentId, ownUserId } from '../../../app/session';
import { ask, currentPage } from '../../../app/views';
import type { BankAccount } from '../../../records/bankAccount';
import { accountText } from '../../../services/business/bankAccounts';
import { mayMaintain } from '../../../services/business/mayMaintain';
import { empty, html, icon, loadFailed, navbar, skeletonRows, texts, when } from '../../../services/ui';
import { fetchAccounts } from './accountRequests';
import { inOrder } from './accountRules';

const t = texts('pages', 'bankInfor');

/** The bank accounts from which a customer pays. */
export class BankInforController extends Screen {
  /** Absent until they are there. */
  private accounts?: BankAccount[];
  private hasFailed = false;
  private mayMaintain = false;

  pageInit() {
    this.accounts = undefined;
    this.mayMaintain = false;
    void this.load();
    void this.loadRights();
  }

  private async load() {
    const { page } = this;
    this.hasFailed = false;
    this.update();
    const accounts = await fetchAccounts(ownAgentId() ?? '', ownUserId());
    if (page !== this.page) return;
    if (accounts) this.accounts = inOrder(accounts);
    this.hasFailed = !this.accounts;
    this.update();
  }

  private async loadRights() {
    const { page } = this;
    const may = await mayMaintain();
    if (page !== this.page) return;
    this.mayMaintain = may;
    this.update();
  }

  private async edit(query = '') {
    const { page } = this;
    await ask(`pages/bankNew.html${query}`);
    if (page === currentPage()) await this.load();
  }

  view() {
    const add = () => html`
      <div class="bottom-bar">
        <button class="button wide" @click=${() => this.edit()}>${t('新增银行账户')}</button>
      </div>`;
    return html`
      ${navbar({ title: t('银行账户信息'), note: orderingFor() })}
      <div class="page-content">${this.list()}</div>
      ${when(this.mayMaintain, add)}`;
  }

  private list() {
    const { accounts } = this;
    if (this.hasFailed) return loadFailed(() => this.load());
    if (!accounts) return skeletonRows();
    if (accounts.length === 0) return empty({ icon: icon('landmark'), text: t('您还没有银行账户') });
    return html`<section class="card">${accounts.map((account) => this.row(account))}</section>`;
  }

  private row(account: BankAccount) {
    return html`
      <button class="cell" @click=${() => this.edit(`?id=${account.id}`)}>
        ${accountText(account)}${icon('chevron-right')}
      </button>`;
  }
}
publish({ BankInforController });
