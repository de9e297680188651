/*
 * Draws what a customer has with one supplier at a time, and lets him switch supplier and sales
 * organisation. Control runs down from `load` through `showUnit` and `showOrg` to `loadFund`, each
 * step choosing the first entry of the level below. `begin` clears what was shown and raises
 * `latest`, and replies that belong to an older number are dropped. A failure leaves a `retry`,
 * which stands in place of the balances until it is run. The points load on their own beside this
 * chain and redraw the screen through a callback.
 */
import { unitOption } from '../../../app/options';
import { publish } from '../../../app/pageLoader';
import { fetchRows } from '../../../app/query';
import { rest } from '../../../app/rest';
import { router } from '../../../app/router';
import { Screen } from '../../../app/Screen';
import { orderingFor, ownAgentId, ownRights, session } from '../../../app/session';
import { open } from '../../../app/views';
import type { AgentFund } from '../../../records/fund';
import { fetchSellers, hasSalesOrgs, type Seller, salesOrgsUrl } from '../../../services/business/sellers';
import {
  bottomButton,
  html,
  icon,
  loadFailed,
  menuAt,
  navbar,
  nothing,
  segments,
  skeletonRows,
  texts,
  when,
} from '../../../services/ui';
import { type ChartPart, ringChart } from '../../../services/ui/charts';
import type { Named } from '../pay/payVoucher';
import { balanceView, showsCredit } from './balanceView';
import { Points } from './Points';

const t = texts('pages', 'fund');

/**
 * The ring and the marks beside the amounts share these colours, so the amounts serve as the
 * ring's legend.
 */
const REBATES = '#FFBE58';
const PREPAID = '#3edec0';

type Tab = 'assets' | 'credit' | 'points';

/** The longer the amount, the smaller it is: it has to stand in the ring. */
const chart = (parts: ChartPart[], amount: string, label: string) => html`
  <section class="card fund-chart">
    ${ringChart({
      parts,
      centre: html`
        <strong class="fund-total" style="--length:${amount.length}">${amount}</strong>
        <span class="cell-note">${label}</span>`,
    })}
  </section>`;

/** What a customer has with each of his suppliers: prepayments, rebates, credit and points. */
export class FundController extends Screen {
  /**
   * Kept while another supplier is chosen. `unit` is one of these very objects, which the menu
   * needs to find the present choice.
   */
  private units: Seller[] = [];
  private unit?: Seller;
  private orgs: Named[] = [];
  private org?: Named;
  /** Absent until it is there: never that of another supplier. */
  private fund?: AgentFund;
  /** Set when something could not be loaded. */
  private retry?: () => void;
  /**
   * Number of the newest choice. A request remembers it, and its reply counts only while the
   * number is still the same.
   */
  private latest = 0;
  private tab: Tab = 'assets';
  private showsCredit = false;
  private points!: Points;

  /**
   * The old fund needs no reset here: `load` calls `begin` before it first waits. A new `Points`
   * keeps late replies for the former one out of this one.
   */
  pageInit() {
    this.units = [];
    this.tab = 'assets';
    this.showsCredit = false;
    this.points = new Points(() => this.update());
    void this.load();
  }

  /** The money may have moved meanwhile. */
  afterFromPageBack() {
    // A failed load is repeated from the step that failed. With neither a retry nor a fund the
    // first load is still under way, and no second one is started.
    if (this.retry) this.retry();
    else if (this.fund) void this.loadFund();
  }

  /** Begins anew with a choice: what was asked for before is not shown any more. */
  private begin(unit?: Seller, orgs: Named[] = [], org?: Named): () => boolean {
    this.latest += 1;
    const request = this.latest;
    // The undefined values matter: they overwrite, so `begin()` without arguments also drops the
    // supplier and his organisations. `units` isn't touched.
    Object.assign(this, { unit, orgs, org, fund: undefined, retry: undefined });
    this.update();
    return () => request === this.latest;
  }

  private fail(retry: () => void) {
    this.retry = retry;
    this.update();
  }

