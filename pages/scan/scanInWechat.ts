import { isPlainCode, type ScanCode } from '../../records/scanCode';
import { scan } from '../../services/device/scan';
import { dialog, html, type Layer, texts, toast } from '../../services/ui';
import { CodeCount } from './CodeCount';

const t = texts('pages', 'scanInWechat');

/** What is written before a comma names the kind of the code. */
const codeIn = (text: string): string => (text.indexOf(',') > 0 ? text.split(',')[1]! : text);

async function askCount(barcode: string): Promise<number | undefined> {
  let layer: () => Layer;
  const field = new CodeCount(() => layer().update());
  const isTaken = await dialog({
    title: barcode,
    content: (opened) => {
      layer = opened;
      return html`<div class="scan-amount">${field.view()}</div>`;
    },
    buttons: [
      { text: t('取消'), value: false },
      { text: t('加入清单'), value: true, strong: true },
    ],
  });
  return isTaken ? field.count : undefined;
}

/** Scans a code with WeChat's scanner and asks how many there shall be; nothing when the user wants no more. */
export async function scanInWechat(): Promise<Pick<ScanCode, 'barcode' | 'count'> | undefined> {
  const text = await scan(() => toast(t('扫码失败！[wx:fail]'), 'error'));
  if (!text) return undefined;
  const barcode = codeIn(text);
  if (!isPlainCode(barcode)) {
    const goesOn = await dialog({
      kind: 'warning',
      title: t('提示信息'),
      text: t('仅支持字母数字组合的条码！'),
      buttons: [{ text: t('继续扫描'), value: true, strong: true }],
    });
    return goesOn ? scanInWechat() : undefined;
  }
  const count = await askCount(barcode);
  return count === undefined ? undefined : { barcode, count };
}
