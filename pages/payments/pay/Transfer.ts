/*
 * Gathers what an offline transfer needs: the settlement way, the dates, the voucher type and the
 * cards of both sides. Loading starts the search for the usual cards and fetches the settlement
 * ways alongside it; areKnown turns true only when both are done for the present payer. The chosen
 * values live in the payment's form and are written through its set method, while this class keeps
 * just the list of ways and the payer it has served. The pickers fetch accounts afresh each time
 * they are opened.
 */
import { isStaff, session } from '../../../app/session';
import { inTime } from '../../../app/utils';
import { ask, waitHere } from '../../../app/views';
import { isStopped } from '../../../records/bankAccount';
import { payType } from '../../../records/payment';
import { mayMaintain } from '../../../services/business/mayMaintain';
import { currencyInUse } from '../../../services/goods/productView';
import {
  chipsField,
  choiceField,
  chooseFromWheel,
  dateField,
  html,
  oneAtATime,
  texts,
  toast,
  when,
} from '../../../services/ui';
import { fetchAccounts } from '../banks/accountRequests';
import { cardField, chooseCard, defaultCard, fetchPayeeAccounts } from './bankCards';
import type { Payment } from './Payment';
import { fetchSettlementWays } from './payRequests';
import type { Payer, SettlementWay } from './payVoucher';

const t = texts('pages', 'transfer');

/** In milliseconds. Nobody is kept from paying by accounts that don't come. */
const PATIENCE = 10_000;

/** Money that comes without the client: how, when and between which accounts. */
export class Transfer {
  private ways: SettlementWay[] = [];
  /**
   * Kept apart from the list, because an empty list is an answer too.
   */
  private areWaysKnown = false;
  /** Whose usual accounts have been waited for. */
  private served?: Payer;

  constructor(private readonly payment: Payment) {}

  /** It is known how money may come, and between which accounts it usually does, be it nothing. */
  get areKnown(): boolean {
    // Compares the objects, not their ids: a payer replaced in the form, even by a copy with
    // another bizId, counts as not served until load runs again.
    return this.areWaysKnown && this.served === this.payment.form.payer;
  }

  async load(): Promise<void> {
    // A stored voucher brings its own cards, so no usual ones are looked up and its payer counts
    // as served at once.
    if (this.payment.voucher) this.served = this.payment.form.payer;
    else void this.awaitUsualCards();
    // Ways that have been fetched are kept for later loads. An empty list is asked for again,
    // which chooseWay relies on.
    if (this.ways.length === 0) this.ways = this.withStored(await fetchSettlementWays());
    this.areWaysKnown = true;
    const { form, known } = this.payment;
    const stored = this.ways.find(({ id }) => String(id) === String(known?.iSettlementId));
    // A way that is already in the form comes first, then the stored one, then the first on offer.
    // With no ways at all it stays undefined.
    this.payment.set({ settlementWay: form.settlementWay ?? stored ?? this.ways[0] });
  }

  /** With the way in which a stored transfer has come, also where that is not offered any more. */
  private withStored(ways: SettlementWay[]): SettlementWay[] {
    const { iPayType, iSettlementId: id, cSettlementWay: name = '' } = this.payment.voucher ?? {};
    const isOffered = ways.some((way) => String(way.id) === String(id));
    // Ids are compared as strings, so 7 matches '7'. An empty list is returned as it is: with the
    // stored way added it would no longer be empty, and load would not fetch the others again.
    if (ways.length === 0 || !id || isOffered || iPayType !== payType.offline) return ways;
    return [...ways, { id, name, needsCards: false }];
  }

  private async payerAccounts() {
    const { payerId } = this.payment;
    // Without a payer there is nothing to ask for, and the empty list lets the payee's side go on.
    if (!payerId) return [];
    const accounts = await fetchAccounts(payerId, isStaff() ? undefined : session.userId);
    return accounts?.filter((account) => !isStopped(account));
  }

  private payeeAccounts() {
    const { form, known, payee } = this.payment;
    return fetchPayeeAccounts(form.payer.bizId, known?.settlementOrgId, currencyInUse(payee)?.id);
  }

  private async awaitUsualCards(): Promise<void> {
    const { form } = this.payment;
    // Remembered before the wait, because the user may choose another payer during it.
    const { payer } = form;
    // A failed lookup is swallowed, so that it ends the waiting as an answer does.
    await inTime(this.loadUsualCards(), PATIENCE).catch(() => {});
    // If the payer was replaced meanwhile, the load for the new one has to mark him as served.
    if (payer === form.payer) this.served = payer;
    // No value changes, but set also reports the change, and served isn't part of the form.
    this.payment.set({});
  }

