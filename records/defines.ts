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
  /** Who sees it: that differs from place to place, as the table below says. */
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

export const choiceLabel = ({ code, value }: FieldChoice): string => (code ? `[${code}]${value}` : value);

type Values = Record<string, unknown>;

/*
 * Which fields and buttons show. Each place reads `enableType` in its own way, where "company" is a manager who doesn't
 * order for a customer (`forCompany`):
 *
 *                         1    2         3                 0 or none
 *   fields on a form      all  company   all               all
 *   fields on a document  all  company   all               nobody
 *   buttons on a checkout all  company   all but company   all
 *   buttons on an order   all  managers  customers         nobody
 */

const isButton = (definition: FieldDefinition): boolean => definition.fieldType === fieldType.button;

const isOnForm = ({ enableType }: FieldDefinition, forCompany: boolean): boolean => forCompany || enableType !== 2;

/** A field as the user of a form has it. */
export interface Field extends FieldDefinition {
  isRequired: boolean;
  /** It has an input. */
  isOperable: boolean;
}

/** The checkout is a form, too, and so is what is read of a payment. */
export const fieldsOnForm = (definitions: FieldDefinition[], forCompany: boolean): Field[] =>
  definitions
    .filter((one) => !isButton(one) && isOnForm(one, forCompany))
    .map((one) => ({
      ...one,
      isRequired: one.requiredType === 1 || one.requiredType === (forCompany ? 2 : 3),
      isOperable: one.isCanOprate !== false,
    }));

/** Documents are orders that are read, and deliveries and returns, also while they are written. */
export const fieldsOnDocument = (definitions: FieldDefinition[], forCompany: boolean): FieldDefinition[] =>
  definitions.filter(
    (one) => !isButton(one) && (one.enableType === 1 || one.enableType === 3 || (one.enableType === 2 && forCompany)),
  );

export const buttonsOnCheckout = (definitions: FieldDefinition[], forCompany: boolean): FieldDefinition[] =>
  definitions.filter((one) => isButton(one) && isOnForm(one, forCompany) && !(forCompany && one.enableType === 3));

export const buttonsOnOrder = (definitions: FieldDefinition[], isStaff: boolean): FieldDefinition[] =>
  definitions.filter((one) => isButton(one) && [1, isStaff ? 2 : 3].includes(one.enableType ?? 0));

/** Of the fields of all lines those of this one, while an order or a return is written. */
export const fieldsOfLine = <Definition extends FieldDefinition>(
  fields: Definition[],
  { salesOrgId }: { salesOrgId?: number | null },
): Definition[] => fields.filter(({ platForm }) => platForm !== (salesOrgId ? 3 : 2));

// What stands in a field: its value, or else its default. Places differ in when a field has no value.

/** A field that has been emptied stays empty. */
export const textOnForm = ({ fieldName, defaultValue = '' }: FieldDefinition, values: Values): string => {
  const { [fieldName]: value = defaultValue } = values;
  return String(value ?? '');
};

/** The same on orders and returns that are read, whose values go by another key. */
export const textOnOrder = ({ name, defaultValue }: FieldDefinition, values: Values | null | undefined): string =>
  String((values && name in values ? values[name] : defaultValue) ?? '');

/** On a return that is written, the default goes without saying for lines with a sales organisation. */
export const valueOnReturnLine = ({ name, platForm, defaultValue }: FieldDefinition, values: Values): unknown =>
  name in values ? values[name] : platForm !== 2 && defaultValue;

/** An order or a return that is written: a field that has been emptied stays empty, and what doesn't show stays. */
export const valuesOfOrder = (fields: FieldDefinition[], values: Values | null | undefined): Values => ({
  ...Object.fromEntries(fields.map(({ name, defaultValue }) => [name, defaultValue ?? ''])),
  ...values,
});

/** A delivery that is written has defaults only where it has never had any values. */
export const valuesOfDelivery = (fields: FieldDefinition[], values: Values | null | undefined): Values => ({
  ...values,
  ...Object.fromEntries(fields.map(({ name, defaultValue }) => [name, (values ? values[name] : defaultValue) ?? ''])),
});

/** The record of a customer has its defaults also in place of what has been emptied. */
export const valuesOfCustomer = (
  fields: Field[],
  values: Record<string, string> | null | undefined,
): Record<string, string> => ({
  ...values,
  ...Object.fromEntries(
    fields
      .filter(({ isOperable }) => isOperable)
      .map(({ name, defaultValue }) => [name, values?.[name] || defaultValue || '']),
  ),
});

/** An application that is reviewed has the defaults of required fields only. Nothing stands for the default. */
export const valueOfApplication = (
  { name, isRequired, isOperable }: Field,
  values: Record<string, string>,
): string | undefined => values[name] ?? (isOperable && !isRequired ? '' : undefined);

// What is missing.

/** What the user can't fill in is not asked of him. */
export const isAsked = ({ isRequired, isOperable, readOnly }: Field): boolean => isRequired && isOperable && !readOnly;

/** Defaults count. */
export const missingOnForm = (fields: Field[], values: Values): Field[] =>
  fields.filter((field) => isAsked(field) && !textOnForm(field, values).trim());

/** An order that is written has its defaults already. */
export const missingOnCheckout = (fields: Field[], values: Values | null | undefined): Field[] =>
  fields.filter((field) => isAsked(field) && !String(values?.[field.name] ?? '').trim());
