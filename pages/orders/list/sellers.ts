/*
 * Gives the supplier and sales organisation as labelled rows, or an empty list when the session's
 * context doesn't have isShowOrgs set.
 */
import { session } from '../../../app/session';
import { texts } from '../../../services/ui';

const t = texts('pages', 'sellers');

interface Sold {
  bizName?: string;
  salesOrgName?: string;
}

/** Who sells, where the user deals with several. */
export const sellers = ({ bizName, salesOrgName }: Sold): [label: string, value: string | undefined][] =>
  session.context?.isShowOrgs
    ? [
        [t('供应商：'), bizName],
        [t('销售组织：'), salesOrgName],
      ]
    : [];
