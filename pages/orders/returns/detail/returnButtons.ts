import type { Rights, Side } from '../../../../app/session';
import type { SaleReturnStatus } from '../../../../records/saleReturn';
import type { ActionButton } from '../../../../services/documents/actionBar';
import { emphasised } from '../../../../services/documents/emphasised';
import { texts } from '../../../../services/ui/texts';

const t = texts('pages', 'returnButtons');

export type ReturnAction = 'reject' | 'check' | 'edit' | 'delete' | 'confirmBack' | 'logistics' | 'return' | 'confirm';

/**
 * From which side a user deals with a return. `fromCorp` stands in the address: whether a manager's list has opened it.
 * Where it is absent his own side decides; it makes nobody a manager.
 */
export const sideOf = (ownSide: Side, fromCorp = 'true'): Side => (fromCorp === 'true' ? ownSide : 'customer');

type Row = [kind: ReturnAction, text: string, sides: Side[], right?: string];

const buyers: Side[] = ['customer', 'onBehalf'];

/** What each side can do with a return in each state. Nothing more follows in those that aren't named. */
const rows = (): Partial<Record<SaleReturnStatus, Row[]>> => ({
  SUBMITSALERETURN: [
    ['reject', t('驳回'), ['company'], 'returnedPurchaseReject'],
    ['check', t('审核'), ['company'], 'returnedPurchaseConfirm'],
    ['edit', t('编辑'), buyers, 'agentOrderReturnEdit'],
    ['delete', t('删除'), buyers, 'agentOrderReturnDel'],
  ],
  CONFIRMSALERETURNORDER: [
    ['confirmBack', t('回退'), ['company', 'onBehalf'], 'salereturnConfirmBack'],
    ['logistics', t('填写物流'), buyers],
    ['return', t('退货'), buyers, 'agentOrderReturnExeute'],
  ],
  SALERETURNING: [
    ['logistics', t('填写物流'), buyers],
    ['confirm', t('确认收货'), ['company']],
  ],
});

export function returnButtons(
  status: SaleReturnStatus | undefined,
  side: Side,
  rights: Rights,
): ActionButton<ReturnAction>[] {
  const possible = (status && rows()[status]) ?? [];
  const buttons = possible
    .filter(([, , sides, right]) => sides.includes(side) && (!right || rights[right]))
    .map(([kind, text]) => ({ kind, text }));
  return emphasised(buttons, ['check', 'return', 'confirm']);
}