  /** Each side's usual account, unless another one has been chosen. */
  private async loadUsualCards(): Promise<void> {
    const { form } = this.payment;
    const { payer } = form;
    const [payers, payees] = await Promise.all([this.payerAccounts(), this.payeeAccounts()]);
    // By now another payer or payee may have been chosen.
    if (payer !== form.payer) return;
    // The cards are read after the wait, so one that was picked in the meantime is kept.
    this.payment.set({
      payerCard: form.payerCard ?? defaultCard(payers),
      payeeCard: form.payeeCard ?? defaultCard(payees),
    });
  }

  private addCard = async () => {
    if (!(await ask('pages/bankNew.html'))) return;
    // Until the lookup ends, areKnown is false again.
    this.served = undefined;
    // Both cards have to be emptied, since loadUsualCards fills only empty places and would
    // otherwise leave the old ones.
    this.payment.set({ payerCard: undefined, payeeCard: undefined });
    await this.awaitUsualCards();
  };

  private choosePayerCard = oneAtATime(async () => {
    if (!this.payment.payerId) {
      toast(t('请先选择客户!'), 'tips');
      return;
    }
    // The accounts and the right to add one are fetched together. The empty array covers a wait
    // that ends without a result, and staff are never offered to add an account.
    const [accounts, mayAdd] = (await waitHere(Promise.all([this.payerAccounts(), !isStaff() && mayMaintain()]))) ?? [];
    if (!accounts) return;
    const add = mayAdd ? this.addCard : undefined;
    const payerCard = await chooseCard({ label: t('汇款'), accounts, chosen: this.payment.form.payerCard, add });
    if (payerCard) this.payment.set({ payerCard });
  });

  private choosePayeeCard = oneAtATime(async () => {
    const accounts = await waitHere(this.payeeAccounts());
    if (!accounts) return;
    const payeeCard = await chooseCard({ label: t('收款'), accounts, chosen: this.payment.form.payeeCard });
    if (payeeCard) this.payment.set({ payeeCard });
  });

  private chooseWay = oneAtATime(async () => {
    // A second chance when the ways didn't come earlier; if there are still none, the wheel isn't
    // opened.
    if (this.ways.length === 0) await waitHere(this.load());
    if (this.ways.length === 0) return;
    const items = this.ways.map((way) => ({ value: way, text: way.name }));
    const value = this.payment.form.settlementWay;
    const settlementWay = await chooseFromWheel({ title: t('结算方式'), items, value });
    if (settlementWay) this.payment.set({ settlementWay });
  });

  view() {
    const { form, situation } = this.payment;
    // The receipt date can't be chosen before the payment date, once that is filled in. The field
    // name is what isSettled looks up.
    const date = (name: 'payDate' | 'receiptDate', label: string, field: string) =>
      dateField({
        label,
        name: field,
        value: form[name],
        from: (name === 'receiptDate' && form.payDate) || undefined,
        readOnly: this.payment.isSettled(field),
        changed: (day) => this.payment.set({ [name]: day }),
      });
    // A settled settlement way is locked only once there is one, as the field is required. Whether
    // the cards are required depends on the chosen way.
    return html`
      ${this.voucherType()} ${date('payDate', t('支付时间'), 'dPayFinishDate')}
      ${when(situation.side === 'company', () => date('receiptDate', t('到账时间'), 'dReceiptDate'))}
      ${choiceField({
        label: t('结算方式'),
        value: form.settlementWay?.name ?? '',
        required: true,
        readOnly: !!form.settlementWay && this.payment.isSettled('iSettlementId'),
        choose: this.chooseWay,
      })}
      ${cardField(t('汇款'), form.payerCard, this.choosePayerCard, form.settlementWay?.needsCards)}
      ${cardField(t('收款'), form.payeeCard, this.choosePayeeCard, form.settlementWay?.needsCards)}`;
  }

  private voucherType() {
    const { form, situation } = this.payment;
    const names = { NORMAL: t('普通'), QICHU: t('期初') };
    // Only the company side can change the type, and only where the page that led here hasn't
    // settled it; others see it as it stands in the form.
    return chipsField({
      label: t('类型'),
      items: (['NORMAL', 'QICHU'] as const).map((value) => ({ value, text: names[value] })),
      value: form.voucherType,
      readOnly: situation.side !== 'company' || this.payment.isSettled('cVoucherType'),
      choose: (voucherType) => this.payment.set({ voucherType }),
    });
  }
}
