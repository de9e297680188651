import { outsideAddress } from '../../app/device';
import { frames } from '../device/frames';
import { isFile, withFileName } from '../pickers/useDefines/definedText';
import { confirm, html, type TemplateResult, texts } from '../ui';

const t = texts('services', 'textOrLink');

/** What stands in a field of the tenant's own, of this type. A web address can be opened, and a file by its name. */
export function textOrLink(text: string, type?: number): TemplateResult {
  const address = isFile(text, type) ? outsideAddress(text) : text;
  if (!address || !/^https?:\/\/\S+$/i.test(address)) return html`${text}`;
  const follow = async () => {
    const options = { ok: t('尝试打开'), cancel: t('返回') };
    if (await confirm(t('确定要打开这个外部链接吗？'), options)) frames({ url: address, isFullScreen: true });
  };
  return html`<button class="text-link reach" @click=${follow}>${withFileName(text, type)}</button>`;
}
