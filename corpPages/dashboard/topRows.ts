import type { TopItem } from '../../records/statistics';
import { signedMoney } from '../../services/goods/productView';
import { html, when } from '../../services/ui';

/** The first three have colours of their own. */
const MEDALS = 3;

/** Rows of a ranking, of products or of customers. */
export const topRows = (items: TopItem[]) => html`
  <ol class="top-rows">${items.map((item, index) => topRow(item, index + 1))}</ol>`;

function topRow(
  { cProductName, cSpecDescription, priceFormat, agentName, totalMoney, percent }: TopItem,
  place: number,
) {
  const [whole, decimals] = signedMoney(priceFormat ?? totalMoney ?? '').split('.');
  return html`
    <li class="top-row">
      <b class="top-place ${place > MEDALS ? '' : `medal-${place}`}">${place}</b>
      <span class="top-name">${cProductName ?? agentName}${when(cSpecDescription, () => `(${cSpecDescription})`)}</span>
      <span class="top-amount">${whole}${when(decimals, () => html`<small>.${decimals}</small>`)}</span>
      <span class="top-share"><i style="--share:${percent}"></i>${percent}%</span>
    </li>`;
}

/** Holds the room of rows that are still to come. */
export const waitingTopRows = (count: number) => html`
  <ol class="top-rows" aria-hidden="true">
    ${Array.from({ length: count }, () => html`<li class="top-row"><span class="skeleton"></span></li>`)}
  </ol>`;
