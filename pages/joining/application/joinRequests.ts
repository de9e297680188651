import { isApp } from '../../../app/host';
import { rest } from '../../../app/rest';
import { format, router } from '../../../app/router';
import { type Field, type FieldDefinition, fieldsOnForm, fieldType } from '../../../records/defines';
import type { Envelope } from '../../../records/envelope';
import type { JoinApplication, JoinOption } from '../../../records/joinApplication';
import { isNumberField } from '../../../services/pickers/useDefines/fields';
import { showError, texts } from '../../../services/ui';
import type { Licence } from './licence';

const t = texts('pages', 'joinRequests');

const BILL_TYPE = 7;

export type OptionLists = Partial<Record<string, JoinOption[]>>;

/** What a supplier asks of whoever applies, and what there is to choose from. */
export interface Questions {
  /** The supplier's own fields. */
  fields: Field[];
  options: OptionLists;
}

/** The longest number that a supplier may ask for, unless he says otherwise. */
const DIGITS = 8;

/** How a field is filled in here, where both kinds of numbers have the decimals that the supplier has set. */
function kindOf(field: Field): number {
  if (isNumberField(field)) return field.numPoint ? fieldType.decimal : fieldType.integer;
  // No outside page can fill in what belongs to no document yet.
  return field.fieldType === fieldType.outside ? 1 : field.fieldType;
}

const askedOf = (definitions: FieldDefinition[], forCompany: boolean): Field[] =>
  fieldsOnForm(definitions, forCompany).map((field) => ({
    ...field,
    fieldType: kindOf(field),
    maxLength: field.maxLength || (isNumberField(field) ? DIGITS : null),
  }));

export async function loadQuestions(alias: string, forCompany: boolean): Promise<Questions | undefined> {
  const [definitions, options] = await Promise.all([
    rest.getJSON<FieldDefinition[] | null>({
      url: format(router.HTTP_AGENT_POTENTIALAGENTDEFINE, BILL_TYPE, alias),
      isAwaited: true,
      error: showError,
    }),
    rest.postData<OptionLists | null>({
      url: router.HTTP_AGENT_GETOPTIONTYPESMAP,
      params: ['CorpType', 'TurnoverType', 'BusinessType', 'StaffCountType'],
      isRead: true,
      error: showError,
    }),
  ]);
  return definitions && options && { fields: askedOf(definitions.data ?? [], forCompany), options: options.data ?? {} };
}

/** Answers whether the application stands. */
export async function apply(application: JoinApplication, refused: (reply: Envelope) => void): Promise<boolean> {
  const { alias, bizId } = application;
  const query = Object.entries({ alias, bizId })
    .filter(([, value]) => value)
    .map(([name, value]) => `&${name}=${encodeURIComponent(value!)}`);
  const reply = await rest.postData({
    url: router.HTTP_AGENT_SAVEJOINPOTENTIALAGENT + query.join(''),
    params: application,
    showPreloader: true,
    error: refused,
  });
  return reply !== undefined;
}

/** Reads a business licence from its picture. */
export async function readLicence(address: string): Promise<Licence | undefined> {
  const reply = await rest.postData<{ data?: Licence } | null>({
    url: `${router.HTTP_COMMON_IDENTIFYLICENSES}?url=${encodeURIComponent(address)}`,
    showPreloader: true,
    error: (refusal) => {
      const isUnfit = isApp() && refusal.code === 999;
      showError(isUnfit ? { message: t('营业执照图片不符合要求，请重新上传') } : refusal);
    },
  });
  return reply?.data?.data;
}
