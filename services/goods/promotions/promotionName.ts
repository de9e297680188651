import { texts } from '../../ui/texts';

const t = texts('services', 'promotionName');

/** What the kind of a promotion is called on its tag. */
export const promotionName = (flag: number): string | undefined =>
  ({ 1: t('折'), 2: t('减'), 3: t('赠'), 4: t('一口价') })[flag];
