import type { TenantOptions, UnitOptions } from '../records/options';

/** The function options: the tenant's, absent until they have been loaded, and those of each business unit. */
export const options: { tenant?: Partial<TenantOptions>; biz: Record<string, Partial<UnitOptions> | undefined> } = {
  biz: {},
};

export const option = <Code extends keyof TenantOptions>(code: Code): TenantOptions[Code] | undefined =>
  options.tenant?.[code];

/** What is switched on for one business unit. A unit without options has all of them off. */
export const unitOption = <Code extends keyof UnitOptions>(
  bizId: number | string | null | undefined,
  code: Code,
): UnitOptions[Code] | undefined => options.biz[bizId ?? '']?.[code];

/** "true" and "false" become booleans, any other value stays as it comes. */
export const toOptions = <Options>(list: { code: string; value: string }[]): Partial<Options> =>
  Object.fromEntries(
    list.map(({ code, value }) => [code, value === 'true' ? true : value === 'false' ? false : value]),
  ) as Partial<Options>;
