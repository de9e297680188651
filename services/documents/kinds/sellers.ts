import { actsForCompany, session } from '../../../app/session';
import { texts } from '../../ui';

const t = texts('services', 'sellers');

interface Sold {
  bizName?: string;
  salesOrgName?: string;
}

export type Fact = [label: string, value: string | undefined];

/** The business and its organisation, where they are known. */
export const soldBy = ({ bizName, salesOrgName }: Sold): Fact[] => [
  [t('供应商：'), bizName],
  [t('销售组织：'), salesOrgName],
];

/** Who sells, where the user deals with several. The company knows its own business. */
export const sellers = ({ bizName, salesOrgName }: Sold): Fact[] =>
  session.context?.isShowOrgs ? soldBy({ bizName: actsForCompany() ? undefined : bizName, salesOrgName }) : [];
