import type { JoinOption } from '../../../records/joinApplication';
import { type JoinValues, plainTitle } from './joinForm';

/** What a business licence says, as far as it could be read from its picture. */
export interface Licence {
  name?: string;
  type?: string;
  person?: string;
  address?: string;
  capital?: string;
  business?: string;
  regNum?: string;
  /** Days in eight digits. */
  establishDate?: string;
  validPeriod?: string;
}

const UNREADABLE = 'FailInRecognition';
const FOR_GOOD = '29991231';

const dayText = (digits: string): string => `${digits.slice(0, 4)}年${digits.slice(4, 6)}月${digits.slice(6, 8)}日`;

const isReadable = (text?: string): text is string => !!text && text !== UNREADABLE;

/** What the form takes over. A row that the licence knows but that could not be read is emptied. */
export function valuesFrom(licence: Licence, corpTypes: JoinOption[] = []): Partial<JoinValues> {
  const { type, person, regNum, establishDate } = licence;
  const read = {
    corpName: licence.name,
    corpType: corpTypes.find(({ title }) => plainTitle(title) === type)?.name ?? type,
    legalRepresent: person,
    contact: person,
    registerAddress: licence.address,
    registerFund: licence.capital,
    businessScope: licence.business,
    creditCode: regNum,
    taxNo: regNum,
    buildDate: isReadable(establishDate) ? dayText(establishDate) : establishDate,
  };
  return Object.fromEntries(
    Object.entries(read)
      .filter(([, text]) => text !== undefined)
      .map(([field, text]) => [field, isReadable(text) ? text : '']),
  );
}

/** Until when the licence is valid, in words. */
export function validityOf({ validPeriod }: Licence): string | undefined {
  if (!isReadable(validPeriod)) return undefined;
  return validPeriod === FOR_GOOD ? '长期' : dayText(validPeriod);
}
