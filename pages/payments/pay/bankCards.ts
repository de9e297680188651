import { rest } from '../../../app/rest';
import { router } from '../../../app/router';
import { type BankAccount, bankOf } from '../../../records/bankAccount';
import type { Numeric } from '../../../records/decimal';
import type { VoucherCard } from '../../../records/payment';
import { bankLogo, logoAddress } from '../../../services/pickers/smartSelect/bankLogo';
import { html, icon, type Layer, openSheet, pickCell, type TemplateResult, texts, when } from '../../../services/ui';
import { type Card, NO_CARD } from './payVoucher';

const t = texts('pages', 'bankCards');

const noCard = (): Card => ({ id: NO_CARD, name: t('无卡') });

const isDefault = ({ isDefault }: BankAccount): boolean => Number(isDefault) === 1;

const toCard = (account: BankAccount): Card => {
  const { id, bankName = '', bankAccount } = account;
  const { name = '', phoneImage } = bankOf(account) ?? {};
  return { id, name: `${name} ${bankName}`.trim(), account: bankAccount, logo: logoAddress(phoneImage) };
};

/** The card that a voucher was saved with. */
export function savedCard(id?: Numeric | null, card?: VoucherCard | null): Card | undefined {
  if (!id) return undefined;
  if (!card) return { ...noCard(), id };
  const { oBank, cBankName = '', cBankAccount } = card;
  return {
    id,
    name: `${oBank?.name ?? ''} ${cBankName}`.trim(),
    account: cBankAccount,
    logo: logoAddress(oBank?.phoneImage),
  };
}

/** Where the supplier takes the money. */
export async function fetchPayeeAccounts(bizId?: Numeric, orgId?: Numeric, currencyId?: number) {
  const url = router.HTTP_AGENT_GETCORPRATIONFINNACIALACTIVELIST;
  const reply = await rest.getJSON<BankAccount[] | null>({
    url,
    params: { bizId, orgId, currencyId },
    isAwaited: true,
  });
  return reply?.data ?? undefined;
}

export function defaultCard(accounts: BankAccount[] = []): Card | undefined {
  const account = accounts.find(isDefault);
  return account && toCard(account);
}

interface ChooseCard {
  /** "汇款" or "收款". */
  label: string;
  accounts: BankAccount[];
  chosen?: Card;
  /** Opens the form for a new one, where the user may have one. */
  add?: () => void;
}

/** Lets the user choose an account, or none. Answers with nothing when he leaves it as it is. */
export function chooseCard({ label, accounts, chosen, add }: ChooseCard): Promise<Card | undefined> {
  return new Promise((resolve) => {
    const cards = [...accounts]
      .sort((one, other) => Number(isDefault(other)) - Number(isDefault(one)))
      .map((account) => ({ card: toCard(account), isDefault: isDefault(account) }));
    const row = (card: Card, isMarked = false) => {
      const name = html`${card.name}${when(isMarked, () => html` <span class="tag">${t('默认')}</span>`)}`;
      const picture = card.logo ? bankLogo(card.logo) : undefined;
      const isChosen = String(card.id) === String(chosen?.id ?? NO_CARD);
      return pickCell({ key: card.id, name, note: card.account, picture, chosen: isChosen }, () => {
        resolve(card);
        layer.close();
      });
    };
    const addNew = () => {
      layer.close();
      add?.();
    };
    const layer: Layer = openSheet({
      title: () => t('选择{0}银行', label),
      content: () => html`${row(noCard())}${cards.map((one) => row(one.card, one.isDefault))}`,
      foot: () =>
        html`${when(add, () => html`<div class="bottom-bar"><button class="button outline wide" @click=${addNew}>${t('使用新卡')}</button></div>`)}`,
      closed: () => resolve(undefined),
    });
  });
}

const shownCard = (label: string, card?: Card, required = false): TemplateResult => html`
  <span class="field-label ${required ? 'required' : ''}">${label}</span>
  ${when(card?.logo, () => bankLogo(card!.logo!))}
  <span class="field-value">
    ${card?.name ?? t('无卡')}${when(card?.account, () => html`<span class="cell-note pick-note">${card!.account}</span>`)}
  </span>`;

/** The account that a stored voucher names. */
export const cardRow = (label: string, card?: Card): TemplateResult =>
  html`<div class="field">${shownCard(label, card)}</div>`;

/** A row of the form with the account in force. */
export const cardField = (
  label: string,
  card: Card | undefined,
  choose: () => void,
  required?: boolean,
): TemplateResult => html`
  <button type="button" class="field" @click=${choose}>
    ${shownCard(label, card, required)}${icon('chevron-right')}
  </button>`;
