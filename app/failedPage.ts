import { html, loadFailed, navbar, render } from '../services/ui';
import { isLoading } from './rest';
import type { Page } from './Screen';
import { currentPage, showAnew } from './views';

/** Between two looks at whether anything is still under way, in milliseconds. */
const PERIOD = 300;

/** It shows nothing, or nothing but grey rows. */
function isEmpty({ container }: Page): boolean {
  const content = container.querySelector('.page-content') ?? container;
  return !content.textContent.trim() && !content.querySelector('img');
}

/** Our own code has failed. Should the page on screen have nothing to show for that, the user may load it again. */
export async function offerAgain(): Promise<void> {
  const page = currentPage();
  if (!page) return;
  do await new Promise((resolve) => setTimeout(resolve, PERIOD));
  while (isLoading());
  if (page !== currentPage() || !isEmpty(page)) return;
  const title = page.container.querySelector('.navbar-title')?.textContent ?? '';
  render(html`${navbar({ title })}<div class="page-content">${loadFailed(() => showAnew(page))}</div>`, page.container);
}
