import { publish } from '../../../app/pageLoader';
import { orderingFor, ownAgentId, ownUserId } from '../../../app/session';
import { open } from '../../../app/views';
import type { BankAccount } from '../../../records/bankAccount';
import { accountText } from '../../../services/business/bankAccounts';
import { mayMaintain } from '../../../services/business/mayMaintain';
import { LoadedScreen } from '../../../services/screens/LoadedScreen';
import { bottomButton, empty, html, icon, navbar, texts, when } from '../../../services/ui';
import { fetchAccounts } from './accountRequests';
import { inOrder } from './accountRules';

const t = texts('pages', 'bankInfor');

/** The bank accounts from which a customer pays. */
export class BankInforController extends LoadedScreen<BankAccount[]> {
  private mayMaintain = false;

  override pageInit() {
    this.data = undefined;
    this.mayMaintain = false;
    void this.loadRights();
  }

  /** One of them may have been changed on the page that was left. */
  afterFromPageBack() {
    void this.load();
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

  view() {
    const add = () => bottomButton(t('新增银行账户'), () => open('pages/bankNew.html'));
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
      <button class="cell" @click=${() => open(`pages/bankNew.html?id=${account.id}`)}>
        ${accountText(account)}${icon('chevron-right')}
      </button>`;
  }
}
publish({ BankInforController });
