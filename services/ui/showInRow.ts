import { ignoreSecondTap } from './secondTap';

const leftOf = (element: Element): number => element.getBoundingClientRect().left;

/** From the name before the chosen one a little is seen. */
const EDGE = 20;

/** Brings what is chosen into view in a row that scrolls sideways. Only the row is moved: the page may be moving, too. */
export function showInRow(row: Element, chosen: Element): void {
  ignoreSecondTap();
  row.scrollBy({ left: leftOf(chosen) - leftOf(row) - EDGE, behavior: 'smooth' });
}
