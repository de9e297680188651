/*
 * Decides which actions a rebate offers. A table pairs each action with the status it belongs to
 * and a condition made of rights and of how far the rebate is used; the rows that fit become
 * buttons in table order.
 */
import dayjs from 'dayjs';
import type { Rights } from '../../../app/session';
import type { Rebate } from '../../../records/rebate';
import type { ActionButton } from '../../../services/documents/actionBar';
import { emphasised } from '../../../services/documents/emphasised';
import { texts } from '../../../services/ui/texts';

const t = texts('pages', 'rebateButtons');

export type RebateAction = 'confirm' | 'edit' | 'del' | 'rebateAbandon' | 'change';

/** What a manager can do with a rebate: take back what is untouched, change what is in use. */
export function rebateButtons(rebate: Rebate, rights: Rights, now = new Date()): ActionButton<RebateAction>[] {
  const { rebateMoney, surplusMoney, usedMoney, hasUsed, validEndDate, rebateReturnProducts = [] } = rebate;
  const isInGoods = rebate.useWayCode === 'NUMBERPRODUCT';
  // Money is compared as numbers, since "100.00" and 100 would differ as texts. With 60 left of
  // 100 it is no longer untouched.
  const isUntouched = isInGoods ? !hasUsed : Number(rebateMoney) === Number(surplusMoney);
  const isInUse = isInGoods
    ? rebateReturnProducts.some(({ usedQuantity }) => Number(usedQuantity) > 0)
    : Number(usedMoney) > 0;
  // Without an end date this is false, so no change is offered then.
  const holds = !!validEndDate && dayjs(now).isBefore(validEndDate);
  const mayChange = rights.payRebateChange || rights.goodsRebateChange;
  // The order of the rows is the order of the buttons.
  const rows: [status: Rebate['rebateStatus'], kind: RebateAction, text: string, isPossible: unknown][] = [
    ['NOTCONFIRM', 'confirm', t('审核'), rights.rebateApprove],
    ['NOTCONFIRM', 'edit', t('编辑'), rights.rebateEdit && !isInGoods],
    ['NOTCONFIRM', 'del', t('删除'), rights.returnSaleDel],
    ['ENDCONFIRM', 'rebateAbandon', t('弃审'), rights.rebateAbandon && isUntouched],
    ['ENDCONFIRM', 'change', t('变更'), mayChange && holds && isInUse],
  ];
  const possible = rows.filter(([status, , , isPossible]) => status === rebate.rebateStatus && isPossible);
  return emphasised(
    possible.map(([, kind, text]) => ({ kind, text })),
    ['confirm'],
  );
}
