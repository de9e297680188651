import { publish } from '../../app/pageLoader';
import { fetchRows } from '../../app/query';
import { router } from '../../app/router';
import { Screen } from '../../app/Screen';
import { session } from '../../app/session';
import { open } from '../../app/views';
import { type BankAccount, byLogo } from '../../records/bankAccount';
import { accountText } from '../../services/business/bankAccounts';
import { empty, html, icon, loadFailed, navbar, skeletonRows, texts } from '../../services/ui';

const t = texts('corpPages', 'corpBankInfo');

/** Where the company takes its money. */
export class CorpBankInfoController extends Screen {
  /** Absent until they are there. */
  private accounts?: BankAccount[];
  private hasFailed = false;

  pageInit() {
    this.accounts = undefined;
    void this.load();
  }

  private async load() {
    const { page } = this;
    this.hasFailed = false;
    this.update();
    const accounts = await fetchRows<BankAccount>({
      url: router.HTTP_AGENT_GETCORPRATIONFINNACIALLIST,
      params: { bizId: session.context?.bizId },
    });
    if (page !== this.page) return;
    this.accounts = accounts && byLogo(accounts.filter(({ bank }) => bank));
    this.hasFailed = !accounts;
    this.update();
  }

  view() {
    return html`
      ${navbar({ title: t('银行信息') })}
      <div class="page-content">${this.list()}</div>`;
  }

  private list() {
    const { accounts } = this;
    if (this.hasFailed) return loadFailed(() => this.load());
    if (!accounts) return skeletonRows();
    if (accounts.length === 0) return empty({ icon: icon('landmark'), text: t('还没有银行账户') });
    return html`<section class="card">${accounts.map(row)}</section>`;
  }
}
publish({ CorpBankInfoController });

/** Only the account of a customer can be opened. */
function row(account: BankAccount) {
  const { id, agentId } = account;
  if (!agentId) return html`<div class="cell">${accountText(account)}</div>`;
  const tapped = () => open(`pages/bankNew.html?id=${id}&isAgent=true&agentId=${agentId}`);
  return html`<button class="cell" @click=${tapped}>${accountText(account)}${icon('chevron-right')}</button>`;
}
