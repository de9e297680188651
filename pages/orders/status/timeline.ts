import { html, type TemplateResult, when } from '../../../services/ui';

export interface TimelineStep {
  name: string;
  time?: string | null;
  note?: string;
  /** Inside its mark: an icon or a number. */
  mark?: string | number | TemplateResult;
  state: 'done' | 'current' | 'none';
}

/** The steps of a document, one below the other. */
export const timeline = (steps: TimelineStep[]): TemplateResult => html`
  <ol class="card timeline">
    ${steps.map(
      ({ name, time, note, mark, state }) => html`
        <li class="timeline-step ${state}">
          <span class="timeline-mark">${mark}</span>
          <div class="timeline-text">
            ${name}
            ${when(time, () => html`<span class="cell-note">${time}</span>`)}
            ${when(note, () => html`<span class="timeline-note">${note}</span>`)}
          </div>
        </li>`,
    )}
  </ol>`;