  /**
   * A missing list counts as a failure, an empty one doesn't: then there is no first supplier, and
   * the fund is asked for without one.
   */
  private async load() {
    const isLatest = this.begin();
    const units = await fetchSellers();
    if (!isLatest()) return;
    if (!units) return this.fail(() => void this.load());
    this.units = units;
    const [first] = units;
    // Both options are read from the first supplier here and not again when another is chosen.
    this.showsCredit = showsCredit(unitOption(first?.id, 'CREDITWORTHREMIND'));
    // Not awaited, so that slow points don't hold up the balances.
    if (unitOption(first?.id, 'AGENTSYNCWMB')) void this.points.load(ownAgentId() ?? '');
    await this.showUnit(first);
  }

  private async showUnit(unit?: Seller) {
    const isLatest = this.begin(unit);
    // `loadFund` can be called directly, because `begin` has just set the number that it takes
    // over.
    if (!unit || !hasSalesOrgs(unit)) return this.loadFund();
    const orgs = await fetchRows<Named>({ url: salesOrgsUrl(unit.id) });
    if (!isLatest()) return;
    if (!orgs) return this.fail(() => void this.showUnit(unit));
    // An empty list of organisations leaves `org` undefined, and the fund is that of the supplier
    // as a whole.
    await this.showOrg(orgs, orgs[0]);
  }

  private showOrg(orgs: Named[], org?: Named) {
    // The organisations have to be passed on, since `begin` would otherwise empty them and their
    // choice would vanish.
    this.begin(this.unit, orgs, org);
    return this.loadFund();
  }

  private async loadFund() {
    // Takes the present number instead of raising it, so a reload on coming back keeps the shown
    // choice and its amounts.
    const request = this.latest;
    const reply = await rest.getJSON<AgentFund>({
      url: router.HTTP_PAYMENT_GETAGENTFUND,
      params: { bizId: session.context?.isMultBiz ? this.unit?.id : undefined, orgId: this.org?.id },
      isAwaited: !this.fund,
    });
    if (request !== this.latest) return;
    // A failed reload keeps the amounts on the screen. It is a failure only if there were none
    // yet.
    this.fund = reply?.data ?? this.fund;
    if (this.fund) this.update();
    else this.fail(() => void this.showOrg(this.orgs, this.org));
  }

  private get choice() {
    // Missing ids become empty strings; `URLSearchParams` would write them out as "undefined".
    return { bizId: String(this.unit?.id ?? ''), orgId: String(this.org?.id ?? '') };
  }

  /** Opens a list with what is shown here, for the same supplier where there are several. */
  private openList(page: string, params: Record<string, string> = {}) {
    // Spreading false or undefined adds nothing. With one supplier "bill" and its type give
    // "pages/bill.html?type=bill", and "rebate" gets no question mark at all. With several, bizId
    // and orgId follow, even when empty.
    const query = String(new URLSearchParams({ ...params, ...(session.context?.isMultBiz && this.choice) }));
    void open(`pages/${page}.html${query && `?${query}`}`);
  }

  private prepay = () => {
    const { choice } = this;
    void open(`pages/newpaybill.html?${new URLSearchParams(choice)}`, { agent: { id: ownAgentId() }, ...choice });
  };

  view() {
    const { points, tab } = this;
    const rights = ownRights();
    const bill = html`<button class="navbar-link" @click=${() => this.openList('bill')}>${t('账单')}</button>`;
    const tabs: { value: Tab; text: string; isShown: boolean }[] = [
      { value: 'assets', text: t('资产'), isShown: true },
      { value: 'credit', text: t('信用'), isShown: this.showsCredit },
      { value: 'points', text: t('积分'), isShown: points.isOffered },
    ];
    // Changing the tab only redraws: assets and credit come from the same fund.
    const choose = (value: Tab) => {
      this.tab = value;
      this.update();
    };
    return html`
      ${navbar({ title: t('我的资金'), note: orderingFor(), right: rights.agentReturnPayShow ? bill : nothing })}
      ${this.choices()} ${segments({ items: tabs.filter(({ isShown }) => isShown), value: tab, choose })}
      <div class="page-content">${tab === 'points' ? points.view() : this.balances()}</div>
      ${when(tab === 'assets' && rights.agentNewVoucher, () => bottomButton(t('去预付'), this.prepay))}`;
  }

