import { ignoreSecondTap } from './secondTap';

const leftOf = (element: Element): number => element.getBoundingClientRect().left;

/** From the name before the chosen one a little is seen. */
const EDGE = 20;

/** Brings what is chosen into view in a row that scrolls sideways. Only the row is moved: the page may be moving, too. */
export function showInRow(row: Element, chosen: Element): void {
  const { scrollLeft, scrollWidth, clientWidth } = row;
  const wanted = scrollLeft + leftOf(chosen) - leftOf(row) - EDGE;
  const left = Math.round(Math.max(0, Math.min(wanted, scrollWidth - clientWidth)));
  if (left === Math.round(scrollLeft)) return;
  ignoreSecondTap();
  row.scrollTo({ left, behavior: 'smooth' });
}
