import type { ExpenseOrder } from '../../records/expenseOrder';
import { type PaymentStatus, paymentStatus } from '../../records/payment';
import type { Withdrawal } from '../../records/withdrawal';
import { html, icon, type TemplateResult, when } from '../ui';

/** How a document has ended: all is done, or it was closed before that. */
export type Ending = 'done' | 'closed';

const endings: Partial<Record<string, Ending>> = {
  ENDORDER: 'done',
  OPPOSE: 'closed',
  DELIVERED: 'done',
  ENDSALERETURN: 'done',
  OPPOSESALERETURN: 'closed',
  ENDCONFIRM: 'done',
  CANCEL: 'closed',
  [paymentStatus.confirmed]: 'done',
  [paymentStatus.closed]: 'closed',
};

/** By the code of its status; nothing while it waits for somebody. */
export const endingOf = (status?: string | PaymentStatus): Ending | undefined => endings[status ?? ''];

/** One that is audited still waits for its money. */
export const expenseEnding = ({ statusCode, payStatusCode }: ExpenseOrder): Ending | undefined =>
  statusCode === 'ENDCONFIRM' && payStatusCode !== 'FINISHPAYMENT' ? undefined : endingOf(statusCode);

export const withdrawalEnding = ({ statusCode }: Withdrawal): Ending | undefined =>
  Number(statusCode) === 3 ? 'done' : undefined;

/** Where a document stands: in colour while it waits for somebody, in grey once it has ended. */
export const documentState = (state: string | undefined, ending: Ending | undefined): TemplateResult => html`
  <span class="document-state ${ending ? 'over' : ''}">${when(ending === 'done', () => icon('circle-check'))}${state}</span>`;
