import { FloatCalc, type Numeric } from './decimal';

/** What a customer may owe, and what of it is left. */
export interface Credit {
  line: Numeric;
  balance: Numeric;
}

export type CreditVerdict = 'passes' | 'asks' | 'blocks' | 'unknown';

/** Whether an order may exceed the credit, by the server's code for it. */
export function creditVerdict(code: unknown, { balance }: Credit, amount: Numeric = 0): CreditVerdict {
  if (!(Number(FloatCalc.sub(balance, amount)) < 0)) return 'passes';
  switch (String(code)) {
    case 'false':
    case 'DELIVERYCONTROL':
      return 'passes';
    case 'true':
      return 'asks';
    case 'ALLCONTROL':
    case 'ORDERCONTROL':
      return 'blocks';
    default:
      return 'unknown';
  }
}
