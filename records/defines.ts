/** The parts of documents and records for which a tenant defines fields of its own. */
export const archive = {
  orderHeader: 1,
  orderLine: 2,
  customer: 3,
  deliveryHeader: 4,
  deliveryLine: 5,
  payment: 6,
  returnHeader: 8,
  returnLine: 9,
} as const;

/** Any other type is typed text. */
export const fieldType = { integer: 2, decimal: 3, date: 4, choice: 5, outside: 6, button: 15, file: 16 } as const;

/** A field that a tenant has defined. */
export interface FieldDefinition {
  id?: number;
  /** Its key in the values of a record. */
  name: string;
  /** The same key, as the field's name on a form. */
  fieldName: string;
  showCaption: string;
  fieldType: number;
  defaultValue?: string | null;
  maxLength?: number | string | null;
  /** The decimals of a decimal number. */
  numPoint?: number | null;
  /** 1: required of everybody, 2: of managers, 3: of customers and of managers who order for one. */
  requiredType?: number;
  /** 2: only managers see it, unless they order for a customer. */
  enableType?: number;
  /** False: it is shown and cannot be filled in. */
  isCanOprate?: boolean;
  readOnly?: boolean;
  defineArchives?: FieldChoice[] | null;
  /** The page that fills an outside field. A button without one does nothing. */
  outerDataUrl?: string | null;
  /** Of an order's lines it belongs to 2: those with a sales organisation, 3: those without one, else to all. */
  platForm?: number;
  /** Set where the server works the value out. */
  formulaFieldName?: string | null;
  /** It also stands among an order's totals. */
  isFoot?: boolean;
  /** Lists can be searched for it. */
  isFilter?: boolean;
}

/** The fields of an order and those of its lines. */
export interface OrderDefinitions {
  header: FieldDefinition[];
  body: FieldDefinition[];
}

export interface FieldChoice {
  code?: string | null;
  value: string;
}

/** `forCompany`: the user is a manager and does not order for a customer. */
export const isFieldShown = ({ enableType }: Pick<FieldDefinition, 'enableType'>, forCompany: boolean): boolean =>
  forCompany || enableType !== 2;

export const isFieldRequired = (
  { requiredType }: Pick<FieldDefinition, 'requiredType'>,
  forCompany: boolean,
): boolean => requiredType === 1 || requiredType === (forCompany ? 2 : 3);

export const choiceLabel = ({ code, value }: FieldChoice): string => (code ? `[${code}]${value}` : value);
