import { fetchPage } from '../../../app/query';
import type { ListPage } from '../../ui';
import type { DocumentQuery } from '../list/documentType';
import type { Search } from '../list/searching';

export type ConditionsOf = (search: Search) => object[];

/** Asks a list for a page of what meets the conditions that follow from a search. */
export const listBy =
  <Row>(url: string, conditionsOf: ConditionsOf, within?: 'querySchema') =>
  ({ page, pageSize, ...search }: DocumentQuery): Promise<ListPage<Row> | undefined> =>
    fetchPage<Row>({ url, within, conditions: conditionsOf(search), page, pageSize });
