import type { CodeSku } from '../../records/scanCode';
import { html, openSheet, pickCell, texts } from '../../services/ui';
import { specsOf } from './codeRow';

const t = texts('pages', 'chooseCodeSku');

/** So long the mark of what has been picked is seen. */
const SEEN = 300;

/** Lets the user pick one of the SKUs that carry the same code. */
export function chooseCodeSku(skus: CodeSku[]): Promise<CodeSku | undefined> {
  return new Promise((resolve) => {
    let picked = skus.find(({ ischeck }) => ischeck);
    let answer: CodeSku | undefined;
    const choose = (sku: CodeSku) => {
      picked = sku;
      answer = sku;
      sheet.update();
      setTimeout(() => sheet.close(), SEEN);
    };
    const row = (sku: CodeSku) => ({
      key: sku.id,
      name: sku.oProduct?.cName ?? '',
      note: [sku.oProduct?.cCode, specsOf(sku)].filter(Boolean).join(' '),
      chosen: sku === picked,
    });
    const sheet = openSheet({
      title: () => t('选择商品'),
      content: () => html`${skus.map((sku) => pickCell(row(sku), () => choose(sku)))}`,
      closed: () => resolve(answer),
    });
  });
}
