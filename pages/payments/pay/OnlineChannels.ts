/*
 * Fetches the online payment channels that a payee accepts, lets the user pick one and works out
 * the total with the channel's fee. Loading starts from a clean state, keeps the channels that are
 * usable, and chooses the first of them at once. Each choice is passed on to the owner and then
 * priced by the server where the channel has a fee rate. Answers that come too late are dropped by
 * comparing them with the current payee, channel and amount. After a change of state the update
 * callback is called, and the two views draw from the fields.
 */
import { rest } from '../../../app/rest';
import { format, router } from '../../../app/router';
import { currentPage } from '../../../app/views';
import type { CyberBank } from '../../../records/cyberBank';
import { FloatCalc, type Numeric } from '../../../records/decimal';
import { price } from '../../../services/goods/productView';
import { html, loadFailed, nothing, pickCell, showError, skeletonRows, texts, toast, when } from '../../../services/ui';
import { channelOf, isUsable } from './channels/channels';
import { GatewayBanks } from './channels/GatewayBanks';

const t = texts('pages', 'onlineChannels');

/** In milliseconds: the user may still be typing the amount. */
const TYPING = 300;

interface Payee {
  bizId?: Numeric;
  /** The organisation that keeps the books. */
  orgId?: Numeric;
  /** A document is paid. */
  isGuarantee: boolean;
  /** A stored transfer is paid online instead. */
  isTransfer: boolean;
}

interface Cost {
  iOrderCost: Numeric;
  iTotoalCost: Numeric;
}

/**
 * The rate is a fraction: 0.006 is shown as 0.6% in the list. A channel without a rate, or with
 * the fee switched off, yields 0, which showCost takes as nothing to ask for.
 */
const rateOf = ({ usePoundage, cyberbankPADetail }: CyberBank): number =>
  usePoundage ? Number(cyberbankPADetail?.iPoundageRate ?? 0) : 0;

/** Through what the supplier takes money online, and what that costs. */
export class OnlineChannels {
  chosen?: CyberBank;
  private rows?: CyberBank[];
  private hasFailed = false;
  private payee?: Payee;
  private cost?: Cost;

  readonly banks: GatewayBanks;

  constructor(
    private readonly amount: () => string,
    private readonly update: () => void,
    /** Told of every channel that is chosen, the first one included. */
    private readonly taken: (channel: CyberBank) => void,
  ) {
    this.banks = new GatewayBanks(update);
  }

  /**
   * The payee object itself marks the request. It is set after leave(), which would otherwise wipe
   * it.
   */
  async load(payee: Payee): Promise<void> {
    const page = currentPage();
    this.leave();
    this.payee = payee;
    this.update();
    const { bizId, orgId, isGuarantee, isTransfer } = payee;
    const reply = await rest.getJSON<CyberBank[] | null>({
      url: format(router.HTTP_AGENT_GETAGENTPAYTYPEOFMOBILE, bizId ?? ''),
      params: { isGuarantee, orgId },
    });
    // A later load with another payee, or leave(), has replaced the payee, so this answer must not
    // touch the state.
    if (payee !== this.payee) return;
    this.hasFailed = !reply;
    // Without a reply there are no rows and areKnown stays false. A reply whose data is no array
    // counts as an empty list, which is known.
    this.rows = reply && (Array.isArray(reply.data) ? reply.data : []).filter((bank) => isUsable(bank, isTransfer));
    if (this.rows?.length === 0 && currentPage() === page) toast(t('请在系统中设置有效的支付方式'), 'tips');
    const [first] = this.rows ?? [];
    if (first) this.choose(first);
    this.update();
  }

  /** It is known what there is to choose from, be it nothing. */
  get areKnown(): boolean {
    return !!this.rows;
  }

  /** What the user pays, the fee included; nothing where there is none. */
  get total(): Numeric | undefined {
    return this.cost?.iTotoalCost;
  }

  /** The user does without it. */
  leave(): void {
    this.payee = undefined;
    this.rows = undefined;
    this.chosen = undefined;
    this.cost = undefined;
    this.hasFailed = false;
  }

  private choose(channel: CyberBank) {
    this.chosen = channel;
    // This comes before the pricing, because showCost reads the amount at once and the owner may
    // change it here.
    this.taken(channel);
    void this.showCost();
  }

  /** What is paid in all, where the channel takes a fee. */
  async showCost(): Promise<void> {
    // The old total goes first, so that it can't stand beside a new amount or channel while the
    // new one is awaited.
    this.cost = undefined;
    this.update();
    const { chosen } = this;
    const orderPay = this.amount();
    if (!chosen || !rateOf(chosen) || !(Number(orderPay) > 0)) return;
    // Checked after the pause and again after the reply: typing 1, 10, 100 quickly asks the server
    // only for 100, provided each change calls showCost.
    const isAsked = () => this.chosen === chosen && this.amount() === orderPay;
    await new Promise((resolve) => setTimeout(resolve, TYPING));
    if (!isAsked()) return;
    const reply = await rest.getJSON<Cost>({
      url: router.HTTP_BASE_CALCTOTALPAYS,
      params: { poundType: chosen.cyberbankPADetail?.cType, orderPay, corpCyberBankId: chosen.id },
      error: showError,
    });
    if (reply?.code !== 200 || !isAsked()) return;
    this.cost = reply.data;
    this.update();
  }

  view() {
    const { rows, payee } = this;
    const row = (channel: CyberBank) => {
      const rate = rateOf(channel);
      const name = channel.cyberBank.name;
      const note = rate ? t('(手续费{0}%)', FloatCalc.mult(rate, 100)) : undefined;
      return pickCell({ key: channel.id, name, note, chosen: channel === this.chosen }, () => this.choose(channel));
    };
    const content = () => {
      if (this.hasFailed && payee) return loadFailed(() => void this.load(payee));
      return rows
        ? html`
            <section class="card"><h2 class="card-title">${t('付款方式')}</h2>${rows.map(row)}</section>
            ${when(this.chosen && channelOf(this.chosen)?.asksForBank, () => this.banks.view())}`
        : skeletonRows(2);
    };
    // An empty list draws nothing, while rows that haven't come yet draw the skeleton.
    return rows?.length === 0 ? nothing : content();
  }

  costView() {
    const line = (label: string, amount: Numeric) => html`
      <div class="cell"><span class="cell-text">${label}</span>${price(amount)}</div>`;
    return when(this.cost, () => {
      // The fee is the difference of the two sums: 100.60 in all for an order of 100 shows 0.60.
      const { iOrderCost, iTotoalCost } = this.cost!;
      return html`
        <section class="card">
          ${line(t('付款金额'), iOrderCost)}
          ${line(t('手续费'), Number(FloatCalc.sub(iTotoalCost, iOrderCost)).toFixed(2))}
          ${line(t('总付款额'), iTotoalCost)}
        </section>`;
    });
  }
}
