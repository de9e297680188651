import { option, unitOption } from '../../app/options';
import { actsForCompany, pricesHidden, session } from '../../app/session';
import type { Order } from '../../records/order';

/** What promotions take off is settled: neither prices nor lines nor promotions change any more. */
export const isFixed = ({ cSeparatePromotionType }: Order): boolean => cSeparatePromotionType === 'old';

/** Whether the user may type the prices of lines. */
export function editsPrices(order: Order): boolean {
  if (isFixed(order) || pricesHidden()) return false;
  if (!actsForCompany()) return option('ORDERAGENTMODIFYPRICE') === true;
  return !unitOption(session.context?.bizId, 'FORBIDCORPMODIFYORDERPRICE');
}

export const hasFreight = ({ oOrderBizGroups }: Order): boolean =>
  oOrderBizGroups.some(({ bizId }) => unitOption(bizId, 'OPENFREIGHT') === true);
