/*
 * Builds the rows of a filter form anew at each call, so the sales organisation row, put under
 * `orgId`, is there while `suppliersShown()` holds and missing otherwise.
 */
import { router } from '../../app/router';
import { anyCustomerRow, fetchTree, salesOrgRow } from '../../services/filters/choices';
import type { FilterRow } from '../../services/filters/filterForm';
import { suppliersShown } from '../../services/goods/productView';
import { texts } from '../../services/ui';

const t = texts('corpPages', 'relationFilter');

export const relationRows = (): FilterRow[] => [
  anyCustomerRow(),
  {
    kind: 'tree',
    field: 'bizId',
    label: t('商家'),
    title: t('选择供应商'),
    all: t('全部'),
    load: fetchTree(router.HTTP_ORGANIZATION_GETBIZORGANIZATIONS, ''),
  },
  ...(suppliersShown() ? [{ ...salesOrgRow(), field: 'orgId' }] : []),
];
