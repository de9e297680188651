import { frames } from '../device/frames';
import { confirm, html, type TemplateResult, texts } from '../ui';

const t = texts('services', 'textOrLink');

/** What somebody has written into a field of the tenant's own. A web address can be opened. */
export function textOrLink(text: string): TemplateResult {
  if (!/^https?:\/\/\S+$/i.test(text)) return html`${text}`;
  const follow = async () => {
    const options = { ok: t('尝试打开'), cancel: t('返回') };
    if (await confirm(t('确定要打开这个外部链接吗？'), options)) frames({ url: text, isFullScreen: true });
  };
  return html`<button class="text-link reach" @click=${follow}>${text}</button>`;
}
