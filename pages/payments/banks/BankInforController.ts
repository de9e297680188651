import { publish } from '../../../app/pageLoader';
import type { Page } from '../../../app/Screen';
import { orderingFor, ownAgentId, ownUserId } from '../../../app/session';
import { ask, currentPage } from '../../../app/views';
import type { BankAccount } from '../../../records/bankAccount';
import { accountText } from '../../../services/business/bankAccounts';
import { LoadedScreen } from '../../../services/business/LoadedScreen';
import { mayMaintain } from '../../../services/business/mayMaintain';
import { bottomButton, empty, html, icon, navbar, texts, when } from '../../../services/ui';
import { fetchAccounts } from './accountRequests';
import { inOrder } from './accountRules';

const t = texts('pages', 'bankInfor');

/** The bank accounts from which a customer pays. */
export class BankInforController extends LoadedScreen<BankAccount[]> {
  private mayMaintain = false;

  override pageInit(page: Page) {
    this.mayMaintain = false;
    super.pageInit(page);
    void this.loadRights();
  }

  protected async read() {
    const accounts = await fetchAccounts(ownAgentId() ?? '', ownUserId());
    return accounts && inOrder(accounts);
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
    const add = () => bottomButton(t('新增银行账户'), () => this.edit());
    return html`
      ${navbar({ title: t('银行账户信息'), note: orderingFor() })}
      <div class="page-content">${this.content((accounts) => this.list(accounts))}</div>
      ${when(this.mayMaintain, add)}`;
  }

  private list(accounts: BankAccount[]) {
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
