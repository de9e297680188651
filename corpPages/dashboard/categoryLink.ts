import { categoryRow } from '../../services/filters/choices';
import { html, icon, openTreePanel } from '../../services/ui';

/** A category of customers. */
export interface Category {
  id: string;
  name: string;
}

/** Shows of which category the customers are, or that they are all, and lets the user choose another one. */
export function categoryLink(current: Category | undefined, choose: (category?: Category) => void) {
  const { title, all, load } = categoryRow();
  const tapped = () => openTreePanel({ title, all, load, choose, current: current?.id });
  return html`
    <button class="link category-link" @click=${tapped}><span>${current?.name ?? all}</span>${icon('chevron-down')}</button>`;
}
