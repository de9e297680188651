import { html, type TemplateResult, when } from './html';
import { texts } from './texts';
import { chosenMark, labelledTick } from './tick';

const t = texts('services', 'keptRecord');

interface KeptRecordOptions {
  text: TemplateResult;
  isMarked: boolean;
  /** A tap on it. Without one it only stands there. */
  choose?: () => void;
  /** What can be done with it while the records are looked after. */
  tools?: { isDefault: boolean; makeDefault: () => void; edit: () => void; remove: () => void };
}

/** One of several records that a customer keeps and chooses from, such as his addresses. One of them is the default. */
export function keptRecord({ text, isMarked, choose, tools }: KeptRecordOptions): TemplateResult {
  const content = html`<span class="cell-text">${text}</span>${chosenMark(isMarked)}`;
  return html`
    <section class="card">
      ${choose ? html`<button class="cell" @click=${choose}>${content}</button>` : html`<div class="cell">${content}</div>`}
      ${when(
        tools,
        () => html`
          <div class="record-tools">
            ${labelledTick(t('设为默认'), tools!.isDefault, tools!.makeDefault)}
            <button class="link soft" @click=${tools!.edit}>${t('编辑')}</button>
            <button class="link soft" @click=${tools!.remove}>${t('删除')}</button>
          </div>`,
      )}
    </section>`;
}

/** Begins and ends looking after the records. */
export const manageLink = (isManaging: boolean, toggle: () => void): TemplateResult => html`
  <button class="navbar-link" @click=${toggle}>${isManaging ? t('完成') : t('管理')}</button>`;
