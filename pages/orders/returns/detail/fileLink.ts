/*
 * Draws a file field as a button that downloads it where the app's shell is present, and otherwise
 * as whatever `textOrLink` makes of it. The outcome of a download is told in a toast.
 */
import { outsideAddress } from '../../../../app/device';
import { shell } from '../../../../app/host';
import { fieldType } from '../../../../records/defines';
import { textOrLink } from '../../../../services/documents/textOrLink';
import { isFile, withFileName } from '../../../../services/pickers/useDefines/definedText';
import { html, icon, oneAtATime, type TemplateResult, texts, toast } from '../../../../services/ui';

const t = texts('pages', 'fileLink');

const download = oneAtATime(async (address: string, name: string) => {
  // The shell is there, because the button is drawn only with one. A download that rejects counts
  // as status 0 and so ends in the failure toast.
  const { status } = await shell()!
    .files.download(address, name)
    .catch(() => ({ status: 0 }));
  if (status === 200) toast(t('文件下载成功'), 'success');
  else toast(t('文件下载失败: {0}', status), 'error');
});

/** A file in a field of the tenant's own. The app loads it onto the phone, a browser opens it. */
export function fileLink(value: string): TemplateResult {
  const address = isFile(value, fieldType.file) && outsideAddress(value);
  if (!shell() || !address) return textOrLink(value, fieldType.file);
  const name = withFileName(value, fieldType.file);
  // The label is the ending: "scan.pdf" gives "PDF". Without a dot it is the whole value.
  const kind = value.slice(value.lastIndexOf('.') + 1).toUpperCase();
  return html`<button class="text-link reach" @click=${() => download(address, name)}>${kind}${icon('file')}</button>`;
}
