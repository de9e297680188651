import { html, icon, type TemplateResult, texts, when } from '../../../services/ui';

const t = texts('pages', 'contactLinks');

const link = (scheme: 'sms' | 'tel', number: string | undefined, label: string, sign: TemplateResult) =>
  when(
    number,
    () => html`<a class="contact-link" href="${scheme}:${number}" aria-label="${label} ${number}">${sign}</a>`,
  );

export const messageLink = (number?: string) => link('sms', number, t('发短信'), icon('message-square'));

export const callLink = (number?: string) => link('tel', number, t('打电话'), icon('phone'));
