import { leaveButton } from '../../../services/device/outside/hostPage';
import { html, type TemplateResult } from '../../../services/ui/html';

/** The bar on top of the scanner's windows. */
export const scanHead = (title: string, leave: () => void, right?: TemplateResult): TemplateResult => html`
  <header class="scan-head">${leaveButton('scan-link', leave)}<h1>${title}</h1>${right}</header>`;
