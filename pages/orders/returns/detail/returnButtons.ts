import type { Rights } from '../../../../app/session';
import type { SaleReturnStatus } from '../../../../records/saleReturn';
import type { ActionButton } from '../../../../services/documents/actionBar';
import { emphasised } from '../../../../services/documents/emphasised';
import { texts } from '../../../../services/ui/texts';

const t = texts('pages', 'returnButtons');

export type ReturnAction = 'reject' | 'check' | 'edit' | 'delete' | 'confirmBack' | 'logistics' | 'return' | 'confirm';

/** Who looks at a return: its supplier, a manager on behalf of its customer, or that customer. */
export type ReturnSide = 'manager' | 'onBehalf' | 'customer';

/**
 * `fromCorp` stands in the address: whether a manager's list has opened the return. Where it is absent the login decides;
 * it makes nobody a manager.
 */
export function sideOf(login: { isStaff: boolean; isOnBehalf: boolean }, fromCorp = 'true'): ReturnSide {
  if (!login.isStaff || fromCorp !== 'true') return 'customer';
  return login.isOnBehalf ? 'onBehalf' : 'manager';
}

type Row = [kind: ReturnAction, text: string, sides: ReturnSide[], right?: string];

const buyers: ReturnSide[] = ['customer', 'onBehalf'];

/** What each side can do with a return in each state. Nothing more follows in those that aren't named. */
const rows = (): Partial<Record<SaleReturnStatus, Row[]>> => ({
  SUBMITSALERETURN: [
    ['reject', t('驳回'), ['manager'], 'returnedPurchaseReject'],
    ['check', t('审核'), ['manager'], 'returnedPurchaseConfirm'],
    ['edit', t('编辑'), buyers, 'agentOrderReturnEdit'],
    ['delete', t('删除'), buyers, 'agentOrderReturnDel'],
  ],
  CONFIRMSALERETURNORDER: [
    ['confirmBack', t('回退'), ['manager', 'onBehalf'], 'salereturnConfirmBack'],
    ['logistics', t('填写物流'), buyers],
    ['return', t('退货'), buyers, 'agentOrderReturnExeute'],
  ],
  SALERETURNING: [
    ['logistics', t('填写物流'), buyers],
    ['confirm', t('确认收货'), ['manager']],
  ],
});

export function returnButtons(
  status: SaleReturnStatus | undefined,
  side: ReturnSide,
  rights: Rights,
): ActionButton<ReturnAction>[] {
  const possible = (status && rows()[status]) ?? [];
  const buttons = possible
    .filter(([, , sides, right]) => sides.includes(side) && (!right || rights[right]))
    .map(([kind, text]) => ({ kind, text }));
  return emphasised(buttons, ['check', 'return', 'confirm']);
}
