import { shell } from '../../../../app/host';
import { downloadImage, share, shareServices } from '../../../../services/device/share';
import { dialog, html, texts } from '../../../../services/ui';

const t = texts('pages', 'codePicture');

/** Shows a code that somebody scans to pay. With `shared` it can be kept, and sent to him who pays. */
export function showCode(title: string, address: string, shared?: () => void): void {
  const keep = async () => {
    await downloadImage(address);
    return false;
  };
  const send = async () => {
    const picture = await downloadImage(address);
    const isSent = !!picture && (await share({ pictures: [picture] }));
    if (isSent) shared?.();
    return isSent;
  };
  const canKeep = shared && shell();
  const buttons = [
    { text: t('保存图片'), value: true, check: keep },
    ...(shareServices.weixin ? [{ text: t('发送到微信'), value: true, strong: true, check: send }] : []),
  ];
  void dialog({
    title,
    content: () => html`<img class="document-code" src=${address} width="250" height="250" alt=${title} />`,
    closable: !!canKeep,
    buttons: canKeep ? buttons : [{ text: t('确定'), value: true, strong: true }],
  });
}
