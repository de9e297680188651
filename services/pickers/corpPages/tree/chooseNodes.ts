import { ask } from '../../../../app/views';
import type { TreeQuery, TreeType, toResult } from './choice';

/** One node of a tree of master data, or several with `singleSelection: false`. "无" comes back with the id "NaN". */
export const chooseNodes = (type: TreeType, query: Omit<TreeQuery, 'type'> = {}) =>
  ask<ReturnType<typeof toResult>>('corpPages/tree.html', { ...query, type });
