export type OptionValue = string | boolean;
export type Options = Record<string, OptionValue | undefined>;

/** The tenant's function options, absent until they have been loaded, and those of each business unit. */
export const options: { tenant?: Options; biz: Record<string, Options | undefined> } = { biz: {} };

export const option = (code: string): OptionValue | undefined => options.tenant?.[code];

/** "true" and "false" become booleans, any other value stays as it comes. */
export function toOptions(list: { code: string; value: string }[]): Options {
  return Object.fromEntries(
    list.map(({ code, value }) => [code, value === 'true' ? true : value === 'false' ? false : value]),
  );
}
