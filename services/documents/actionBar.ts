import { html, menuAt, nothing, type TemplateResult, texts, when } from '../ui';

const t = texts('services', 'actionBar');

export interface ActionButton<Kind extends string = string> {
  kind: Kind;
  text: string;
  /** What the user most likely came for. */
  strong?: boolean;
  /** What it does is still running. */
  disabled?: boolean;
}

/** How many buttons fit beside each other. */
const MOST = 4;

/** What can be done with a document, the most important first. What doesn't fit stands in a menu. */
export function actionBar<Kind extends string>(
  buttons: ActionButton<Kind>[],
  tapped: (kind: Kind) => void,
): TemplateResult | typeof nothing {
  if (buttons.length === 0) return nothing;
  const shown = buttons.length > MOST ? buttons.slice(0, MOST - 1) : buttons;
  const others = buttons.slice(shown.length);
  const more = async ({ currentTarget }: Event) => {
    const index = await menuAt(
      currentTarget as Element,
      others.map(({ text }) => text),
    );
    const chosen = others[index ?? -1];
    if (chosen && !chosen.disabled) tapped(chosen.kind);
  };
  return html`
    <footer class="bottom-bar action-bar">
      ${shown.map(
        ({ kind, text, strong, disabled }) => html`
          <button class="button ${strong ? '' : 'soft'}" ?disabled=${disabled} @click=${() => tapped(kind)}>${text}</button>`,
      )}
      ${when(others.length > 0, () => html`<button class="button soft" @click=${more}>${t('更多')}</button>`)}
    </footer>`;
}
