import { ask } from '../../../app/views';
import type { Item, SmartSelectQuery } from './entries';

/** One entry of a list from any endpoint. `_data` is the server's own record of it. */
export const chooseEntry = <Data = Item>(query: SmartSelectQuery & { serverUrl: string }) =>
  ask<{ value: string; name: string; _data: Data }>('pages/smartSelect.html', { ...query, backOnSelect: true });
