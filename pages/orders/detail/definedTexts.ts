import type { Side } from '../../../app/session';
import { type FieldDefinition, fieldsOnDocument, textOnOrder } from '../../../records/defines';
import type { Order, OrderDetail } from '../../../records/order';
import { withFileName } from '../../../services/pickers/useDefines/definedText';
import { texts } from '../../../services/ui/texts';

const t = texts('pages', 'definedTexts');

/** What decides on the fields that a user reads besides those that everybody knows. */
export interface DefineConditions {
  side: Side;
  /** The tenant's options of these matters. */
  hasStocks: boolean;
  showsOrganisations: boolean;
}

/** From this step on a customer may read when his goods are expected to be sent. */
const SENDING = ['DELIVERGOODS', 'TAKEDELIVERY', 'ENDORDER', 'OPPOSE'];

export const tellsSendDate = ({ cNextStatus = '' }: Pick<Order, 'cNextStatus'>, side: Side): boolean =>
  side !== 'customer' || SENDING.includes(cNextStatus);

export interface DefinedValue {
  name: string;
  value: string;
  /** Of its field. */
  type?: number;
  /** It also stands among the order's totals. */
  isFoot?: boolean;
}

/** The tenant's own fields of an order. */
export function headerValues(
  order: Pick<Order, 'oOrderDefine'>,
  definitions: FieldDefinition[],
  conditions: DefineConditions,
): DefinedValue[] {
  const { oOrderDefine } = order;
  if (!oOrderDefine) return [];
  return fieldsOnDocument(definitions, conditions.side === 'company').map((definition) => ({
    name: definition.showCaption,
    value: textOnOrder(definition, oOrderDefine),
    type: definition.fieldType,
    isFoot: definition.isFoot,
  }));
}

/** What is said of a line beyond its goods and its price. */
export function lineText(
  line: Pick<
    OrderDetail,
    'oStock' | 'oTransactionType' | 'dSendDate' | 'oOrderDetailDefine' | 'iSaleOrgId' | 'cSaleOrgName'
  >,
  order: Pick<Order, 'cNextStatus'>,
  definitions: FieldDefinition[],
  conditions: DefineConditions,
): string {
  const { side, hasStocks, showsOrganisations } = conditions;
  return [
    hasStocks && line.oStock?.cName,
    side !== 'customer' && line.oTransactionType?.cName,
    line.dSendDate && tellsSendDate(order, side) && t('预计发货日期:{0}', line.dSendDate),
    ...fieldsOnDocument(definitions, side === 'company').map((field) =>
      withFileName(textOnOrder(field, line.oOrderDetailDefine), field.fieldType),
    ),
    showsOrganisations && line.iSaleOrgId && line.cSaleOrgName,
  ]
    .filter(Boolean)
    .join(';');
}
