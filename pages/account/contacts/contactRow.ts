import type { Contact } from '../../../records/contact';
import { contactBadge } from '../../../services/business/contacts';
import { html, type TemplateResult, texts, when } from '../../../services/ui';
import { callLink, messageLink } from './links';

const t = texts('pages', 'contactRow');

/** One of a customer's people in a list. Without `open` nothing more is to be seen of him. */
export function contactRow(contact: Contact, open?: () => void): TemplateResult {
  const { fullName, cPosition, mobile, isDefault } = contact;
  return html`
    <div class="cell">
      <button class="contact-name" ?disabled=${!open} @click=${open}>
        ${contactBadge(contact)}
        <span class="cell-text">
          ${fullName} ${when(isDefault, () => html`<span class="tag">${t('默认')}</span>`)}
          ${when(cPosition, () => html`<span class="cell-note">${cPosition}</span>`)}
        </span>
      </button>
      ${messageLink(mobile)} ${callLink(mobile)}
    </div>`;
}
