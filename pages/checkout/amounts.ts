import { maskField } from '../../app/reply';
import { session } from '../../app/session';
import type { Numeric } from '../../records/decimal';

/** An amount as the user may see it: `amountOf(order, 'fPayMoney')`. */
export function amountOf<Field extends string>(record: { [name in Field]?: Numeric }, field: Field): Numeric {
  return maskField(field, record[field] ?? 0, session.hidePrice);
}
