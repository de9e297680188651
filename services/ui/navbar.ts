import { html, icon, nothing, type TemplateResult } from './html';
import { menuAt } from './menu';
import { ignoreSecondTap } from './secondTap';
import { texts } from './texts';

const t = texts('services', 'navbar');

interface NavbarOptions {
  title: string | TemplateResult;
  /** A line under the title, such as `orderingFor()`. */
  note?: string;
  /** The first page of a tab, or a page that stands alone, has no way back. A function goes back itself. */
  back?: boolean | (() => void);
  left?: TemplateResult | typeof nothing;
  right?: TemplateResult | typeof nothing;
}

/** The bar on top of a page. Its way back is served by the page's view. */
export function navbar({ title, note, back = true, left, right }: NavbarOptions): TemplateResult {
  const leave = (event: Event) => {
    if (typeof back !== 'function') return;
    event.preventDefault();
    back();
  };
  return html`
    <header class="navbar">
      <div class="navbar-side">
        ${back ? html`<button class="navbar-link back" aria-label=${t('返回')} @click=${leave}>${icon('chevron-left')}</button>` : nothing}
        ${left ?? nothing}
      </div>
      <h1 class="navbar-title ${typeof title === 'string' ? '' : 'with-menu'}">${title}${note ? html`<small>${note}</small>` : nothing}</h1>
      <div class="navbar-side">${right ?? nothing}</div>
    </header>`;
}

/** Stands at the right of a record that is shown first, and changed when the user wants to. */
export function editButton(isEditing: boolean, edit: () => void, save: () => void): TemplateResult {
  if (isEditing) return html`<button class="navbar-link" @click=${save}>${t('保存')}</button>`;
  const begin = () => {
    ignoreSecondTap();
    edit();
  };
  return html`<button class="navbar-link" @click=${begin}>${t('编辑')}</button>`;
}

/** A page's title that opens a menu of all that the page can show. */
export function titleMenu(title: string, names: string[], inForce: number, choose: (index: number) => void) {
  const tapped = async ({ currentTarget }: Event) => {
    const index = await menuAt(currentTarget as Element, names, inForce);
    if (index !== undefined) choose(index);
  };
  return html`
    <button class="title-menu reach" aria-haspopup="menu" @click=${tapped}><span>${title}</span>${icon('chevron-down')}</button>`;
}

interface EmptyOptions {
  icon: TemplateResult;
  text: string;
  note?: string;
  action?: TemplateResult;
}

/** What a list shows when it holds nothing. */
export function empty(options: EmptyOptions): TemplateResult {
  return html`
    <div class="empty">
      ${options.icon}
      <p>${options.text}</p>
      ${options.note ? html`<p class="empty-note">${options.note}</p>` : nothing}
      ${options.action ?? nothing}
    </div>`;
}

/** Grey rows that stand for a list while it loads. */
export function skeletonRows(count = 6): TemplateResult {
  return html`
    <div class="card" aria-hidden="true">
      ${Array.from(
        { length: count },
        () => html`
          <div class="cell">
            <div class="skeleton" style="width:48px;height:48px"></div>
            <div class="cell-text">
              <div class="skeleton" style="width:72%;height:14px"></div>
              <div class="skeleton" style="width:40%;height:12px;margin-top:10px"></div>
            </div>
          </div>`,
      )}
    </div>`;
}
