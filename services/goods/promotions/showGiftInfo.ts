/*
 * Loads a product's promotions while a waiting text shows, turns them into rows and opens them in
 * a sheet, with single promotions before the combinations.
 */
import { waitHere } from '../../../app/views';
import { empty, html, icon, openSheet, texts, when } from '../../ui';
import { combinationsOf, promotionTexts } from './promotionTexts';
import { combinationsRow, fetchPromotions, type PromotedProduct, promotionRow } from './promotionView';

const t = texts('services', 'showGiftInfo');

/** Shows all promotions of a product over the screen. */
export async function showGiftInfo(product: PromotedProduct): Promise<void> {
  const promotions = await waitHere(fetchPromotions(product), t('加载中...'));
  // After a failed load no sheet opens; an empty result goes on and shows 无优惠信息.
  if (!promotions) return;
  // No unit is passed, so quantities read in 件.
  const rows = promotionTexts(promotions);
  const combinations = combinationsOf(promotions);
  const content =
    rows.length + combinations.length > 0
      ? html`
          <ul>
            ${rows.map(promotionRow)}${when(combinations.length, () => combinationsRow(combinations))}
          </ul>`
      : empty({ icon: icon('tag'), text: t('无优惠信息') });
  openSheet({ title: () => t('优惠说明'), content: () => content });
}
