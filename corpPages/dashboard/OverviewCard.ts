/*
 * Draws the card with the amounts and counts of orders, payments, deliveries and returns. The
 * Scope holds the chosen period and category, and the Figures object fetches by them. A change in
 * the scope asks for new figures, and their arrival redraws the screen through the callback that
 * the owner passes in.
 */
import type { BusinessOverview } from '../../records/statistics';
import { money } from '../../services/goods/productView';
import { html, texts } from '../../services/ui';
import { Figures } from './Figures';
import { current } from './periods';
import { Scope } from './Scope';
import { fetchOverview } from './statistics';

const t = texts('corpPages', 'overviewCard');

/** What was ordered, paid, sent and given back in a day, a week or a month. */
export class OverviewCard {
  readonly figures: Figures<BusinessOverview>;
  private readonly scope: Scope;

  /**
   * Scope and figures refer to each other, but only inside functions that run later. So the scope
   * can be made first, as long as it doesn't report a change from its own constructor.
   */
  constructor(changed: () => void) {
    this.scope = new Scope({
      presets: [
        { text: t('今天'), period: () => current('DATE') },
        { text: t('本周'), period: () => current('WEEK') },
        { text: t('本月'), period: () => current('MONTH') },
      ],
      first: 0,
      changed: () => void this.figures.ask(),
    });
    // The condition is worked out at each fetch, so a refresh after midnight asks for the new day.
    this.figures = new Figures(() => fetchOverview(this.scope.condition), changed);
  }

  view(retry: () => void) {
    const { value, isOutdated, hasFailed } = this.figures;
    // Shows '--' for both numbers while there is no value, be it still loading, failed or empty.
    const kind = (
      amountName: string,
      amount: keyof BusinessOverview,
      countName: string,
      count: keyof BusinessOverview,
    ) => html`
      <div>
        <dt>${amountName}</dt>
        <dd class="overview-amount">${value ? money(value[amount]) : '--'}</dd>
        <dt>${countName}</dt>
        <dd>${value ? value[count] : '--'}</dd>
      </div>`;
    // After a failure the retry button takes the place of the category link, while the periods can
    // still be chosen.
    return html`
      <section class="card">
        <header class="card-head">
          <h2>${t('业务概览')}</h2>
          ${hasFailed ? html`<button class="link" @click=${retry}>${t('点击重试')}</button>` : this.scope.categoryLink()}
        </header>
        <div class="card-scope">${this.scope.periodChips()}</div>
        <dl class="overview ${isOutdated ? 'outdated' : ''}">
          ${kind(t('订货金额(元)'), 'ordersPrice', t('订货量(笔)'), 'ordersCount')}
          ${kind(t('收款金额(元)'), 'paysPrice', t('收款量(笔)'), 'paysCount')}
          ${kind(t('发货金额(元)'), 'deliverysPrice', t('发货量(笔)'), 'deliverysCount')}
          ${kind(t('退货金额(元)'), 'saleReturnPrice', t('退货量(笔)'), 'saleReturnCount')}
        </dl>
      </section>`;
  }
}
