import { qzFormatDate } from '../../records/date';
import type { RebateRow, RebateWay } from '../../records/rebate';
import { html, type TemplateResult, texts, when } from '../ui';

const t = texts('services', 'rebateCard');

/** The server may know more of them. */
const ways: { [way in RebateWay]?: { name: () => string; colour: number } } = {
  TOPRODUCT: { name: () => t('分摊'), colour: 0 },
  TOORDER: { name: () => t('整单'), colour: 1 },
  TOCASH: { name: () => t('抵现'), colour: 2 },
  NUMBERPRODUCT: { name: () => t('返货'), colour: 3 },
};

interface RebateCardOptions {
  rebate: Pick<RebateRow, 'cRebateNo' | 'cUseWayCode' | 'cTitle' | 'dValidStartDate' | 'dValidEndDate'>;
  /** What is left of it, and all of it. */
  amount: TemplateResult;
  /** Before the days on which it holds. */
  periodLabel?: string;
  more?: unknown;
  /** It can't be used any more. */
  isOver?: boolean;
}

/** A rebate as its customer sees it in lists. */
export function rebateCard({ rebate, amount, periodLabel = '', more, isOver }: RebateCardOptions): TemplateResult {
  const { cRebateNo, cUseWayCode, cTitle, dValidStartDate, dValidEndDate } = rebate;
  const way = ways[cUseWayCode];
  const tag = way && html`<span class="tag ${isOver ? 'grey' : ''}">${way.name()}</span>`;
  const day = (date?: string) => qzFormatDate(date, 'yyyy/MM/dd') ?? '';
  const period = dValidEndDate ? `${day(dValidStartDate)}-${day(dValidEndDate)}` : t('无限制');
  return html`
    <div class="coupon bg-${way?.colour ?? 0} ${isOver ? 'overdue' : ''}">
      <span class="coupon-amount">${amount}</span>
      <div class="coupon-text">
        <span>${tag}${when(cTitle, () => `${tag ? ' · ' : ''}${cTitle}`)}</span>
        <span class="cell-note">${cRebateNo}</span>
        <span class="cell-note">${periodLabel}${period}</span>
        ${more}
      </div>
    </div>`;
}
