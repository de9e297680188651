import { texts } from '../ui/texts';

const t = texts('services', 'productTips');

/** Why a product can't be bought, if so. */
export function showProductTips(state?: number | null): string {
  if (state === 0) return t('已售罄');
  return state === 1 ? t('已下架') : '';
}
