/*
 * Builds the links for calling and texting a number, and the rows that show a number beside them.
 * Without a number there is no link.
 */
import { dialCode, type Phone } from '../../../services/business/phoneField';
import { html, icon, type TemplateResult, texts, when } from '../../../services/ui';

const t = texts('pages', 'links');

const link = (scheme: 'sms' | 'tel', number: string | undefined, label: string, sign: TemplateResult) =>
  when(
    number,
    () => html`<a class="contact-link" href="${scheme}:${number}" aria-label="${label} ${number}">${sign}</a>`,
  );

export const messageLink = (number?: string) => link('sms', number, t('发短信'), icon('message-square'));

export const callLink = (number?: string) => link('tel', number, t('打电话'), icon('phone'));

/** A number of a person's, with what can be done with it. */
export const numberRow = (label: string, number: string, links: unknown): TemplateResult => html`
  <div class="field"><span class="field-label">${label}</span><span class="field-value">${number}</span>${links}</div>`;

export const phoneRow = (label: string, phone: Phone): TemplateResult => {
  const { mobile } = phone;
  // The dial code is only shown, not dialled: with 86, the row reads +86 13600000002 and the link
  // holds 13600000002. An empty number stays empty instead of leaving a lone dial code.
  return numberRow(label, mobile && `+${dialCode(phone)} ${mobile}`, html`${messageLink(mobile)}${callLink(mobile)}`);
};
