/*
 * Shows the accounts of a person in a sheet and turns a tap or a plain closing into one promise,
 * which settles when the sheet has closed.
 */
import type { LoginContext } from '../../records/session';
import { html, icon, openSheet, texts } from '../../services/ui';

const t = texts('app', 'accountChooser');

/**
 * isBiz wins over isAgent, here and in side(): an account with both shows its bizName, one with
 * isAgent alone its agentName.
 */
const title = (account: LoginContext) => (account.isBiz || !account.isAgent ? account.bizName : account.agentName);

const side = (account: LoginContext) =>
  account.isBiz ? t('商家端：') : account.isAgent ? t('订货端：') : t('企业端：');

/** Lets a person with several accounts choose one; nothing when the chooser is closed. */
export function chooseAccount(accounts: LoginContext[]): Promise<LoginContext | undefined> {
  return new Promise((resolve) => {
    let chosen: LoginContext | undefined;
    const choose = (account: LoginContext) => {
      // Kept before closing, because the closed callback hands it on.
      chosen = account;
      layer.close();
    };
    // A picture that fails to load removes itself, which leaves the icon of the row.
    const logo = (account: LoginContext) =>
      account.corpLogo
        ? html`<img class="account-logo" src=${account.corpLogo} alt="" @error=${(event: Event) => (event.target as Element).remove()} />`
        : '';
    const row = (account: LoginContext) => html`
      <button class="cell" @click=${() => choose(account)}>
        <span class="account-picture">${icon('store')}${logo(account)}</span>
        <span class="cell-text">
          ${title(account)}
          <span class="cell-note account-user">${side(account)}${account.fullName}</span>
        </span>
      </button>`;
    const layer = openSheet({
      title: () => t('请选择账号'),
      style: 'account-chooser',
      content: () => html`${accounts.map(row)}`,
      closed: () => resolve(chosen),
    });
  });
}
