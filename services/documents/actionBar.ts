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

/** What undoes a step, sends a document back or does away with it. */
const TAKING_BACK = [
  'confirmBack',
  'auditBack',
  'backConfirm',
  'giveup',
  'refundAbandon',
  'rebateAbandon',
  'reject',
  'refundReturn',
  'close',
  'del',
  'delete',
  'remove',
];

/** What can be done with a document, the most important first. What doesn't fit stands in a menu. */
export function actionBar<Kind extends string>(
  buttons: ActionButton<Kind>[],
  tapped: (kind: Kind) => void,
): TemplateResult | typeof nothing {
  if (buttons.length === 0) return nothing;
  const ranked = [...buttons].sort((one, other) => Number(!!other.strong) - Number(!!one.strong));
  const others = buttons.length > MOST ? ranked.slice(MOST - 1) : [];
  const shown = buttons.filter((button) => !others.includes(button));
  const styleOf = ({ kind, strong }: ActionButton) =>
    strong ? '' : `soft ${TAKING_BACK.includes(kind) ? 'takes-back' : ''}`;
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
        (button) => html`
          <button class="button ${styleOf(button)}" ?disabled=${button.disabled} @click=${() => tapped(button.kind)}>
            ${button.text}
          </button>`,
      )}
      ${when(others.length > 0, () => html`<button class="button soft" @click=${more}>${t('更多')}</button>`)}
    </footer>`;
}
