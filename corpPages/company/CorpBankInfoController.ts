/*
 * Lists the company's bank accounts on one card. `read()` fetches them with the `bizId` of the
 * session, keeps those that `bankOf` accepts and passes them through `byLogo`; `list` and `row`
 * draw the result through the inherited `content`.
 */
import { publish } from '../../app/pageLoader';
import { fetchRows } from '../../app/query';
import { router } from '../../app/router';
import { session } from '../../app/session';
import { open } from '../../app/views';
import { type BankAccount, bankOf, byLogo } from '../../records/bankAccount';
import { accountText } from '../../services/business/bankAccounts';
import { LoadedScreen } from '../../services/screens/LoadedScreen';
import { empty, html, icon, navbar, texts } from '../../services/ui';

const t = texts('corpPages', 'corpBankInfo');

/** Where the company takes its money. */
export class CorpBankInfoController extends LoadedScreen<BankAccount[]> {
  protected async read() {
    const accounts = await fetchRows<BankAccount>({
      url: router.HTTP_AGENT_GETCORPRATIONFINNACIALLIST,
      params: { bizId: session.context?.bizId },
    });
    // A missing answer is passed on as it is, so that it isn't mistaken for an empty list, which
    // `list` turns into a message of its own.
    return accounts && byLogo(accounts.filter(bankOf));
  }

  view() {
    return html`
      ${navbar({ title: t('银行信息') })}
      <div class="page-content">${this.content(list)}</div>`;
  }
}
publish({ CorpBankInfoController });

function list(accounts: BankAccount[]) {
  // Also reached when there were accounts but `bankOf` turned them all down.
  if (accounts.length === 0) return empty({ icon: icon('landmark'), text: t('还没有银行账户') });
  return html`<section class="card">${accounts.map(row)}</section>`;
}

/** Only the account of a customer can be opened. */
function row(account: BankAccount) {
  const { id, agentId } = account;
  if (!agentId) return html`<div class="cell">${accountText(account)}</div>`;
  const tapped = () => open(`pages/bankNew.html?id=${id}&isAgent=true&agentId=${agentId}`);
  return html`<button class="cell" @click=${tapped}>${accountText(account)}${icon('chevron-right')}</button>`;
}
