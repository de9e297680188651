import { frames } from '../../services/device/frames';
import { html, type TemplateResult, texts } from '../../services/ui';

const t = texts('pages', 'messageView');

type View = TemplateResult | string | View[];

function nodeView(node: Node): View {
  if (node.nodeName === 'BR') return '\n';
  const url = node.nodeName === 'A' ? ((node as Element).getAttribute('href') ?? '') : '';
  if (/^https?:\/\//i.test(url)) {
    const show = () => frames({ url, title: t('提示信息') });
    return html`<button class="text-link" @click=${show}>${node.textContent}</button>`;
  }
  return node.nodeName === '#text' ? (node.nodeValue ?? '') : [...node.childNodes].map(nodeView);
}

/** A refusal as the server words it: text, in which links lead to pages that open over the screen. */
export function messageView(message: string): TemplateResult {
  const { body } = new DOMParser().parseFromString(message, 'text/html');
  return html`<p class="dialog-text">${nodeView(body)}</p><p class="dialog-note">${t('您还可以')}</p>`;
}
