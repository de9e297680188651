import type { HidePriceSetting, LoginContext } from '../records/session';
import { type Company, type Customer, seed as seedCompany } from './company';

export interface Account {
  user: LoginContext;
  password: string;
  /** A password that must be changed before it lets anyone in. */
  passwordState?: 'default' | 'expired';
  rights: string[];
  hiddenPrices?: HidePriceSetting[];
  /** What to try with it. */
  about: string;
}

export function seed(): Account[] {
  const { companies, customers } = seedCompany();
  const [supplier, platform] = companies as [Company, Company];
  const [grocer, wineShop, chain] = customers as [Customer, Customer, Customer];

  const account = (
    company: Company,
    customer: Customer | undefined,
    cUserName: string,
    fullName: string,
    userId: number,
    rest: Partial<Account> & { about: string },
  ): Account => ({
    password: '123456',
    rights: [],
    ...rest,
    user: {
      userId,
      cUserName,
      fullName,
      mobile: `138000${String(userId).padStart(5, '0')}`,
      countryCode: '86',
      isAgent: !!customer,
      userType: customer ? 2 : 1,
      corpId: company.corpId,
      alias: company.alias,
      bizMode: company.bizMode,
      bizId: company.units[0]!.bizId,
      bizName: company.name,
      agentId: customer?.agentId,
      agentName: customer?.name,
      ...rest.user,
    },
  });

  return [
    account(supplier, grocer, 'dealer', '周雨桐', 1, { about: 'dealer' }),
    account(platform, chain, 'chain', '沈立群', 2, { about: 'dealer with two trade relations' }),
    account(supplier, wineShop, 'hidden', '陈思远', 3, { about: 'dealer who may not see prices' }),
    account(supplier, undefined, 'manager', '顾明哲', 4, { about: 'manager with all rights' }),
  ];
}