  private choices() {
    const { units, unit, orgs, org } = this;
    const entry = <Entry extends Named>(
      entries: Entry[],
      chosen: Entry | undefined,
      choose: (entry: Entry) => void,
    ) => {
      // One entry leaves nothing to choose, so its name isn't shown either.
      if (entries.length < 2) return nothing;
      if (!session.context?.isMultBiz) return html`<span class="fund-choice">${chosen?.name}</span>`;
      const tapped = async ({ currentTarget }: Event) => {
        const names = entries.map(({ name }) => name);
        // `indexOf` compares objects, so `chosen` has to come from this same array and not be a
        // copy.
        const index = await menuAt(currentTarget as Element, names, entries.indexOf(chosen!));
        // Choosing the present entry again would clear the screen and load it anew for nothing.
        if (index !== undefined && entries[index] !== chosen) choose(entries[index]!);
      };
      return html`<button class="fund-choice" @click=${tapped}>${chosen?.name}${icon('chevron-down')}</button>`;
    };
    return when(
      units.length > 1 || orgs.length > 1,
      () => html`
        <div class="fund-choices">
          ${entry(units, unit, (other) => void this.showUnit(other))}
          ${entry(orgs, org, (other) => void this.showOrg(orgs, other))}
        </div>`,
    );
  }

  private balances() {
    // Has to be asked first: after a failure the fund is absent too, and the skeleton would stay
    // for good.
    if (this.retry) return loadFailed(this.retry);
    if (!this.fund) return skeletonRows();
    return this.tab === 'credit' ? this.credit(this.fund) : this.assets(this.fund);
  }

  private assets(fund: AgentFund) {
    const { prepaid, rebates, total } = balanceView(fund);
    const rights = ownRights();
    // The ring needs the raw numbers. The texts of `balanceView` have separators, and "17,119.30"
    // would become NaN.
    const parts = [
      { value: Number(fund.iRebateNotUsedAmount ?? 0), colour: REBATES },
      { value: Number(fund.iPayNotUsedAmount ?? 0), colour: PREPAID },
    ];
    const block = (label: string, colour: string, amount: string, mayOpen: unknown, page: () => void) => {
      const content = html`
        <span class="cell-note"><i class="fund-mark" style="background:${colour}"></i>${label}</span>
        <strong class="fund-amount">${amount}</strong>
        ${when(mayOpen, () => html`<span class="fund-detail">${t('详情')}${icon('chevron-right')}</span>`)}`;
      return mayOpen
        ? html`<button class="fund-part" @click=${page}>${content}</button>`
        : html`<div class="fund-part">${content}</div>`;
    };
    return html`
      ${chart(parts, total, t('总资产（元）'))}
      <section class="card fund-parts">
        ${block(t('预付款余额(元)'), PREPAID, prepaid, rights.agentReturnPayShow, () => this.openList('bill', { type: 'bill' }))}
        ${block(t('返利余额(元)'), REBATES, rebates, rights.agentReturnAccountShow, () => this.openList('rebate'))}
      </section>`;
  }

  private credit(fund: AgentFund) {
    const { credit, line, share } = balanceView(fund);
    // `share` lies between 0 and 100, so the two parts make up the whole ring: 300 left of 1200
    // gives 25 and 75.
    const parts = [
      { value: share, colour: 'var(--brand)' },
      { value: 100 - share, colour: 'var(--line)' },
    ];
    return html`
      ${chart(parts, credit, t('信用余额(元)'))}
      <section class="card fund-credit">
        <p>${t('我的信用余额(元)')}<strong class="fund-amount">${credit}</strong></p>
        <div class="fund-bar"><div style="width:${share}%"></div></div>
        <p class="cell-note">${t('总额度：')}${line}</p>
      </section>`;
  }
}
publish({ FundController });
