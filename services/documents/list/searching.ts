import { between, type Condition, equals } from '../../../app/conditions';
import { type FilterValues, valueIn } from '../../filters/filterForm';
import type { DocumentQuery } from './documentType';

/** How lists of documents are asked for what the user has searched. */

/** What he searches for, on whatever page. */
export type Search = Omit<DocumentQuery, 'page' | 'pageSize'>;

export const startOf = (day: string) => day && `${day} 00:00:00`;
export const endOf = (day: string) => day && `${day} 23:59:59`;

/** Nothing without a lower bound: the lists know no other range. */
export const rangeFrom = (name: string, from: string, to: string, type?: Condition['valueType']): Condition | '' =>
  from && between(name, from, to || undefined, type);

export const daysBetween = (
  name: string,
  filter: FilterValues,
  [from, to]: [from: string, to: string],
  type?: Condition['valueType'],
) => rangeFrom(name, startOf(valueIn(filter, from)), endOf(valueIn(filter, to)), type);

export const equalsId = (name: string, id: number | string | undefined): Condition | undefined =>
  id ? equals(name, Number(id), 'LONG') : undefined;

export const given = (conditions: (Condition | undefined | '' | false)[]): Condition[] =>
  conditions.filter((one) => !!one);
